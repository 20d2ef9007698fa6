#pragma once

#include "ChannelGrid.h"

#include "app/channels/AssignsHub.h"

/// All assignments of the mixer, one kind at a time: who follows which control group, and what is sent into which zone.
class cAssignGridBackend : public cChannelGrid {
    Q_OBJECT
    Q_PROPERTY(int mode READ mode NOTIFY modeChanged)
    /// The control group that the crosspoints are shown for, or -1 for all combined.
    Q_PROPERTY(int crosspointGroup READ crosspointGroup NOTIFY modeChanged)

public:
    enum eMode { eInputToGroup, eZoneToGroup, eInputToZone, eZoneToZone, eCrosspointGroup, eExpanderToZone };

    cAssignGridBackend(cPageContext &Context, cAssignsHub &Assigns);

    int mode() const { return mMode; }
    int crosspointGroup() const { return mGroup; }
    bool allowControls() const override { return Sends() != nullptr; }
    bool showText() const override { return mMode == eCrosspointGroup; }

    Q_INVOKABLE void setForInputToGroup() { SetMode(eInputToGroup); }
    Q_INVOKABLE void setForZoneToGroup() { SetMode(eZoneToGroup); }
    Q_INVOKABLE void setForInputToZone() { SetMode(eInputToZone); }
    Q_INVOKABLE void setForZoneToZone() { SetMode(eZoneToZone); }
    Q_INVOKABLE void setForCrosspointGroup() { SetMode(eCrosspointGroup); }
    Q_INVOKABLE void setForExpanderToZone() { SetMode(eExpanderToZone); }

    /// The next three are for cells that have a level and a mute.
    Q_INVOKABLE void set0dB(int Row, int Column) { SetLevel(Row, Column, GainToUWORD(0)); }
    Q_INVOKABLE void setMInfdB(int Row, int Column) { SetLevel(Row, Column, 0); }
    Q_INVOKABLE void toggleMute(int Row, int Column);

    /// A picker for crosspointGroup, and its answer.
    Q_INVOKABLE QObject *createCrosspointGroupSelectionGrid();
    Q_INVOKABLE void gridItemChosen(int GridType, int Group, int);
    /// The answer of the picker that a gesture has opened: exactly these groups for all its crosspoints, but for what
    /// others have changed meanwhile.
    Q_INVOKABLE void gridItemsChosen(int GridType, const QList<int> &Groups);

private:
    static constexpr int COMBINED = -1;

    QVector<sGridHeader> Rows() override;
    QVector<sGridHeader> Columns() override;
    sMatrixCell Look(int From, int To) override;
    void Set(int From, int To, bool On) override;
    bool OpensPicker() const override { return mMode == eCrosspointGroup && mGroup == COMBINED; }
    QObject *CreatePicker(const tPositions &Positions, eGesture Gesture) override;

    void SetMode(eMode Mode);
    /// Null in the modes of control groups.
    cSends *Sends() const;
    /// The switch of a channel in a group, in the first two modes.
    cParamHubBoolDriver &Membership(eMode Mode, int Channel, int Group) const;
    sMatrixCell LookOfGroups(tGroups Groups) const;
    void SetLevel(int Row, int Column, UWORD Level);

    cAssignsHub &mAssigns;
    eMode mMode = eInputToGroup;
    int mGroup = COMBINED;
    /// The crosspoints that the open picker is for, with the groups that they had when it opened.
    struct sPicked {
        int mInput;
        int mZone;
        tGroups mBefore;
    };
    std::vector<sPicked> mPicked;
};
