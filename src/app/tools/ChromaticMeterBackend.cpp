/*
 * Lets pages edit the thresholds, intensities and colours of the chromatic meter and watch its
 * present colour. Each step object holds hub drivers for its own parameters; the backend owns the
 * steps and limits the thresholds by their neighbours whenever one changes. Colours are three
 * numbers in the hub and an index into COLOURS on the pages. The present colour needs a link from
 * the metering to the meter, which is added when updates are switched on and removed when they are
 * switched off.
 */
#include "ChromaticMeterBackend.h"

#include "app/context/PageContext.h"
#include "zunet/objects/SystemBuilder.h"

using namespace nChromaticMeter;

namespace {

constexpr const char *STEP_LABELS[STEPS] = {QT_TRANSLATE_NOOP("cChromaticMeterStepBackend", "Upper Nominal Level"),
                                            QT_TRANSLATE_NOOP("cChromaticMeterStepBackend", "Nominal Level"),
                                            QT_TRANSLATE_NOOP("cChromaticMeterStepBackend", "Lower Nominal Level"),
                                            QT_TRANSLATE_NOOP("cChromaticMeterStepBackend", "Signal Presence"),
                                            QT_TRANSLATE_NOOP("cChromaticMeterStepBackend", "Active 'Open Mic'")};

struct sMappedColour {
    const char *mLabel;
    QColor mColour;
};

// The index into this table is what mappedColour exchanges with pages. The lists of labels and
// colours keep the same order, so entries can only move in all three together.
constexpr sMappedColour COLOURS[] = {
    {QT_TRANSLATE_NOOP("cChromaticMeterBackend", "White"), {204, 204, 204}},
    {QT_TRANSLATE_NOOP("cChromaticMeterBackend", "Red"), {255, 0, 0}},
    {QT_TRANSLATE_NOOP("cChromaticMeterBackend", "Orange"), {255, 102, 0}},
    {QT_TRANSLATE_NOOP("cChromaticMeterBackend", "Orange/Yellow"), {210, 159, 0}},
    {QT_TRANSLATE_NOOP("cChromaticMeterBackend", "Yellow"), {204, 204, 0}},
    {QT_TRANSLATE_NOOP("cChromaticMeterBackend", "Green"), {0, 210, 0}},
    {QT_TRANSLATE_NOOP("cChromaticMeterBackend", "Green/Blue"), {0, 153, 99}},
    {QT_TRANSLATE_NOOP("cChromaticMeterBackend", "Blue"), {0, 0, 255}},
    {QT_TRANSLATE_NOOP("cChromaticMeterBackend", "Blue/Red"), {128, 0, 255}},
    {QT_TRANSLATE_NOOP("cChromaticMeterBackend", "Off"), {0, 0, 0}},
};

QColor ColourOf(const cParamHubMultiValDriver &Driver)
{
    // value() gives 0 for a part that is missing, so an empty list reads as black, which is "Off"
    // in COLOURS.
    const QList<int> Parts = Driver.value();
    return {Parts.value(0), Parts.value(1), Parts.value(2)};
}

} // namespace

// Step must be from 0 to STEPS - 1, as it indexes the labels unchecked.
cChromaticMeterStepBackend::cChromaticMeterStepBackend(cParamHub &Hub, int Step, QObject *Parent)
    : QObject(Parent), mHub(Hub), mStep(Step), mLabel(tr(STEP_LABELS[Step]))
{
    connect(&mColour, &cParamHubDriver::valueChanged, this, &cChromaticMeterStepBackend::mappedColourChanged);
}

QColor cChromaticMeterStepBackend::rgbColour() const
{
    return ColourOf(mColour);
}

int cChromaticMeterStepBackend::mappedColour() const
{
    // Only an exact match counts: 255, 0, 0 gives 1, but 254, 0, 0 gives -1.
    const auto *Found = std::ranges::find(COLOURS, rgbColour(), &sMappedColour::mColour);
    return Found == std::end(COLOURS) ? -1 : int(Found - COLOURS);
}

void cChromaticMeterStepBackend::setMappedColour(int Index)
{
    if (Index < 0 || Index >= std::ssize(COLOURS))
        return;
    const QColor &Colour = COLOURS[Index].mColour;
    mColour.setValue({Colour.red(), Colour.green(), Colour.blue()});
}

cChromaticMeterBackend::cChromaticMeterBackend(cPageContext &Context)
    : cHubBackend("SM ChromMeter Hub", Context.Path(OBJECT.mName), OBJECT.mParameters), mContext(Context)
{
    for (int Step = 0; Step < STEPS; ++Step) {
        mSteps.append(new cChromaticMeterStepBackend(mHub, Step, this));
        connect(mSteps.last()->levelDriver, &cParamHubDriver::valueChanged, this,
                &cChromaticMeterBackend::KeepLevelsInOrder);
    }
    mHub.SetSyncForParam(PRESENT_COLOUR.mId, false);
    Context.mShown.chromaticMeterBackend = this;
}

void cChromaticMeterBackend::KeepLevelsInOrder()
{
    // The first threshold's limits serve for all steps, and stand in for the neighbours that the
    // first and the last step lack.
    constexpr sWordParameter RANGE = THRESHOLD[0].AsWord();
    const auto LevelOf = [&](int Step) {
        const int Level = Step < 0        ? RANGE.mMax
                          : Step == STEPS ? RANGE.mMin
                                          : mSteps[Step]->levelDriver->networkValue();
        return std::clamp<int>(Level, RANGE.mMin, RANGE.mMax);
    };
    for (int Step = 0; Step < STEPS; ++Step) {
        // With 300 in the step before and 100 in the step after, a step gets the range 100 to 300.
        // If the unit holds the two the wrong way round, minmax still keeps the range from being
        // inverted. Its list form returns copies, so the temporaries may go.
        const auto [Lowest, Highest] = std::minmax({LevelOf(Step + 1), LevelOf(Step - 1)});
        mSteps[Step]->levelDriver->setRange(Lowest, Highest);
    }
}

QStringList cChromaticMeterBackend::mappedColourLabels()
{
    QStringList Labels;
    for (const sMappedColour &Mapped : COLOURS)
        Labels.append(tr(Mapped.mLabel));
    return Labels;
}

QVariantList cChromaticMeterBackend::mappedColours()
{
    QVariantList Colours;
    for (const sMappedColour &Mapped : COLOURS)
        Colours.append(Mapped.mColour);
    return Colours;
}

QColor cChromaticMeterBackend::currentStatus() const
{
    return mStatus ? ColourOf(*mStatus) : Qt::black;
}

void cChromaticMeterBackend::setCurrentStatusUpdatesActive(bool Active)
{
    // Without this, a repeated call would send the link command again.
    if (Active == currentStatusUpdatesActive())
        return;
    // The unit colours the levels that it is given.
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = nMetering::HIGHEST.mId,
                                          .mDestParam = LEVEL.mId,
                                          .mSourcePath = mContext.mMeteringRepeater.GetName(),
                                          .mDestinationPath = mContext.Path(OBJECT.mName),
                                          .mRemove = !Active});
    if (Active) {
        mStatus = mHub.Driver(PRESENT_COLOUR);
        connect(mStatus, &cParamHubDriver::valueChanged, this, &cChromaticMeterBackend::currentStatusChanged);
    } else {
        mHub.ClearParam(PRESENT_COLOUR.mId);
        mStatus = nullptr;
    }
    // Emitted last, since both properties are read from mStatus. The colour is announced here too,
    // because it turns black when the driver is dropped, not through a new value of it.
    emit currentStatusUpdatesActiveChanged();
    emit currentStatusChanged();
}

void cChromaticMeterBackend::reset()
{
    mContext.mCommands.Send(mContext.Path(OBJECT.mName), M_ALL_COPY_DEFAULT_TO_CURRENT_STORE);
}
