#pragma once

#include "zunet/objects/SeekObject.h"

#include <deque>

/// Gives commands to objects of the connected unit, one after another. Each seeks its object anew, so none meets an
/// object that has gone; or it remembers some, which must live as long as their unit: what is set after a command then
/// arrives after it, however slow the network is. Built and deleted under the poll lock.
class cUnitCommands : public cSeekObject {
public:
    explicit cUnitCommands(const std::string &Name = "SM Unit Commands", UWORD Remembered = 0)
        : cSeekObject(Name, 0, false, Remembered)
    {
    }
    ~cUnitCommands() override { Unregister(); }

    /// Any thread. An object that does not exist leaves a trace.
    void Send(const std::string &Path, UWORD Method);
    /// The message's method and data. The answer goes to the object of this process that has the handle: M_REPLY_FAIL
    /// when there is nobody to ask.
    void Send(const std::string &Path, cZuNetMessage Command, UWORD AnswerTo = INVALID_HANDLE);

    /// Finds an object to remember, so that the first command to it leaves at once, too.
    void Find(const std::string &Path) { Send(Path, M_INVALID_MESSAGE); }

    /// The commands that wait for that unit fail with it, and so do later ones, such as a text that is entered when its
    /// page goes. That is no error of theirs, and none opens it again.
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;

private:
    struct sCommand {
        std::string mPath;
        cZuNetMessage mMessage;
        UWORD mAnswerTo;
        bool mUnitHasGone = false;
    };
    /// Takes the first one away.
    void Fail();

    /// The first one's object is being sought.
    std::deque<sCommand> mWaiting;
    std::string mLostUnit;
};
