#pragma once

#include "SendMatrix.h"

#include "unit/dsp/FPGAMixer.h"
#include "unit/dsp/FPGAMixProc.h"
#include "unit/objects/StoredBlock.h"

/// "Mixer": levels, mutes and group assignments of inputs, zones and control groups, and the sends of the inputs into
/// the zones. It combines them into the total gains that pages show, and writes the matrix and the outputs of the
/// mixes.
class cMixer : public cSendMatrix {
public:
    using enum nStrip::eStripKind;
    static constexpr int NUMBER_OF_GROUPS = nMixer::GROUPS;

    cMixer(cNonVolatileStorageManager &Storage, cFPGAMixer &FPGAMixer, cFPGAMixProc &MixProc,
           const cMixerConfigurationBase &Configuration, const cMultiPriorityDucker &Ducker, const sRecall &Recall);
    ~cMixer() override;

    void InputStereoChanged(UBYTE Pair);
    void ZoneStereoChanged(UBYTE Pair);
    void MixerConfigurationChanged();
    /// Pulls the mix's fader down, unless it follows the left half of its pair.
    void SilenceMix(int Mix);
    /// Nothing is heard of the mix, whatever its settings say, until the outputs open again.
    void CloseOutput(int Mix);
    /// As soon as the links that wait now are made.
    void OpenOutputs();

    GAIN GetLevel(eStripKind Kind, int Strip) const { return mStrips[Kind][Strip].mGain.mTarget; }
    /// The gain in force, also while a fade is on its way to the level.
    GAIN GetGain(eStripKind Kind, int Strip) const { return mStrips[Kind][Strip].mGain.mCurrent; }
    bool IsMuted(eStripKind Kind, int Strip) const { return mStrips[Kind][Strip].mMute; }
    /// What is in force of an input or a zone with its groups, off when any of them is muted.
    GAIN TotalOf(eStripKind Kind, int Strip) const { return mTotals[Kind][Strip].Get(); }
    bool IsRight(eStripKind Kind, int Strip) const;
    /// For the unit's own code: they set a strip that is not the right one of a pair, and tell everybody.
    void SetLevel(eStripKind Kind, int Strip, GAIN Level);
    void SetMute(eStripKind Kind, int Strip, bool Mute);
    /// Called on the tick after levels of sends or groups may have changed, or after somebody asks to be told of them.
    void WhenLevelsChange(std::function<void()> Tell) { mTellOfLevels = std::move(Tell); }
    void TellOfLevels() { mLevelsChanged = true; }
    bool IsSendMuted(int Sender, int Mix) const override;
    /// As FadeSend.
    void FadeGroup(int Group, GAIN Level, UWORD Ticks);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;
    bool IsSenderPairStereo(int Pair) const override { return mConfiguration.IsInputPairStereo(Pair); }
    void WriteCoefficient(UBYTE Sender, UBYTE Mix, ULONG Coefficient) override;
    sRecalled RecalledOf(int Sender, int Mix) const override;
    bool IsSenderHeard(int Sender) const override;
    UBYTE DuckerInput(UBYTE Sender) const override { return Sender; }
    GAIN SendGain(int Sender, int Mix, bool Settled) const override;
    void InformSend(int Sender, int Mix) override;
    void InformGroups(int Sender, int Mix) override;
    void CalculateSend(int Sender, int Mix) override;
    void CalculateAll() override;
    bool StepFades() override;

private:
    /// An input, a zone or a group, as stored memory keeps it.
    struct sStrip {
        sGainXFade mGain;
        bool mMute = false;
        UBYTE mBalance = nMixer::ZONE_BALANCE[0].mDefault;
        /// The control groups that act on it, as bits.
        ULONG mGroups = 0;

        bool operator==(const sStrip &) const = default;
    };

    /// What a strip has.
    enum eStripValue { eFader, eLevel, eFadeTime, eMute, eBalance, ePolarity, eTotal, eGroupAssign };
    /// The numbers of one value of all strips, by [strip][group]; only group assignments have more than one column.
    struct sNumbers : sGrid<sRecordParameter> {
        template <class tParameter>
        constexpr sNumbers(const sIndexed<tParameter> &Row) : sGrid{{Row.mFirst.mId}, Row.mCount, 1}
        {
        }
        constexpr sNumbers(const sGrid<sFlagParameter> &Grid) : sGrid{{Grid.mFirst.mId}, Grid.mRows, Grid.mColumns} { }
    };
    struct sStripParameters {
        eStripKind mKind;
        eStripValue mValue;
        sNumbers mNumbers;
    };
    static const sStripParameters STRIP_PARAMETERS[];
    /// What a parameter stands for.
    struct sAddress {
        eStripKind mKind;
        eStripValue mValue;
        int mStrip;
        int mGroup;
    };
    struct sRecalledOfStrip {
        bool mGain = true, mMute = true, mBalance = true, mGroups = true;
    };

    /// A strip in the status record.
    template <class tStrip, class tFields>
    static void StripFields(tStrip &Strip, eStripKind Kind, tFields &Fields)
    {
        Fields.Field(Strip.mGain.mTarget);
        Fields.Field(Strip.mGain.mFadeTime);
        Fields.Field(Strip.mMute);
        if (Kind == eZone)
            Fields.Field(Strip.mBalance);
        if (Kind != eGroup)
            Fields.Field(Strip.mGroups);
    }

    static std::optional<sAddress> FindStrip(UWORD Parameter);
    static UWORD ParameterOf(eStripKind Kind, eStripValue Value, int Strip, int Group = 0);

    int NumberOf(eStripKind Kind) const;
    bool IsLeft(eStripKind Kind, int Strip) const;
    /// As those of the sends.
    void StripPairChanged(eStripKind Kind, int Pair);
    void InformStrip(eStripKind Kind, int Strip);
    void SetStripValue(const sAddress &Address, UWORD Value);
    void ReportChanges(eStripKind Kind, int Strip, const sStrip &Before);
    void SetStrip(eStripKind Kind, int Strip, const sStrip &Wanted, bool Recall);
    sRecalledOfStrip RecalledOfStrip(eStripKind Kind, int Strip) const;
    /// Makes the groups, a byte for each, the data of the next message.
    void PackGroups(ULONG Groups);

    GAIN StripTotal(eStripKind Kind, int Strip, bool Settled = false) const;
    int GroupsGain(ULONG Groups, bool Settled = false) const;
    GAIN SendTotal(int Sender, int Mix, bool Settled = false) const;
    void CalculateStrip(eStripKind Kind, int Strip);
    void CalculateGroupMembers(int Group);
    void WriteOutput(int Mix);

    cFPGAMixer &mFPGAMixer;
    cFPGAMixProc &mMixProc;
    cStoredBlock mBlock;
    sStrip *mStrips[NUMBER_OF_STRIP_KINDS];
    bool mPolarity[MOST_MIXES] = {};
    /// The faders and totals as they were last informed.
    cGainInForce mFaders[nMixer::MOST_INPUTS];
    cGainInForce mTotals[NUMBER_OF_STRIP_KINDS][MOST_MIXES];
    std::vector<GAIN> mSendTotals;
    /// The coefficients as last written to the outputs.
    std::optional<ULONG> mOutputs[MOST_MIXES];
    bool mIsOutputClosed[MOST_MIXES] = {};
    /// As of the last change of the configuration.
    int mNumberOfZones;
    std::function<void()> mTellOfLevels;
    bool mLevelsChanged = false;
};
