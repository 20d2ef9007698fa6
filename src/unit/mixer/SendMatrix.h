#pragma once

#include "model/mixer/MixerConfiguration.h"
#include "model/scenes/UnitSceneSafesOrRecallFilter.h"
#include "unit/dsp/GainXFade.h"
#include "unit/objects/UnitObject.h"

#include <array>
#include <span>

class cMultiPriorityDucker;

/// What one sender gives to one mix, as stored memory keeps it.
struct sSend {
    sGainXFade mGain;
    bool mMute = false;
    bool mOn = false;
    /// The control groups that act on it, as bits.
    ULONG mGroups = 0;

    /// In the status record, where only sends of inputs have groups.
    template <class tSend, class tFields>
    static void Fields(tSend &Send, tFields &Fields, bool WithGroups)
    {
        constexpr UBYTE MUTE = 1, ON = 2;

        UBYTE Flags = UBYTE((Send.mMute ? MUTE : 0) | (Send.mOn ? ON : 0));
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
    static constexpr int MOST_MIXES = 64;

    /// One column anew; the ducker asks for it.
    void CalculateZoneXpointGains(UBYTE Zone);
    void ZoneStereoChanged(UBYTE Pair);
    virtual void MixerConfigurationChanged();
    /// The flags live as long as the unit.
    void SetRecallFilters(const cUnitSceneSafesOrRecallFilter *SafeFlags) { mSafeFlags = SafeFlags; }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;

protected:
    /// Crosspoint (s, m) has the parameters base + 64 s + m.
    enum eFamily { eGain, eFadeTime, eMute, eOn, NUMBER_OF_FAMILIES };
    struct sLayout {
        std::array<UWORD, NUMBER_OF_FAMILIES> mBases;
        /// Parameters of one family.
        UWORD mFamilySize;
    };
    /// What a recall leaves alone.
    struct sSafe {
        bool mGain, mOn, mMute, mGroups;
    };

    cSendMatrix(const std::string &Name, UWORD NumberOfParameters, const sLayout &Layout, UBYTE NumberOfSenders,
                const cMixerConfigurationBase &Configuration, const cMultiPriorityDucker &Ducker);
    /// In order of the senders. Before anything else.
    void SetSends(sSend *Sends);

    sSend &SendAt(int Sender, int Mix) { return mSends[Sender * NumberOfMixes() + Mix]; }
    const sSend &SendAt(int Sender, int Mix) const { return mSends[Sender * NumberOfMixes() + Mix]; }
    int NumberOfSenders() const { return mNumberOfSenders; }
    int NumberOfMixes() const { return mConfiguration.GetNumberOfMixes(); }

    virtual bool IsSenderPairStereo(int Pair) const = 0;
    virtual void WriteCoefficient(UBYTE Sender, UBYTE Mix, ULONG Coefficient) = 0;
    virtual sSafe SafeFlagsOf(int Sender, int Mix) const = 0;
    /// What the ducker knows the sender as.
    virtual UBYTE DuckerInput(UBYTE Sender) const;
    /// The send's own gain into a zone: off when it is muted or not on.
    virtual GAIN SendGain(int Sender, int Mix);
    /// Into a mix that is no zone.
    virtual GAIN GainBehindZones(int /*Sender*/, int /*Mix*/) { return GAIN_OFF; }
    virtual void MatrixGainChanged(int /*Sender*/, int /*Mix*/, GAIN /*Gain*/) { }

    void CalculateSend(int Sender, int Mix);
    void CalculateSender(int Sender);
    void CalculateAll();
    /// The right member of a pair takes what the left one has.
    void CopyStereoSender(int Pair);
    void CopyStereoMix(int Pair);

    /// Lets a status record set a crosspoint; its stereo partners follow.
    void SetSend(int Sender, int Mix, const sSend &Wanted, bool Recall);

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
    const cUnitSceneSafesOrRecallFilter *mSafeFlags = nullptr;
    /// Some gain is on its way.
    bool mFading = false;

private:
    struct sPlace {
        eFamily mFamily;
        int mSender;
        int mMix;
    };

    bool Find(UWORD Parameter, sPlace &Place) const;
    UWORD ParameterOf(eFamily Family, int Sender, int Mix) const;

    const sLayout mLayout;
    const UBYTE mNumberOfSenders;
    const cMultiPriorityDucker &mDucker;
    sSend *mSends = nullptr;
    /// As last written to the matrix.
    std::vector<GAIN> mWritten;
    int mTicksUntilStep = sGainXFade::TICKS_PER_STEP;
};
