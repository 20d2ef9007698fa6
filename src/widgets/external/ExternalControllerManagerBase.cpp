/*
 * Attaches one object at a time to the hardware controller, by queueing link commands with the
 * system builder and telling the object by signal. ConnectWidget() detaches the present object
 * before it stores the new path and parameters. That order matters, because DisconnectWidget()
 * builds its removal commands from the same members and must still find the values the links were
 * made with.
 */
#include "ExternalControllerManagerBase.h"

#include "zunet/controls/ContinuousController.h"

void cExternalControllerManagerBase::ConnectWidget(QObject *Object, const std::string &ObjectName, UWORD ValueParameter,
                                                   UWORD RangeParameter, eControlType ControlType)
{
    // Tested before anything is detached, so an unknown type leaves the present control attached.
    if (ControlType != CONTROL_ABSOLUTE && ControlType != CONTROL_RELATIVE) {
        ERR_TRACE("Unhandled eControlType");
        return;
    }
    DisconnectCurrentWidget();
    mWidget = Object;
    mObjectName = ObjectName;
    mValueParameter = ValueParameter;
    mRangeParameter = RangeParameter;
    mControllerParameter =
        ControlType == CONTROL_ABSOLUTE ? M_CONTINUOUS_CONTROLLER_VALUE : M_CONTINUOUS_CONTROLLER_DELTA;
    // The string form finds the slots at run time, as Object is a plain QObject. The last
    // connection makes the manager forget an object that is destroyed while attached, so mWidget
    // does not dangle.
    mConnections = {
        connect(this, SIGNAL(ConnectedToExternalControlSignal()), Object, SLOT(ConnectedToExternalControl())),
        connect(this, SIGNAL(DisconnectedFromExternalControlSignal()), Object, SLOT(DisconnectedFromExternalControl())),
        connect(Object, &QObject::destroyed, this, &cExternalControllerManagerBase::WidgetDriverDeleted),
    };
    QueueLinks(false);
    emit ConnectedToExternalControlSignal();
}

void cExternalControllerManagerBase::DisconnectWidget(QObject *Object)
{
    if (!Object || Object != mWidget)
        return;
    QueueLinks(true);
    // Must come before WidgetDriverDeleted(), which cuts the connection that carries this signal
    // to the object.
    emit DisconnectedFromExternalControlSignal();
    WidgetDriverDeleted(Object);
}

void cExternalControllerManagerBase::WidgetDriverDeleted(QObject *Widget)
{
    if (Widget != mWidget)
        return;
    mWidget = nullptr;
    for (const QMetaObject::Connection &Connection : std::exchange(mConnections, {}))
        disconnect(Connection);
}

void cExternalControllerManagerBase::QueueLinks(bool Remove) const
{
    // A removal names the same source and destination as the link it ends. mSync is off for
    // removals and for the delta parameter, which carries movements and not a value.
    const auto Command = [&](UWORD Source, UWORD Destination) {
        return sParameterLinkingCommand{.mSourceParam = Source,
                                        .mDestParam = Destination,
                                        .mSourcePath = mObjectName,
                                        .mDestinationPath = GetControllerPath(),
                                        .mSync = !Remove && Destination != M_CONTINUOUS_CONTROLLER_DELTA,
                                        .mRemove = Remove};
    };
    if (mRangeParameter != 0)
        gSystemBuilder->AddLinkCommandToList(Command(mRangeParameter, M_CONTINUOUS_CONTROLLER_RANGE));
    gSystemBuilder->AddLinkCommandToList(Command(mValueParameter, mControllerParameter), true);
}
