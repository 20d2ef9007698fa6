#pragma once

#include "base/Types.h"

#include <QTimer>

#include <deque>
#include <functional>
#include <memory>
#include <optional>

class cStoreRequest;

/// Reads, writes and resets the stores of unit objects: all that an object holds, as bytes that only it understands.
///
/// Jobs run in the order in which they were given, and their objects in the order of the list. What changes the unit
/// waits for no answer in between: on a slow network a copy to all channels would overwrite what the user has set there
/// since. An object that is not there, or refuses, leaves a trace and is skipped; one that says nothing leaves a trace
/// and ends its job. GUI thread; it can be deleted at any moment, which ends all jobs.
class cStoreCopier : public QObject {
public:
    /// How long an object may say nothing, for copiers that are made from now on.
    inline static std::chrono::milliseconds mPatience = std::chrono::seconds(5);

    struct sWrite {
        std::string mPath;
        QByteArray mStore;
    };
    /// What each object holds at the end, empty for those that were skipped; none when one of them said nothing.
    using tStores = std::optional<std::vector<QByteArray>>;
    using fEnded = std::function<void(const tStores &)>;

    /// The name is that of its net object. NotAllWritten is called once the jobs have ended when a copy or a reset has
    /// left out an object, also by the copier's own end.
    explicit cStoreCopier(std::string Name, std::function<void()> NotAllWritten = {},
                          std::chrono::milliseconds Patience = mPatience);
    ~cStoreCopier() override;

    /// Writes nothing when the source can't be read.
    void Copy(const std::string &Source, const std::vector<std::string> &Targets);
    void Reset(const std::vector<std::string> &Paths);
    /// Reads the store of each object; there must be at least one.
    void Read(const std::vector<std::string> &Paths, fEnded Ended);
    void Write(const std::vector<sWrite> &Writes, fEnded Ended);

    bool IsBusy() const { return !mJobs.empty(); }

protected:
    virtual void IsBusyChanged() { }

private:
    struct sStep {
        std::string mPath;
        UWORD mMethod;
        QByteArray mStore = {};
    };
    struct sJob {
        std::vector<sStep> mSteps = {};
        fEnded mEnded = {};
        /// The later steps write what the first has read.
        bool mIsCopy = false;
        /// What each step has read.
        std::vector<QByteArray> mStores = {};
        std::size_t mStarted = 0;
    };
    /// By step; none for those that have ended or not started.
    using tRequests = std::vector<std::shared_ptr<cStoreRequest>>;

    void Add(sJob Job, const std::vector<std::string> &Paths, UWORD Method);
    void StartSteps();
    void StepEnded(std::size_t Step, const QByteArray &Store);
    void EndRequests();
    void EndJob(const tStores &Stores);
    void TellWhatIsLeftOut();

    const std::string mName;
    const std::function<void()> mNotAllWritten;
    bool mHasLeftOut = false;
    std::deque<sJob> mJobs;
    QTimer mSilence;
    /// Late answers end with it. Changed under the poll lock.
    std::shared_ptr<tRequests> mRequests;
};
