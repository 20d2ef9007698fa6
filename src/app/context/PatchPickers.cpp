/*
 * Builds the grids in which users choose a source or the outputs that a source feeds, and the
 * warning for a change of the patch. Both pickers add a page for each family they offer. An item
 * carries its type in mParam1 and its number in mParam2, from which the status functions work out
 * how it looks. The update functions run these again for an item in view, so that new and
 * refreshed items look alike. AssignedElsewhere serves both the output items and the warning.
 */
#include "PatchPickers.h"

#include "PatchLabels.h"

namespace {

using enum eAudioSourceType;

QString Unavailable(const QString &Point)
{
    return QObject::tr("%1: Unavailable").arg(Point);
}

// The picker is the receiver, so Qt ends the connection when the picker goes.
void FollowHardware(const cPageContext &Context, cGridSelectionTabsBackend &Picker)
{
    QObject::connect(&Context.mChannelStatus, &cChannelStatusBackend::combinedStatusChanged, &Picker,
                     &cGridSelectionTabsBackend::updateGridItems);
}

// Passes on only what depends on the status. Selection and highlight are left alone, so a refresh
// does not undo what the user has chosen.
void Show(cGridSelectionBackendItem &Backend, const sGridSelectionItem &Item)
{
    Backend.setText(Item.mText);
    Backend.setDimmedText(Item.mDimmedText);
    Backend.setHoveredInfo(Item.mHoveredInfo);
}

// Reads the source back from the item's two numbers, which therefore have to be set before. The
// text stays as it is.
sGridSelectionItem WithSourceStatus(const cPageContext &Context, sGridSelectionItem Item)
{
    const sAudioSource Source{eAudioSourceType(Item.mParam1), UWORD(Item.mParam2)};
    Item.mDimmedText = !Context.mChannelStatus.AudioSourcePresent(Source);
    Item.mHoveredInfo = Item.mDimmedText ? Unavailable(LabelForAudioSource(Source, Context.mConfiguration.Get())) : "";
    return Item;
}

/// Step is 2 for a page of pairs.
sGridSelectionPage PageOfSources(const sPatchFamily<eAudioSourceType> &Family, int Count, int Step)
{
    // A page of pairs has half the columns at double width, so it stays as wide: 16 columns of 37
    // become 8 of 74. At least one column is left, also for a family with few sources or none.
    const auto Page = [&](int Columns, int Width, int Height) {
        return sGridSelectionPage{.mTitle = Family.mTitle,
                                  .mColumns = std::max(Columns / Step, 1),
                                  .mItemWidth = Width * Step,
                                  .mItemHeight = Height,
                                  .mElideLabels = true};
    };
    switch (Family.mType) {
    case eLocalInput:
        // Makes two rows: 32 inputs take 16 columns, and their 16 pairs take 8.
        return Page(Count / 2, 50, 30);
    case ePlayback:
        return Page(4, 50, 30);
    case eSignalGenerator:
        return Page(4, 90, 30);
    default:
        return Page(16, 37, 25);
    }
}

sGridSelectionItem WithOutputStatus(cPageContext &Context, sGridSelectionItem Item, const sAudioSource &Source)
{
    const sPatchPoint Point{cChannelMapperBase::ePatchType(Item.mParam1), Item.mParam2};
    const QString Assigned = AssignedElsewhere(Context, Source, Point);
    // The text is made anew from the index, so the star comes and goes with the assignment: index
    // 3 is "4" or "4*".
    Item.mText = QString::number(Point.mIndex + 1) + (Assigned.isEmpty() ? "" : "*");
    Item.mDimmedText = !Context.mChannelStatus.OutputChannelPresent(Point.mType, Point.mIndex);
    QStringList Lines;
    if (Item.mDimmedText)
        Lines.append(Unavailable(LabelForPatch(Point.mType, Point.mIndex)));
    if (!Assigned.isEmpty())
        Lines.append(Assigned);
    Item.mHoveredInfo = Lines.join('\n');
    return Item;
}

/// The first few lines, and how many more there are.
QString FirstFew(const QStringList &Lines)
{
    // Of five lines it gives three and "(... 2 more)". The break in front sets the list below its
    // heading.
    constexpr int FEW = 3;
    const QString More = Lines.size() > FEW ? QObject::tr("\n(... %1 more)").arg(Lines.size() - FEW) : "";
    return '\n' + Lines.mid(0, FEW).join('\n') + More;
}

} // namespace

// Empty when the point already has this source, or when the mapper says that its current source is
// not there. Otherwise a change would take the point from another source, and the text names both.
QString AssignedElsewhere(cPageContext &Context, const sAudioSource &Source, sPatchPoint Point)
{
    const sAudioSource Current = Context.mChannelMapper.SourceOf(Point);
    if (Current == Source || !Context.mChannelMapper.IsThere(Current))
        return {};
    return QObject::tr("%1 currently assigned to %2")
        .arg(LabelForPatch(Point.mType, Point.mIndex), LabelForAudioSource(Current, Context.mConfiguration.Get()));
}

cGridSelectionTabsBackend *NewSourcePicker(cPageContext &Context, sGridSelectionTabs Settings,
                                           const sSourcePicker &Offer)
{
    Settings.mTopLevelChoice = SourceString({}, false);
    Settings.mTopLevelChoiceActive = Offer.mCurrent.mSourceType == eNoSource;
    Settings.mTopLevelChoiceParam1 = int(eNoSource);
    auto *Picker = NewPicker(Settings);
    // Counts only the pages that are added: a family passed over below must not shift the tab to
    // open.
    int Tab = 0;
    for (const auto &Family : Context.mChannelMapper.InputFamilies()) {
        const bool Generator = Family.mType == eSignalGenerator;
        if (Offer.mOnlySockets && (Generator || Family.mType == ePlayback))
            continue;
        // Generators are offered one by one even to a pair, in line with SourceString.
        const int Step = Offer.mPair && !Generator ? 2 : 1;
        const int Count = Context.mChannelMapper.ShownSources(Family.mType);
        QVector<sGridSelectionItem> Items;
        // A last source without a partner is left out of a page of pairs: of five sources, only
        // the pairs that start at 0 and 2 are offered.
        for (int Number = 0; Number + Step <= Count; Number += Step) {
            const sAudioSource Source{Family.mType, UWORD(Number)};
            // An item of a pair stands for its first source, so the highlight appears only if the
            // current source is the first of an offered pair.
            Items.append(WithSourceStatus(
                Context, {.mText = Generator ? SourceString(Source, false) : NumberText(Number, Offer.mPair),
                          .mParam1 = int(Family.mType),
                          .mParam2 = Number,
                          .mHighlighted = Source == Offer.mCurrent}));
        }
        Picker->AddPage(PageOfSources(Family, Count, Step), Items);
        if (Family.mType == Offer.mCurrent.mSourceType)
            Picker->SetInitialTab(Tab);
        ++Tab;
    }
    FollowHardware(Context, *Picker);
    return Picker;
}

void UpdateSourceItem(const cPageContext &Context, QObject *Item)
{
    // The cast gives null for null and for any other kind of object, which are then ignored.
    if (auto *Backend = qobject_cast<cGridSelectionBackendItem *>(Item))
        Show(*Backend, WithSourceStatus(Context, Backend->Get()));
}

cGridSelectionTabsBackend *NewOutputPicker(cPageContext &Context, sGridSelectionTabs Settings,
                                           const sAudioSource &Source)
{
    const cChannelMapperManager &Mapper = Context.mChannelMapper;
    // Kept in a variable, because the iterators compared and subtracted below have to come from
    // the same list.
    const auto Families = Mapper.OutputFamilies();
    const bool One = Settings.mSelectionMode == eChooseOne;
    Settings.mTitle += QObject::tr("\n(*: currently assigned elsewhere)");
    // Indices count from 0, so -1 can't be mistaken for an output's.
    Settings.mTopLevelChoiceParam1 = Settings.mTopLevelChoiceParam2 = -1;
    Settings.mMayNeedConfirm = true;
    if (One) {
        // Finds the first family with a point that this source feeds. Its place is also its tab,
        // since every family gets a page here. If there is none, "Unassigned" is active and the
        // first tab opens.
        const auto Fed = std::ranges::find_if(
            Families, [&](const auto &Family) { return !Mapper.PointsFedBy(Source, {Family.mType}).empty(); });
        Settings.mTopLevelChoice = QObject::tr("Unassigned");
        Settings.mTopLevelChoiceActive = Fed == Families.end();
        Settings.mInitialTab = Fed == Families.end() ? 0 : int(Fed - Families.begin());
    }
    auto *Picker = NewPicker(Settings);
    for (const auto &[Type, Title] : Families) {
        QVector<sGridSelectionItem> Items;
        for (int Index = 0; Index < Mapper.ShownPoints(Type); ++Index) {
            // What the source feeds now is highlighted when one output is chosen, and selected
            // when several can be.
            const bool Fed = Mapper.SourceOf({Type, Index}) == Source;
            Items.append(WithOutputStatus(
                Context, {.mParam1 = int(Type), .mParam2 = Index, .mSelected = Fed && !One, .mHighlighted = Fed && One},
                Source));
        }
        Picker->AddPage(PageOfPoints(Title, Items.size()), Items);
    }
    FollowHardware(Context, *Picker);
    // Stars and hover texts depend on what feeds each output, so changes of the patch have to
    // refresh the items as well as changes of the hardware.
    QObject::connect(&Mapper, &cChannelMapperManager::combinedChanged, Picker,
                     &cGridSelectionTabsBackend::updateGridItems);
    return Picker;
}

void UpdateOutputItem(cPageContext &Context, QObject *Item, const sAudioSource &Source)
{
    if (auto *Backend = qobject_cast<cGridSelectionBackendItem *>(Item))
        Show(*Backend, WithOutputStatus(Context, Backend->Get(), Source));
}

// Empty when no point loses another source and all are present, so there is nothing to ask. A
// point can count in both lists, and then both doubts are told, assignments first.
QString PatchWarning(cPageContext &Context, const sAudioSource &Source, const std::vector<sPatchPoint> &Points,
                     eGridSelectionMode Mode)
{
    QStringList Assigned;
    // Within this method the list hides the function of the same name.
    QStringList Unavailable;
    for (const sPatchPoint Point : Points) {
        if (const QString Text = AssignedElsewhere(Context, Source, Point); !Text.isEmpty())
            Assigned.append(Text);
        if (!Context.mChannelStatus.OutputChannelPresent(Point.mType, Point.mIndex))
            Unavailable.append(LabelForPatch(Point.mType, Point.mIndex));
    }
    const bool One = Mode == eChooseOne;
    QStringList Doubts;
    // A choice of one names its assignment in full; of several, FirstFew keeps the dialog short.
    if (!Assigned.isEmpty())
        Doubts.append(One ? QObject::tr("This will remove existing assignment!\n%1\n").arg(Assigned.first())
                          : QObject::tr("This will remove existing assignments!\n%1\n").arg(FirstFew(Assigned)));
    if (!Unavailable.isEmpty())
        Doubts.append((One ? QObject::tr("Channel unavailable:\n%1\n") : QObject::tr("Channels unavailable:\n%1\n"))
                          .arg(FirstFew(Unavailable)));
    return Doubts.isEmpty()
               ? QString()
               : '\n' + QObject::tr("WARNING!") + "\n\n" + Doubts.join('\n') + QObject::tr("\n\nApply changes anyway?");
}
