/*
 * Lists the sockets that a zone and its crossover ways feed, and lets the user change them with a
 * picker. Each lookup asks the channel mapper anew, with the output turned into an audio source by
 * Source(). The picker carries the output number as its grid type, and hands it back to the
 * methods at the end, which show an item, word a warning and carry out the choice.
 */
#include "ZoneOutputs.h"

#include "app/context/PatchLabels.h"
#include "app/context/PatchPickers.h"

using enum cChannelMapperBase::ePatchType;

namespace {

// Params holds type and index in turn: item 1 is read from entries 2 and 3. Entries beyond the end
// of the list read as 0.
sPatchPoint PointAt(const QList<int> &Params, int Item)
{
    return {cChannelMapperBase::ePatchType(Params.value(2 * Item)), Params.value(2 * Item + 1)};
}

} // namespace

sAudioSource cZoneOutputs::Source(int Output) const
{
    return sZoneOutput{mZone.Number(), Output}.Source();
}

QStringList cZoneOutputs::Labels(int Output) const
{
    QStringList Texts;
    // Only these types are labelled; the polarity and missing lists below ask for points of any
    // type.
    for (const auto [Type, Index] : mContext.mChannelMapper.PointsFedBy(
             Source(Output), {eLocalOutput, eiMX6Input, eTetherOutput, eIOPortOutput, eExpansionModuleInput}))
        Texts.append(LabelForPatch(Type, Index));
    return Texts;
}

QStringList cZoneOutputs::Names() const
{
    return ZoneOutputNames(mZone.Ways());
}

QStringList cZoneOutputs::Targets() const
{
    constexpr int NAMED = 2;
    QStringList Texts;
    // Ways() is included, since output 0 is the whole zone: no crossover gives one entry, three
    // ways give four.
    for (int Output = 0; Output <= mZone.Ways(); ++Output) {
        const QStringList All = Labels(Output);
        // With three sockets the text is the first two and "... (3 Total)"; with two there is no
        // total.
        const QString Total = All.size() > NAMED ? tr("... (%1 Total)").arg(All.size()) : "";
        Texts.append(All.isEmpty() ? QObject::tr("Unassigned") : All.mid(0, NAMED).join(", ") + Total);
    }
    return Texts;
}

// Outputs without a socket are left out, so unlike in Targets() a position here does not tell the
// output.
QStringList cZoneOutputs::TargetsInShort() const
{
    QStringList Texts;
    for (int Output = 0; Output <= mZone.Ways(); ++Output) {
        if (const QStringList All = Labels(Output); !All.isEmpty())
            Texts.append(All.first() + (All.size() > 1 ? "..." : ""));
    }
    return Texts;
}

QList<QObject *> cZoneOutputs::PolarityDrivers() const
{
    QList<QObject *> Drivers;
    for (int Output = 0; Output <= mZone.Ways(); ++Output) {
        const auto Fed = mContext.mChannelMapper.PointsFedBy(Source(Output));
        // Null keeps the place of an output that feeds no socket or several, as polarity belongs
        // to the socket.
        Drivers.append(Fed.size() == 1 ? mContext.mOutputPolarity.OutputPolarityDriver(int(Fed[0].mType), Fed[0].mIndex)
                                       : nullptr);
    }
    return Drivers;
}

QStringList cZoneOutputs::Missing() const
{
    QStringList Texts;
    for (int Output = 0; Output <= mZone.Ways(); ++Output) {
        const auto Fed = mContext.mChannelMapper.PointsFedBy(Source(Output));
        const auto Missing = std::ranges::find_if_not(Fed, [this](sPatchPoint Socket) {
            return mContext.mChannelStatus.OutputChannelPresent(Socket.mType, Socket.mIndex);
        });
        // An output that feeds nothing has nothing missing either, and gets an empty text.
        Texts.append(Missing == Fed.end() ? QString() : LabelForPatch(Missing->mType, Missing->mIndex));
    }
    return Texts;
}

QObject *cZoneOutputs::CreatePicker(int Output)
{
    // Without a crossover there is only the whole zone, which the title need not tell apart.
    const QString Way = mZone.Ways() > 0 ? ' ' + Names().value(Output) : "";
    return NewOutputPicker(mContext,
                           {.mGridType = Output,
                            .mSelectionMode = eChangeSeveralPairs,
                            .mTitle = tr("Outputs for Zone ") + mZone.Numbers() + Way + mZone.Half(),
                            .mResultObject = this},
                           Source(Output));
}

void cZoneOutputs::updateGridItem(QObject *Item, int Output)
{
    UpdateOutputItem(mContext, Item, Source(Output));
}

QString cZoneOutputs::shouldConfirmGridItemsChanged(int Output, const QList<int> &Params, const QList<bool> &On)
{
    std::vector<sPatchPoint> Taken;
    for (int Item = 0; Item < On.size(); ++Item) {
        // Only ticked items matter for the warning; those given up are not passed on.
        if (On[Item])
            Taken.push_back(PointAt(Params, Item));
    }
    return PatchWarning(mContext, Source(Output), Taken, eChangeSeveralPairs);
}

// A ticked socket is set to this output whatever feeds it now. One that is not ticked is cleared
// only if this output still feeds it, so a socket that went to another zone meanwhile keeps its
// new source.
void cZoneOutputs::gridItemsChanged(int Output, const QList<int> &Params, const QList<bool> &On)
{
    cChannelMapperManager &Mapper = mContext.mChannelMapper;
    for (int Item = 0; Item < On.size(); ++Item) {
        // Somebody else may have taken it while the picker was open.
        if (const sPatchPoint Point = PointAt(Params, Item); On[Item] || Mapper.SourceOf(Point) == Source(Output))
            Mapper.SetSourceForPatch(Point, On[Item] ? Source(Output) : sAudioSource());
    }
}
