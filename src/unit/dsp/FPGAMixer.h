#pragma once

#include "unit/board/FDSPDriver.h"

/// Which bus a mix takes a zone's signal from.
enum eMixMixSendSourceIndex : ULONG { MIX_MIX_SEND_SOURCE = 3 };

/// The matrix: for every mix one coefficient for each input, zone and expander return. What lies beyond the unit's size
/// is not written.
class cFPGAMixer {
public:
    static constexpr UBYTE NUMBER_OF_RETURNS = 12;

    cFPGAMixer(cFDSPDriver &FDSPDriver, UBYTE NumberOfInputs, UBYTE NumberOfMixes)
        : mFDSPDriver(FDSPDriver), mNumberOfInputs(NumberOfInputs), mNumberOfMixes(NumberOfMixes)
    {
    }

    void SetInputMixCoefficient(UBYTE Input, UBYTE Mix, ULONG Coefficient);
    void SetMixMixCoefficient(UBYTE SendingZone, UBYTE Mix, ULONG Coefficient, eMixMixSendSourceIndex Source);
    void SetExpanderMixCoefficient(UBYTE Return, UBYTE Mix, ULONG Coefficient);

private:
    void Write(UBYTE Mix, int Offset, ULONG Word);

    cFDSPDriver &mFDSPDriver;
    const UBYTE mNumberOfInputs;
    const UBYTE mNumberOfMixes;
};
