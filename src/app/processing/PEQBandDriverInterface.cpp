#include "PEQBandDriverInterface.h"

#include "app/context/ConnectedUnit.h"
#include "app/hub/UnitCommands.h"
#include "base/FormatText.h"
#include "model/protocol/ParametricEQ.h"

using namespace nPEQ;

namespace {

constexpr UWORD NUMBER_OF_PARAMETERS = 62;

/// In the order in which pages offer them.
constexpr UBYTE TYPES[] = {PEQ_BELL,          PEQ_BELL_CONSTANT_Q, PEQ_LFSHELF, PEQ_HFSHELF,
                           PEQ_LPASS_BUTT_12, PEQ_HPASS_BUTT_12,   PEQ_NOTCH};

using sPlace = cPEQBandDriverInterface::sPlace;

std::string HubName(const sPlace &Place)
{
    const std::string Location = Place.mXOverWay >= 0 ? FormatText("ZN SEC XO %02d", Place.mXOverWay + 1)
                                 : Place.mLocation == cPEQBandDriverInterface::PEQ_LOCATION_INPUT ? "IP"
                                 : Place.mLocation == cPEQBandDriverInterface::PEQ_LOCATION_ZONE  ? "ZN"
                                                                                                  : "ZN SEC";
    return FormatText("SM PEQ HUB %s %02d", Location.c_str(), Place.mChannel + 1);
}

/// The object that the pages edit.
std::string IntermediateName(const sPlace &Place)
{
    const int Channel = Place.mChannel + 1;
    if (Place.mXOverWay >= 0)
        return FormatText("Second Parametric EQ,, XOver %02d Way %02d - Intermediate", Channel, Place.mXOverWay + 1);
    switch (Place.mLocation) {
    case cPEQBandDriverInterface::PEQ_LOCATION_INPUT:
        return FormatText("Parametric EQ, Input Channel %02d - Intermediate", Channel);
    case cPEQBandDriverInterface::PEQ_LOCATION_ZONE:
        return FormatText("Parametric EQ, Zone Channel %02d - Intermediate", Channel);
    default:
        return FormatText("Second Parametric EQ, Zone Channel %02d - Intermediate", Channel);
    }
}

/// The equaliser itself.
std::string ObjectName(const sPlace &Place)
{
    const int Channel = Place.mChannel + 1;
    if (Place.mXOverWay >= 0)
        return FormatText("GEQ-PEQ, XOver Zone %02d Way %02d - %02d", Channel, Place.mXOverWay + 1, Place.mXOverWays);
    switch (Place.mLocation) {
    case cPEQBandDriverInterface::PEQ_LOCATION_INPUT:
        return FormatText("Parametric EQ, Input Channel %02d", Channel);
    case cPEQBandDriverInterface::PEQ_LOCATION_ZONE:
        return FormatText("Parametric EQ, Zone %02d", Channel);
    default:
        return FormatText("GEQ-PEQ, Zone %02d", Channel);
    }
}

} // namespace

cPEQBandDrivers::cPEQBandDrivers(cParamHub &Hub, uint Band) : mHub(Hub), mBand(Band)
{
    connect(Hub.RangeDriverForParam(UWORD(0x102E + Band)), &cParamHubRangeDriver::rangeChanged, frequencyDriver,
            &cParamHubContinuousDriver::setRange);
    connect(Hub.RangeDriverForParam(UWORD(0x1036 + Band)), &cParamHubRangeDriver::rangeChanged, widthDriver,
            &cParamHubContinuousDriver::setRange);
    connect(bandTypeDriver, &cParamHubDriver::valueChanged, this, &cPEQBandDrivers::peqTypeValueChanged);
    connect(frequencyDriver, &cParamHubContinuousDriver::rangeChanged, this, &cPEQBandDrivers::Changed);
    for (const cParamHubDriver *Driver : std::initializer_list<const cParamHubDriver *>{
             bandTypeDriver, frequencyDriver, widthDriver, gainDriver, bypassDriver})
        connect(Driver, &cParamHubDriver::valueChanged, this, &cPEQBandDrivers::Changed);
}

int cPEQBandDrivers::peqTypeValue() const
{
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
    frequencyDriver->setNetworkValue(Other.frequencyDriver->networkValue());
    widthDriver->setNetworkValue(Other.widthDriver->networkValue());
    gainDriver->setNetworkValue(Other.gainDriver->networkValue());
}

cPEQBandDriverInterface::cPEQBandDriverInterface(const sConnectedUnit &Unit, cUnitCommands &Commands,
                                                 const sPlace &Place)
    : mHub(HubName(Place), {}, NUMBER_OF_PARAMETERS), mUnit(Unit), mCommands(Commands), mPlace(Place)
{
    for (uint Band = 0; Band < NUMBER_OF_BANDS; ++Band) {
        mBands[Band] = std::make_unique<cPEQBandDrivers>(mHub, Band);
        connect(mBands[Band].get(), &cPEQBandDrivers::Changed, this, [=, this] { emit BandChanged(Band); });
    }
    connect(&mHub, &cParamHub::firstMessageReceivedSignal, this, &cPEQBandDriverInterface::Linked);
    connect(bypassDriver, &cParamHubDriver::valueChanged, this,
            [this] { emit FullyBypassedChanged(IsFullyBypassed()); });
}

void cPEQBandDriverInterface::CreateAssignments()
{
    mHub.Retarget(mUnit.ConnectedUnitPath(IntermediateName(mPlace)), true);
}

void cPEQBandDriverInterface::CopyFrom(const cPEQBandDriverInterface &Other)
{
    bypassDriver->setValue(Other.bypassDriver->value());
    for (uint Band = 0; Band < NUMBER_OF_BANDS; ++Band)
        mBands[Band]->CopyFrom(*Other.mBands[Band]);
}

void cPEQBandDriverInterface::reset()
{
    mCommands.Send(mUnit.ConnectedUnitPath(ObjectName(mPlace)), M_ALL_COPY_DEFAULT_TO_CURRENT_STORE);
}

QList<QObject *> cPEQBandDriverInterface::bands() const
{
    QList<QObject *> Bands;
    for (const auto &Band : mBands)
        Bands.append(Band.get());
    return Bands;
}
