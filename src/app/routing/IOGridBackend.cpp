/*
 * Patches one kind of points to one kind of sources. The setFor functions turn names into mPoints
 * and mSources, and SetMode rebuilds the grid for them. There is one cell for each point, numbered
 * like the point and placed at its source, so a change of patch moves that cell. Build also fills
 * either mSenders or mRowOfPoint, which translate between positions and patches. These belong to
 * the last Build, so remarkAt, IsOn and SetOn first check that the grid is showing.
 */
#include "IOGridBackend.h"

#include "app/context/GridHeaders.h"
#include "app/context/PatchLabels.h"
#include "app/context/PatchPickers.h"
#include "base/Trace.h"

namespace {

using enum eAudioSourceType;
using enum cChannelMapperBase::ePatchType;

// NamesOf also reads this backwards, from type to name, and would get an empty name for a family
// whose type is absent.
const QMap<QString, eAudioSourceType> INPUTS{
    {"Local Inputs", eLocalInput}, {"Mix", eMixerOutput},      {"Serial I/O", ePlayback}, {"SigGen", eSignalGenerator},
    {"AEC", eEchoCanceller},       {"I/O Port", eIOPortInput}, {"Tether", eTetherInput}};

const QMap<QString, cChannelMapperBase::ePatchType> OUTPUTS{{"Local Outputs", eLocalOutput},
                                                            {"Serial I/O", eiMX6Input},
                                                            {"AEC", eExpansionModuleInput},
                                                            {"I/O Port", eIOPortOutput},
                                                            {"Tether", eTetherOutput}};

/// The rows of crossover ways are numbered behind those of all zones.
constexpr int FIRST_WAY_INDEX = nMixer::MOST_MIXES;

template <class eType>
std::optional<eType> Named(const QMap<QString, eType> &Types, const QString &Name)
{
    // A const QMap gives a default value for an unknown key, which could pass for a real type,
    // hence the test first.
    return Types.contains(Name) ? std::optional(Types[Name]) : std::nullopt;
}

QStringList NamesOf(const auto &Families, const auto &Types)
{
    QStringList Names;
    for (const auto &Family : Families)
        Names.append(Types.key(Family.mType));
    return Names;
}

QStringList TitlesOf(const auto &Families)
{
    QStringList Titles;
    for (const auto &Family : Families)
        Titles.append(Family.mTitle);
    return Titles;
}

void TraceInvalid(const QString &Name, const char *Function)
{
    ERR_TRACE("Invalid param '%s' to cIOGridBackend::%s", qPrintable(Name), Function);
}

/// Each half of a pair has its own, with the name and the colour of the left one.
sGridHeader RowOfHalf(cKnownChannels &Channels, const cKnownChannel &Channel)
{
    // IsRight counts as 0 or 1. For a pair at 4 and 5 named Hall, channel 5 goes back to 4, and
    // the labels are "5: Hall L" and "6: Hall R".
    const cKnownChannel &Left = Channels[Channel.Number() - Channel.IsRight()];
    const char *Half = Channel.IsLeft() ? " L" : Channel.IsRight() ? " R" : "";
    return {.mIndex = Channel.Number(),
            .mLabel = QString("%1: ").arg(Channel.Number() + 1) + Left.Name() + Half,
            .mName = Left.Name(),
            .mColour = Left.Colour()};
}

} // namespace

cIOGridBackend::cIOGridBackend(cPageContext &Context) : cIOGridDetails(Context)
{
    Context.mShown.ioGrid = this;
    FollowChannels(*this, Context.mChannels);
    connect(&mStatus, &cChannelStatusBackend::outputChannelPresencesChanged, this, [this] { AvailabilityChanged(); });
    connect(&Context.mChannelMapper, &cChannelMapperManager::PatchSourceChanged, this, [this](int Type, int Point) {
        // A table may be longer than the grid: a scene of a larger unit changes points without a cell.
        if (!showing() || Type != int(mPoints) || Point >= mContext.mChannelMapper.ShownPoints(mPoints))
            return;
        // The cell moves at once. The refresh is for the stars on the headers, which only Build
        // sets, through MarkTaken.
        ShowCell(Point, CellOf(Point));
        ScheduleRefresh();
    });
}

QStringList cIOGridBackend::InputNames() const
{
    return NamesOf(mContext.mChannelMapper.InputFamilies(), INPUTS);
}

QStringList cIOGridBackend::InputTitles() const
{
    return TitlesOf(mContext.mChannelMapper.InputFamilies());
}

QStringList cIOGridBackend::OutputNames() const
{
    return NamesOf(mContext.mChannelMapper.OutputFamilies(), OUTPUTS);
}

QStringList cIOGridBackend::OutputTitles() const
{
    return TitlesOf(mContext.mChannelMapper.OutputFamilies());
}

void cIOGridBackend::setForInput(const QString &WhichType)
{
    if (!SetMode(eInputChannel, Named(INPUTS, WhichType)))
        TraceInvalid(WhichType, __func__);
}

void cIOGridBackend::setForZone(const QString &WhichType)
{
    if (!SetMode(Named(OUTPUTS, WhichType), eZone))
        TraceInvalid(WhichType, __func__);
}

void cIOGridBackend::setForDirectOut(const QString &WhichType)
{
    if (!SetMode(Named(OUTPUTS, WhichType), eInputDirectOutput))
        TraceInvalid(WhichType, __func__);
}

void cIOGridBackend::setForListenOut(const QString &WhichType)
{
    const auto Points = Named(OUTPUTS, WhichType);
    // The AEC is refused here although its name is known. An unknown name compares unequal and
    // then fails in SetMode.
    if (Points == eExpansionModuleInput || !SetMode(Points, eMonitorOutput))
        TraceInvalid(WhichType, __func__);
}

void cIOGridBackend::setForTieLine(const QString &WhichInputType, const QString &WhichOutputType)
{
    // The quotes in the middle close and reopen those of the trace's format, which gives 'Tether'
    // or 'Mix'.
    if (!SetMode(Named(OUTPUTS, WhichOutputType), Named(INPUTS, WhichInputType)))
        TraceInvalid(WhichOutputType + "' or '" + WhichInputType, __func__);
}

bool cIOGridBackend::SetMode(std::optional<ePatchType> Points, std::optional<eAudioSourceType> Sources)
{
    // Both are tested before either is stored, so one bad name leaves the old mode whole.
    if (!Points || !Sources)
        return false;
    mPoints = *Points;
    mSources = *Sources;
    Refresh();
    return true;
}

bool cIOGridBackend::PointsAreRows() const
{
    return mSources != eZone && mSources != eInputDirectOutput && mSources != eMonitorOutput;
}

cMatrixGrid::sContents cIOGridBackend::Build()
{
    mSenders.clear();
    mRowOfPoint.clear();
    sContents Contents;
    if (PointsAreRows()) {
        const bool Inputs = mPoints == eInputChannel;
        Contents = {Inputs ? ChannelRows(mContext.mChannels.mInputs) : PointHeaders(), SourceHeaders()};
        for (int Row = 0; Row < Contents.mRows.size(); ++Row) {
            // A pair has one row but two points. A pair at 0 and 1 followed by a single input 2
            // gives {0, 0, 1}.
            const bool Pair = Inputs && mContext.mChannels.mInputs[Contents.mRows[Row].mIndex].IsLeft();
            mRowOfPoint.insert(mRowOfPoint.end(), Pair ? 2 : 1, Row);
        }
    } else {
        Contents = {SenderRows(), PointHeaders()};
    }
    // CellOf reads the tables filled above, and MarkTaken needs the finished cells to see which
    // points are shown.
    for (int Point = 0; Point < mContext.mChannelMapper.ShownPoints(mPoints); ++Point)
        Contents.mCells.append(CellOf(Point));
    MarkTaken(Contents);
    return Contents;
}

void cIOGridBackend::MarkTaken(sContents &Contents) const
{
    for (int Point = 0; Point < Contents.mCells.size(); ++Point) {
        const sAudioSource Source = mContext.mChannelMapper.SourceOf({mPoints, Point});
        if (Contents.mCells[Point].mActive || !mContext.mChannelMapper.IsThere(Source))
            continue;
        sGridHeader &Header =
            PointsAreRows() ? Contents.mRows[mRowOfPoint[std::size_t(Point)]] : Contents.mColumns[Point];
        // A header without a label gets the point's number to carry the star: point 3 becomes
        // "4*".
        if (Header.mLabel.isEmpty())
            Header.mLabel = QString::number(Point + 1);
        // Both points of a pair share a row, which must get one star only.
        if (!Header.mLabel.endsWith('*'))
            Header.mLabel += '*';
    }
}

QVector<sGridHeader> cIOGridBackend::PointHeaders() const
{
    QVector<sGridHeader> Headers;
    for (int Point = 0; Point < mContext.mChannelMapper.ShownPoints(mPoints); ++Point) {
        // The header copies the type but asks the status anew at each call, so its answer stays
        // current without a rebuild. It refers to mStatus and must not outlive it.
        Headers.append({.mIndex = Point,
                        .mPatchType = int(mPoints),
                        .mPatchChannel = Point,
                        .mIsAvailable = [&Status = mStatus, Type = mPoints, Point] {
                            return Status.OutputChannelPresent(Type, Point);
                        }});
    }
    return Headers;
}

QVector<sGridHeader> cIOGridBackend::SourceHeaders() const
{
    QVector<sGridHeader> Headers;
    for (int Number = 0; Number < mContext.mChannelMapper.ShownSources(mSources); ++Number) {
        const sAudioSource Source{mSources, UWORD(Number)};
        Headers.append({.mIndex = Number, .mSource = Source, .mIsAvailable = [&Status = mStatus, Source] {
                            return Status.AudioSourcePresent(Source);
                        }});
    }
    return Headers;
}

QVector<sGridHeader> cIOGridBackend::SenderRows()
{
    if (mSources == eMonitorOutput) {
        mSenders = {{mSources, 0}, {mSources, 1}};
        return {{.mIndex = 0, .mLabel = tr("Monitor L")}, {.mIndex = 1, .mLabel = tr("Monitor R")}};
    }
    cKnownChannels &Channels = mSources == eZone ? mContext.mChannels.mZones : mContext.mChannels.mInputs;
    QVector<sGridHeader> Rows;
    // mSenders gets one entry for each row, in the same order. A row's place is not its channel
    // number, because absent channels are skipped and ways add rows.
    for (const cKnownChannel &Channel : Channels) {
        if (!Channel.Exists())
            continue;
        const sGridHeader Whole = RowOfHalf(Channels, Channel);
        Rows.append(Whole);
        mSenders.push_back({mSources, UWORD(Channel.Number())});
        for (int Way = 1; Way <= Channel.Ways(); ++Way) {
            mSenders.push_back(sZoneOutput{Channel.Number(), Way}.Source());
            Rows.append(Whole);
            Rows.last().mIndex = FIRST_WAY_INDEX + mSenders.back().mSourceNumber;
            // The first way of "5: Hall L" becomes "5: Hall LX1", that of an unpaired "5: Hall"
            // becomes "5: Hall X1".
            Rows.last().mLabel += QString(Channel.IsLeft() || Channel.IsRight() ? "X%1" : " X%1").arg(Way);
        }
    }
    return Rows;
}

sMatrixCell cIOGridBackend::CellOf(int Point) const
{
    const sAudioSource Source = mContext.mChannelMapper.SourceOf({mPoints, Point});
    if (!PointsAreRows()) {
        const auto Row = std::ranges::find(mSenders, Source);
        return Row == mSenders.end() ? sMatrixCell() : sMatrixCell{int(Row - mSenders.begin()), Point, true};
    }
    // A source of the right type can still lie beyond the last column.
    if (Source.mSourceType != mSources || Source.mSourceNumber >= mContext.mChannelMapper.ShownSources(mSources))
        return {};
    return {mRowOfPoint[std::size_t(Point)], Source.mSourceNumber, true};
}

cIOGridBackend::sPatch cIOGridBackend::PatchAt(int Row, int Column) const
{
    if (!PointsAreRows())
        return {{mPoints, Column}, mSenders[std::size_t(Row)]};
    // The header's index is the point. It differs from Row once a pair further up has put two
    // points into one row.
    const int Point = RowHeader(Row).mIndex;
    // A paired input takes its sources in twos: columns 4 and 5 both stand for the left point at
    // source 4, and remarkAt counts the right point with source 5. The signal generator is exempt,
    // so there each column stands for itself.
    const bool TwoByTwo =
        mPoints == eInputChannel && mContext.mChannels.mInputs[Point].IsLeft() && mSources != eSignalGenerator;
    return {{mPoints, Point}, {mSources, UWORD(TwoByTwo ? Column - Column % 2 : Column)}};
}

QString cIOGridBackend::remarkAt(int Row, int Column) const
{
    if (!showing() || !Contains({Column, Row}))
        return {};
    auto [Point, Source] = PatchAt(Row, Column);
    QStringList Remarks{AssignedElsewhere(mContext, Source, Point)};
    // The right half of a pair is asked about too, with the next source, or with the same one for
    // the signal generator.
    if (mPoints == eInputChannel && mContext.mChannels.mInputs[Point.mIndex].IsLeft()) {
        ++Point.mIndex;
        Source.mSourceNumber += mSources != eSignalGenerator;
        Remarks.append(AssignedElsewhere(mContext, Source, Point));
    }
    // Empty remarks would leave stray commas.
    Remarks.removeAll({});
    return Remarks.join(", ");
}

bool cIOGridBackend::IsOn(int Row, int Column) const
{
    // While it is hidden its rows may be those of another mode.
    if (!showing())
        return false;
    const sPatch Patch = PatchAt(Row, Column);
    // Asks the mapper, not the cell: with the left point of a pair at source 4, columns 4 and 5
    // both count as on.
    return mContext.mChannelMapper.SourceOf(Patch.mPoint) == Patch.mSource;
}

void cIOGridBackend::SetOn(int Row, int Column, bool On)
{
    if (!showing())
        return;
    const sPatch Patch = PatchAt(Row, Column);
    // Switching off writes an empty source. The redraw is left to the PatchSourceChanged
    // connection.
    mContext.mChannelMapper.SetSourceForPatch(Patch.mPoint, On ? Patch.mSource : sAudioSource());
}
