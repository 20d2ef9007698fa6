import QtQuick 2.15
import QtQuick.Controls 2.15
import ZuDrivers 1.0
import "qrc:/qml/ZuQml/Units.js" as Units

/// The chosen channel as a whole: what it is called, how loud it is, and what its groups make of that.
Rectangle {
    id: form

    required property QtObject channel

    implicitWidth: 44 * Style.unit
    color: Style.panel
    radius: Style.radius + 2

    ChannelTitle {
        id: title
        width: parent.width
        channel: form.channel
        onClicked: editor.open()

        Icon {
            anchors { right: parent.right; rightMargin: 2 * Style.unit; verticalCenter: parent.verticalCenter }
            name: "down"
            color: systemManager.contrastColourForIndex(form.channel.colourIndex)
        }
        NameColourEditor {
            id: editor
            y: title.height
            channel: form.channel
        }
    }
    ChannelStrip {
        anchors { fill: parent; topMargin: title.height + 2 * Style.unit; bottomMargin: foot.height + Style.unit }
        channel: form.channel
    }
    Column {
        id: foot
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: 2 * Style.unit }
        anchors.bottomMargin: Style.unit
        // What goes while another page is shown leaves implicitHeight as it was.
        height: visibleChildren.length > 0 ? implicitHeight : 0

        Balance {
            width: parent.width
            channel: form.channel
        }
        Label {
            height: 7 * Style.unit
            visible: summary.visible
            text: qsTr("Total: %1").arg(Units.texts(interpreter, "dB", form.channel.totalGainDriver.networkValue, 0).join(" "))
            color: Style.accent
            verticalAlignment: Text.AlignVCenter

            ZuCCFormat { id: interpreter }
        }
        Label {
            id: summary
            width: parent.width
            bottomPadding: Style.unit
            visible: text !== ""
            text: form.channel.groupGainSummary.replace("\n\n", "\n")
            font.pixelSize: Style.smallText
            color: Style.secondaryText
        }
    }
}
