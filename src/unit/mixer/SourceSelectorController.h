#pragma once

#include "Mixer.h"

#include "model/protocol/SourceSelector.h"
#include "unit/objects/UnitFollower.h"

#include <optional>

/// The source selector of one zone. Selecting an input or a control group fades its gain in the mixer up and those of
/// the other sources out; selecting a preset recalls it. Recalls never change the list, and what it shows as current is
/// a source that plays, or none.
class cSourceSelectorController : public cUnitObject, public cUnitFollower {
public:
    cSourceSelectorController(UBYTE Zone, cNonVolatileStorageManager &Storage,
                              const cMixerConfigurationBase &Configuration, cMixer &Mixer, sUnitFollowers &Followers);
    ~cSourceSelectorController() override;

    /// For the unit's own code: selects, and tells everybody. A source that is not in the list is ignored.
    void SetSourceAndInform(UBYTE Source);

    void ReportTo(cMIDIReports &Reports) { mMIDI = &Reports; }
    /// Tells the levels of its sources, and finds the current one anew, when the mixer's have changed.
    void LevelsChanged();
    /// It hears later of which scene.
    void RecallBegins();

    UBYTE Zone() const { return mZone; }
    int NumberOfSources() const;
    /// NO_SOURCE when none of them plays.
    UBYTE CurrentSource() const { return mPlaying; }
    std::string NameOf(int Source) const;
    UBYTE ColourOf(int Source) const { return mSettings.mColours[Source]; }
    /// What selecting the source recalls.
    std::optional<UWORD> PresetOf(int Source) const;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void LoadDefaultsAndInform() override;
    /// A pair that this zone plays becomes two sources: otherwise nothing would turn the right half off.
    void InputStereoChanged(UBYTE Pair) override;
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
        /// Those behind it move up.
        void Remove(int Source);

        static void Fields(auto &Record, auto &Fields)
        {
            Fields.Field(Record.mSources, Record.mOnLevels, Record.mOnFadeTime, Record.mOffFadeTime, Record.mCurrent,
                         Record.mNames, Record.mColours);
        }
    };

    /// Makes a parameter's value the data of the next message; false for one that has none.
    bool Pack(UWORD Parameter);
    void Inform(UWORD Parameter);
    /// An on level, a name, a colour or a fade time; false when the message is too short for it.
    bool SetSetting(const cZuNetMessage &Message);
    void SetSources(const cZuNetMessage &Message);
    /// In an edited list they stay with their sources; that of a new one is 0 dB. Pages send them once more, which then
    /// changes no sound.
    void MoveOnLevels(const sSettings &Former);
    /// Finds the source that has been current in an edited list. When it is gone, another one is heard in its place.
    void KeepCurrentSource(const sSettings &Former);
    void Replace(int Source);
    /// Takes out the sources that this unit does not have.
    void RemoveUnavailable();
    void InformSettings();
    /// The current source, whatever has changed it.
    void ReportToMIDI();
    bool IsUnavailable(const nSourceSelector::sSource &Source) const;
    bool IsPreset(int Source) const;
    bool Plays(int Source) const;
    UBYTE FindPlaying() const;
    /// Where a source is in the list, preferably where it was.
    std::optional<int> Find(const nSourceSelector::sSource &Source, int FormerPlace) const;

    void SetSource(UBYTE Source);
    void SceneRecalled(UWORD Scene);
    /// Whether the source stands for a gain in the mixer.
    bool IsInMixer(const nSourceSelector::sSource &Source) const;
    GAIN LevelOf(const nSourceSelector::sSource &Source) const;
    void FadeTo(const nSourceSelector::sSource &Source, GAIN Level, UWORD Ticks);

    const UBYTE mZone;
    const cMixerConfigurationBase &mConfiguration;
    cMixer &mMixer;
    cMIDIReports *mMIDI = nullptr;
    cStoredBlock mBlock;
    sSettings &mSettings;
    /// As last told.
    GAIN mLevels[MOST_SOURCES] = {};
    /// What is shown as current: the chosen source, or what plays in its stead.
    UBYTE mPlaying = nSourceSelector::NO_SOURCE;
    /// Whether the recall of which the selector is about to hear changes what the zone plays.
    bool mIsRecalled = false;
};
