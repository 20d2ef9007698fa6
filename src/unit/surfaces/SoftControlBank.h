#pragma once

#include "UnitSoftControlSetting.h"

#include "unit/objects/ObjectPart.h"
#include "unit/objects/StoredBlock.h"

/// The keys and LEDs of a surface, as a part of its net object: their settings in stored memory, their parameters,
/// their share of the status record, and the soft controls of the layer that is in force.
class cSoftControlBank : private cObjectPart {
public:
    struct sOptions {
        sSoftControlParameters mParameters;
        /// The names of the soft controls begin with it.
        std::string mLabel;
        /// The keys behind these only keep their settings.
        int mWorkingKeys = mParameters.mKeys;
        /// A new subscriber of an LED is told 0 or 1 instead of the colour.
        bool mPlainLEDs = false;
        /// A flag for each that recalls change; without one they change all.
        const bool *mRecalledKeys = nullptr;
        const bool *mRecalledLEDs = nullptr;
        cFrontPanel *mPanel = nullptr;
        /// Sound presses its keys, through their LEDs.
        bool mIsSensor = false;
        /// A soft control is about to be deleted.
        std::function<void(const cSoftSwitchControl &)> mSwitchGoes = {};
        /// A key is about to be handed to its soft controls.
        std::function<void(int Key)> mKeyPressed = {};
        /// An LED has a new object, or none.
        std::function<void(int Key)> mLEDReplaced = {};
    };

    /// One layer, in the order of the status record: press and release of each key in turn, then the LEDs.
    using tSettings = std::vector<cUnitSoftControlSetting>;

    /// Takes its settings from the block; in a block that held no values they are all unused. When the block has ended,
    /// call CreateControls.
    cSoftControlBank(cNetObject &Owner, cStoredBlock &Block, const cMixerConfigurationBase &Configuration,
                     sOptions Options);

    /// Call it also after every change of zones or pairs.
    void CreateControls();

    // The owner asks these first; false for what is not a key, an LED or a setting.
    bool HandleMessage(const cZuNetMessage &Message);
    bool UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod);
    /// Keys that were held over this connection will never be released: what they keep going ends.
    void ConnectionTerminated(UWORD ConnectionId);

    /// Presses or releases a key as a message does, but nobody is informed. A key that the surface lacks does nothing.
    void SetKey(int Key, bool Down, UWORD ConnectionId = LOCAL_CONNECTION);
    /// False for a layer that the surface lacks. Keys that are down do nothing when they are released, unless they have
    /// the same functions there.
    bool SetLayer(int Layer);
    int GetLayer() const { return mLayer; }
    bool IsHeld(int Key) const { return mKeys[Key].mHeldOver.has_value(); }
    /// Whether the key opens a microphone for as long as it is held.
    bool IsTalkKey(int Key) const;
    /// Whether no key of the layer in force has a function.
    bool IsLayerEmpty() const;

    const cUnitSoftControlSetting &GetSetting(sSoftControlPlace Place) const { return mSettings[IndexOf(Place)]; }
    /// For defaults, before CreateControls.
    void StoreSetting(sSoftControlPlace Place, const cSoftControlSetting &Setting);
    /// Either may be null.
    cSoftSwitchControl *GetPressSwitch(int Key) const { return mKeys[Key].mSwitches[sSoftControlPlace::PRESS].get(); }
    const cSoftLEDControl *GetLED(int Key) const { return mKeys[Key].mLED.get(); }
    UBYTE GetLEDState(int Key) const { return GetLED(Key) ? GetLED(Key)->GetLEDState() : UBYTE(LED_OFF); }

    /// The whole status record of a surface that has one layer and nothing else in it. A damaged one changes nothing.
    /// Keys that it does not have are unused then, but a recall leaves them alone.
    void GetStatus(cFieldWriter &Status) const;
    void SetStatus(const cZuNetMessage &Status, bool Recall);
    /// All keys and LEDs of the first layer become unused.
    void Clear();

    /// For other records. Read all layers first, and apply them only when the reader is complete.
    void WriteLayer(cFieldWriter &Status, int Layer) const;
    tSettings ReadLayer(cFieldReader &Status) const;
    /// Informs what changes.
    void ApplyLayer(int Layer, const tSettings &Settings);

private:
    struct sKey {
        /// One for each role.
        std::unique_ptr<cSoftSwitchControl> mSwitches[2];
        std::unique_ptr<cSoftLEDControl> mLED;
        /// The connection over which it is held down.
        std::optional<UWORD> mHeldOver;
        bool mIgnoresRelease = false;
        bool mIsHeldToSpeak = false;
    };

    int IndexOf(sSoftControlPlace Place) const;
    /// What stands in a layer's status record, in order, when the surface has so many keys.
    std::vector<sSoftControlPlace> PlacesOfStatus(int Layer, int Keys) const;
    bool SetSetting(sSoftControlPlace Place, const cSoftControlSetting &Setting);
    void KeyMessage(int Key, const cZuNetMessage &Message);

    std::string NameOf(sSoftControlPlace Place) const;
    void ReplaceSwitch(sSoftControlPlace::eRole Role, int Key);
    void ReplaceLED(int Key);
    /// Also replaces the LED, when that watches the object.
    void Replace(sSoftControlPlace::eRole Role, int Key);

    const sOptions mOptions;
    const sSoftControlParameters &mParameters = mOptions.mParameters;
    const sSurface mSurface;
    cUnitSoftControlSetting *const mSettings;
    std::vector<sKey> mKeys;
    int mLayer = 0;
};
