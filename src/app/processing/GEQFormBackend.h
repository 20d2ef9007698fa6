#pragma once

#include "GEQDriver.h"
#include "PEQBandDriverInterface.h"

#include "ui/drivers/AdaptingDrivers.h"

/// The faders of a graphic equaliser, from the lowest band up.
class cGEQBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QList<QObject *> faderDrivers MEMBER faderDrivers CONSTANT)

public:
    explicit cGEQBackend(cParamHub &Hub);

    QList<QObject *> faderDrivers;
};

/// One bypass for both halves. It tells that of the half in use: a reset or a library entry changes only one.
class cGEQPEQBypassDriver : public cAdaptingBoolDriver {
public:
    cGEQPEQBypassDriver(cParamHubUBYTEDriver &Type, cParamHubBoolDriver &Graphic, cParamHubBoolDriver &Parametric);

    bool value() const override { return (mType.value() == GEQ_PARAMETRIC ? mParametric : mGraphic).value(); }
    void setValue(bool Value) override;

private:
    cParamHubUBYTEDriver &mType;
    cParamHubBoolDriver &mGraphic;
    cParamHubBoolDriver &mParametric;
};

/// The graphic equaliser of a zone or a crossover way, and the parametric one that can work in its place.
class cGEQFormBackend : public cBlockBackend {
    Q_OBJECT
    Q_PROPERTY(bool unitTypeIsGEQ READ unitTypeIsGEQ WRITE setUnitTypeIsGEQ NOTIFY geqTypeChanged)
    Q_PROPERTY(QObject *geqBackend READ geqBackend CONSTANT)
    Q_PROPERTY(QObject *geqGraphDriver READ geqGraphDriver CONSTANT)
    Q_PROPERTY(QObject *peqBackend READ peqBackend CONSTANT)
    Q_PROPERTY(QObject *bypassDriver READ bypassDriver CONSTANT)
    BLOCK_METERS(meterOutputDriver, meterOutputRHSDriver, nMetering::MIX_POST_GEQ)

public:
    cGEQFormBackend(cPageContext &Context, sPlace Place);

    bool unitTypeIsGEQ() const { return mType->value() != GEQ_PARAMETRIC; }
    void setUnitTypeIsGEQ(bool IsGEQ);
    cGEQBackend *geqBackend() { return &mFaders; }
    /// Linked when it is first asked for.
    cGEQDriver *geqGraphDriver();
    cPEQBandDriverInterface *peqBackend() { return &mParametric; }
    cGEQPEQBypassDriver *bypassDriver() { return &mBypass; }

    /// Resets the graphic and the parametric equaliser.
    Q_INVOKABLE void reset();

signals:
    void geqTypeChanged();

private:
    cParamHubUBYTEDriver *const mType = mHub.Driver(nGraphicEQ::TYPE);
    cGEQBackend mFaders{mHub};
    cPEQBandDriverInterface mParametric{mContext, mPlace, nParametricEQ::SECOND_BLOCKS};
    cGEQPEQBypassDriver mBypass{*mType, *mHub.Driver(nGraphicEQ::BYPASS), *mParametric.bypassDriver};
    std::optional<cGEQDriver> mGraphDriver;
};
