#pragma once

#include "DelayBackend.h"
#include "GEQFormBackend.h"
#include "LimiterBackend.h"

#include "model/protocol/XOver.h"

/// The crossover of a zone: the points at which its ways meet, and the blocks of each way. Most zones have none, so its
/// parts are made when the zone first has them or somebody asks for them. Then they stay.
class cCrossover : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QStringList wayNames READ wayNames NOTIFY DetailsChanged)

public:
    /// Of a point: the low-pass of the way below it, and the high-pass of the way above.
    enum eSide { eLower, eHigher };

    struct sWay {
        sWay(cPageContext &Context, sPlace Place, cParamHub &Levels);

        cDelayBackend mDelay;
        cGEQFormBackend mEqualiser;
        cLimiterBackend mLimiter;
    };

    cCrossover(cPageContext &Context, sPlace Place);

    int Ways() const { return mZone.Ways(); }
    QStringList wayNames() const;
    /// Each way takes a mix, in a pair two: how many the unit lacks for that many ways.
    Q_INVOKABLE int missingMixes(int Ways) const;
    /// Whether outputs are patched to its ways, also to those of an earlier crossover.
    Q_INVOKABLE bool feedsOutputs() const { return mContext.mChannelMapper.DoWaysFeedOutputs(mPlace.mChannel); }
    sWay &Way(int Way);
    cParamHubBoolDriver *Bypass() { return Cuts().Driver(nXOver::BYPASS); }
    cParamHubCCDriver *Frequency(int Point) { return Cuts().Driver(nXOver::FREQUENCY[Point]); }
    /// Counted from "Butt 12". Until the unit has told it, it is negative.
    int Slope(int Point, eSide Side);
    void SetSlope(int Point, eSide Side, int Slope);

signals:
    /// Ways, a frequency or a slope.
    void DetailsChanged();

private:
    cBlockHub &Cuts();
    cParamHubUBYTEDriver *Type(int Point, eSide Side) { return Cuts().Driver(nXOver::SLOPE[2 * Point + Side]); }
    void MakeWays();

    cPageContext &mContext;
    const sPlace mPlace;
    const cKnownChannel &mZone;
    std::optional<cBlockHub> mCuts;
    std::optional<cParamHub> mLevels;
    std::array<std::unique_ptr<sWay>, nXOver::MOST_WAYS> mWays;
};

/// The crossover as properties of its zone, which has the signal xoverDetailsChanged.
// clang-format off
#define CROSSOVER_PROPERTIES(Crossover)                                                                       \
    CROSSOVER_OBJECT(bypassXOversDriver, Crossover->Bypass())                                                 \
    CROSSOVER_POINT(Crossover, 0) CROSSOVER_POINT(Crossover, 1) CROSSOVER_POINT(Crossover, 2)                 \
    CROSSOVER_WAY(Crossover, 0) CROSSOVER_WAY(Crossover, 1) CROSSOVER_WAY(Crossover, 2) CROSSOVER_WAY(Crossover, 3)

#define CROSSOVER_POINT(Crossover, N)                                                                         \
    CROSSOVER_OBJECT(xoverFreq##N##Driver, Crossover->Frequency(N))                                           \
    CROSSOVER_SLOPE(Crossover, xover##N##LowerSlope, N, eLower)                                               \
    CROSSOVER_SLOPE(Crossover, xover##N##HigherSlope, N, eHigher)

#define CROSSOVER_WAY(Crossover, N)                                                                           \
    CROSSOVER_OBJECT(xover##N##DelayValueDriver, Crossover->Way(N).mDelay.valueDriver)                        \
    CROSSOVER_OBJECT(xover##N##DelayBypassDriver, Crossover->Way(N).mDelay.bypassDriver)                      \
    CROSSOVER_OBJECT(xover##N##DelayBackend, &Crossover->Way(N).mDelay)                                       \
    CROSSOVER_OBJECT(xover##N##GEQFormBackend, &Crossover->Way(N).mEqualiser)                                 \
    CROSSOVER_OBJECT(xover##N##LimiterBackend, &Crossover->Way(N).mLimiter)

#define CROSSOVER_OBJECT(Name, Object)                                                                        \
    Q_PROPERTY(QObject *Name READ Name CONSTANT)                                                              \
    QObject *Name() { return Object; }

#define CROSSOVER_SLOPE(Crossover, Name, N, Side)                                                             \
    Q_PROPERTY(int Name READ Name WRITE Set##Name NOTIFY xoverDetailsChanged)                                 \
    int Name() { return Crossover->Slope(N, cCrossover::Side); }                                              \
    void Set##Name(int Slope) { Crossover->SetSlope(N, cCrossover::Side, Slope); }
// clang-format on
