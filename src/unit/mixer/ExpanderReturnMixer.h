/*
 * Declares the send matrix whose senders are the echo canceller's returns, with the hooks that
 * cSendMatrix calls for coefficients, recall filters and status records.
 */
#pragma once

#include "SendMatrix.h"

#include "unit/dsp/FPGAMixer.h"
#include "unit/objects/StoredBlock.h"

/// "Expander Return Mixer": feeds the returns of the echo canceller into zones.
class cExpanderReturnMixer : public cSendMatrix {
public:
    cExpanderReturnMixer(cNonVolatileStorageManager &Storage, cFPGAMixer &FPGAMixer,
                         const cMixerConfigurationBase &Configuration, const cMultiPriorityDucker &Ducker,
                         const sRecall &Recall);
    ~cExpanderReturnMixer() override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;
    // Every return is a mono sender, so setting one never takes its neighbour along.
    bool IsSenderPairStereo(int) const override { return false; }
    void WriteCoefficient(UBYTE Sender, UBYTE Mix, ULONG Coefficient) override;
    sRecalled RecalledOf(int Sender, int Mix) const override;

private:
    cFPGAMixer &mFPGAMixer;
    cStoredBlock mBlock;
};
