#pragma once

#include "model/protocol/Schedule.h"
#include "ui/QObjectCppOwned.h"

#include <QVariant>

Q_DECLARE_METATYPE(cScheduledEvent)

class cPageContext;

#define EVENT_PROPERTY(tType, Name, Value)               \
    Q_PROPERTY(tType Name READ Name NOTIFY eventChanged) \
    tType Name() const                                   \
    {                                                    \
        return Value;                                    \
    }

/// One of the unit's scheduled events, and the texts of its row.
class cScheduledEventBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(int eventNumber MEMBER mEventNumber CONSTANT)

public:
    cScheduledEventBackend(const cPageContext &Context, int EventNumber);

    const cScheduledEvent &Get() const { return mEvent; }
    /// As it is now, for whoever begins to edit it.
    Q_INVOKABLE QVariant present() const { return QVariant::fromValue(mEvent); }
    void Show(const cScheduledEvent &Event);

    EVENT_PROPERTY(bool, isActive, mEvent.mActive)
    EVENT_PROPERTY(bool, isOnce, mEvent.mRunOnce)
    /// Both are -1 for an event of another kind.
    EVENT_PROPERTY(int, sceneNumber, NumberOf(cScheduledEvent::eSceneRecall))
    EVENT_PROPERTY(int, trackNumber, NumberOf(cScheduledEvent::eAudioPlayback))
    /// Nothing is stored in its preset, or its track has been deleted.
    EVENT_PROPERTY(bool, lacksTarget, LacksTarget())
    EVENT_PROPERTY(int, trackChannel, mEvent.mChannel)
    EVENT_PROPERTY(bool, emailLogs, mEvent.mType == cScheduledEvent::eEmailLogs)
    EVENT_PROPERTY(bool, monday, mEvent.mDays[0])
    EVENT_PROPERTY(bool, tuesday, mEvent.mDays[1])
    EVENT_PROPERTY(bool, wednesday, mEvent.mDays[2])
    EVENT_PROPERTY(bool, thursday, mEvent.mDays[3])
    EVENT_PROPERTY(bool, friday, mEvent.mDays[4])
    EVENT_PROPERTY(bool, saturday, mEvent.mDays[5])
    EVENT_PROPERTY(bool, sunday, mEvent.mDays[6])
    EVENT_PROPERTY(int, hour, mEvent.mHour)
    EVENT_PROPERTY(int, minute, mEvent.mMinute)
    EVENT_PROPERTY(int, second, mEvent.mSecond)
    EVENT_PROPERTY(QString, isActiveString, !isActive() ? tr("Inactive") : isOnce() ? tr("Once") : tr("Repeat"))
    EVENT_PROPERTY(QString, timeString, QString::asprintf(" %02d:%02d:%02d", hour(), minute(), second()))
    EVENT_PROPERTY(QString, daysString, Days())
    EVENT_PROPERTY(QString, eventDescription, Description())

signals:
    /// Also when a preset or a track has another name, or is gone.
    void eventChanged();

private:
    int NumberOf(cScheduledEvent::eType Type) const { return mEvent.mType == Type ? mEvent.mNumber : -1; }
    bool LacksTarget() const;
    QString Days() const;
    QString Description() const;

    const cPageContext &mContext;
    const int mEventNumber;
    cScheduledEvent mEvent;
};

#undef EVENT_PROPERTY
