/*
 * Connects the parameters of an equaliser's bands to the editors and to the response graph. A
 * change in a band's driver becomes Changed, which the equaliser passes on as BandChanged with the
 * band's index; the graph then reads the band anew through the getters. Edits go the other way,
 * through the setters into the same drivers.
 */
#include "PEQBandDriverInterface.h"

using namespace nPEQ;

namespace {

/// In the order in which pages offer them.
constexpr UBYTE TYPES[] = {PEQ_BELL,          PEQ_BELL_CONSTANT_Q, PEQ_LFSHELF, PEQ_HFSHELF,
                           PEQ_LPASS_BUTT_12, PEQ_HPASS_BUTT_12,   PEQ_NOTCH};

} // namespace

cPEQBandDrivers::cPEQBandDrivers(cParamHub &Hub, int Band) : mHub(Hub), mBand(Band)
{
    // The limits are parameters of their own and are handed on to the drivers that they limit.
    connect(Hub.Driver(nParametricEQ::FREQUENCY_RANGE[Band]), &cParamHubRangeDriver::rangeChanged, frequencyDriver,
            &cParamHubContinuousDriver::setRange);
    connect(Hub.Driver(nParametricEQ::WIDTH_RANGE[Band]), &cParamHubRangeDriver::rangeChanged, widthDriver,
            &cParamHubContinuousDriver::setRange);
    connect(bandTypeDriver, &cParamHubDriver::valueChanged, this, &cPEQBandDrivers::peqTypeValueChanged);
    // The graph asks for the limits of the frequency but not for those of the width, so only the
    // former count as a change of the band.
    connect(frequencyDriver, &cParamHubContinuousDriver::rangeChanged, this, &cPEQBandDrivers::Changed);
    for (const cParamHubDriver *Driver : std::initializer_list<const cParamHubDriver *>{
             bandTypeDriver, frequencyDriver, widthDriver, gainDriver, bypassDriver})
        connect(Driver, &cParamHubDriver::valueChanged, this, &cPEQBandDrivers::Changed);
}

int cPEQBandDrivers::peqTypeValue() const
{
    // A low shelf gives 2, its index in TYPES. A type that isn't offered gives -1, which
    // setPEQTypeValue ignores, so writing that value back leaves the type alone.
    const auto Type = std::ranges::find(TYPES, bandTypeDriver->value());
    return Type == std::end(TYPES) ? -1 : int(Type - TYPES);
}

void cPEQBandDrivers::setPEQTypeValue(int Value)
{
    if (Value >= 0 && Value < int(std::size(TYPES)))
        bandTypeDriver->setValue(TYPES[Value]);
}

void cPEQBandDrivers::CopyFrom(const cPEQBandDrivers &Other)
{
    bandTypeDriver->setValue(Other.bandTypeDriver->value());
    // Network values are copied as they are, without a detour through the values that editors
    // show.
    frequencyDriver->setNetworkValue(Other.frequencyDriver->networkValue());
    widthDriver->setNetworkValue(Other.widthDriver->networkValue());
    gainDriver->setNetworkValue(Other.gainDriver->networkValue());
}

cPEQBandDriverInterface::cPEQBandDriverInterface(cPageContext &Context, sPlace Place, const sBlocks &Blocks)
    : mHub(Context, Blocks[Place], Place)
{
    for (uint Band = 0; Band < nParametricEQ::BANDS; ++Band) {
        mBands[Band] = std::make_unique<cPEQBandDrivers>(mHub, Band);
        // Band is captured by value, so each connection keeps its own index after the loop has
        // moved on.
        connect(mBands[Band].get(), &cPEQBandDrivers::Changed, this, [=, this] { emit BandChanged(Band); });
    }
    connect(bypassDriver, &cParamHubDriver::valueChanged, this,
            [this] { emit FullyBypassedChanged(IsFullyBypassed()); });
}

void cPEQBandDriverInterface::CopyFrom(const cPEQBandDriverInterface &Other)
{
    // The bypass of the whole equaliser is copied, unlike those of its bands.
    SetFullyBypassed(Other.IsFullyBypassed());
    for (uint Band = 0; Band < nParametricEQ::BANDS; ++Band)
        mBands[Band]->CopyFrom(*Other.mBands[Band]);
}

QList<QObject *> cPEQBandDriverInterface::bands() const
{
    // The pointers are borrowed: mBands keeps the objects, which are made once in the constructor.
    QList<QObject *> Bands;
    for (const auto &Band : mBands)
        Bands.append(Band.get());
    return Bands;
}
