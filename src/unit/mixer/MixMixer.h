/*
 * Declares the matrix that sends zones to other zones and to their own crossover ways. It
 * overrides the hooks of cSendMatrix wherever it matters that a sender is itself a mix, such as
 * for stereo pairs, for the number of senders in a record and for what a sender that is no zone
 * contributes.
 */
#pragma once

#include "SendMatrix.h"

#include "unit/dsp/FPGAMixer.h"
#include "unit/objects/StoredBlock.h"

/// "Mix Mixer": feeds zones into other zones, and each zone into the ways of its crossover.
class cMixMixer : public cSendMatrix {
public:
    cMixMixer(cNonVolatileStorageManager &Storage, cFPGAMixer &FPGAMixer, const cMixerConfigurationBase &Configuration,
              const cMultiPriorityDucker &Ducker, const sRecall &Recall);
    ~cMixMixer() override;

    void ZoneStereoChanged(UBYTE Pair);

    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;
    bool IsSenderPairStereo(int Pair) const override { return mConfiguration.IsZonePairStereo(Pair); }
    void WriteCoefficient(UBYTE Sender, UBYTE Mix, ULONG Coefficient) override;
    sRecalled RecalledOf(int Sender, int Mix) const override;
    bool IsSenderHeard(int Sender) const override { return mRecall.mHeardZones[Sender]; }
    // Senders and mixes are the same set, so a record with fewer mixes has as many fewer senders.
    int SendersToSet(int Mixes) const override { return Mixes; }
    GAIN SendGain(int Sender, int Mix, bool Settled) const override;
    GAIN GainBehindZones(int Sender, int Mix) const override;
    void MatrixGainChanged(int Sender, int Mix, GAIN Gain) override;

private:
    // Mixes from this number on are not zones and may carry crossover ways.
    bool IsZone(int Mix) const { return Mix < mConfiguration.GetNumberOfZones(); }

    cFPGAMixer &mFPGAMixer;
    cStoredBlock mBlock;
};
