/*
 * Copies or resets a block's settings in the unit, by turning a mode into objects of TABLE and a
 * place into paths. CreatePicker offers the places and packs the opener's place and the mode into
 * the grid type. That number comes back with the choice, to gridItemChosen when the opener is the
 * target and to gridItemsChosen when it is the source. Both unpack it and end in Copy, while
 * resets need no picker and go straight to Reset.
 */
#include "CopyResetBackend.h"

#include "app/channels/ChannelBackends.h"
#include "app/context/PickerKit.h"

using namespace nBlockTools;

namespace {

constexpr const sBlockTools *BlockOf(int Mode)
{
    return std::ranges::find(TABLE, Mode, [](const sBlockTools &Block) { return Block.mCopy.mMode; });
}

constexpr bool IsMode(int Mode)
{
    // Blocks without a copy mode have -1, which BlockOf would find, so negative modes are ruled
    // out first.
    return Mode >= 0 && BlockOf(Mode) != std::end(TABLE);
}
// Counts up from 0 to the first mode without a block, so a gap in TABLE stops the build.
static_assert(
    [] {
        int Mode = 0;
        while (IsMode(Mode))
            ++Mode;
        return Mode;
    }() == NUMBER_OF_CHANNEL_COPY_MODES,
    "a mode has no block in BlockTools.h");

/// How many values the digits of a grid type have.
constexpr int MODE_VALUES = 32;
// This digit holds the way plus one, with 0 for no way, so ways 0 to 6 fit.
constexpr int WAY_VALUES = 8;

/// The second parameter of a picker's item is its kind of place; ways count on from theirs.
sPlace PlaceOfItem(int Channel, int Kind)
{
    return Kind >= sPlace::WAY ? sPlace::Way(Channel, Kind - sPlace::WAY) : sPlace{sPlace::eKind(Kind), Channel};
}

QVector<sGridSelectionItem> ItemsOfWays(cKnownChannels &Zones, sPlace Own)
{
    QVector<sGridSelectionItem> Items;
    for (const cKnownChannel &Zone : Zones) {
        // Right halves get no items, since PathsOf adds them to their left halves.
        for (int Way = 0; Zone.Exists() && !Zone.IsRight() && Way < Zone.Ways(); ++Way) {
            Items.append({.mText = Zone.NumberedName() + QString(" X%1").arg(Way + 1),
                          .mParam1 = Zone.Number(),
                          .mParam2 = sPlace::WAY + Way,
                          .mSelectable = Own != sPlace::Way(Zone.Number(), Way)});
        }
    }
    return Items;
}

} // namespace

cCopyResetBackend::cCopyResetBackend(cPageContext &Context, sChannelBackends &Channels)
    : mContext(Context), mChannels(Channels)
{
    Context.mShown.copyResetBackend = this;
}

int cCopyResetBackend::GridTypeOf(sPlace Place, int Mode) const
{
    // Inputs count in multiples of twice the number of mixes and zones in the remainder, so a
    // zone's number plus one must stay below that. With 12 mixes, input 2 in mode 1 gives 3 * 24 =
    // 72, then 72 * 8 * 32 + 1 = 18433; way 1 of zone 4 in mode 0 gives (5 * 8 + 2) * 32 = 1344.
    const int Channel = (Place.mChannel + 1) * (Place.mKind == sPlace::INPUT ? 2 * mContext.mUnit.mNumberOfMixes : 1);
    return (Channel * WAY_VALUES + (Place.mKind == sPlace::WAY ? Place.mWay + 1 : 0)) * MODE_VALUES + Mode;
}

std::pair<sPlace, int> cCopyResetBackend::PlaceAndModeOf(int GridType) const
{
    // With 12 mixes, 18433 leads to 72, thus 3 and remainder 0: input 2, and -1 for zone and way.
    const auto [Input, Zone] = std::div(GridType / MODE_VALUES / WAY_VALUES, 2 * mContext.mUnit.mNumberOfMixes);
    return {PlaceOf(Input - 1, Zone - 1, GridType / MODE_VALUES % WAY_VALUES - 1), GridType % MODE_VALUES};
}

QObject *cCopyResetBackend::CreatePicker(eDirection Direction, sPlace Own, int Mode)
{
    if (!IsMode(Mode))
        return nullptr;
    const sBlocks &Offered = BlockOf(Mode)->mObjects.begin()->mNames;
    // Only a block that has names for both inputs and zones is offered across them; otherwise the
    // picker keeps to the opener's side.
    const bool OfBoth = Offered.mOfInput.mPrefix && Offered.mOfZone.mPrefix;
    const bool HasInputs = OfBoth || Own.mKind == sPlace::INPUT;
    const bool HasZones = OfBoth || Own.mKind != sPlace::INPUT;
    // Without an Inputs tab the Zones tab comes first, so the initial tab then counts from ZONE.
    auto *Picker = NewPicker(
        {.mGridType = GridTypeOf(Own, Mode),
         .mSelectionMode = Direction == eFrom ? eChooseOne : eChooseSeveralPairs,
         .mTitle = QObject::tr(BlockOf(Mode)->mCopy.mTitle) +
                   (Direction == eFrom ? tr("Select location to copy from") : tr("Select locations to copy to")),
         .mResultObject = this,
         .mInitialTab = HasInputs ? Own.mKind : Own.mKind - sPlace::ZONE,
         .mTopLevelChoiceParam1 = -1,
         .mTopLevelChoiceParam2 = -1});
    const auto AddPage = [&](const QString &Title, cKnownChannels &Channels, sPlace::eKind Kind) {
        AddChannelPage(*Picker, Channels, {.mTitle = Title, .mBorders = false},
                       [&](const cKnownChannel &Channel, sGridSelectionItem &Item) {
                           Item.mParam2 = Kind;
                           Item.mSelectable = Own != sPlace{Kind, Channel.Number()};
                       });
    };
    if (HasInputs)
        AddPage(tr("Inputs"), mContext.mChannels.mInputs, sPlace::INPUT);
    if (HasZones)
        AddPage(tr("Zones"), mContext.mChannels.mZones, sPlace::ZONE);
    const QVector<sGridSelectionItem> Ways = ItemsOfWays(mContext.mChannels.mZones, Own);
    if ((Offered.mOfWay.mPrefix || Own.mKind == sPlace::WAY) && !Ways.isEmpty()) {
        Picker->AddPage(
            {.mTitle = tr("XOver Ways"), .mColumns = 8, .mItemWidth = 110, .mItemHeight = 30, .mElideLabels = true},
            Ways);
    }
    return Picker;
}

void cCopyResetBackend::gridItemChosen(int GridType, int Channel, int Kind)
{
    const auto [Own, Mode] = PlaceAndModeOf(GridType);
    Copy(PlaceOfItem(Channel, Kind), {Own}, Mode);
}

void cCopyResetBackend::gridItemsChosen(int GridType, const QList<int> &ChannelsAndKinds)
{
    std::vector<sPlace> Targets;
    // The numbers come in pairs; an odd one at the end is ignored.
    for (int i = 0; i + 1 < ChannelsAndKinds.size(); i += 2)
        Targets.push_back(PlaceOfItem(ChannelsAndKinds[i], ChannelsAndKinds[i + 1]));
    const auto [Own, Mode] = PlaceAndModeOf(GridType);
    Copy(Own, Targets, Mode);
}

void cCopyResetBackend::Copy(sPlace Source, const std::vector<sPlace> &Targets, int Mode)
{
    if (!IsMode(Mode))
        return;
    for (const sUnitObject &Object : BlockOf(Mode)->mObjects) {
        const std::vector<std::string> From = PathsOf(mContext, Object.mType, Source);
        if (From.empty())
            return;
        std::vector<std::string> To;
        for (const sPlace Target : Targets)
            std::ranges::copy(PathsOf(mContext, Object.mType, Target), std::back_inserter(To));
        // A target pair has put both its halves into To, and each gets the settings of the one
        // source path.
        mCopier.Copy(From.front(), To);
    }
    // PEQ2 is another mode, so this goes only one level deep.
    if (Mode == CHANNEL_COPY_GEQ)
        Copy(Source, Targets, CHANNEL_COPY_PEQ2);
}

bool cCopyResetBackend::IsParametric(sPlace Place) const
{
    cZoneChannelBackend *Zone = mChannels.mZones.itemAt(Place.mChannel);
    // A way beyond those that the crossover has now is judged by its zone's equaliser.
    if (Zone && Place.mKind == sPlace::WAY && Place.mWay >= 0 && Place.mWay < Zone->numberOfXOvers())
        return !Zone->crossover()->Way(Place.mWay).mEqualiser.unitTypeIsGEQ();
    return Zone && !Zone->geqFormBackend()->unitTypeIsGEQ();
}

void cCopyResetBackend::Reset(sPlace Place, int Mode)
{
    if (Mode == CHANNEL_COPY_GEQ && IsParametric(Place))
        Mode = CHANNEL_COPY_PEQ2;
    if (!IsMode(Mode))
        return;
    for (const sUnitObject &Object : BlockOf(Mode)->mObjects)
        mCopier.Reset(PathsOf(mContext, Object.mType, Place));
}
