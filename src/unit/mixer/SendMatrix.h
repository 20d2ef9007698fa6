#pragma once

#include "MIDIReports.h"

#include "model/mixer/MixerConfiguration.h"
#include "model/protocol/Mixer.h"
#include "unit/dsp/GainXFade.h"
#include "unit/objects/Recall.h"
#include "unit/objects/UnitObject.h"

#include <algorithm>

class cMultiPriorityDucker;
class cStoredBlock;

/// What one sender gives to one mix, as stored memory keeps it.
struct sSend {
    sGainXFade mGain;
    bool mMute = false;
    bool mOn = false;
    /// Paging has unmuted it. Whatever outlasts the announcement (a scene, a backup, a restart) has it muted.
    bool mPaged = false;
    /// The control groups that act on it, as bits.
    ULONG mGroups = 0;

    /// In the status record, where only sends of inputs have groups.
    template <class tSend, class tFields>
    static void Fields(tSend &Send, tFields &Fields, bool WithGroups)
    {
        constexpr UBYTE MUTE = 1, ON = 2;

        UBYTE Flags = UBYTE((Send.mMute || Send.mPaged ? MUTE : 0) | (Send.mOn ? ON : 0));
        Fields.Field(Send.mGain.mTarget, Send.mGain.mFadeTime, Flags);
        if constexpr (!std::is_const_v<tSend>) {
            Send.mMute = Flags & MUTE;
            Send.mOn = Flags & ON;
        }
        if (WithGroups)
            Fields.Field(Send.mGroups);
    }
};

/// Senders of one kind (inputs, zones, expander returns) into every mix. Each crosspoint has a gain, a fade time, a
/// mute and an on switch; of a stereo pair the left member speaks for both. What results is written to the matrix only
/// when it changes.
class cSendMatrix : public cUnitObject {
public:
    static constexpr int MOST_MIXES = nMixer::MOST_MIXES;

    /// Calculates all sends into a zone anew, when its ducking has changed.
    void CalculateZoneXpointGains(UBYTE Zone);
    void ZoneStereoChanged(UBYTE Pair);
    /// Other zones or ways, when their pairs are done.
    void MixerConfigurationChanged() { CalculateAll(); }

    /// From now on MIDI hears of levels and mutes that change.
    void ReportTo(cMIDIReports &Reports, eStripKind Senders);

    /// For the unit's own code: they set a crosspoint, or the stereo pairs that it is in, and tell everybody. One that
    /// the unit does not have is ignored, and reads as off.
    void SetSendGain(int Sender, int Mix, GAIN Gain);
    void SetSendMute(int Sender, int Mix, bool Mute);
    /// For source selectors: sets a crosspoint, too, but its sound gets there within the time, and MIDI hears of it.
    void FadeSend(int Sender, int Mix, GAIN Gain, UWORD Ticks);
    sSend GetSend(int Sender, int Mix) const { return Exists(Sender, Mix) ? SendAt(Sender, Mix) : sSend(); }
    /// By itself, or by its control groups.
    virtual bool IsSendMuted(int Sender, int Mix) const { return GetSend(Sender, Mix).mMute; }
    /// What the matrix has for a crosspoint.
    GAIN MatrixGain(int Sender, int Mix) const;
    /// Whether one of the senders has anything for the mix.
    bool Feeds(int Mix, const sRecall::tChannels &Senders = ~sRecall::tChannels()) const;
    /// Only writes to the matrix: the crosspoint keeps its settings, and MatrixGain its answer.
    void SetMatrixGain(UBYTE Sender, UBYTE Mix, GAIN Gain);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;

protected:
    /// What a recall changes. A fade time goes with its gain.
    struct sRecalled {
        bool mGain = true, mOn = true, mMute = true, mGroups = true;
    };

    cSendMatrix(const sObject &Object, const sSendParameters &Parameters, UBYTE NumberOfSenders,
                const cMixerConfigurationBase &Configuration, const cMultiPriorityDucker &Ducker,
                const sRecall &Recall);
    /// Gives the matrix its memory, sender by sender. Call this or LoadSends before anything else.
    void SetSends(sSend *Sends);
    /// Takes the sends from a block that has nothing else, and writes them to the matrix.
    void LoadSends(cStoredBlock &Block);

    sSend &SendAt(int Sender, int Mix) { return mSends[Sender * NumberOfMixes() + Mix]; }
    const sSend &SendAt(int Sender, int Mix) const { return mSends[Sender * NumberOfMixes() + Mix]; }
    int NumberOfSenders() const { return mNumberOfSenders; }
    int NumberOfMixes() const { return mConfiguration.GetNumberOfMixes(); }

    virtual bool IsSenderPairStereo(int Pair) const = 0;
    virtual void WriteCoefficient(UBYTE Sender, UBYTE Mix, ULONG Coefficient) = 0;
    virtual sRecalled RecalledOf(int Sender, int Mix) const = 0;
    /// Whether what the sender plays was heard when the recall began.
    virtual bool IsSenderHeard(int /*Sender*/) const { return true; }
    /// What the ducker knows the sender as.
    virtual UBYTE DuckerInput(UBYTE Sender) const;
    /// The send's own gain into a zone: off when it is muted or not on.
    virtual GAIN SendGain(int Sender, int Mix, bool Settled) const;
    /// The gain into a mix that is no zone.
    virtual GAIN GainBehindZones(int /*Sender*/, int /*Mix*/) const { return GAIN_OFF; }
    virtual void MatrixGainChanged(int /*Sender*/, int /*Mix*/, GAIN /*Gain*/) { }
    /// Tells everybody all settings of a crosspoint.
    virtual void InformSend(int Sender, int Mix);

    virtual void CalculateSend(int Sender, int Mix);
    void CalculateSender(int Sender);
    virtual void CalculateAll();
    /// False when no fader was on its way.
    virtual bool StepFades();
    /// The right member of a pair takes what the left one has, and keeps it when the pair ends. It tells that both
    /// times: meanwhile it is silent.
    void SenderPairChanged(int Pair);
    void MixPairChanged(int Pair);

    /// Until the crosspoint is muted again.
    void MarkAsPaged(int Sender, int Mix);

    /// Those that a status record sets, when it sets so many mixes.
    virtual int SendersToSet(int /*Mixes*/) const { return NumberOfSenders(); }
    virtual void InformGroups(int /*Sender*/, int /*Mix*/) { }
    /// Lets a status record set all crosspoints: Read is called for each that it has, sender by sender. A recall leaves
    /// alone what the record does not have, and mixes that are no zones now. Otherwise the former are as new. Nothing
    /// sounds before all are set: what is silent before and after is silent in between.
    void SetSends(int Senders, int Mixes, bool Recall, const std::function<sSend()> &Read);

    /// Calls the function for the crosspoint and its stereo partners.
    template <class tFunction>
    void ForPartners(int Sender, int Mix, const tFunction &Function)
    {
        const int Senders = Sender % 2 == 0 && IsSenderPairStereo(Sender / 2) ? 2 : 1;
        const int Mixes = mConfiguration.IsZoneStereoLeft(Mix) ? 2 : 1;
        for (int s = Sender; s < std::min(Sender + Senders, NumberOfSenders()); ++s) {
            for (int m = Mix; m < std::min(Mix + Mixes, NumberOfMixes()); ++m)
                Function(s, m);
        }
    }
    /// The left member speaks for both; messages for the other one change nothing.
    bool IsPartner(int Sender, int Mix) const
    {
        return (Sender % 2 == 1 && IsSenderPairStereo(Sender / 2)) || mConfiguration.IsZoneStereoRight(Mix);
    }

    const cMixerConfigurationBase &mConfiguration;
    const sRecall &mRecall;
    cMIDIReports *mMIDI = nullptr;
    /// Whether any fader is on its way.
    bool mFading = false;

private:
    enum eFamily { eGain, eFadeTime, eMute, eOn };
    /// What a parameter stands for.
    struct sAddress {
        eFamily mFamily;
        int mSender;
        int mMix;
    };

    std::optional<sAddress> Find(UWORD Parameter) const;
    bool Exists(int Sender, int Mix) const { return Sender < NumberOfSenders() && Mix < NumberOfMixes(); }
    /// The crosspoint that speaks for this one.
    sGridCell LeftOf(int Sender, int Mix) const;
    /// The crosspoint's gain for the matrix.
    GAIN GainInto(int Sender, int Mix, bool Settled) const;
    /// Sets a crosspoint and its stereo partners to a value as it travels.
    void Edit(const sAddress &Address, UWORD Word);
    void ReportChanges(int Sender, int Mix, const sSend &Before);
    /// The stereo partners follow.
    void SetSend(int Sender, int Mix, const sSend &Wanted);
    void SendPairChanged(bool Stereo, sGridCell Left, sGridCell Right);

    const sSendParameters mParameters;
    const UBYTE mNumberOfSenders;
    const cMultiPriorityDucker &mDucker;
    eStripKind mKindOfSenders = eStripKind::eInput;
    sSend *mSends = nullptr;
    /// As written to the matrix.
    std::vector<cGainInForce> mGains;
    int mTicksUntilStep = sGainXFade::TICKS_PER_STEP;
};
