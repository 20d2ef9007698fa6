#pragma once

#include "Mixer.h"

#include "model/protocol/SourceSelector.h"
#include "unit/objects/UnitFollower.h"

#include <optional>

/// The source selector of one zone. Selecting an input or a control group fades its gain in the mixer up and those of
/// the other sources out; selecting a preset recalls it. Recalls never change the selector.
///
/// It tells the mixer by messages of its own, not by links: those would be made anew only some time after a change of
/// the list, and meanwhile lead to the gains of other sources.
class cSourceSelectorController : public cUnitObject, public cUnitFollower {
public:
    cSourceSelectorController(UBYTE Zone, cNonVolatileStorageManager &Storage,
                              const cMixerConfigurationBase &Configuration, const cMixer &Mixer, tList &Followers);
    ~cSourceSelectorController() override;

    /// For the unit's own code: selects, and tells everybody. A source that is not in the list is ignored.
    void SetSourceAndInform(UBYTE Source);

    void ReportTo(cMIDIReports &Reports) { mMIDI = &Reports; }

    UBYTE Zone() const { return mZone; }
    int NumberOfSources() const;
    UBYTE CurrentSource() const { return mSettings.mCurrent; }
    std::string NameOf(int Source) const;
    UBYTE ColourOf(int Source) const { return mSettings.mColours[Source]; }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;
    void LoadDefaultsAndInform() override;
    /// Takes inputs out of the list that are no channel of their own any more.
    void NewMixerConfiguration(const cMixerConfigurationBase &) override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    static constexpr int MOST_SOURCES = nSourceSelector::MOST_SOURCES;
    using tSources = nSourceSelector::sSource[MOST_SOURCES];

    struct sName {
        char mText[nSourceSelector::NAME_LENGTH + 1] = {};

        static void Fields(auto &Name, auto &Fields) { Fields.Text(Name.mText); }
    };

    /// What stored memory and the status record hold.
    struct sSettings {
        tSources mSources;
        GAIN mOnLevels[MOST_SOURCES] = {};
        UWORD mOnFadeTime = 0;
        UWORD mOffFadeTime = 0;
        UBYTE mCurrent = 0;
        sName mNames[MOST_SOURCES];
        UBYTE mColours[MOST_SOURCES] = {};

        static sSettings Defaults();
        /// Those behind it move up; when it was the current one, the first becomes that.
        void Remove(int Source);

        static void Fields(auto &Record, auto &Fields)
        {
            Fields.Field(Record.mSources, Record.mOnLevels, Record.mOnFadeTime, Record.mOffFadeTime, Record.mCurrent,
                         Record.mNames, Record.mColours);
        }
    };

    /// A gain in the mixer that a source stands for.
    struct sMixerGain {
        UWORD mParameter;
        GAIN mGain;
    };

    /// Makes a parameter's value the data of the next message; false for one that has none.
    bool Pack(UWORD Parameter);
    void Inform(UWORD Parameter);
    /// An on level, a name, a colour or a fade time; false when the message is too short for it.
    bool SetSetting(const cZuNetMessage &Message);
    void SetSources(const cZuNetMessage &Message);
    /// Lets the current source be heard in place of one that has left the list, and that nothing would turn off.
    void Replace(const nSourceSelector::sSource &Gone);
    /// Takes all settings but for the sources that this unit does not have, and tells them.
    void SetSettings(const sSettings &Settings);
    bool IsUnavailable(const nSourceSelector::sSource &Source) const;
    /// Where a source is in the list, preferably where it was.
    std::optional<int> Find(const nSourceSelector::sSource &Source, int FormerPlace) const;
    void MoveFadesFrom(const tSources &Former);

    void SetSource(UBYTE Source);
    void SceneRecalled(UWORD Scene);
    std::optional<sMixerGain> MixerGainOf(const nSourceSelector::sSource &Source) const;
    GAIN PresentLevel(int Source) const;
    void FadeTo(int Source, GAIN Level, UWORD Time);
    void TellMixer(const nSourceSelector::sSource &Source, GAIN Level);
    void SendLevel(int Source, GAIN Level);

    const UBYTE mZone;
    const cMixerConfigurationBase &mConfiguration;
    const cMixer &mMixer;
    cMIDIReports *mMIDI = nullptr;
    cStoredBlock mBlock;
    sSettings &mSettings;
    /// Of the sources whose gain is on its way.
    std::array<std::optional<sGainXFade>, MOST_SOURCES> mFades;
    /// 0 while nothing fades.
    int mTicksUntilStep = 0;
};
