/*
 * Base of the strip backends, which hands pages the number, name, colour and pair side of one
 * channel. Only number and kind are stored; all else is read from and written to mChannel at each
 * call. The setters emit nothing themselves: pages hear of a change through the channel's own
 * signals, wherever it was made.
 */
#pragma once

#include "app/context/PageContext.h"
#include "app/hub/HubBackend.h"

/// What every strip shows, whatever it stands for: its kind, and the number, name and colour of its channel. That of a
/// crosspoint is the channel that sends.
class cStripBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(bool isInputChannel READ isInputChannel CONSTANT)
    Q_PROPERTY(bool isZoneChannel READ isZoneChannel CONSTANT)
    Q_PROPERTY(bool isZoneInputCross READ isZoneInputCross CONSTANT)
    Q_PROPERTY(bool isZoneZoneCross READ isZoneZoneCross CONSTANT)
    Q_PROPERTY(bool isZoneExpanderCross READ isZoneExpanderCross CONSTANT)
    Q_PROPERTY(bool isGroup READ isGroup CONSTANT)
    Q_PROPERTY(int channelNumber READ channelNumber CONSTANT)
    Q_PROPERTY(bool isStereoLHS READ isStereoLHS NOTIFY isStereoLHSChanged)
    Q_PROPERTY(bool isStereoRHS READ isStereoRHS NOTIFY isStereoRHSChanged)
    Q_PROPERTY(QString name READ name WRITE setName NOTIFY nameChanged)
    Q_PROPERTY(QString numberedName READ numberedName NOTIFY nameChanged)
    Q_PROPERTY(int colourIndex READ colourIndex WRITE setColourIndex NOTIFY colourChanged)
    Q_PROPERTY(QColor colour READ colour NOTIFY colourChanged)

public:
    // Fixed at construction, so exactly one of the six queries below is true for the whole life of
    // a strip, and their properties can be CONSTANT.
    enum eKind { eInput, eZone, eZoneInputCross, eZoneZoneCross, eZoneExpanderCross, eGroup };

    bool isInputChannel() const { return mKind == eInput; }
    bool isZoneChannel() const { return mKind == eZone; }
    bool isZoneInputCross() const { return mKind == eZoneInputCross; }
    bool isZoneZoneCross() const { return mKind == eZoneZoneCross; }
    bool isZoneExpanderCross() const { return mKind == eZoneExpanderCross; }
    bool isGroup() const { return mKind == eGroup; }

    int channelNumber() const { return mNumber; }
    bool isStereoLHS() const { return mChannel.IsLeft(); }
    bool isStereoRHS() const { return mChannel.IsRight(); }
    QString name() const { return mChannel.Name(); }
    void setName(const QString &Name) { mChannel.SetName(Name); }
    QString numberedName() const { return mChannel.NumberedName(); }
    int colourIndex() const { return mChannel.ColourIndex(); }
    void setColourIndex(int Index) { mChannel.SetColourIndex(Index); }
    QColor colour() const { return mChannel.Colour(); }

    // Not owned: the channel must outlive the strip.
    cKnownChannel &mChannel;

signals:
    void isStereoLHSChanged();
    void isStereoRHSChanged();
    void nameChanged();
    void colourChanged();

protected:
    // Protected, so that only derived classes choose the kind and the channel that goes with it.
    cStripBackend(cPageContext &Context, eKind Kind, cKnownChannel &Channel)
        : mChannel(Channel), mContext(Context), mNumber(Channel.Number()), mKind(Kind)
    {
        // A new use can change either side, for instance from left half to mono, and the signal
        // does not tell which. So both are notified.
        connect(&Channel, &cKnownChannel::UseChanged, this, &cStripBackend::isStereoLHSChanged);
        connect(&Channel, &cKnownChannel::UseChanged, this, &cStripBackend::isStereoRHSChanged);
        // Serves numberedName too, which contains the name.
        connect(&Channel, &cKnownChannel::NameChanged, this, &cStripBackend::nameChanged);
        connect(&Channel, &cKnownChannel::ColourChanged, this, &cStripBackend::colourChanged);
    }

    cPageContext &mContext;
    // Read once from the channel; the CONSTANT property relies on that number staying the same.
    const int mNumber;

private:
    const eKind mKind;
};
