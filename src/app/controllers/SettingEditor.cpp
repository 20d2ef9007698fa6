/*
 * Holds the values of one key's or rotary's setting while pages edit them. Writes from property
 * setters, drivers and pickers meet in Edit, which drops a value that is already there, brings the
 * other end of a range into line and calls WriteBack. That emits Edited while a setting is loaded,
 * then announces the properties. Labels and problems are not stored: they are worked out from the
 * values and the directories when read.
 */
#include "SettingEditor.h"

#include "app/context/PickerKit.h"

#include <QMetaProperty>

namespace {

constexpr int MOST_SCENES_IN_RANGE = 20;

} // namespace

cSettingEditor::cDriver::cDriver(cSettingEditor &Editor, int &Value, int Min, int Max)
    : cAdaptingCCDriver(Min, Max, false, &Editor), mEditor(Editor), mValue(Value)
{
    // mValue refers into mValues, so the driver keeps no copy and coreChanged is its cue to be
    // read again.
    connect(&Editor, &cSettingEditor::coreChanged, this, &cAdaptingCCDriver::networkValueChanged);
}

cSettingEditor::cSettingEditor(cPageContext &Context) : mContext(Context)
{
    // Labels and problems depend on names and channels kept elsewhere, so they can change without
    // an edit. The values stay as they are, which is why coreChanged is enough.
    const auto LabelsChanged = [this] {
        if (active())
            emit coreChanged();
    };
    connect(&Context.mChannels, &cChannelDirectory::InputsChanged, this, LabelsChanged);
    connect(&Context.mChannels, &cChannelDirectory::ZonesChanged, this, LabelsChanged);
    connect(&Context.mChannels, &cChannelDirectory::NameOrColourChanged, this, LabelsChanged);
    connect(&Context.mPresets, &cSceneNameBackend::NamesChanged, this, LabelsChanged);
    connect(&Context.mTracks, &cTrackNameBackend::Changed, this, LabelsChanged);
}

void cSettingEditor::setFunctionIndex(int Code)
{
    if (Code == mValues.mFunction || !mFunctions.contains(Code))
        return;
    // TakeDefaults runs after the exchange: mValues then has the new code and initial values, and
    // the old values are still at hand as the argument.
    TakeDefaults(std::exchange(mValues, {.mFunction = Code}));
    WriteBack();
}

void cSettingEditor::disable()
{
    if (!active())
        return;
    // From here active() is false. Announce is called directly, so the reset is not reported as an
    // edit, and with mFunctions empty setFunctionIndex turns down every code.
    mIndex = mLocation = -1;
    mFunctions.clear();
    mValues = {};
    Announce();
}

void cSettingEditor::WriteBack()
{
    if (active())
        emit Edited();
    Announce();
}

void cSettingEditor::Announce()
{
    // The loop starts behind QObject's own properties and, as metaObject() is virtual, reaches
    // those of derived editors. Read-only facts are skipped, because the one coreChanged at the
    // end serves them.
    for (int i = QObject::staticMetaObject.propertyCount(); i < metaObject()->propertyCount(); ++i) {
        if (const QMetaProperty Property = metaObject()->property(i);
            Property.isWritable() && Property.hasNotifySignal())
            Property.notifySignal().invoke(this);
    }
    emit coreChanged();
}

/// A range never has its ends the wrong way round.
void cSettingEditor::MoveOtherEnd(const void *Changed)
{
    // The ends are told apart by address, so Edit must get the member itself. The edited end stays
    // and the other follows: if the low preset of 5 to 30 was edited, the high one becomes 24; if
    // the low one was moved to 30 above a high of 24, the high one becomes 30.
    const auto Keep = [&](int &Low, int &High, int Widest = 0xFFFF) {
        if (Changed == &Low)
            High = std::clamp(High, Low, Low + Widest);
        else if (Changed == &High)
            Low = std::clamp(Low, High - Widest, High);
    };
    Keep(mValues.mSceneLow, mValues.mSceneHigh, MOST_SCENES_IN_RANGE - 1);
    Keep(mValues.mLevelMin, mValues.mLevelMax);
    Keep(mValues.mSwitchOff, mValues.mSwitchOn);
}

std::array<sControlFunction::eChannel, 2> cSettingEditor::Channels() const
{
    return {Function().mChannelA, Function().mChannelB};
}

cKnownChannels &cSettingEditor::AllOf(sControlFunction::eChannel Channel) const
{
    cChannelDirectory &All = mContext.mChannels;
    return Channel == INPUT ? All.mInputs : Channel == GROUP ? All.mGroups : All.mZones;
}

QString cSettingEditor::LabelOf(sControlFunction::eChannel Channel) const
{
    const int Number = mValues.mChannels[Channel];
    const cKnownChannel &Known = AllOf(Channel)[Number];
    if (!Known.Exists())
        return QString::number(Number + 1);
    // A right half is marked for every function, a left half only for SENSING, where Problem
    // accepts either half.
    return Known.NumberedName() + (Known.IsRight() ? tr(" Right") : Known.IsLeft() && Has(SENSING) ? tr(" Left") : "");
}

QString cSettingEditor::Problem() const
{
    for (const auto Channel : Channels()) {
        if (Channel == NO_CHANNEL)
            continue;
        const int Number = mValues.mChannels[Channel];
        const QString Name = (Channel == INPUT   ? tr("Input %1")
                              : Channel == GROUP ? tr("Group %1")
                                                 : tr("Zone %1"))
                                 .arg(Number + 1);
        if (!AllOf(Channel)[Number].Exists())
            return tr("%1 does not exist now, so this does nothing. Choose another one.").arg(Name);
        if (AllOf(Channel)[Number].IsRight() && !Has(SENSING))
            return tr("%1 is now the right half of a stereo pair, so this does nothing. Choose the pair.").arg(Name);
    }
    return {};
}

int *cSettingEditor::ValueOfGrid(int GridType)
{
    int *const Channels = mValues.mChannels;
    // The order is that of eGridType, not of eChannel: grid 4 is the low preset, grid 6 is
    // ZONE_FROM.
    int *const Values[] = {Channels + INPUT,     Channels + ZONE,    Channels + GROUP,
                           &mValues.mScene,      &mValues.mSceneLow, &mValues.mSceneHigh,
                           Channels + ZONE_FROM, Channels + ZONE_TO, &mValues.mTrack};
    return GridType >= 0 && GridType < int(std::size(Values)) ? Values[GridType] : nullptr;
}

void cSettingEditor::gridItemChosen(int GridType, int Value, int)
{
    if (int *const Member = ValueOfGrid(GridType))
        Edit(*Member, Value);
}

QObject *cSettingEditor::ChannelPicker(sControlFunction::eChannel Channel, bool BothHalves)
{
    // Indexed by channel, so it must keep the order of eChannel.
    constexpr eGridType GRIDS[] = {eInputGrid, eZoneGrid, eGroupGrid, eZoneFromGrid, eZoneToGrid};
    const QString Title = Channel == INPUT   ? tr("Select input channel")
                          : Channel == GROUP ? tr("Select Control Group")
                                             : tr("Select zone channel");
    auto *const Picker = NewPicker({.mGridType = GRIDS[Channel], .mTitle = Title, .mResultObject = this});
    AddChannelPage(*Picker, AllOf(Channel), {.mBothHalves = BothHalves},
                   [&](const cKnownChannel &Known, sGridSelectionItem &Item) {
                       Item.mHighlighted = Known.Number() == mValues.mChannels[Channel];
                   });
    return Picker;
}

QObject *cSettingEditor::ScenePicker(eGridType GridType)
{
    return mContext.mPresets.CreateGridSelection({.mTitle = tr("Select Preset"),
                                                  .mResultObject = this,
                                                  .mGridType = GridType,
                                                  .mCurrentScene = *ValueOfGrid(GridType),
                                                  .mAllScenes = true});
}
