/*
 * Joins a graphic and a parametric equaliser, of which the type parameter selects one, behind a
 * common type switch, bypass and reset.
 */
#include "GEQFormBackend.h"

cGEQBackend::cGEQBackend(cParamHub &Hub)
{
    for (int Band = 0; Band < nGraphicEQ::BANDS; ++Band)
        faderDrivers.append(Hub.Driver(nGraphicEQ::FADER[Band]));
}

cGEQPEQBypassDriver::cGEQPEQBypassDriver(cParamHubUBYTEDriver &Type, cParamHubBoolDriver &Graphic,
                                         cParamHubBoolDriver &Parametric)
    : mType(Type), mGraphic(Graphic), mParametric(Parametric)
{
    // The type is watched too, since value() picks its half by it: switching the type can change
    // the bypass shown.
    for (const cParamHubDriver *Driver : std::initializer_list<const cParamHubDriver *>{&Type, &Graphic, &Parametric})
        connect(Driver, &cParamHubDriver::valueChanged, this, &cAdaptingBoolDriver::valueChanged);
}

void cGEQPEQBypassDriver::setValue(bool Value)
{
    mGraphic.setValue(Value);
    mParametric.setValue(Value);
}

cGEQFormBackend::cGEQFormBackend(cPageContext &Context, sPlace Place)
    : cBlockBackend(Context, nGraphicEQ::BLOCKS[Place], Place)
{
    connect(mType, &cParamHubDriver::valueChanged, this, &cGEQFormBackend::geqTypeChanged);
}

void cGEQFormBackend::setUnitTypeIsGEQ(bool IsGEQ)
{
    // Each type but GEQ_PARAMETRIC counts as graphic, so asking for a graphic one while another
    // graphic type is set keeps that type instead of forcing constant Q.
    if (IsGEQ != unitTypeIsGEQ())
        mType->setValue(IsGEQ ? GEQ_CONSTANT_Q : GEQ_PARAMETRIC);
}

cGEQDriver *cGEQFormBackend::geqGraphDriver()
{
    if (!mGraphDriver)
        mGraphDriver.emplace(mContext, mPlace, mHub);
    return &*mGraphDriver;
}

void cGEQFormBackend::reset()
{
    mHub.Reset();
    mParametric.reset();
}
