/*
 * Shows one of several signal generators through a fixed set of properties. The drivers are looked
 * up by the current index at each read, so indexChanged is what makes the page fetch them again;
 * hasFrequency has a signal of its own because it also follows the type.
 */
#pragma once

#include "app/hub/HubBackend.h"
#include "model/protocol/SignalGenerator.h"

#include <deque>

class cPageContext;

/// The signal generators, of which the page shows one. Each has drivers of its own, so that no edit can reach another.
class cSignalGeneratorBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(int index READ index WRITE setIndex NOTIFY indexChanged)
    Q_PROPERTY(QObject *signalTypeDriver READ signalTypeDriver NOTIFY indexChanged)
    Q_PROPERTY(QObject *frequencyDriver READ frequencyDriver NOTIFY indexChanged)
    Q_PROPERTY(QObject *gainDriver READ gainDriver NOTIFY indexChanged)
    Q_PROPERTY(QObject *muteDriver READ muteDriver NOTIFY indexChanged)
    Q_PROPERTY(QObject *meterDriver READ meterDriver NOTIFY indexChanged)
    /// Noise has none.
    Q_PROPERTY(bool hasFrequency READ hasFrequency NOTIFY hasFrequencyChanged)

public:
    explicit cSignalGeneratorBackend(cPageContext &Context);

    int index() const { return mIndex; }
    void setIndex(int Index);

    cParamHubUBYTEDriver *signalTypeDriver() { return mHubs[mIndex].Driver(nSignalGenerator::TYPE); }
    cParamHubCCDriver *frequencyDriver() { return mHubs[mIndex].Driver(nSignalGenerator::FREQUENCY); }
    cParamHubCCDriver *gainDriver() { return mHubs[mIndex].Driver(nSignalGenerator::LEVEL); }
    cParamHubBoolDriver *muteDriver() { return mHubs[mIndex].Driver(nSignalGenerator::MUTE); }
    cParamHubMeterDriver *meterDriver();
    bool hasFrequency();

signals:
    void indexChanged();
    void hasFrequencyChanged();

private:
    cPageContext &mContext;
    // Adding at the end of a deque moves no element, so hubs made earlier keep their addresses
    // while the others are added.
    std::deque<cParamHub> mHubs;
    // Stays from 0 to COUNT - 1, as setIndex refuses the rest.
    int mIndex = 0;
};
