#pragma once

#include "zunet/objects/SharedRecords.h"

#include <functional>
#include <mutex>

/// Carries parameter values between the syscall thread and the GUI thread: those from the unit wait here until the GUI
/// thread takes them all at once, those that the user has set until the next tick. An edit whose link is not made yet,
/// or is being made anew, waits for it.
class cParameterPost : public cNetObject {
public:
    /// Answers are M_REPLY_OK, M_REPLY_FAIL and the methods that classes number for themselves. Of readings
    /// a newer one takes the place of one that still waits.
    enum eCarried { eParametersOnly, eAnswersToo, eNewestReadings };

    /// ValuesWait is called on the syscall thread when the first value waits again.
    cParameterPost(const std::string &Name, UWORD NumberOfParameters, std::function<void()> ValuesWait,
                   eCarried Carried = eParametersOnly);
    ~cParameterPost() override { Unregister(); }

    /// Fills in the values from the unit in the order in which they came, each as its method, the length of its data
    /// and the data. What the vector held goes, its memory is used again.
    void TakeValues(std::vector<UBYTE> &Values);
    /// Calls Receive(Method, Data) for each of such values, until it returns false.
    static void ForEachValue(const std::vector<UBYTE> &Values, auto Receive)
    {
        for (cFieldReader Reader(Values.data(), Values.size()); Reader.BytesLeft() > 0;) {
            UWORD Method = 0;
            UWORD Length = 0;
            Reader.Field(Method, Length);
            if (!Receive(Method, std::span(Values).subspan(Reader.Offset(), Length)))
                return;
            Reader.Skip(Length);
        }
    }

    /// Sends the message's method and data with the next tick, in place of an older value that still waits. When others
    /// may change the parameter, too, its values from the unit count again once that has answered the edit.
    void Send(const cZuNetMessage &Value, bool MayCross);
    /// Sends it at once, behind what waits and in place of nothing.
    void SendNow(const cZuNetMessage &Value, bool MayCross);
    void DropEdit(UWORD Method);
    /// For a parameter that is a record of which several people change parts, before its link is made.
    void AddRecord(UWORD Method, cSharedRecords::fTakeOver TakeOver);
    /// Sends the parts that differ from Before, and keeps the others as they are by now.
    void EditRecord(const cZuNetMessage &Before, const cZuNetMessage &Edited);
    /// Sends at once what waits and has its link.
    void SendEdits();

    /// Unlink asks for the end of the links with the present target. The edits so far still go to that, later ones
    /// never do.
    void LeaveTarget(const std::function<void()> &Unlink);
    /// The target has gone. Links that still wait are withdrawn; the edits wait for its successor, if it has one.
    /// Returns the parameters whose last edits may have met nobody any more.
    std::vector<UWORD> TargetGone(bool HasSuccessor);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;

private:
    struct sEdit {
        cZuNetMessage mValue;
        bool mMayCross;
        /// While no link is being made.
        int mTicksWithoutLink = 0;
    };

    struct sPlace {
        std::size_t mStart = 0;
        std::size_t mSize = 0;
    };

    /// Where in mValues the message's value goes. Under the mutex.
    std::size_t MakeRoomFor(const cZuNetMessage &Message);
    bool Carries(UWORD Method) const;
    /// What came before an edit is not shown after it. Under the mutex.
    void DropValues(UWORD Method);
    bool EditWaits(UWORD Method) const;
    /// False when the parameter has no link.
    bool TrySend(const sEdit &Edit);
    std::vector<sEdit> TakeEdits();

    const UWORD mNumberOfParameters;
    const eCarried mCarried;
    const std::function<void()> mValuesWait;
    cSharedRecords mCrossingEdits{*this};
    /// Former targets whose links have not ended yet. Under the poll lock.
    int mTargetsBeingLeft = 0;

    std::mutex mMutex;
    std::vector<UBYTE> mValues;
    /// For eNewestReadings, by parameter: where its reading lies in mValues.
    std::vector<sPlace> mPlaces;
    std::vector<sEdit> mEdits;
    /// Who finds none takes no lock.
    std::atomic<bool> mHasEdits = false;
};
