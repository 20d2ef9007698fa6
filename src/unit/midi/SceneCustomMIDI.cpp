/*
 * Holds one string of MIDI bytes that a message sets and a scene's status carries, and passes a
 * recalled scene's string on through a queue link to the bytes that MIDI controllers get.
 */
#include "SceneCustomMIDI.h"

#include "model/protocol/MIDI.h"
#include "unit/surfaces/QueueLink.h"

using namespace nSceneMIDI;

namespace {

bool IsShortEnough(const sString &String)
{
    if (String.mBytes.size() <= MAX_LENGTH)
        return true;
    ERR_TRACE("Length %d greater max allowed MIDI string length", int(String.mBytes.size()));
    return false;
}

} // namespace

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
    mString = {};
    if (sString String; UnpackRecord(Message, String) && IsShortEnough(String))
        mString = String;
}

void cSceneCustomMIDI::SetStatus(const cZuNetMessage &Status, bool)
{
    sString String;
    // The three checks together let bytes out: a status of another version, a string that is too
    // long and an empty one each send nothing.
    if (UnpackStatus(Status, STATUS_VERSION, "Mismatched version numbers: %d", String) && IsShortEnough(String) &&
        !String.mBytes.empty())
        InformEverybody(RECALLED_BYTES.mId, std::span(String.mBytes));
}
