/*
 * Turns a stored setting into the key control and the LED control that carry out its function on a
 * given surface. Both makers ask ValidateSoftControl whether the function can work there before
 * they build anything; if not, a key gets no control, while an LED gets one that is marked unused.
 * Watching LEDs work by a rule, which maps a message to a colour, or to nothing, which leaves the
 * LED as it was.
 */
#include "UnitSoftControlSetting.h"

#include "FrontPanelControls.h"
#include "SoftSwitches.h"

#include "model/protocol/MIDI.h"
#include "model/protocol/Scenes.h"

namespace {

/// Lit while the watched value is that one.
template <class tValue>
cWatchingSoftLED::tRule ColourWhile(tValue Wanted, eRGBLEDColours Colour)
{
    return [=](const cZuNetMessage &Message) -> std::optional<UBYTE> {
        // An unreadable value gives no colour, so the LED keeps the one it has, whereas a readable
        // value that differs puts it out.
        if (tValue Value = {}; Message.GetValues(Value))
            return Value == Wanted ? Colour : LED_OFF;
        return {};
    };
}

cWatchingSoftLED::tRule ColourOfTrack(sAudioPlaybackData Track)
{
    // The rule owns its copy of the slots and changes it with each message, hence mutable. It
    // needs that memory because one message tells of one slot only, while the colour depends on
    // them all.
    return [Players = sPlayersOfTrack{{Track.mPlayMode, Track.mTrack}}](
               const cZuNetMessage &Message) mutable -> std::optional<UBYTE> {
        constexpr UBYTE OF_STATES[] = {LED_BLUE, LED_WHITE, LED_OFF};
        if (!Players.Take(Message))
            return {};
        // Take refuses states above Idle, which bounds the index; the colours must stay in the
        // order of the states, with Idle last.
        return OF_STATES[Players.State()];
    };
}

} // namespace

bool cUnitSoftControlSetting::ValidateSoftControl(const sSurface &Surface) const
{
    // Functions that work a mix target stand or fall with it; the switch sees just the others.
    if (const auto Target = sMixTarget::Of(*this))
        return Target->Exists(Surface.mConfiguration);
    switch (mFunction) {
    case eSceneRecall:
        return mSceneRecall.mScene < NUMBER_OF_SCENES;
    case eLayerChange:
        return !Surface.mLayerOwner.empty();
    case eAudioPlayback:
        return mAudioPlayback.mTrack != nPlayback::NO_TRACK;
    case ePaging:
        // One that opens nothing must not shine as if somebody were heard.
        for (int Zone = 0; Zone < nMixer::MOST_MIXES; ++Zone) {
            // One existing crosspoint is enough: with zones 1 and 6 chosen and only zone 1 in the
            // mixer, the setting is valid.
            if (mPaging.mZones[Zone] &&
                sMixTarget{sMixTarget::INPUT_CROSSPOINT, mPaging.mInput, Zone}.Exists(Surface.mConfiguration))
                return true;
        }
        return false;
    case eZoneControlSource:
        // CreateSoftControl dereferences mPanel for this function and for eSceneSelect, so both
        // must fail here without a panel.
        return Surface.mPanel &&
               sMixChannel{sMixChannel::ZONE, mZoneControlSource.mZone}.Exists(Surface.mConfiguration);
    case eSceneSelect:
        return Surface.mPanel && mSceneSelect.mFirstScene < NUMBER_OF_SCENES;
    // Nothing is checked for the rest; a level sensing LED looks for its meter itself.
    default:
        return true;
    }
}

std::unique_ptr<cSoftSwitchControl>
cUnitSoftControlSetting::CreateSoftControl(const cSoftSwitchControl::sIdentity &Identity, const sSurface &Surface) const
{
    if (!ValidateSoftControl(Surface))
        return nullptr;
    if (const auto Function = sMixFunction::Of(mFunction)) {
        // Dereferenced without a test, so each function that sMixFunction knows must also have a
        // target.
        const sMixTarget Target = *sMixTarget::Of(*this);
        if (Function->mAction == sMixFunction::MUTE)
            return std::make_unique<cMuteSoftControl>(Identity, Target, mMute.mMuteType);
        if (Surface.mPanel)
            return std::make_unique<cFrontPanelLevelSoftControl>(Identity, Target, Function->mAction, mLevel.mRange,
                                                                 *Surface.mPanel, Surface.mConfiguration);
        return std::make_unique<cLevelSoftControl>(Identity, Target, Function->mAction, mLevel.mRange);
    }
    const auto Sending = [&](const sLinkEnd &Receiver, const auto &Value) {
        return std::make_unique<cSendingSoftControl>(Identity, Receiver, Value);
    };
    switch (mFunction) {
    case eUnused:
    case eStaticLED:
        return nullptr;
    case eSceneRecall:
        return Sending({nScenes::OBJECT.mName, P_SCENE_RECALL}, mSceneRecall.mScene);
    case eCustomMIDIString:
        // A stored length beyond the buffer is cut to the buffer's size.
        return Sending(
            {nMIDI::OBJECT.mName, nMIDI::BYTES.mId},
            std::span(mMIDIString.mBytes, std::min<std::size_t>(mMIDIString.mLength, sizeof mMIDIString.mBytes)));
    case eLayerChange:
        return Sending({Surface.mLayerOwner, nSoftControls::LAYER.mId}, mLayer.mLayer);
    case eAudioPlayback:
        return std::make_unique<cPlaybackSoftControl>(Identity, mAudioPlayback);
    case ePaging:
        // On a sensor taps do not count, so paging ends with the release.
        return std::make_unique<cPagingSoftControl>(Identity, mPaging, !Surface.mIsSensor);
    case eCustomIPMessage:
        return std::make_unique<cCustomIPMessageSoftSwitch>(Identity, mCustomIPMessage);
    case eZoneControlSource:
        return std::make_unique<cFrontPanelSourceSelectSoftControl>(Identity, mZoneControlSource, *Surface.mPanel,
                                                                    Surface.mConfiguration);
    case eSceneSelect:
        return std::make_unique<cFrontPanelSceneSelectSwitch>(Identity, mSceneSelect, *Surface.mPanel);
    default:
        ERR_TRACE("Invalid Soft Control Function = %d", mFunction);
        return nullptr;
    }
}

std::unique_ptr<cSoftLEDControl> cUnitSoftControlSetting::CreateSoftLED(const cSoftLEDControl::sIdentity &Identity,
                                                                        const sSurface &Surface,
                                                                        const std::string &PagingSwitch) const
{
    // MIDI and IP functions pass although they give an LED nothing to show; they end at the
    // default below as unused.
    if (!ValidForLED() && mFunction != eCustomMIDIString && mFunction != eCustomIPMessage) {
        ERR_TRACE("Invalid Soft LED Function = %d", mFunction);
        return nullptr;
    }
    if (!ValidateSoftControl(Surface))
        return std::make_unique<cUnusedSoftLED>(Identity);
    const auto Watching = [&](const sLinkEnd &Value, cWatchingSoftLED::tRule Rule) {
        return std::make_unique<cWatchingSoftLED>(Identity, Value, std::move(Rule));
    };
    // Red while muted, or with mInvert green while not muted.
    if (const auto Target = sMixTarget::Of(*this))
        return Watching({Target->Object(), Target->Mute().mId},
                        mMute.mInvert ? ColourWhile(false, LED_GREEN) : ColourWhile(true, LED_RED));
    switch (mFunction) {
    case eSceneRecall:
        return Watching({nScenes::OBJECT.mName, P_SCENE_RECALL}, ColourWhile(mSceneRecall.mScene, LED_GREEN));
    case eLayerChange:
        return Watching({Surface.mLayerOwner, nSoftControls::LAYER.mId}, ColourWhile(mLayer.mLayer, LED_WHITE));
    case eAudioPlayback:
        return Watching({nPlayback::OBJECT.mName, nPlayback::SLOT_STATE.mId}, ColourOfTrack(mAudioPlayback));
    case eLevelSensing:
        return std::make_unique<cLevelSensingSoftLED>(Identity, mLevelSensing, Surface.mConfiguration);
    case ePaging:
        // Without a paging key to watch, the LED stays at its initial LED_OFF.
        if (PagingSwitch.empty())
            return std::make_unique<cSoftLEDControl>(Identity);
        // The first parameter of the paging key is its mute, so false means that the crosspoints
        // are open.
        return Watching({PagingSwitch, PARAMETER_BASE}, ColourWhile(false, LED_GREEN));
    case eStaticLED:
        return std::make_unique<cSoftLEDControl>(Identity, mStaticLED.mColour);
    default:
        return std::make_unique<cUnusedSoftLED>(Identity);
    }
}
