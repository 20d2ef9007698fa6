#pragma once

#include "VelBoxTest.h"

#include <cmath>

/// A unit, heard at the words of its DSP and fed through its meter memory. Gains are in dB.
class cSoundTest : public cVelBoxTest {
protected:
    static constexpr double OFF = -1000;
    /// The DSP's gains come in tenths of a dB.
    static auto Is(double dB) { return testing::DoubleNear(dB, 0.11); }
    static UWORD Word(double dB) { return dB == OFF ? 0 : UWORD(0x8000 + dB * 256); }

    explicit cSoundTest(nZemUnitType::eZemUnitType Model = nZemUnitType::ZEM_16_MOBBET) { Start(Model); }

    ULONG DSP(eFPGAProcessors Processor, int Address) { return mDSPWords[{Processor, ULONG(Address)}]; }
    double GainAt(eFPGAProcessors Processor, int Address, double Unity = 0x10000000)
    {
        const SLONG Factor = SLONG(DSP(Processor, Address) & ~0xFu);
        return Factor == 0 ? OFF : 20 * std::log10(std::abs(Factor / Unity));
    }
    static int BaseOfMix(int Mix) { return Mix / 8 * 2048 + Mix % 8 * 256; }
    double InputInto(int Input, int Mix) { return GainAt(PROCESSOR_MIXER, BaseOfMix(Mix) + Input, 0x8000000); }
    double ZoneInto(int Zone, int Mix) { return InputInto(64 + Zone, Mix); }
    double OutputOf(int Mix) { return GainAt(PROCESSOR_MIX, BaseOfMix(Mix) + 213); }

    /// What all level meters of a channel read.
    void SetLevel(eMeterWord First, int Channel, double dB)
    {
        for (int Set = 0; Set < 7; ++Set)
            mUnit->GetAudioCore().GetMeteringDriver().GetMeterData()[std::size_t(First + 64 * Set + Channel)] =
                ULONG(0x1FFFFF * std::pow(10, dB / 20));
    }

    /// An input at 0 dB, switched into a zone.
    void Route(int Input, int Zone, double dB)
    {
        Send("Mixer", UWORD(0x7000 + Input), Word(0));
        Send("Mixer", UWORD(0x5000 + 64 * Input + Zone), true);
        Send("Mixer", UWORD(0x2000 + 64 * Input + Zone), Word(dB));
    }

    template <class tChange>
    void Reconfigure(const tChange &Change)
    {
        cMixerConfiguration Configuration(mUnit->GetAudioCore().GetMixerConfiguration());
        Change(Configuration);
        Configure(Configuration);
    }

    void SendBytes(const std::string &Name, UWORD Method, const std::vector<int> &Bytes)
    {
        cZuNetMessage Message(UWORD(Bytes.size()));
        std::ranges::copy(Bytes, Message.mData.get());
        Send(Name, Method, Message);
    }

    /// What another program shows of a parameter: it subscribes with the first call.
    std::vector<int> Shown(const std::string &Name, UWORD Parameter)
    {
        const UWORD Method = mShown.try_emplace({Name, Parameter}, UWORD(0x1000 + mShown.size())).first->second;
        Link({.mSourceParam = Parameter,
              .mDestParam = Method,
              .mSourcePath = Name,
              .mDestinationPath = "Other",
              .mSync = true});
        const auto Values = mOther.Received(Method);
        return Values.empty() ? std::vector<int>() : Values.back();
    }

    cRecordingObject mOther{"Other"};
    std::map<std::pair<std::string, UWORD>, UWORD> mShown;
};
