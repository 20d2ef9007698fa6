/*
 * Carries out what the user does to one preset and keeps the header that is shown for it. Requests
 * go to the unit through mRequests, and the outcome comes back later in a callback. Texts are
 * shown before the answer: they wait in mEdits, and Update lays them over whatever header comes in
 * meanwhile. Update is where mHeader is replaced and the change signals are sent. A failed change
 * ends in Fail, which puts back a header without the refused text and tells the user why.
 */
#include "SceneBackend.h"

#include "model/protocol/Playback.h"
#include "model/protocol/Scenes.h"

void cSceneBackend::setNameFromUI(const QString &Name)
{
    SetText(&cSceneHeader::mName, cTexts::PRESET_NAME.Bytes(Name), M_SCENE_SET_NAME,
            tr("Preset %1 could not be renamed."));
}

void cSceneBackend::setDescriptionFromUI(const QString &Description)
{
    SetText(&cSceneHeader::mComment, cTexts::PRESET_DESCRIPTION.Bytes(Description), M_SCENE_SET_DESCRIPTION,
            tr("The description of preset %1 could not be changed."));
}

void cSceneBackend::SetText(std::string cSceneHeader::*Field, const std::string &Text, UWORD Method,
                            const QString &Failure)
{
    // The header shown already has the waiting texts in it, so writing the same text twice sends
    // one request.
    if (Text == mHeader.*Field)
        return;
    const auto Ended = [this, Failure](cSceneRequests::eOutcome Outcome, const cZuNetMessage &) {
        // The front text belongs to this answer as long as requests end in the order of asking. It
        // must go before Fail, whose Update would otherwise lay the refused text over the header
        // again.
        mEdits.pop_front();
        if (Outcome != cSceneRequests::eDone)
            Fail(Failure, Outcome);
    };
    // Whoever names a free one is about to store his settings there.
    mContext.mCatchUp.IfStill([this] { return Contents(); },
                              [=, this] {
                                  // The text must be in mEdits before Update runs. With "A" shown
                                  // and "B" written, Update gets a header with "A", lays "B" over
                                  // it and emits nameChanged.
                                  mEdits.push_back({Field, Text});
                                  Update(mHeader);
                                  mRequests.Ask(SceneMessage(Method, mScene, sTerminatedText{Text}), Ended);
                              });
}

void cSceneBackend::setLockedFromUI(bool Locked)
{
    // An answered request is not enough: the header read back must have the wanted lock. Fail can
    // therefore get eDone here, and then reads the header once more as after a refusal.
    const auto Check = [this, Locked](cSceneRequests::eOutcome Outcome, const cZuNetMessage &Answer) {
        cSceneHeader Header;
        if (Outcome != cSceneRequests::eDone || !Header.UnpackZuNetMessage(Answer) || Header.mIsLocked != Locked)
            Fail(Locked ? tr("Preset %1 could not be locked.") : tr("Preset %1 could not be unlocked."), Outcome);
    };
    mRequests.Ask(SceneMessage(M_SCENE_GET_HEADER, mScene), Check,
                  {{nScenes::OBJECT.mName, SceneMessage(M_SCENE_SET_LOCKED, mScene, Locked)}});
}

void cSceneBackend::store()
{
    Change(SceneMessage(M_SCENE_STORE, mScene), tr("Preset %1 could not be stored."), {}, [this] {
        // The unit tells the new header later.
        cSceneHeader Header = mHeader;
        // Only this flag is changed ahead of the unit's news. Update comes before Stored, so
        // whoever hears Stored already finds hasData true.
        Header.mHasData = true;
        Update(Header);
        emit Stored();
    });
}

void cSceneBackend::deleteScene()
{
    Change(SceneMessage(M_SCENE_DELETE, mScene), tr("Preset %1 could not be deleted."));
}

void cSceneBackend::Update(cSceneHeader Header)
{
    // Later texts win: with "A" and then "B" waiting for the name, "B" is shown, and stays when
    // the answer to "A" has removed that one.
    for (const auto &[Field, Text] : mEdits)
        Header.*Field = Text;
    // The new header is in place before the first signal, because receivers read the properties
    // while they handle it.
    const cSceneHeader Old = std::exchange(mHeader, Header);
    const auto Announce = [&](auto Field, void (cSceneBackend::*Changed)()) {
        if (Old.*Field != Header.*Field)
            (this->*Changed)();
    };
    Announce(&cSceneHeader::mName, &cSceneBackend::nameChanged);
    Announce(&cSceneHeader::mComment, &cSceneBackend::descriptionChanged);
    Announce(&cSceneHeader::mIsLocked, &cSceneBackend::lockedChanged);
    Announce(&cSceneHeader::mHasData, &cSceneBackend::hasDataChanged);
    Announce(&cSceneHeader::mHasEmbeddedRecall, &cSceneBackend::hasEmbeddedRecallChanged);
    Announce(&cSceneHeader::mHasExternalControl, &cSceneBackend::hasExternalControlChanged);
    Announce(&cSceneHeader::mHasTrackPlayback, &cSceneBackend::hasTrackPlaybackChanged);
    Announce(&cSceneHeader::mAreAllFiltersSet, &cSceneBackend::hasAllFiltersSetChanged);
    // The old header counts too, so that a preset which has just lost its track is announced as
    // well.
    if (Old.mHasTrackPlayback || Header.mHasTrackPlayback) {
        // The track may be another one now.
        mIsTrackAskedFor = false;
        emit lacksTrackChanged();
    }
}

bool cSceneBackend::lacksTrack()
{
    if (!mHeader.mHasTrackPlayback)
        return false;
    // The flag is set before asking. Reading the property again, also in response to
    // lacksTrackChanged, then sends no second request until Update clears it.
    if (!std::exchange(mIsTrackAskedFor, true)) {
        GetObject(mLookUps, nPlayback::OBJECT.mName, [this](cSceneRequests::eOutcome, const cZuNetMessage &Status) {
            UBYTE Version = 0;
            nPlayback::sSceneTrack Track;
            mTrack.reset();
            if (Status.mMethod == M_REPLY_OK && Status.GetValues(Version, Track))
                mTrack = Track.mTrack;
            emit lacksTrackChanged();
        });
    }
    // An unknown track does not count as lacking: without an answer, or after a failed one, mTrack
    // is empty and this is false.
    return mTrack && !mContext.mTracks.has(*mTrack);
}

void cSceneBackend::AddObject(const std::string &Object, std::function<cZuNetMessage()> State, const QString &Failure)
{
    // State is called inside the function handed over as Before, not here, so it can use what
    // earlier answers have brought.
    Change(SceneMessage(M_SCENE_ADD_OBJECT, mScene, sTerminatedText{Object}, UWORD(0)), Failure, [=] {
        return cSceneRequests::sCommand{Object, State()};
    });
}

void cSceneBackend::RemoveObject(const std::string &Object, const QString &Failure)
{
    Change(SceneMessage(M_SCENE_REMOVE_OBJECTS, mScene, sTerminatedText{Object}), Failure);
}

void cSceneBackend::GetObject(cSceneRequests &Requests, const std::string &Object, cSceneRequests::fEnded Ended)
{
    // Here the name goes as a length and its bytes, not as terminated text. The length has one
    // byte, so a name may have 255 at most.
    const std::vector<UBYTE> Name(Object.begin(), Object.end());
    Requests.Ask(SceneMessage(M_SCENE_GET_OBJECT, mScene, UBYTE(Name.size()), std::span(Name)), std::move(Ended));
}

void cSceneBackend::Change(cZuNetMessage Request, const QString &Failure,
                           std::function<cSceneRequests::sCommand()> Before, std::function<void()> Done)
{
    const auto Ended = [this, Failure, Done](cSceneRequests::eOutcome Outcome, const cZuNetMessage &) {
        if (Outcome != cSceneRequests::eDone)
            Fail(Failure, Outcome);
        else if (Done)
            Done();
    };
    mRequests.AskAfter(std::move(Before), std::move(Request), Ended);
}

void cSceneBackend::Fail(const QString &Failure, cSceneRequests::eOutcome Outcome)
{
    // This takes the refused text off the screen at once. Texts still waiting in mEdits stay.
    Update(mContext.mPresets.Header(mScene));
    if (Outcome == cSceneRequests::eUnanswered) {
        Tell(Failure, tr("The unit does not answer."));
        return;
    }
    // A refusal gives no reason, and the news of a lock may still be on its way.
    mRequests.Ask(SceneMessage(M_SCENE_GET_HEADER, mScene),
                  [this, Failure](cSceneRequests::eOutcome Read, const cZuNetMessage &Answer) {
                      // The header read now serves twice: it corrects what is shown, and its lock
                      // picks the reason.
                      cSceneHeader Header;
                      if (Read == cSceneRequests::eDone && Header.UnpackZuNetMessage(Answer))
                          Update(Header);
                      Tell(Failure, Header.mIsLocked ? tr("It is locked.")
                                                     : tr("The unit's disk may be full, or the preset too large or "
                                                          "damaged: the event log tells more."));
                  });
}

void cSceneBackend::Tell(const QString &Failure, const QString &Reason)
{
    // Scenes count from 0 and the user from 1, so scene 0 is told as preset 1. Trimming removes
    // the space that an empty Reason leaves.
    emit mContext.mMainView.ShowDialog((Failure.arg(mScene + 1) + " " + Reason).trimmed(), false);
}
