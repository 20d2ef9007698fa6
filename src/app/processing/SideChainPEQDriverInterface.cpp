/*
 * Presents the parameters of a side chain's filter as two bands, and reports changes in them by
 * band number. Band 0 switches between high-pass and band-pass, and the choice is made anew on
 * each access, so nothing has to be kept in step.
 */
#include "SideChainPEQDriverInterface.h"

cSideChainPEQDriverInterface::cSideChainPEQDriverInterface(cParamHub &Hub, const nSideChain::sFilter &Filter)
    : mHub(Hub), mFilter(Filter)
{
    const auto Belong = [this](uint Band, std::initializer_list<const cParamHubDriver *> Drivers) {
        for (const cParamHubDriver *Driver : Drivers)
            connect(Driver, &cParamHubDriver::valueChanged, this, [=, this] { emit BandChanged(Band); });
    };
    // Switching the band-pass exchanges the frequency and type of band 0, so its driver counts as
    // one of that band's.
    Belong(0, {hpfFreqDriver, highPassBandTypeDriver, bandPassFreqDriver, bandPassEnableDriver});
    Belong(1, {lpfFreqDriver, lowPassBandTypeDriver});
    connect(bypassDriver, &cParamHubDriver::valueChanged, this,
            [this] { emit FullyBypassedChanged(IsFullyBypassed()); });
}

// Reading, limits and writing all come through here, so a frequency set during band-pass leaves
// the high-pass one as it was.
cParamHubCCDriver &cSideChainPEQDriverInterface::Frequency(uint Band) const
{
    return *(Band != 0 ? lpfFreqDriver : bandPassEnableDriver->value() ? bandPassFreqDriver : hpfFreqDriver);
}

UBYTE cSideChainPEQDriverInterface::GetType(uint Band) const
{
    if (Band == 0 && bandPassEnableDriver->value())
        return nPEQ::PEQ_BELL;
    return UBYTE(TypeDriver(Band).value());
}

void cSideChainPEQDriverInterface::SetBandType(uint Band, UBYTE Type)
{
    if (!bandPassEnableDriver->value())
        TypeDriver(Band).setValue(Type);
}
