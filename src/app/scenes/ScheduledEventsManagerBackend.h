#pragma once

#include "ScheduledEventBackend.h"

#include "app/context/PageContext.h"

/// The unit's schedule: shows its events, and sends those that are edited.
class cScheduledEventsManagerBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QObject *events READ events CONSTANT)

public:
    explicit cScheduledEventsManagerBackend(cPageContext &Context);

    QQmlObjectListModel<cScheduledEventBackend> *events() { return &mEvents; }

    /// The event does the first of these: a Scene that is not negative, such a Track, EmailLogs. Whoever had the event
    /// before him when he began to edit it gives it as Seen: what he left alone stays as it is by now.
    Q_INVOKABLE void updateEvent(int EventNumber, bool Active, bool Once, bool Monday, bool Tuesday, bool Wednesday,
                                 bool Thursday, bool Friday, bool Saturday, bool Sunday, int Scene, int Track,
                                 int Channel, bool EmailLogs, int Hour, int Minute, int Second,
                                 const QVariant &Seen = {});

    /// What is chosen there comes as one of the two signals, and changes no event.
    Q_INVOKABLE QObject *createSceneGridSelection(int SceneNumber);
    Q_INVOKABLE QObject *createTrackGridSelection(int TrackNumber);
    Q_INVOKABLE void gridItemChosen(int GridType, int Number, int);

signals:
    void sceneSelected(int sceneNumber);
    void trackSelected(int trackNumber);

private:
    enum eGridType { eTrackGrid, eSceneGrid };

    cPageContext &mContext;
    QQmlObjectListModel<cScheduledEventBackend> mEvents{this};
    cUnitMirror mMirror;
};
