/*
 * Lets the user choose which channel keys a gate or compressor, and names that choice. The source
 * is one parameter with two values, first the kind of channel and then its number; the text, the
 * highlights in the picker and the self-keyed test all derive from it. A choice comes back through
 * gridItemChosen, which writes the parameter.
 */
#include "KeyedDynamics.h"

#include "app/context/PickerKit.h"
#include "base/Trace.h"

namespace {
constexpr int SIDE_CHAIN_GRID = 2;
constexpr char SELF_KEYED[] = QT_TRANSLATE_NOOP("cKeyedDynamics", "Self Keyed");
} // namespace

cKeyedDynamics::cKeyedDynamics(cPageContext &Context, sPlace Place, const sKind &Kind)
    : cBlockBackend(Context, Kind.mBlock, Place), mName(Kind.mName), mSourceHub(Context, Kind.mSource, Place),
      mKeyMeter(Context, mHub, Kind.mKeyMeters), mReductionMeter(Context, mHub, Kind.mReductionMeters)
{
    // The text depends on the source and also on the name and stereo status of the channel it
    // points to, so either change announces it. mSource is ready here because its hub is declared
    // before it.
    connect(mSource, &cParamHubDriver::valueChanged, this, &cKeyedDynamics::sideChainSourceStringChanged);
    connect(&Context.mChannels, &cChannelDirectory::AnyChannelChangedNameOrStereoStatus, this,
            &cKeyedDynamics::sideChainSourceStringChanged);
}

QString cKeyedDynamics::sideChainSourceString() const
{
    const QList<int> Source = mSource->value();
    // Without both values the indices below would run past the end of the list.
    if (Source.size() < nSideChain::SOURCE.mCount)
        return {};
    // Comes before the lookup, or the block's own channel would appear under its name.
    if (IsSelfKeyed())
        return tr(SELF_KEYED);
    // Kinds beyond ZONE are not looked up in the directory; they end in the trace below, like a
    // channel that doesn't exist.
    if (Source[0] <= sPlace::ZONE) {
        if (const cKnownChannel &Key = mContext.mChannels.Of({sPlace::eKind(Source[0]), Source[1]}); Key.Exists())
            return Key.NumberedName();
    }
    // A block that has gone keeps its last source, which may have gone with it.
    if (mHub.IsThere()) {
        ERR_TRACE("%s %d: %s for SideChainSelectDriver received bad data: Channel Type %d, Channel Number %d",
                  mPlace.mKind == sPlace::INPUT ? "INPUT" : "ZONE", mPlace.mChannel, qPrintable(mName), Source[0],
                  Source[1]);
    }
    return {};
}

QObject *cKeyedDynamics::createSideChainSelectGrid()
{
    // The first parameter of the top choice is the channel and the second the kind, in the order
    // in which gridItemChosen takes them. The initial tab follows the order of the pages added
    // below, 0 for inputs and 1 for zones; value(0) copes with a source that is still empty.
    auto *Picker = NewPicker({.mGridType = SIDE_CHAIN_GRID,
                              .mTitle = tr("Side Chain Source for %1 %2 %3")
                                            .arg(mPlace.mKind == sPlace::INPUT ? tr("Input") : tr("Zone"))
                                            .arg(mPlace.mChannel + 1)
                                            .arg(mName),
                              .mResultObject = this,
                              .mInitialTab = mSource->value().value(0) == sPlace::INPUT ? 0 : 1,
                              .mTopLevelChoice = tr(SELF_KEYED),
                              .mTopLevelChoiceActive = IsSelfKeyed(),
                              .mTopLevelChoiceParam1 = mPlace.mChannel,
                              .mTopLevelChoiceParam2 = mPlace.mKind});
    const auto AddPage = [&](const QString &Title, cKnownChannels &Channels, int Kind) {
        AddChannelPage(*Picker, Channels, {.mTitle = Title, .mBorders = false},
                       [&](const cKnownChannel &Channel, sGridSelectionItem &Item) {
                           Item.mParam2 = Kind;
                           // A block keyed by its own channel marks that channel here as well as
                           // the top choice.
                           Item.mHighlighted = IsKeyedFrom(Kind, Channel.Number());
                       });
    };
    AddPage(tr("Inputs"), mContext.mChannels.mInputs, sPlace::INPUT);
    AddPage(tr("Zones"), mContext.mChannels.mZones, sPlace::ZONE);
    return Picker;
}

void cKeyedDynamics::gridItemChosen(int, int Channel, int Kind)
{
    // The parameter wants the kind first, the reverse of the order of the arguments.
    mSource->setValue({Kind, Channel});
}
