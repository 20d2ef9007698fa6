/*
 * Reads the MIDI string, the network message and the track of a preset for dialogs, and writes
 * back what the user has changed. Fetch asks through the preset's own cSceneBackend and ignores
 * answers that a later fetch has overtaken. What arrives is kept together with the number of its
 * preset, in mMessagesOf or mTrackOf. The setters compare with that: for the preset shown they
 * send only differences, for another one they send everything.
 */
#include "SceneExtrasBackend.h"

#include "base/Trace.h"
#include "model/protocol/CustomIPSend.h"
#include "model/protocol/SceneMIDI.h"
#include "model/scenes/CustomIPMessageForPresets.h"
#include "zunet/objects/SharedRecords.h"

#include <utility>

namespace {
// The order matters: these values, 0 and 1, stand in mSendType of the message.
enum eSendType : UBYTE { eTCP, eUDP };
}

cSceneRequests::fEnded cSceneExtrasBackend::OnlyLatest(int &Fetches, cSceneRequests::fEnded Ended)
{
    // Own is fixed when the request is made, while Fetches is a reference and goes on counting.
    // Two fetches get 1 and 2; when the answer to the first comes, the counter is 2 and the answer
    // is dropped without a word. The counter must outlive the request.
    return [&Fetches, Own = ++Fetches, Ended](cSceneRequests::eOutcome Outcome, const cZuNetMessage &Answer) {
        if (Own == Fetches)
            Ended(Outcome, Answer);
    };
}

void cSceneExtrasBackend::FetchFailed(int Number)
{
    emit fetchFailed();
    Scene(Number)->Tell(tr("Preset %1 could not be read. The event log tells more."));
}

void cSceneExtrasBackend::Fetch(int Number, const sObject &Object, int &Fetches,
                                std::function<void(const cZuNetMessage &)> Show)
{
    // A refusal is no failure here, since it means that the preset does not hold the object. Show
    // then gets a message without data; only silence of the unit leads to FetchFailed.
    const auto Ended = [this, Number, Show](cSceneRequests::eOutcome Outcome, const cZuNetMessage &Status) {
        if (Outcome == cSceneRequests::eUnanswered)
            FetchFailed(Number);
        else
            Show(Outcome == cSceneRequests::eDone ? Status : SceneMessage(M_REPLY_FAIL));
    };
    if (Scene(Number))
        Scene(Number)->GetObject(Object.mName, OnlyLatest(Fetches, Ended));
}

void cSceneExtrasBackend::requestCustomMIDIAndIPForScene(int SceneIndex)
{
    // The two fetches follow each other under one counter, so a newer request stops the chain at
    // either step. Nothing is stored until both answers are there, which keeps the MIDI string and
    // the IP message of one preset together.
    Fetch(SceneIndex, nSceneMIDI::OBJECT, mMessageFetches, [this, SceneIndex](const cZuNetMessage &MIDI) {
        Fetch(SceneIndex, nCustomIPSend::OBJECT, mMessageFetches, [this, SceneIndex, MIDI](const cZuNetMessage &IP) {
            mMessagesOf = SceneIndex;
            ShowMIDI(MIDI);
            mIP = ReadIP(IP);
            emit customIPForSceneChanged();
            emit customMIDIAndIPReady();
        });
    });
}

void cSceneExtrasBackend::ShowMIDI(const cZuNetMessage &Status)
{
    UBYTE Version = 0;
    nSceneMIDI::sString String;
    // Clearing comes first, so that a missing, unreadable, too long or differently versioned
    // string shows as empty and not as that of the preset before.
    mMIDI.clear();
    if (Status.mLength > 0 && Status.GetValues(Version, String)) {
        if (Version != nSceneMIDI::STATUS_VERSION)
            ERR_TRACE("GotCustomMIDIString - Mismatched version numbers: %d", Version);
        else if (String.mBytes.size() > nSceneMIDI::MAX_STORED_LENGTH)
            ERR_TRACE("Length %d greater max allowed MIDI string length", int(String.mBytes.size()));
        else
            mMIDI = {String.mBytes.begin(), String.mBytes.end()};
    }
    emit customMIDIForSceneChanged();
}

cSceneExtrasBackend::sIPMessage cSceneExtrasBackend::ReadIP(const cZuNetMessage &Status)
{
    sCustomIPMessageForPresets Message;
    // This holds for a preset without a message, and for a version that cannot be read: both show
    // as UDP. A readable status replaces it.
    Message.mSendType = eUDP;
    if (Status.mLength > 0) {
        // The first byte is the version. Older ones from 1 on are accepted, and FromMessage is
        // told which one it has and that the data begins behind it.
        const UBYTE Version = Status.GetDataBufferUBYTE(0);
        if (Version < 1 || Version > sCustomIPMessageForPresets::VERSION)
            ERR_TRACE("GotCustomIPMessage - Mismatched version numbers: %d", Version);
        else
            Message.FromMessage(Status, sizeof Version, Version);
    }
    return {.mAddress = QString::fromLatin1(Message.mAddress.c_str()),
            .mIsTCP = Message.mSendType == eTCP,
            .mPort = Message.mPort,
            .mBytes = {Message.mPayload, Message.mPayload + Message.mLength}};
}

void cSceneExtrasBackend::setCustomMIDIAndIPForScene(int SceneIndex, const QList<int> &MIDIString,
                                                     const QString &IPAddress, bool IPIsTCP, int IPPort,
                                                     const QList<int> &IPString)
{
    if (!Scene(SceneIndex))
        return;
    // What the user has left as it was shown may have been changed by somebody else since.
    const bool IsShown = std::exchange(mMessagesOf, SceneIndex) == SceneIndex;
    // When another preset was shown, the comparison would mean nothing, so the string counts as
    // edited even if it is equal.
    const bool IsMIDIEdited = !IsShown || MIDIString != mMIDI;
    mMIDI = MIDIString;
    // The new message becomes the one shown before any answer comes, so a second call with the
    // same values sends nothing.
    const sIPMessage ShownIP = std::exchange(mIP, {IPAddress, IPIsTCP, IPPort, IPString});
    emit customMIDIForSceneChanged();
    emit customIPForSceneChanged();
    // An older unit deletes a preset, name and recall scope too, when its last object is removed: what stays goes
    // first.
    if (IsMIDIEdited && !mMIDI.isEmpty())
        StoreMIDI(*Scene(SceneIndex));
    if (!IsShown || mIP != ShownIP)
        StoreIP(*Scene(SceneIndex), mIP, IsShown ? std::optional(ShownIP) : std::nullopt);
    // If the user clears the MIDI string and enters an IP message, the message is added above and
    // the string removed here, so the preset is not without an object in between.
    if (IsMIDIEdited && mMIDI.isEmpty())
        StoreMIDI(*Scene(SceneIndex));
}

void cSceneExtrasBackend::StoreMIDI(cSceneBackend &Preset)
{
    using namespace nSceneMIDI;
    const QString Failure = tr("The MIDI string of preset %1 could not be changed.");
    // A string that is too long is not sent at all, while StoreIP sends the beginning of one.
    if (std::size_t(mMIDI.size()) > MAX_LENGTH)
        ERR_TRACE("MIDI string too long (%d), not stored", mMIDI.size());
    else if (mMIDI.isEmpty())
        Preset.RemoveObject(OBJECT.mName, Failure);
    else
        Preset.AddObject({OBJECT.mName, SceneMessage(M_SET_STRING, sString{{mMIDI.begin(), mMIDI.end()}})}, Failure);
}

void cSceneExtrasBackend::StoreIP(cSceneBackend &Preset, const sIPMessage &Edited,
                                  const std::optional<sIPMessage> &Shown)
{
    using namespace nCustomIPSend;
    const QString Failure = tr("The IP message of preset %1 could not be changed.");
    // The bytes alone decide: a message without them is removed even if it has an address and a
    // port.
    if (Edited.mBytes.isEmpty()) {
        Preset.RemoveObject(OBJECT.mName, Failure);
        return;
    }
    // Two callbacks share this copy: the answer to GetObject may change it, and State reads it
    // afterwards.
    const auto Stored = std::make_shared<sIPMessage>(Edited);
    // The unit's present message is read only if the user saw an earlier one, as TakeOver needs
    // all three. If the read is refused, the edit stays as it is.
    if (Shown)
        Preset.GetObject(OBJECT.mName, [=](cSceneRequests::eOutcome Outcome, const cZuNetMessage &Status) {
            if (Outcome == cSceneRequests::eDone)
                TakeOver(*Stored, *Shown, ReadIP(Status));
        });
    const auto State = [Stored] {
        const QList<int> &Bytes = Stored->mBytes;
        sCustomIPMessageForPresets Message;
        if (Bytes.size() > Message.MAX_LENGTH)
            ERR_TRACE("CustomIP string too long (%d), truncating", Bytes.size());
        Message.mSendType = Stored->mIsTCP ? eTCP : eUDP;
        Message.mAddress = Stored->mAddress.toLatin1().toStdString();
        Message.mPort = UWORD(Stored->mPort);
        // The limited length also bounds the copying below, so the message does not claim more
        // bytes than were put in.
        Message.mLength = UWORD(std::min<int>(Bytes.size(), Message.MAX_LENGTH));
        std::copy_n(Bytes.begin(), Message.mLength, Message.mPayload);
        return SceneMessage(M_SET_MESSAGE, Message);
    };
    Preset.AddObject(OBJECT.mName, State, Failure);
}

void cSceneExtrasBackend::requestPlaybackInfoForScene(int SceneIndex)
{
    // Tracks have a counter of their own, so fetching messages does not cancel this.
    Fetch(SceneIndex, nPlayback::OBJECT, mTrackFetches, [this, SceneIndex](const cZuNetMessage &Status) {
        UBYTE Version = 0;
        mTrackOf = SceneIndex;
        // Having no track is a result too: mTrackOf is set all the same, and the setter can then
        // tell whether anything was changed.
        if (Status.mLength == 0 || !Status.GetValues(Version, mTrack))
            mTrack = {};
        emit playbackInfoForSceneChanged();
        emit playbackInfoReady();
    });
}

void cSceneExtrasBackend::setPlaybackInfoForScene(int SceneIndex, int Track, int Mode)
{
    using namespace nPlayback;
    if (!Scene(SceneIndex))
        return;
    const sSceneTrack Shown = std::exchange(mTrack, {UWORD(Track), UBYTE(Mode)});
    // The exchange stands left of the && so that mTrackOf is updated in either case. An equal
    // track is still sent when it was shown for another preset.
    if (std::exchange(mTrackOf, SceneIndex) == SceneIndex && mTrack == Shown)
        return;
    emit playbackInfoForSceneChanged();
    const QString Failure = tr("The track of preset %1 could not be changed.");
    // Without a track the object is removed, whatever Mode says.
    if (Track == NO_TRACK)
        Scene(SceneIndex)->RemoveObject(OBJECT.mName, Failure);
    else
        Scene(SceneIndex)->AddObject({OBJECT.mName, SceneMessage(SCENE_TRACK.mId, mTrack)}, Failure);
}
