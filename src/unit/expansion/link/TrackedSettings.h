#pragma once

#include "unit/objects/UnitSettings.h"

/// Settings that take part when a stored scene is brought up to date: they give their state unless it is known not to
/// have changed since the tracking of changes began.
class cTrackedSettings : public cUnitSettings {
public:
    using cUnitSettings::cUnitSettings;

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod == M_CURRENT_STORE_TRACKING_CHANGES) {
            if (const auto Tracks = UnpackParameter(*this, Message, FORM_BYTE))
                mIsKnownUnchanged = *Tracks != 0;
        } else if (Message.mMethod == M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE && !mIsKnownUnchanged) {
            SendStatus(Message.mConnectionId, Message.mSource);
        } else {
            cUnitSettings::EntrypointMessage(Message);
        }
    }

protected:
    void Apply(int) override { mIsKnownUnchanged = false; }

private:
    bool mIsKnownUnchanged = false;
};
