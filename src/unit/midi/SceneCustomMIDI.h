#pragma once

#include "model/protocol/SceneMIDI.h"
#include "unit/objects/UnitObject.h"

/// "Scene Custom MIDI": holds the string of MIDI bytes that a scene is about to get. Recalling a scene sends the
/// scene's to all MIDI controllers, and leaves that alone.
class cSceneCustomMIDI : public cUnitObject {
public:
    cSceneCustomMIDI();
    ~cSceneCustomMIDI() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;

protected:
    void GetStatus(cFieldWriter &Status) const override { Status.Field(nSceneMIDI::STATUS_VERSION, mString); }
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    /// Empty after one that is too long: no scene gets that of another.
    nSceneMIDI::sString mString;
};
