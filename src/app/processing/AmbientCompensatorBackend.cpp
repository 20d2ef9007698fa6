/*
 * Serves the page of a zone's ambient noise compensator, above all the choice of the point where
 * the room is metered. That point is two parameters, a meter type and a channel index, and the
 * type alone decides whether the index counts inputs or zones. The page's lists work with rows,
 * which two tables translate to types and back.
 */
#include "AmbientCompensatorBackend.h"

#include "app/context/PickerKit.h"
#include "base/FormatText.h"

using nAmbientCompensator::OF_ZONE;

namespace {

using tPoints = std::array<int, 3>;
// The rows are those of inputPointModel and zonePointModel, so a change of order there needs the
// same here.
constexpr tPoints INPUT_POINTS{eMeterInputPostTrim, eMeterInputPostPEQ, eMeterInputPostDelay};
constexpr tPoints ZONE_POINTS{eMeterZonePostPEQ, eMeterZonePostFader, eMeterZonePostLimiter};

// The last row stands for whatever is unknown.
int TypeAt(const tPoints &Points, int Row)
{
    // Rows 0 to 2 give their own type. Row 3 gives the last one, and so does -1, which becomes a
    // huge number as size_t.
    return Points[std::min(std::size_t(Row), Points.size() - 1)];
}

int RowOf(const tPoints &Points, int Type)
{
    // The search stops before the last entry, so a type that is not found gives the last row: an
    // input's type in ZONE_POINTS gives 2, eMeterZonePostFader gives 1.
    return int(std::find(Points.begin(), Points.end() - 1, Type) - Points.begin());
}

} // namespace

cAmbientCompensatorBackend::cAmbientCompensatorBackend(cPageContext &Context, sPlace Place)
    : cHubBackend(FormatText("SM Ambient Comp Hub %d", Place.mChannel + 1), Context.Path(OF_ZONE.Name(Place)),
                  OF_ZONE.mParameters),
      mContext(Context)
{
    for (const cParamHubDriver *Driver : {ambientPointTypeDriver, ambientPointIndexDriver})
        connect(Driver, &cParamHubDriver::valueChanged, this, &cAmbientCompensatorBackend::pointChanged);
    // The name of the point can change while its type and index stay the same.
    for (const auto Signal :
         {&cChannelDirectory::AnyChannelChangedNameOrStereoStatus, &cChannelDirectory::ZonesChanged})
        connect(&Context.mChannels, Signal, this, &cAmbientCompensatorBackend::pointChanged);
}

QString cAmbientCompensatorBackend::pointChannelName() const
{
    cKnownChannels &Channels = HearsZone() ? mContext.mChannels.mZones : mContext.mChannels.mInputs;
    const cKnownChannel &Channel = Channels[ambientPointIndexDriver->value()];
    return Channel.Exists() ? Channel.NumberedName() + Channel.Half() : tr("Unassigned");
}

int cAmbientCompensatorBackend::inputPointModelToMeter(int Row)
{
    return TypeAt(INPUT_POINTS, Row);
}

int cAmbientCompensatorBackend::meterToInputPointModel(int Type)
{
    return RowOf(INPUT_POINTS, Type);
}

int cAmbientCompensatorBackend::zonePointModelToMeter(int Row)
{
    return TypeAt(ZONE_POINTS, Row);
}

int cAmbientCompensatorBackend::meterToZonePointModel(int Type)
{
    return RowOf(ZONE_POINTS, Type);
}

QObject *cAmbientCompensatorBackend::createAmbientPointGridSelection()
{
    auto *Picker = NewPicker({.mTitle = tr("Select channel for Ambient Level Metering Point"),
                              .mResultObject = this,
                              .mInitialTab = HearsZone()});
    // Inputs become page 0 and zones page 1, which is what mInitialTab counts on.
    for (const bool Zones : {false, true}) {
        AddChannelPage(*Picker, Zones ? mContext.mChannels.mZones : mContext.mChannels.mInputs,
                       {.mTitle = Zones ? tr("Zones") : tr("Inputs"), .mBothHalves = true},
                       [&](const cKnownChannel &Channel, sGridSelectionItem &Item) {
                           Item.mParam1 = Zones;
                           Item.mParam2 = Channel.Number();
                           // An input and a zone can have the same number, so the kind must match,
                           // too.
                           Item.mHighlighted = Zones == HearsZone() && Item.mParam2 == ambientPointIndexDriver->value();
                       });
    }
    return Picker;
}

void cAmbientCompensatorBackend::gridItemChosen(int, int IsZone, int Channel)
{
    // A choice of the same kind keeps the type: with eMeterZonePostLimiter, another zone is
    // metered there as well. Going over to an input sets eMeterInputPostTrim, the first of its
    // kind.
    if ((IsZone != 0) != HearsZone())
        ambientPointTypeDriver->setValue((IsZone ? ZONE_POINTS : INPUT_POINTS).front());
    ambientPointIndexDriver->setValue(Channel);
}
