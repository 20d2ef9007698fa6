import QtQuick 2.15

/// The unit that is connected, or the way to one.
Loader {
    id: form

    /// Of the last login: the way back after a connection has ended.
    property string lastUnit: systemManager.lastConnectedUnits[0] || ""
    property string lastUser: "Admin"
    readonly property string helpPlace: systemManager.connectedToUnit ? "" : "unit.htm#login"

    focus: true
    sourceComponent: systemManager.connectedToUnit ? connected : login

    Component {
        id: connected
        ConnectedUnit { }
    }
    Component {
        id: login
        UnitConnect {
            unit: form.lastUnit
            user: form.lastUser
            onConnecting: {
                form.lastUnit = unit
                form.lastUser = user
            }
        }
    }
}
