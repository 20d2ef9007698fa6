import QtQuick 2.15
import QtQuick.Controls 2.15

/// Something that is known or set, beside its name: a text, or the control inside.
Item {
    id: fact

    property string label: ""
    property string value: ""
    default property alias content: place.data

    implicitHeight: Math.max(7 * Style.unit, place.childrenRect.height)

    Label {
        width: place.x
        anchors.verticalCenter: parent.verticalCenter
        text: fact.label
        color: Style.secondaryText
        elide: Text.ElideRight
    }
    Item {
        id: place
        x: 36 * Style.unit
        width: parent.width - x
        height: childrenRect.height
        anchors.verticalCenter: parent.verticalCenter

        Label {
            width: parent.width
            text: fact.value
            elide: Text.ElideRight
        }
    }
}
