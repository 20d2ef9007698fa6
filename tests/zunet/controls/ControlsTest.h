#pragma once

#include "MessagingCoreTest.h"

/// A hand that sends to a control, and a listener that follows its parameters.
class cControlsTest : public cMessagingCoreTest {
protected:
    void Follow(const cNetObject &Control, UWORD Method, bool Sync = false)
    {
        Link({.mSourceParam = Method,
              .mDestParam = Method,
              .mSourcePath = Control.GetName(),
              .mDestinationPath = "Listener",
              .mSync = Sync});
    }

    template <class... tValues>
    void Send(const cNetObject &Control, UWORD Method, const tValues &...Values)
    {
        mHand.Send(Control, Method, Values...);
        Deliver();
    }

    /// What the listener has heard of a parameter since the last call.
    std::vector<std::vector<int>> Heard(UWORD Method)
    {
        auto Data = mListener.Received(Method);
        mListener.mMessages.clear();
        return Data;
    }

    cRecordingObject mHand{"Hand"};
    cRecordingObject mListener{"Listener"};
};
