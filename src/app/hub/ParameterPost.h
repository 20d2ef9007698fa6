#pragma once

#include "ui/drivers/CrossingEdits.h"

#include <functional>

/// Carries parameter values between the syscall thread and the GUI thread: those from the unit wait here until the GUI
/// thread takes them all at once, those that the user has set until the next tick.
class cParameterPost : public cNetObject {
public:
    /// ValuesWait is called on the syscall thread when the first value waits again.
    cParameterPost(const std::string &Name, UWORD NumberOfParameters, std::function<void()> ValuesWait);
    ~cParameterPost() override { Unregister(); }

    /// Fills in the values from the unit in the order in which they came, each as its method, the length of its data
    /// and the data. What the vector held goes, its memory is used again.
    void TakeValues(std::vector<UBYTE> &Values);

    /// Sends the message's method and data with the next tick, in place of an older value that still waits. When the
    /// unit's value may cross it on the way, the present one is fetched afterwards.
    void Send(const cZuNetMessage &Value, bool MayCross);
    void DropEdit(UWORD Method);
    /// Sends what waits at once, for before the subscribers change.
    void SendEdits();

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;

private:
    const UWORD mNumberOfParameters;
    const std::function<void()> mValuesWait;
    cCrossingEdits mCrossingEdits;

    std::mutex mMutex;
    std::vector<UBYTE> mValues;
    std::vector<cZuNetMessage> mEdits;
};
