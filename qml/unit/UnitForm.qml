import QtQuick 2.15

/// The unit that is connected, or the way to one.
Loader {
    id: form

    /// Of the last login: the way back after a connection has ended.
    property string lastUnit: systemManager.lastConnectedUnits[0] || ""
    property string lastUser: "Admin"
    /// The unit is the newest of the recent ones then, also when it is renamed.
    readonly property bool isConnectedByName: systemManager.connectedToUnit && lastUnit === systemManager.connectedUnitName
    /// After a change of user, or of a name, another one than at the login.
    readonly property string presentUser: systemManager.connectedToUnit && !systemManager.isRunningOffline
                                          ? systemManager.userProfileManager.currentUserProfile.userName : ""
    readonly property string helpPlace: systemManager.connectedToUnit ? "" : "unit.htm#login"

    onIsConnectedByNameChanged: {
        if (isConnectedByName)
            lastUnit = Qt.binding(() => systemManager.lastConnectedUnits[0] || "")
    }
    onPresentUserChanged: {
        if (presentUser !== "")
            lastUser = presentUser
    }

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
