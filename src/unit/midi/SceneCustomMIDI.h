#pragma once

#include "model/protocol/SceneMIDI.h"
#include "unit/objects/UnitObject.h"

/// "Scene Custom MIDI": holds a string of MIDI bytes; recalling a scene sends the scene's to all MIDI controllers.
class cSceneCustomMIDI : public cUnitObject {
public:
    cSceneCustomMIDI();
    ~cSceneCustomMIDI() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;

protected:
    void GetStatus(cFieldWriter &Status) const override { Status.Field(nSceneMIDI::STATUS_VERSION, mString); }
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    /// One that is too long leaves an empty string: no scene gets that of another.
    void Take(const nSceneMIDI::sString &String);

    nSceneMIDI::sString mString;
};
