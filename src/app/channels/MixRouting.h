#pragma once

#include "app/context/PageContext.h"

class cAssignsHub;
class cSends;

/// The crosspoints of one channel: of an input those into its zones, of a zone all that are mixed into it.
class cMixRouting : public QObject {
    Q_OBJECT

public:
    cMixRouting(cPageContext &Context, sPlace Place) : mContext(Context), mPlace(Place) { }
    /// Call it once, before anything else: the hub is made after the channels.
    void SetAssigns(cAssignsHub &Assigns);

    /// The crosspoints that are assigned and in use. Of a zone: inputs, then zones, then returns.
    const QList<QObject *> &Active() const { return mActive; }
    /// One of its crosspoints has been switched.
    void ScheduleUpdate() { mUpdate.Schedule(); }

    /// The picker switches the crosspoints by itself.
    QObject *CreatePicker();
    Q_INVOKABLE void gridItemsChanged(int GridType, const QList<int> &Params, const QList<bool> &Selected);

signals:
    void ActiveChanged();

private:
    /// The second parameter of the items in a zone's picker.
    enum eSender { eInput, eZone, eReturn };

    bool IsOfInput() const { return mPlace.mKind == sPlace::INPUT; }
    cSends &Sends(int Kind) const;
    void Update();
    QObject *CreateZonesPicker();
    QObject *CreateSendersPicker();

    cPageContext &mContext;
    const sPlace mPlace;
    cAssignsHub *mAssigns = nullptr;
    QList<QObject *> mActive;
    cCoalescer mUpdate{20, [this] { Update(); }};
};
