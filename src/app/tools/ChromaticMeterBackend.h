#pragma once

#include "app/hub/HubBackend.h"
#include "model/protocol/ChromaticMeter.h"

#include <QColor>

class cPageContext;

/// From which level on the chromatic meter shows which colour.
class cChromaticMeterStepBackend : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString label MEMBER mLabel CONSTANT)
    /// The colour's place in mappedColours, or -1.
    Q_PROPERTY(int mappedColour READ mappedColour WRITE setMappedColour NOTIFY mappedColourChanged)
    Q_PROPERTY(QColor rgbColour READ rgbColour NOTIFY mappedColourChanged)

    cParamHub &mHub;
    const int mStep;
    HUB_PARAMETER(mHub, levelDriver, nChromaticMeter::THRESHOLD[mStep])
    HUB_PARAMETER(mHub, intensityDriver, nChromaticMeter::INTENSITY_MODE[mStep])

public:
    cChromaticMeterStepBackend(cParamHub &Hub, int Step, QObject *Parent);

    int mappedColour() const;
    void setMappedColour(int Index);
    QColor rgbColour() const;

signals:
    void mappedColourChanged();

private:
    const QString mLabel;
    cParamHubMultiValDriver &mColour = *mHub.Driver(nChromaticMeter::COLOUR[mStep]);
};

/// The steps of the light that shows a level as a colour. The hand keeps each level between those of its neighbours.
class cChromaticMeterBackend : public cHubBackend {
    Q_OBJECT
    /// The loudest first.
    Q_PROPERTY(QList<QObject *> steps READ steps CONSTANT)
    Q_PROPERTY(QStringList mappedColourLabels READ mappedColourLabels CONSTANT)
    Q_PROPERTY(QVariantList mappedColours READ mappedColours CONSTANT)
    /// Added to a level, it gives dBu.
    Q_PROPERTY(float analogueAlignmentdB READ analogueAlignmentdB CONSTANT)
    /// The colour of the highest level in the unit; black unless updates are active.
    Q_PROPERTY(QColor currentStatus READ currentStatus NOTIFY currentStatusChanged)
    Q_PROPERTY(bool currentStatusUpdatesActive READ currentStatusUpdatesActive WRITE setCurrentStatusUpdatesActive
                   NOTIFY currentStatusUpdatesActiveChanged)

public:
    explicit cChromaticMeterBackend(cPageContext &Context);

    QList<QObject *> steps() const { return {mSteps.begin(), mSteps.end()}; }
    static QStringList mappedColourLabels();
    static QVariantList mappedColours();
    static float analogueAlignmentdB() { return 18; }
    QColor currentStatus() const;
    bool currentStatusUpdatesActive() const { return mStatus; }
    void setCurrentStatusUpdatesActive(bool Active);
    Q_INVOKABLE void reset();

signals:
    void currentStatusChanged();
    void currentStatusUpdatesActiveChanged();

private:
    void KeepLevelsInOrder();

    cPageContext &mContext;
    QList<cChromaticMeterStepBackend *> mSteps;
    cParamHubMultiValDriver *mStatus = nullptr;
};
