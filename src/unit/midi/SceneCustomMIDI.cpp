#include "SceneCustomMIDI.h"

#include "model/protocol/MIDI.h"
#include "unit/surfaces/QueueLink.h"

using namespace nSceneMIDI;

cSceneCustomMIDI::cSceneCustomMIDI() : cUnitObject(OBJECT.mName, OBJECT.mParameters)
{
    QueueLink({OBJECT.mName, RECALLED_BYTES.mId}, {nMIDI::OBJECT.mName, nMIDI::OTHER_BYTES.mId});
}

void cSceneCustomMIDI::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != M_SET_STRING) {
        cUnitObject::EntrypointMessage(Message);
        return;
    }
    sString String;
    Take(UnpackRecord(Message, String) ? String : sString());
}

void cSceneCustomMIDI::SetStatus(const cZuNetMessage &Status, bool)
{
    sString String;
    if (!UnpackStatus(Status, STATUS_VERSION, "Mismatched version numbers: %d", String))
        return;
    Take(String);
    if (!mString.mBytes.empty())
        InformEverybody(RECALLED_BYTES.mId, std::span(mString.mBytes));
}

void cSceneCustomMIDI::Take(const sString &String)
{
    mString = String;
    if (String.mBytes.size() <= MAX_LENGTH)
        return;
    ERR_TRACE("Length %d greater max allowed MIDI string length", int(String.mBytes.size()));
    mString = {};
}
