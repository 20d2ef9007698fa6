import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// A sign in the row of a preset. It is made only while it is active: most presets have none.
Loader {
    id: sign

    property string name
    property string meaning
    property color colour: Style.secondaryText

    visible: active
    sourceComponent: Icon {
        name: sign.name
        color: sign.colour
        Accessible.role: Accessible.Graphic
        Accessible.name: sign.meaning
        ToolTip.visible: pointer.hovered
        ToolTip.text: sign.meaning

        HoverHandler { id: pointer }
    }
}
