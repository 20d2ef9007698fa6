#pragma once

#include "model/events/TraceEvent.h"
#include "ui/QObjectCppOwned.h"

#include <QRegularExpression>

/// One event as pages show it.
class cEventLogItem : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString text READ GetText CONSTANT)
    /// The text without what only developers need: an error trace's label and its place in the source.
    Q_PROPERTY(QString message READ GetMessage CONSTANT)
    Q_PROPERTY(int level READ GetLevel CONSTANT)
    Q_PROPERTY(bool error READ IsError CONSTANT)
    Q_PROPERTY(bool notification READ IsNotification CONSTANT)
    Q_PROPERTY(bool old READ IsOld CONSTANT)
    Q_PROPERTY(bool isUnitEvent READ IsUnitEvent CONSTANT)

public:
    cEventLogItem(const sTraceEvent &Event, bool IsUnitEvent, QObject *Parent)
        : cQObjectCppOwned(Parent), mText(QString::fromStdString(Event.mText).replace('\n', ' ')),
          mDate(Event.mDateTime), mLevel(Event.mLevel), mIsOld(Event.mSequenceNumber < 0), mIsUnitEvent(IsUnitEvent)
    {
    }

    const QString &GetText() const { return mText; }
    QString GetMessage() const
    {
        static const QRegularExpression FOR_DEVELOPERS(R"(^ERROR: |\t\(file:///.*$)");
        return QString(mText).remove(FOR_DEVELOPERS);
    }
    const QDateTime &GetDate() const { return mDate; }
    /// What the log's clock showed, also in the hour that summer time takes from this computer.
    Q_INVOKABLE QString dateText(const QString &Format) const
    {
        return QDateTime(mDate.date(), mDate.time(), Qt::UTC).toString(Format);
    }
    EventLogger::eEventLogLevel GetLevel() const { return mLevel; }
    bool IsError() const { return mLevel == EventLogger::eError || mLevel == EventLogger::eExplicitError; }
    bool IsNotification() const { return mLevel == EventLogger::eNotification; }
    /// From an earlier run of whoever reported it.
    bool IsOld() const { return mIsOld; }
    bool IsUnitEvent() const { return mIsUnitEvent; }
    /// Hides what came before it.
    bool IsMarker() const { return mText == EVENT_LOG_SUPPRESSION_MARKER; }

private:
    const QString mText;
    const QDateTime mDate;
    const EventLogger::eEventLogLevel mLevel;
    const bool mIsOld;
    const bool mIsUnitEvent;
};
