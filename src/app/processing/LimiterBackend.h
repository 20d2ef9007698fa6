/*
 * Offers a page the parameters of a limiter together with its input, output and reduction meters.
 * Zones and ways differ in their fader and polarity, which the constructors settle once, so that
 * the page can use the same properties for both.
 */
#pragma once

#include "HistoryMeterDriver.h"

#include "model/protocol/Limiter.h"

/// The limiter of a zone or a crossover way, and the level in front of it.
class cLimiterBackend : public cBlockBackend {
    Q_OBJECT
    HUB_PARAMETER(mHub, bypassDriver, nLimiter::BYPASS)
    HUB_PARAMETER(mHub, attackDriver, nLimiter::ATTACK)
    HUB_PARAMETER(mHub, releaseDriver, nLimiter::RELEASE)
    HUB_PARAMETER(mHub, thresholdDriver, nLimiter::THRESHOLD)
    BLOCK_METERS(meterInputDriver, meterInputRHSDriver, nMetering::MIX_POST_FADER)
    BLOCK_METERS(meterOutputDriver, meterOutputRHSDriver, nMetering::MIX_POST_LIMITER)
    Q_PROPERTY(QObject *meterGRDriver READ meterGRDriver CONSTANT)
    Q_PROPERTY(QObject *meterGRRHSDriver READ meterGRRHSDriver NOTIFY linksRecreated)
    Q_PROPERTY(QObject *faderDriver MEMBER faderDriver CONSTANT)
    /// Null for a zone.
    Q_PROPERTY(QObject *polarityDriver MEMBER polarityDriver CONSTANT)
    Q_PROPERTY(int zoneNumber READ zoneNumber CONSTANT)
    /// -1 for a zone.
    Q_PROPERTY(int wayNumber READ wayNumber CONSTANT)

public:
    /// The limiter of a zone; the other constructor makes that of a way.
    cLimiterBackend(cPageContext &Context, sPlace Place)
        : cLimiterBackend(Context, Place, Context.mMixer.Driver(nMixer::ZONE_LEVEL[Place.mChannel]), nullptr)
    {
    }
    // Both drivers are kept as bare pointers and not deleted here, so they have to outlive this
    // object.
    cLimiterBackend(cPageContext &Context, sPlace Place, cParamHubCCDriver *Fader, cParamHubBoolDriver *Polarity)
        : cBlockBackend(Context, nLimiter::BLOCKS[Place], Place), faderDriver(Fader), polarityDriver(Polarity)
    {
    }

    cHistoryMeterDriver *meterGRDriver() { return &mReduction; }
    // Null as long as the block lacks a right-hand meter. That can change when links are
    // recreated, hence the notify signal, while the meter above is there from the start.
    cHistoryMeterDriver *meterGRRHSDriver() { return mRightReduction.IfThere(); }
    int zoneNumber() const { return mPlace.mChannel; }
    int wayNumber() const { return mPlace.mKind == sPlace::WAY ? mPlace.mWay : -1; }

    cParamHubCCDriver *const faderDriver;
    cParamHubBoolDriver *const polarityDriver;

private:
    // Both need mContext and mHub, which the base class has set up by now. They share one set of
    // meters, and the flag picks the right half.
    cHistoryMeterDriver mReduction{mContext, mHub, nMetering::MIX_LIMITER_REDUCTION};
    cHistoryMeterDriver mRightReduction{mContext, mHub, nMetering::MIX_LIMITER_REDUCTION, true};
};
