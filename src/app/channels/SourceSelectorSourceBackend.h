#pragma once

#include "app/context/PageContext.h"
#include "model/protocol/SourceSelector.h"
#include "ui/drivers/ValueAdapter.h"

class cSourceSelectorBackend;

/// A place in the list of a source selector, used or not.
struct sSourceSlot {
    nSourceSelector::sSource mSource = {};
    QString mName = {};
    UBYTE mColour = 0;
    UWORD mOnLevel = GainWordOf(0);
};

/// One source of a selector, for pages. It shows a slot of the selector and moves with it.
class cSourceSelectorSourceBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString name READ name WRITE setName NOTIFY nameChanged)
    Q_PROPERTY(int colourIndex READ colourIndex WRITE setColourIndex NOTIFY colourIndexChanged)
    Q_PROPERTY(int onLevel READ onLevel NOTIFY onLevelChanged)
    Q_PROPERTY(cAdaptingCCDriver *onLevelDriver READ onLevelDriver CONSTANT)
    Q_PROPERTY(int channel READ channel NOTIFY channelChanged)
    Q_PROPERTY(bool channelOff READ channelOff NOTIFY channelChanged)
    Q_PROPERTY(bool isInputChannel READ isInputChannel NOTIFY channelChanged)
    Q_PROPERTY(bool isGroupChannel READ isGroupChannel NOTIFY channelChanged)
    Q_PROPERTY(QString channelName READ channelName NOTIFY channelChanged)
    /// Whether its input is routed to the zone at all: the selector only moves levels. Null for other sources.
    Q_PROPERTY(QObject *routedDriver READ routedDriver NOTIFY channelChanged)
    /// Whether a preset, say, has muted it there.
    Q_PROPERTY(QObject *mutedDriver READ mutedDriver NOTIFY channelChanged)
    /// How loud its input is in the zone's mix, or its group, also when another source is the current one. Null for
    /// other sources.
    Q_PROPERTY(QObject *totalDriver READ totalDriver NOTIFY channelChanged)

public:
    cSourceSelectorSourceBackend(cPageContext &Context, cSourceSelectorBackend &Selector, int Index);

    QString name() const { return Slot().mName; }
    void setName(const QString &Name);
    int colourIndex() const { return Slot().mColour; }
    void setColourIndex(int Index);
    int onLevel() const { return Slot().mOnLevel; }
    cAdaptingCCDriver *onLevelDriver() { return &mOnLevel; }
    int channel() const { return Slot().mSource.mChannel; }
    bool channelOff() const { return channel() == nSourceSelector::ALL_OFF; }
    bool isInputChannel() const { return Slot().mSource.mType == nSourceSelector::INPUT_SOURCE; }
    bool isGroupChannel() const { return Slot().mSource.mType == nSourceSelector::GROUP_SOURCE; }
    QString channelName() const;
    QObject *routedDriver() const;
    QObject *mutedDriver() const;
    QObject *totalDriver() const;

    /// For another channel of its kind. The grid type is that kind.
    Q_INVOKABLE QObject *createSourceSelectGrid();
    Q_INVOKABLE bool gridItemChosen(int GridType, int Channel, int Param2);

    /// Its slot.
    int mIndex;

signals:
    void nameChanged();
    void colourIndexChanged();
    void onLevelChanged();
    /// Also when only the channel's name has.
    void channelChanged();

private:
    const sSourceSlot &Slot() const;
    bool HasInput() const;

    cPageContext &mContext;
    cSourceSelectorBackend &mSelector;
    cValueAdapter mOnLevel;
};
