/*
 * Presents one place of a key, its press, release or LED, as properties for the user interface.
 * Edited values live in mValues, and the facts that tell which controls to show are computed from
 * mRole, mModel and the current function, so they are not stored and cannot go stale. An editor is
 * given its role for life and is then reused for key after key through
 * setFromSoftControlSetting(). Its owner fetches the result with ToSetting() and asks
 * pressSetsLED() whether the LED is to follow.
 */
#pragma once

#include "ControllerTypes.h"
#include "SettingEditor.h"

/// The editor of what a key does when it is pressed or released, or of what its LED shows.
class cIPCSoftControlSettingBackend : public cSettingEditor {
    Q_OBJECT

    static constexpr int LOWEST_LEVEL = GainWordOf(-60);

    // These names are what the pages bind to, each paired with the member of mValues that it
    // edits. A member added to mValues for a new function also needs its line in
    // ExchangeNumbers(), or it is neither loaded nor stored.
    EDITED_VALUE(int, sceneIndex, mScene)
    EDITED_VALUE(int, layerIndex, mLayer)
    EDITED_VALUE(int, audioTrackIndex, mTrack)
    EDITED_VALUE(int, audioTrackMode, mTrackMode)
    EDITED_VALUE(int, muteType, mMuteType)
    EDITED_VALUE(bool, invertMute, mInvert)
    EDITED_VALUE(int, levelSensingMeter, mMeter)
    EDITED_VALUE(int, levelSensingOn, mSwitchOn)
    EDITED_VALUE(int, levelSensingOff, mSwitchOff)
    EDITED_VALUE(int, levelSensingHold, mHold)
    EDITED_VALUE(int, levelRangeMin, mLevelMin)
    EDITED_VALUE(int, levelRangeMax, mLevelMax)
    EDITED_VALUE(int, rgbColour, mColour)
    EDITED_DRIVER(levelSensingOnDriver, mSwitchOn, LOWEST_THRESHOLD, HIGHEST_THRESHOLD)
    EDITED_DRIVER(levelSensingOffDriver, mSwitchOff, LOWEST_THRESHOLD, HIGHEST_THRESHOLD)
    EDITED_DRIVER(levelSensingHoldDriver, mHold, 0, 250)
    EDITED_DRIVER(levelRangeMinDriver, mLevelMin, LOWEST_LEVEL, HIGHEST_LEVEL)
    EDITED_DRIVER(levelRangeMaxDriver, mLevelMax, LOWEST_LEVEL, HIGHEST_LEVEL)

    /// Of a MIDI string or an IP message. The three values of the latter go to the unit when this is written.
    Q_PROPERTY(QList<int> midi READ midi WRITE setMIDI NOTIFY midiChanged)
    Q_PROPERTY(QString customIPAddress READ customIPAddress WRITE setCustomIPAddress NOTIFY customIPAddressChanged)
    Q_PROPERTY(
        int customIPPortNumber READ customIPPortNumber WRITE setCustomIPPortNumber NOTIFY customIPPortNumberChanged)
    Q_PROPERTY(int customIPSendType READ customIPSendType WRITE setCustomIPSendType NOTIFY customIPSendTypeChanged)
    /// The LED is set with every edit of the press.
    Q_PROPERTY(bool pressSetsLED READ pressSetsLED WRITE setPressSetsLED NOTIFY pressSetsLEDChanged)

    EDITOR_FACT(int, switchIndex, mIndex)
    EDITOR_FACT(int, switchLocation, mLocation)
    EDITOR_FACT(bool, isPress, mRole == sSoftControlPlace::PRESS)
    EDITOR_FACT(bool, isRelease, mRole == sSoftControlPlace::RELEASE)
    EDITOR_FACT(bool, isLED, mRole == sSoftControlPlace::LED)
    EDITOR_FACT(bool, showOnlyPress, Has(PAGING))
    EDITOR_FACT(bool, usesMIDI, Has(MIDI))
    EDITOR_FACT(bool, usesLayer, Has(LAYER))
    EDITOR_FACT(bool, usesScene, Has(SCENE))
    EDITOR_FACT(bool, usesMuteType, Has(MUTE) && !isLED())
    EDITOR_FACT(bool, usesInvertMute, Has(MUTE) && (isLED() || (isPress() && CanSetLED())))
    EDITOR_FACT(bool, usesAudioPlayer, Has(TRACK))
    EDITOR_FACT(bool, usesLevelSensing, Has(SENSING))
    EDITOR_FACT(bool, usesLevelRangeMin, Has(LEVEL) || Has(SOURCE))
    EDITOR_FACT(bool, usesLevelRangeMax, usesLevelRangeMin() && !OnlyLowers())
    EDITOR_FACT(bool, usesMinusInfMin, usesLevelRangeMin())
    EDITOR_FACT(bool, usesPagingZones, Has(PAGING))
    EDITOR_FACT(bool, usesLEDColourChoice, Has(COLOUR))
    /// The colour is that of an output: off or on.
    EDITOR_FACT(bool, usesStaticState, Has(COLOUR) && mModel.IsGPIO())
    EDITOR_FACT(bool, usesIPSetup, Has(IP_MESSAGE))
    EDITOR_FACT(bool, usesPressSetsLED, isPress() && CanSetLED() && !Has(PAGING))
    EDITOR_FACT(int, maxLayer, mModel.mManager.mKeys.mLayers)
    EDITOR_FACT(QString, pagingZonesLabel, PagingZonesLabel(mValues.mPagingZones))
    EDITOR_FACT(QString, sceneLabel, mContext.mPresets.sceneLabelForIndex(mValues.mScene))
    EDITOR_FACT(QString, trackLabel, mContext.mTracks.labelForUniqueIndex(mValues.mTrack))

public:
    // Only the role is known from here on. The model, the place and the offered functions come
    // with the first setFromSoftControlSetting().
    cIPCSoftControlSettingBackend(cPageContext &Context, sSoftControlPlace::eRole Role)
        : cSettingEditor(Context), mRole(Role)
    {
    }

    // Replaces everything that was being edited, including values that weren't written back.
    // PressSetsLED is ignored where the place or model doesn't allow it.
    void setFromSoftControlSetting(const sControllerModel &Model, int Index, int Location, cSoftControlSetting Setting,
                                   bool PressSetsLED);
    // Not const, because ExchangeNumbers() serves both directions and so takes the values as
    // writable.
    cSoftControlSetting ToSetting();

    QList<int> midi() const { return mValues.mBytes; }
    void setMIDI(const QList<int> &Bytes);
    QString customIPAddress() const { return mValues.mAddress; }
    void setCustomIPAddress(const QString &Address) { Hold(mValues.mAddress, Address); }
    int customIPPortNumber() const { return mValues.mPort; }
    void setCustomIPPortNumber(int Port) { Hold(mValues.mPort, Port); }
    int customIPSendType() const { return mValues.mSendType; }
    void setCustomIPSendType(int Type) { Hold(mValues.mSendType, Type); }
    bool pressSetsLED() const { return mPressSetsLED; }
    void setPressSetsLED(bool Sets);

    QString functionLabelForFunctionType(int Code) const override;
    Q_INVOKABLE QObject *createSceneGridSelection() { return ScenePicker(eSceneGrid); }
    Q_INVOKABLE QObject *createTrackGridSelection();
    Q_INVOKABLE QObject *createPagingZonesGridSelection();
    // The grid type is not looked at: an answer that arrives here is taken as the choice of paging
    // zones.
    Q_INVOKABLE void gridItemsChanged(int GridType, const QList<int> &Zones, const QList<bool> &Paged);

signals:
    void midiChanged();
    void customIPAddressChanged();
    void customIPPortNumberChanged();
    void customIPSendTypeChanged();
    void pressSetsLEDChanged();

private:
    // Looked up anew at each call, so a change of mValues.mFunction takes effect at once in Has()
    // and in the facts built on it.
    const sControlFunction &Function() const override { return sControlFunction::OfKey(mValues.mFunction); }
    void TakeDefaults(const sValues &Before) override;
    std::array<sControlFunction::eChannel, 2> Channels() const override;
    QString Problem() const override;

    /// Outputs and level sensing are no LEDs of the key.
    bool CanSetLED() const { return !mModel.IsGPIO() && mModel.mType != nSystemManagerControllers::LEVEL_SENSING_TYPE; }
    bool OnlyLowers() const;
    QList<int> OfferedFunctions() const;
    // A template whose body is in the source file, so it can be instantiated only there.
    void ExchangeNumbers(auto Exchange, cSoftControlSetting &Setting);
    // Keeps and announces a value without writing it back, even when it is equal to the former
    // one. The value then waits in mValues for the next write.
    void Hold(auto &Member, const auto &Value)
    {
        Member = Value;
        Announce();
    }

    // Decides which functions are offered and which facts hold. An LED, for instance, has no mute
    // type but can have its mute inverted.
    const sSoftControlPlace::eRole mRole;
    sControllerModel mModel;
    // Not part of the setting that ToSetting() returns. Whoever stores the press has to ask for it
    // separately.
    bool mPressSetsLED = false;
};
