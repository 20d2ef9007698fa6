import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.ProgressBar {
    id: control

    implicitWidth: 50 * Style.unit
    implicitHeight: Style.unit

    background: Rectangle {
        radius: height / 2
        color: Style.border
    }
    contentItem: Item {
        Rectangle {
            // While there is nothing to measure a piece of the bar travels.
            readonly property real share: control.indeterminate ? 0.3 : control.position
            x: control.indeterminate ? travel * (parent.width - width) : 0
            width: share * parent.width
            height: parent.height
            radius: height / 2
            color: Style.accent

            property real travel: 0
            SequentialAnimation on travel {
                running: control.indeterminate && control.visible
                loops: Animation.Infinite
                NumberAnimation { to: 1; duration: 900; easing.type: Easing.InOutSine }
                NumberAnimation { to: 0; duration: 900; easing.type: Easing.InOutSine }
            }
        }
    }
}
