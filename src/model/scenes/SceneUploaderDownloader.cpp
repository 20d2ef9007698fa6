/*
 * Sends a scene as a row of messages and rebuilds one from such a row. The parts carry no number,
 * so SendParts and TakePart must keep to the same order, and mStep alone tells what a message
 * means. Once a scene is complete or refused, NewScene must come before the next part: until then
 * a message is refused and empties the scene's data.
 */
#include "SceneUploaderDownloader.h"

#include "base/Trace.h"
#include "zunet/objects/Syscall.h"

void cSceneUploaderDownloader::NewScene()
{
    mScene.Reset();
    mStep = eHeader;
    mPosition = 0;
}

cSceneUploaderDownloader::eProgress cSceneUploaderDownloader::SceneGotInfo(const cZuNetMessage &Message)
{
    // TakePart moves mStep on before it reads, so the trace needs the step from before.
    const eStep Step = mStep;
    if (!TakePart(Message)) {
        ERR_TRACE("Bad part of a scene, Step: %d, Length: %d, ConnectionId: %d", Step, Message.mLength,
                  Message.mConnectionId);
        mScene.mData.Reset();
        mStep = eEnded;
        return eSceneRefused;
    }
    // A length of 0 completes the scene with its third message, as SendParts then sends no piece.
    if (mStep != eData || mPosition < mScene.mData.GetLength())
        return eMoreToCome;
    mStep = eEnded;
    return eSceneComplete;
}

bool cSceneUploaderDownloader::TakePart(const cZuNetMessage &Message)
{
    switch (mStep) {
    case eHeader:
        mStep = eRecallFilters;
        return mScene.mHeader.UnpackZuNetMessage(Message);
    case eRecallFilters: {
        mStep = eDataLength;
        int Offset = 0;
        return mScene.mRecallFilters.GetSceneSafesOrRecallFilterFromZuNetMessage(Message, Offset);
    }
    case eDataLength: {
        mStep = eData;
        ULONG Length = 0;
        return Message.GetValues(Length) && mScene.mData.SetLength(Length);
    }
    case eData:
        mScene.mData.UnpackZuNetMessage(Message, mPosition);
        // An empty piece would bring the scene no nearer to its end.
        return Message.mLength > 0;
    default:
        return false;
    }
}

void cSceneUploaderDownloader::SendParts(UWORD ConnectionId, UWORD Handle, UWORD Method, UWORD Source) const
{
    cZuNetMessage Message;
    Message.mConnectionId = ConnectionId;
    Message.mDestination = Handle;
    Message.mSource = Source;
    Message.mMethod = Method;

    mScene.mHeader.CreateZuNetMessage(Message);
    SyscallSendMessage(Message);

    int Offset = 0;
    // The filter is written into the space the message has, so the length comes first.
    Message.SetLength(UWORD(cUnitSceneSafesOrRecallFilter::GetMessageLength()));
    mScene.mRecallFilters.AddSceneSafesOrRecallFilterToZuNetMessage(Message, Offset);
    SyscallSendMessage(Message);

    Message.SetValues(mScene.mData.GetLength());
    SyscallSendMessage(Message);

    // CreateZuNetMessage moves Position on.
    for (ULONG Position = 0; Position < mScene.mData.GetLength();) {
        mScene.mData.CreateZuNetMessage(Message, Position);
        SyscallSendMessage(Message);
    }
}

void cSceneUploaderDownloader::SendScene(UWORD ConnectionId, UWORD Handle, UWORD SceneNumber) const
{
    cZuNetMessage Start;
    // Only this message names the scene, so it must go ahead of the parts.
    Start.SetValues(SceneNumber);
    Start.mConnectionId = ConnectionId;
    Start.mDestination = Handle;
    Start.mMethod = M_SCENE_UPLOAD_START;
    SyscallSendMessage(Start);
    SendParts(ConnectionId, Handle, M_SCENE_UPLOAD, ROUTER_HANDLE);
}
