#pragma once

#include "StripBackend.h"

/// A control group: a fader and a mute that act on its members.
class cGroupBackend : public cStripBackend {
    Q_OBJECT
    Q_PROPERTY(int groupNumber READ channelNumber CONSTANT)
    HUB_PARAMETER(mContext.mMixer, faderDriver, nMixer::GROUP_LEVEL[mNumber])
    HUB_PARAMETER(mContext.mMixer, muteSwitchDriver, nMixer::GROUP_MUTE[mNumber])

    /// The numbered names of its members; a pair is one.
    Q_PROPERTY(QStringList assignedInputs READ assignedInputs NOTIFY membersChanged)
    Q_PROPERTY(QStringList assignedZones READ assignedZones NOTIFY membersChanged)

public:
    cGroupBackend(cPageContext &Context, int Group);

    bool InputIsMember(int Input) const { return Membership(eInputs, Input)->value(); }
    bool ZoneIsMember(int Zone) const { return Membership(eZones, Zone)->value(); }
    QStringList assignedInputs() const { return Assigned(eInputs); }
    QStringList assignedZones() const { return Assigned(eZones); }

    /// The pickers change the members by themselves.
    Q_INVOKABLE QObject *createInputAssignGrid() { return CreateAssignGrid(eInputs, tr("Inputs assigned to %1")); }
    Q_INVOKABLE QObject *createZoneAssignGrid() { return CreateAssignGrid(eZones, tr("Zones assigned to %1")); }
    Q_INVOKABLE void gridItemsChanged(int GridType, const QList<int> &Channels, const QList<bool> &Members);

signals:
    /// What the summaries of its members say of it: level, mute or name.
    void SummaryChanged();
    void membersChanged();

private:
    /// The kinds of members, and the grid types of their pickers.
    enum eMembers { eInputs, eZones };

    cKnownChannels &Candidates(eMembers Kind) const;
    cParamHubBoolDriver *Membership(eMembers Kind, int Channel) const;
    QStringList Assigned(eMembers Kind) const;
    QObject *CreateAssignGrid(eMembers Kind, const QString &Title);
};
