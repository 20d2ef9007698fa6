/*
 * Works through a queue of jobs on the stores of unit objects, each job a list of steps with one
 * cStoreRequest per step. A request finds its object, sends the command and reports the store that
 * comes back. The report is queued to the GUI thread, where StepEnded keeps it and then waits for
 * the others, starts the next round or ends the job. mRequests stands for the present round:
 * letting go of it ends the requests and voids their queued reports. A timer ends a job whose
 * objects stay silent.
 */
#include "StoreCopier.h"

#include "base/Trace.h"
#include "zunet/objects/SeekObject.h"
#include "zunet/objects/Syscall.h"

#include <algorithm>

/// Seeks one object, gives it a command and asks for its store. Objects don't answer commands: the store shows that
/// this one has arrived.
class cStoreRequest : public cSeekObject {
public:
    /// Ended is called on the syscall thread, with an empty store when there is none.
    cStoreRequest(const std::string &Name, std::string Path, UWORD Method, QByteArray Data,
                  std::function<void(const QByteArray &)> Ended)
        : cSeekObject(Name, 0, false, 0), mPath(std::move(Path)), mMethod(Method), mData(std::move(Data)),
          mEnded(std::move(Ended))
    {
        SeekObject(mPath);
    }
    ~cStoreRequest() override { Unregister(); }

private:
    void FoundObject(const std::string &, UWORD ConnectionId, UWORD Handle) override
    {
        if (Handle == INVALID_HANDLE) {
            ERR_TRACE("Can't find = \"%s\"", mPath.c_str());
            return mEnded({});
        }
        mAsked = ConnectionId;
        // A plain read needs no command before the question.
        if (mMethod != M_ALL_GET_CURRENT_STORE)
            SendValues(ConnectionId, Handle, mMethod, std::span(mData.constData(), std::size_t(mData.size())));
        SendValues(ConnectionId, Handle, M_ALL_GET_CURRENT_STORE);
    }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        // mAsked is empty before the question and after the first answer, so replies at other
        // times go to the base class.
        if (Message.mConnectionId != mAsked || (Message.mMethod != M_REPLY_OK && Message.mMethod != M_REPLY_FAIL))
            return cSeekObject::EntrypointMessage(Message);
        mAsked.reset();
        if (Message.mMethod == M_REPLY_OK)
            return mEnded({reinterpret_cast<const char *>(Message.mData.get()), Message.mLength});
        ERR_TRACE("\"%s\" refuses to tell its settings", mPath.c_str());
        mEnded({});
    }

    const std::string mPath;
    const UWORD mMethod;
    const QByteArray mData;
    const std::function<void(const QByteArray &)> mEnded;
    /// The connection that was asked: only its answer counts.
    std::optional<UWORD> mAsked;
};

cStoreCopier::cStoreCopier(std::string Name, std::function<void()> NotAllWritten, std::chrono::milliseconds Patience)
    : mName(std::move(Name)), mNotAllWritten(std::move(NotAllWritten))
{
    mSilence.setSingleShot(true);
    mSilence.setInterval(Patience);
    mSilence.callOnTimeout([this] {
        // The timer starts with each round and again with each answer, so by now all open requests
        // have been silent for the whole interval. The trace names the first of them.
        const auto Silent = std::ranges::find_if(*mRequests, [](const auto &Request) { return Request != nullptr; });
        ERR_TRACE("\"%s\" does not answer",
                  mJobs.front().mSteps[std::size_t(Silent - mRequests->begin())].mPath.c_str());
        EndJob({});
    });
}

cStoreCopier::~cStoreCopier()
{
    EndRequests();
    // Jobs without mEnded are the copies and resets. Those with one end here without a call.
    mHasLeftOut |= std::ranges::any_of(mJobs, [](const sJob &Job) { return !Job.mEnded; });
    TellWhatIsLeftOut();
}

void cStoreCopier::Copy(const std::string &Source, const std::vector<std::string> &Targets)
{
    Add({.mSteps = {{Source, M_ALL_GET_CURRENT_STORE}}, .mIsCopy = true}, Targets, M_ALL_SET_CURRENT_STORE);
}

void cStoreCopier::Reset(const std::vector<std::string> &Paths)
{
    Add({}, Paths, M_ALL_COPY_DEFAULT_TO_CURRENT_STORE);
}

void cStoreCopier::Read(const std::vector<std::string> &Paths, fEnded Ended)
{
    Add({.mEnded = std::move(Ended)}, Paths, M_ALL_GET_CURRENT_STORE);
}

void cStoreCopier::Write(const std::vector<sWrite> &Writes, fEnded Ended)
{
    sJob Job{.mEnded = std::move(Ended)};
    for (const sWrite &Write : Writes)
        Job.mSteps.push_back({Write.mPath, M_ALL_SET_CURRENT_STORE, Write.mStore});
    Add(std::move(Job), {}, M_ALL_SET_CURRENT_STORE);
}

void cStoreCopier::Add(sJob Job, const std::vector<std::string> &Paths, UWORD Method)
{
    for (const std::string &Path : Paths)
        Job.mSteps.push_back({Path, Method});
    // Without steps there is no job, and its mEnded is not called.
    if (Job.mSteps.empty())
        return;
    mJobs.push_back(std::move(Job));
    // With more than one, a job is running already, and EndJob starts this one in its turn.
    if (mJobs.size() == 1) {
        IsBusyChanged();
        StartSteps();
    }
}

void cStoreCopier::StartSteps()
{
    sJob &Job = mJobs.front();
    const std::size_t First = Job.mStarted;
    // Reads go one at a time, other commands all at once. A copy to 3 targets has 4 steps: the
    // first round starts step 0 and sets mStarted to 1, the second starts steps 1 to 3 and sets it
    // to 4.
    Job.mStarted = Job.mSteps[First].mMethod == M_ALL_GET_CURRENT_STORE ? First + 1 : Job.mSteps.size();
    Job.mStores.resize(Job.mStarted);
    EndRequests();
    const cPollLock Lock;
    mRequests = std::make_shared<tRequests>(Job.mSteps.size());
    for (std::size_t i = First; i < Job.mStarted; ++i) {
        const sStep &Step = Job.mSteps[i];
        // A request calls this from its own methods, so it must not be destroyed there: the queued
        // call leaves that to StepEnded. The weak pointer tells by then whether the round still
        // runs.
        const auto Ended = [this, i, Requests = std::weak_ptr(mRequests)](const QByteArray &Store) {
            QMetaObject::invokeMethod(
                this,
                [this, i, Requests, Store] {
                    if (!Requests.expired())
                        StepEnded(i, Store);
                },
                Qt::QueuedConnection);
        };
        (*mRequests)[i] =
            std::make_shared<cStoreRequest>(mName + " " + std::to_string(i + 1), Step.mPath, Step.mMethod,
                                            Job.mIsCopy && First > 0 ? Job.mStores.front() : Step.mStore, Ended);
    }
    mSilence.start();
}

void cStoreCopier::StepEnded(std::size_t Step, const QByteArray &Store)
{
    sJob &Job = mJobs.front();
    Job.mStores[Step] = Store;
    {
        const cPollLock Lock;
        (*mRequests)[Step].reset();
    }
    mSilence.start();
    if (std::ranges::any_of(*mRequests, [](const auto &Request) { return Request != nullptr; }))
        return;
    // The conversion to tStores copies the stores. EndJob needs that, as it moves the job out of
    // the queue while it still reads them.
    if (Job.mStarted == Job.mSteps.size() || (Job.mIsCopy && Job.mStores.front().isEmpty()))
        EndJob(Job.mStores);
    else
        StartSteps();
}

void cStoreCopier::EndRequests()
{
    const cPollLock Lock;
    mRequests.reset();
    mSilence.stop();
}

void cStoreCopier::EndJob(const tStores &Stores)
{
    EndRequests();
    const sJob Job = std::move(mJobs.front());
    mJobs.pop_front();
    // A copy whose source can't be read ends early: with 3 targets it has 1 store for 4 steps. An
    // empty store marks an object that was skipped.
    mHasLeftOut |= !Job.mEnded && (!Stores || Stores->size() < Job.mSteps.size() ||
                                   std::ranges::any_of(*Stores, &QByteArray::isEmpty));
    if (!mJobs.empty()) {
        StartSteps();
    } else {
        IsBusyChanged();
        TellWhatIsLeftOut();
    }
    // Comes last, from the local job: the callback may add jobs, and no member is used after it.
    if (Job.mEnded)
        Job.mEnded(Stores);
}

void cStoreCopier::TellWhatIsLeftOut()
{
    // The mark is cleared before the call, so that one call covers all jobs until the queue runs
    // empty and the next ones start without it.
    if (std::exchange(mHasLeftOut, false) && mNotAllWritten)
        mNotAllWritten();
}
