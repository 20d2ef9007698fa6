import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Templates 2.15 as T
import Varrow 1.0
import VarrowComponents 1.0

/// One of a few values, from a list or as a row of buttons.
T.Control {
    id: control

    /// Without a driver the page gives `value` and takes `activated`.
    property QtObject driver: null
    property int value: 0
    property var labels: []
    /// What the labels stand for; by default their places.
    property var values: labels.map((label, place) => place)
    property bool asButtons: false
    property string label: ""

    readonly property int current: values.indexOf(!driver ? value : driver.integerValue !== undefined
                                                  ? driver.integerValue : Number(driver.value))

    signal activated(int value)

    function choose(place) {
        if (place < 0 || place >= values.length || place === current)
            return
        if (driver && driver.integerValue !== undefined)
            driver.integerValue = values[place]
        else if (driver)
            driver.value = values[place]
        activated(values[place])
    }

    implicitWidth: implicitContentWidth
    implicitHeight: Style.touchSize
    focusPolicy: asButtons ? Qt.StrongFocus : Qt.NoFocus
    font.pixelSize: Style.bodyText
    Spoken.role: Accessible.Grouping
    Accessible.name: label
    Accessible.description: labels[current] || ""

    Keys.onPressed: {
        const step = event.key === Qt.Key_Left ? -1 : event.key === Qt.Key_Right ? 1 : 0
        // With Ctrl they are the page's.
        event.accepted = asButtons && step !== 0 && !(event.modifiers & Qt.ControlModifier)
        if (event.accepted)
            choose(current + step)
    }

    contentItem: Loader { sourceComponent: control.asButtons ? buttons : list }

    Component {
        id: list
        ComboBox {
            model: control.labels
            font: control.font
            Accessible.name: control.label
            onActivated: {
                control.choose(index)
                currentIndex = Qt.binding(() => control.current)
            }
            // A combo box answers a new list with its first row.
            onModelChanged: currentIndex = Qt.binding(() => control.current)
            Component.onCompleted: currentIndex = Qt.binding(() => control.current)
        }
    }
    Component {
        id: buttons
        Item {
            id: choices

            // By the texts alone: the buttons share what room there is beyond that.
            implicitWidth: Array.from({ length: repeater.count }, (none, place) => repeater.itemAt(place))
                           .reduce((sum, button) => sum + (button ? button.implicitWidth : 0), 0)

            Rectangle {
                anchors.fill: parent
                anchors.topMargin: Style.unit
                anchors.bottomMargin: Style.unit
                radius: Style.radius
                color: Style.well
                border.color: Style.border

                FocusRing { target: control }
            }
            Row {
                height: parent.height

                Repeater {
                    id: repeater
                    model: control.labels

                    T.AbstractButton {
                        id: button

                        readonly property bool isCurrent: index === control.current

                        // Layouts round widths.
                        width: control.width >= choices.implicitWidth + 1 ? control.width / repeater.count : implicitWidth
                        height: parent.height
                        implicitWidth: Math.max(Style.touchSize, implicitContentWidth)
                        focusPolicy: Qt.NoFocus
                        Spoken.role: Accessible.RadioButton
                        Accessible.name: modelData
                        Spoken.checked: isCurrent
                        onClicked: {
                            control.forceActiveFocus(Qt.MouseFocusReason)
                            control.choose(index)
                        }

                        contentItem: PlainText {
                            leftPadding: 3 * Style.unit
                            rightPadding: 3 * Style.unit
                            text: modelData
                            font: control.font
                            elide: Text.ElideRight
                            horizontalAlignment: Text.AlignHCenter
                            verticalAlignment: Text.AlignVCenter
                            color: !control.enabled ? Style.disabledText
                                 : button.isCurrent || button.hovered ? Style.text : Style.secondaryText
                        }
                        background: Rectangle {
                            x: 3
                            y: Style.unit + 3
                            width: button.width - 6
                            height: button.height - 2 * y
                            radius: Style.radius - 2
                            visible: button.isCurrent
                            color: control.enabled ? Style.strongBorder : Style.control
                        }
                    }
                }
            }
        }
    }
}
