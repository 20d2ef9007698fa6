/*
 * Gives pages one slot of a source selector, whose channel can be an input, a control group or a
 * preset. Nothing of the slot is kept here: getters read it through Slot(), and setters and the
 * picker's result go to the selector with mIndex. The type of the source decides which list its
 * number belongs to, so name, drivers and picker all branch on it first.
 */
#include "SourceSelectorSourceBackend.h"

#include "SourceSelectorBackend.h"

#include "app/context/PickerKit.h"
#include "base/Trace.h"

using namespace nSourceSelector;

// mOnLevel is declared after mIndex and mSelector, so its two lambdas find both set. It reads the
// level from the slot and writes it through the selector.
cSourceSelectorSourceBackend::cSourceSelectorSourceBackend(cPageContext &Context, cSourceSelectorBackend &Selector,
                                                           int Index)
    : mIndex(Index), mContext(Context), mSelector(Selector),
      mOnLevel(
          ON_LEVEL[0].AsWord(), [this] { return onLevel(); },
          [this](int Level) { mSelector.setSourceOnLevel(mIndex, Level); })
{
    using tThis = cSourceSelectorSourceBackend;
    connect(this, &tThis::onLevelChanged, &mOnLevel, &cAdaptingCCDriver::networkValueChanged);
    // A source can show a preset's label as its channel name, so new preset names count as a
    // change of channel.
    connect(&Context.mPresets, &cSceneNameBackend::NamesChanged, this, &tThis::channelChanged);
    // The numbers alone are compared, not the kinds: a new name for input 3 also notifies a source
    // that is on group 3, which then shows the same as before.
    connect(&Context.mChannels, &cChannelDirectory::NameOrColourChanged, this, [this](const cKnownChannel &Channel) {
        if (Channel.Number() == channel())
            emit channelChanged();
    });
}

// Looked up at each call, so a change of mIndex or of the slot shows at once.
const sSourceSlot &cSourceSelectorSourceBackend::Slot() const
{
    return mSelector.Slot(mIndex);
}

void cSourceSelectorSourceBackend::setName(const QString &Name)
{
    mSelector.setSourceName(mIndex, Name);
}

void cSourceSelectorSourceBackend::setColourIndex(int Index)
{
    mSelector.setSourceColourIndex(mIndex, Index);
}

QString cSourceSelectorSourceBackend::channelName() const
{
    // Comes first, so that ALL_OFF is not used as an index into the presets or channels below.
    if (channelOff())
        return tr("All Off");
    if (!isInputChannel() && !isGroupChannel())
        return mContext.mPresets.sceneLabelForIndex(channel());
    const cKnownChannel &Channel =
        (isInputChannel() ? mContext.mChannels.mInputs : mContext.mChannels.mGroups)[channel()];
    // Only traced: the name is still returned, so the page has something to show.
    if (!Channel.Exists())
        ERR_TRACE("Source %s Channel invalid (%d)", isInputChannel() ? "Input" : "Control Group", channel());
    return Channel.NumberedName();
}

// The type is tested first, since the number refers to the inputs only for an input source. The
// drivers below rely on this to return null for other sources.
bool cSourceSelectorSourceBackend::HasInput() const
{
    return isInputChannel() && mContext.mChannels.mInputs[channel()].Exists();
}

QObject *cSourceSelectorSourceBackend::routedDriver() const
{
    return HasInput() ? mContext.mMixer.Driver(nMixer::SENDS.mOn[channel()][mSelector.mZone]) : nullptr;
}

QObject *cSourceSelectorSourceBackend::mutedDriver() const
{
    return HasInput() ? mContext.mMixer.Driver(nMixer::SENDS.mMute[channel()][mSelector.mZone]) : nullptr;
}

QObject *cSourceSelectorSourceBackend::totalDriver() const
{
    // A group has one level for all zones, while an input's total is that of its send to the
    // selector's zone. A group that does not exist falls through to HasInput(), which is false for
    // it, and so gives null.
    if (isGroupChannel() && mContext.mChannels.mGroups[channel()].Exists())
        return mContext.mMixer.Driver(nMixer::GROUP_LEVEL[channel()]);
    return HasInput() ? mContext.mMixer.Driver(nMixer::SEND_TOTAL[channel()][mSelector.mZone]) : nullptr;
}

QObject *cSourceSelectorSourceBackend::createSourceSelectGrid()
{
    if (!isInputChannel() && !isGroupChannel()) {
        return mContext.mPresets.CreateGridSelection({.mTitle = tr("Select Preset for Source ") + name(),
                                                      .mResultObject = this,
                                                      .mGridType = PRESET_SOURCE,
                                                      .mCurrentScene = channel(),
                                                      .mAllScenes = true});
    }
    const bool Group = isGroupChannel();
    const auto Type = Slot().mSource.mType;
    auto *Picker = NewPicker(
        {.mGridType = Type,
         .mTitle = (Group ? tr("Select Control Group for Source ") : tr("Select Channel for Source ")) + name(),
         .mResultObject = this});
    const sChannelPage Page =
        Group ? sChannelPage{.mTitle = tr("Control Groups"), .mOnlyNumbers = true, .mItemWidth = 74, .mItemHeight = 25}
              : sChannelPage{.mTitle = tr("Inputs")};
    // The lambda refers to locals of this method, so it must not be kept beyond the call.
    AddChannelPage(*Picker, Group ? mContext.mChannels.mGroups : mContext.mChannels.mInputs, Page,
                   [&](const cKnownChannel &Channel, sGridSelectionItem &Item) {
                       Item.mHighlighted = Channel.Number() == channel();
                       Item.mSelectable = !mSelector.IsPresent(Type, Channel.Number());
                   });
    return Picker;
}

// Takes the result of either picker, as both name this object. Presets are exempt from the check,
// so several sources may use the same one.
bool cSourceSelectorSourceBackend::gridItemChosen(int GridType, int Channel, int)
{
    // Somebody else may have added it while the picker was open.
    if (GridType != PRESET_SOURCE && mSelector.IsPresent(eSourceSelectorChannelTypes(GridType), Channel))
        return false;
    mSelector.setSourceChannel(mIndex, GridType, Channel);
    return true;
}
