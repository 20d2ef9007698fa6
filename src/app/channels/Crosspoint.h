#pragma once

#include "StripBackend.h"

class cPairedChannel;
class cSends;

/// One send into a zone as a strip: of an input, of a zone or of an echo canceller's return. Its number, name and
/// colour are the sender's. It has a level and a mute from the first time that it is assigned.
class cCrosspoint : public cStripBackend {
    Q_OBJECT
    Q_PROPERTY(QObject *assignSwitchDriver READ assignSwitchDriver CONSTANT)
    Q_PROPERTY(QObject *faderDriver READ faderDriver NOTIFY additionalDriversCreated)
    Q_PROPERTY(QObject *muteSwitchDriver READ muteSwitchDriver NOTIFY additionalDriversCreated)
    /// Null and empty for a sender that is no input.
    Q_PROPERTY(QObject *totalGainDriver READ totalGainDriver NOTIFY additionalDriversCreated)
    Q_PROPERTY(QString groupGainSummary READ groupGainSummary NOTIFY groupGainSummaryChanged)
    /// The sender's; a return has none.
    Q_PROPERTY(QObject *meterDriver READ meterDriver CONSTANT)
    Q_PROPERTY(QObject *rhsMeterDriver READ rhsMeterDriver NOTIFY isStereoLHSChanged)
    Q_PROPERTY(int zoneNumber READ zoneNumber CONSTANT)
    Q_PROPERTY(QString zoneName READ zoneName NOTIFY zoneNameChanged)
    Q_PROPERTY(QColor zoneColour READ zoneColour NOTIFY zoneColourChanged)
    Q_PROPERTY(int zoneColourIndex READ zoneColourIndex NOTIFY zoneColourChanged)

public:
    /// Source is the sender's backend, if it has one.
    cCrosspoint(cPageContext &Context, cSends &Sends, int Sender, int Zone, cPairedChannel *Source);

    cParamHubBoolDriver *assignSwitchDriver() const;
    cParamHubCCDriver *faderDriver() const { return mFader; }
    cParamHubBoolDriver *muteSwitchDriver() const { return mMute; }
    cParamHubCCDriver *totalGainDriver() const { return mTotal; }
    QString groupGainSummary() const;
    QObject *meterDriver() const;
    QObject *rhsMeterDriver() const;
    int zoneNumber() const { return mZone.Number(); }
    QString zoneName() const { return mZone.Name(); }
    QColor zoneColour() const { return mZone.Colour(); }
    int zoneColourIndex() const { return mZone.ColourIndex(); }

    /// Makes level, mute and total if it is assigned and has none yet.
    void ConfirmAdditionalDrivers();

signals:
    void additionalDriversCreated();
    void groupGainSummaryChanged();
    void zoneNameChanged();
    void zoneColourChanged();

protected:
    const int mSender;

private:
    cSends &mSends;
    const cKnownChannel &mZone;
    cPairedChannel *const mSource;
    cParamHubCCDriver *mFader = nullptr;
    cParamHubBoolDriver *mMute = nullptr;
    cParamHubCCDriver *mTotal = nullptr;
};

/// A return is no channel: its strip has a name of its own, and neither pair nor colour.
class cZoneExpanderCrossBackend : public cCrosspoint {
    Q_OBJECT
    Q_PROPERTY(int expanderNumber READ ReturnNumber CONSTANT)
    Q_PROPERTY(int channelNumber READ zoneNumber CONSTANT)
    Q_PROPERTY(QString name READ ReturnName CONSTANT)
    Q_PROPERTY(QString numberedName READ ReturnName CONSTANT)

public:
    using cCrosspoint::cCrosspoint;

private:
    int ReturnNumber() const { return mSender; }
    QString ReturnName() const { return QObject::tr("AEC %1").arg(mSender + 1); }
};
