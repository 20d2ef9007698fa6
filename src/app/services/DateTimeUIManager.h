#pragma once

#include "app/context/PageContext.h"
#include "model/protocol/DateTime.h"

#include <QTimer>

/// The unit's clock: read once after connecting and while a page shows it, and set.
class cDateTimeUIManager : public cQObjectCppOwned {
    Q_OBJECT
    /// Date and time as the unit has told them last; 0 before it has.
    Q_PROPERTY(int year READ year NOTIFY timeChanged)
    Q_PROPERTY(int month READ month NOTIFY timeChanged)
    Q_PROPERTY(int day READ day NOTIFY timeChanged)
    Q_PROPERTY(int hour READ hour NOTIFY timeChanged)
    Q_PROPERTY(int minute READ minute NOTIFY timeChanged)
    Q_PROPERTY(int second READ second NOTIFY timeChanged)
    Q_PROPERTY(QString unitTimeString READ unitTimeString NOTIFY timeChanged)
    Q_PROPERTY(QString localTimeString READ localTimeString NOTIFY timeChanged)
    Q_PROPERTY(bool liveUpdatesActive READ liveUpdatesActive WRITE setLiveUpdatesActive NOTIFY liveUpdatesActiveChanged)

public:
    static constexpr int AUTO_TIME_SYNC_MAX_DISCREPANCY_SECONDS = 120;

    explicit cDateTimeUIManager(cPageContext &Context);

    int year() const { return mTime.mYear; }
    int month() const { return mTime.mMonth; }
    int day() const { return mTime.mDay; }
    int hour() const { return mTime.mHour; }
    int minute() const { return mTime.mMinute; }
    int second() const { return mTime.mSecond; }
    /// Like localTimeString, also in the hour that summer time takes from this computer.
    QString unitTimeString() const { return mTime.In(Qt::UTC).toString("ddd MMM d HH:mm:ss yyyy"); }
    QString localTimeString() const { return QDateTime::currentDateTime().toString(); }
    bool liveUpdatesActive() const { return mPollTimer.isActive(); }
    void setLiveUpdatesActive(bool Active);

    /// The pages are busy until the unit has answered. A time that does not exist leaves only a trace.
    Q_INVOKABLE void setUnitDateTime(int Year, int Month, int Day, int Hour, int Minute, int Second);
    Q_INVOKABLE void adjustUnitTimeByHours(int Hours);
    void SyncUnitToLocalTime();

signals:
    void timeChanged();
    void liveUpdatesActiveChanged();
    /// After connecting, when the unit's clock is far from this computer's.
    void SyncNeeded();

private:
    void Set(const QDateTime &Time);
    void RequestTime();
    void Poll();
    void TimeReceived(const nDateTime::sDateTime &Time);
    void CheckUnitTimeAutoSync();
    void CheckTimeWasTaken();

    cMainView &mMainView;
    cUnitMirror mMirror;
    QTimer mPollTimer;
    nDateTime::sDateTime mTime;
    bool mHasAnswered = false;
    int mOpenRequests = 0;
    /// What the user has set, until the unit has answered.
    std::optional<nDateTime::sDateTime> mTimeSet;
    cBusyHolder mBusy{mMainView};
};
