/*
 * Stands between a driver, which holds the value and its range, and QML. Driver signals become
 * property notifications, and a toggle request goes with the driver's object name to the base
 * class, which deals with the controller manager.
 */
#include "QMLContinuousControllerBackend.h"

cQMLContinuousControllerBackend::cQMLContinuousControllerBackend(const QString &Name, const cControlData &Data,
                                                                 const sControllerRange &Range)
    : cQMLUserControl(Data), mDriver(Name, Range)
{
    using tDriver = cQtSignalSlotContinuousControllerDriver;
    // One driver signal serves two properties, the position and the network value.
    connect(&mDriver, &tDriver::ValuePropertyChanged, this, [this] {
        emit ValueChanged(mDriver.GetValue());
        emit ValuePropertyChanged();
    });
    // The zero position is computed from the range, so a new range announces it too.
    connect(&mDriver, &tDriver::rangeChanged, this, [this] {
        emit rangeChanged();
        emit zeroValueChanged(zeroValue());
    });
}

void cQMLContinuousControllerBackend::DestroyDriver()
{
    mDriver.DestroyDriver();
    if (mManager)
        mManager->WidgetDriverDeleted(this);
    SetConnected(false);
}

void cQMLContinuousControllerBackend::requestToggleExternalControl()
{
    RequestToggleExternalControl(mDriver.GetObjectName(), M_CONTINUOUS_CONTROLLER_VALUE, M_CONTINUOUS_CONTROLLER_RANGE,
                                 cExternalControllerManagerBase::CONTROL_ABSOLUTE);
}

void cQMLContinuousControllerBackend::RequestDisplay(bool Connected)
{
    if (!IsExternalControllable())
        SetDisplayed(Connected);
}
