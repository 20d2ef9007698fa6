#pragma once

#include "app/context/PageContext.h"
#include "ui/QObjectCppOwned.h"

#include <QVariantList>

/// Stereo pairs, zones and crossovers as the user wants them, beside what the unit has. Nothing goes to the unit before
/// `apply`. When the unit changes meanwhile, the draft follows in all that the user has not changed.
class cMixerConfigDraft : public cQObjectCppOwned {
    Q_OBJECT
    /// Each with `isStereo`, `isChanged` and the `names` of its one or two channels.
    Q_PROPERTY(QVariantList inputPairs READ inputPairs NOTIFY changed)
    Q_PROPERTY(QVariantList zonePairs READ zonePairs NOTIFY changed)
    Q_PROPERTY(int zones READ zones NOTIFY changed)
    Q_PROPERTY(bool zonesAreChanged READ zonesAreChanged NOTIFY changed)
    /// The crossovers of the draft and those that it takes away, each with `zone`, its `number` as text, `ways` and
    /// `isChanged`.
    Q_PROPERTY(QVariantList crossovers READ crossovers NOTIFY changed)
    /// Each zone takes a mix, and so does each way of its crossover.
    Q_PROPERTY(int usedMixes READ usedMixes NOTIFY changed)
    Q_PROPERTY(bool fits READ fits NOTIFY changed)
    Q_PROPERTY(bool hasRoomForCrossover READ hasRoomForCrossover NOTIFY changed)
    Q_PROPERTY(bool isChanged READ isChanged NOTIFY changed)

public:
    explicit cMixerConfigDraft(cPageContext &Context);

    QVariantList inputPairs() const;
    QVariantList zonePairs() const;
    int zones() const { return mZones.mCount; }
    bool zonesAreChanged() const { return mZones.mCount != ZonesOfUnit().mCount; }
    QVariantList crossovers() const;
    int usedMixes() const;
    bool fits() const { return usedMixes() <= mContext.mUnit.mNumberOfMixes; }
    bool hasRoomForCrossover() const { return usedMixes() + FEWEST_WAYS <= mContext.mUnit.mNumberOfMixes; }
    bool isChanged() const { return mInputPairs != InputPairsOfUnit() || mZones != ZonesOfUnit(); }

    Q_INVOKABLE void toggleInputPair(int Pair);
    Q_INVOKABLE void toggleZonePair(int Pair);
    void SetNumberOfZones(int Count);
    /// For either zone of a pair it is the crossover of both. 0 for none.
    Q_INVOKABLE void setWays(int Zone, int Ways);
    Q_INVOKABLE QObject *createZonesSelection();
    /// A picker for the zone that is to get a crossover.
    Q_INVOKABLE QObject *createCrossoverSelection();
    Q_INVOKABLE void gridItemChosen(int GridType, int Number, int);

    /// The settings that applying would cost, in sentences; empty when it costs none.
    Q_INVOKABLE QString losses() const;
    Q_INVOKABLE void apply();
    Q_INVOKABLE void revert();

signals:
    void changed();

private:
    static constexpr int FEWEST_WAYS = 2;
    enum ePicker { NUMBER_OF_ZONES, ZONE_FOR_CROSSOVER };

    struct sZones {
        int mCount = 0;
        QList<bool> mPairs;
        QList<int> mWays;

        static void Parts(auto Part)
        {
            Part([](auto &Zones) -> auto & { return Zones.mCount; });
            Part([](auto &Zones) -> auto & { return Zones.mPairs; });
            Part([](auto &Zones) -> auto & { return Zones.mWays; });
        }
        bool operator==(const sZones &) const = default;
        bool IsStereo(int Zone) const { return mPairs.value(Zone / 2); }
        bool IsRight(int Zone) const { return Zone % 2 == 1 && IsStereo(Zone); }
        // A removed zone has none, though the unit remembers them.
        int Ways(int Zone) const { return Zone < mCount ? mWays[Zone] : 0; }
    };

    QList<bool> InputPairsOfUnit() const { return mContext.mConfiguration.GetInputsStereoConfig(); }
    sZones ZonesOfUnit() const;
    void ZonesEdited();
    void FollowInputs();
    void FollowZones();

    cPageContext &mContext;
    QList<bool> mInputPairs = InputPairsOfUnit();
    sZones mZones = ZonesOfUnit();
    // What the unit had when it last told its pairs and zones.
    QList<bool> mToldInputPairs = mInputPairs;
    sZones mToldZones = mZones;
};
