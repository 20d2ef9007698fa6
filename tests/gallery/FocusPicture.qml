import QtQuick 2.15
import QtQuick.Window 2.15
import VarrowComponents 1.0

/// Shows a control as it looks with the focus, which only one can have.
Rectangle {
    readonly property Item control: children[1]

    function take() {
        control.forceActiveFocus()
        grabToImage(result => picture.source = result.url,
                    Qt.size(width * Screen.devicePixelRatio, height * Screen.devicePixelRatio))
    }

    width: childrenRect.width + 8
    height: childrenRect.height + 8
    color: Style.panel

    Image {
        id: picture
        z: 1
        width: sourceSize.width / Screen.devicePixelRatio
        height: sourceSize.height / Screen.devicePixelRatio
    }
}
