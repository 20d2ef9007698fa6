import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// A line that says what has just happened, and goes away by itself. A click shows more.
Button {
    id: notice

    property var more: null

    function show(text, icon, more) {
        notice.text = text
        sign.name = icon
        notice.more = more
        timer.restart()
    }

    visible: timer.running
    flat: true
    leftPadding: 9 * Style.unit
    font.weight: Font.Normal
    lines: 2
    Spoken.role: Accessible.Notification
    ToolTip.visible: hovered && contentItem.truncated
    ToolTip.text: text
    onClicked: {
        timer.stop()
        if (more)
            more()
    }

    Icon {
        id: sign
        color: name === "warning" ? Style.bad : Style.good
        x: 3 * Style.unit
        anchors.verticalCenter: parent.verticalCenter
    }
    Timer {
        id: timer
        interval: 8000
    }
}
