import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import VarrowEnums 1.0

/// Around a page that changes the unit's configuration: says so when the user may only look.
Item {
    id: form

    readonly property bool mayConfigure: systemManager.currentUserPermissions.hasPermission(UserPermissions.CONFIG_PERMISSION)
    default property alias content: place.data

    Banner {
        id: hint
        x: Style.panelGap
        y: Style.panelGap
        width: parent.width - 2 * x
        visible: !form.mayConfigure
        text: qsTr("Needs the permission Unit configuration")
    }
    Item {
        id: place
        anchors.fill: parent
        anchors.topMargin: hint.visible ? hint.y + hint.height : 0
    }
}
