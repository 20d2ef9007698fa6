#pragma once

#include "zunet/objects/SeekObject.h"

#include <deque>

/// Gives commands without data to objects of the connected unit, one after another. Built and deleted under the poll
/// lock.
class cUnitCommands : public cSeekObject {
public:
    cUnitCommands() : cSeekObject("SM Unit Commands", 0, false, 0) { }
    ~cUnitCommands() override { Unregister(); }

    /// Any thread. An object that does not exist leaves a trace.
    void Send(const std::string &Path, UWORD Method);

protected:
    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;

private:
    struct sCommand {
        std::string mPath;
        UWORD mMethod;
    };
    /// The first one's object is being sought.
    std::deque<sCommand> mWaiting;
};
