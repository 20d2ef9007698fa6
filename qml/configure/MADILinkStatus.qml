import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// What one MADI link receives. Without a signal there is nothing that could be faulty.
Box {
    id: box

    property QtObject link
    property bool mayConfigure

    title: qsTr("Link %1").arg(link.linkNumber + 1)
    tools: Label { text: qsTr("%1 channels").arg(box.link.channelCount.value); color: Style.secondaryText }

    component Lamp: StatusItem {
        width: parent.width / 2
        height: 7 * Style.unit
    }
    component Fault: Lamp {
        property QtObject driver
        property bool hasSignal

        good: !driver.value
        unknown: good && !hasSignal
    }
    component Ignore: ToggleSwitch {
        property int linkNumber

        Accessible.name: qsTr("Ignore %1 on link %2").arg(text).arg(linkNumber + 1)
    }

    Flow {
        width: parent.width

        Lamp { text: qsTr("Signal"); good: box.link.signalStatus.value }
        Lamp { text: qsTr("Clock"); good: box.link.clockStatus.value }
        Lamp { text: qsTr("Stream lock"); good: box.link.streamLockStatus.value }
        Lamp { text: qsTr("Stream OK"); good: box.link.streamOKStatus.value }
    }
    Remark { topPadding: Style.smallSpacing; text: qsTr("Faults") }
    Flow {
        width: parent.width

        Repeater {
            model: [
                [qsTr("Symbol error"), "symbolErrorStatus"], [qsTr("Parity error"), "parityErrorStatus"],
                [qsTr("Parity inverted"), "parityInvertedStatus"], [qsTr("Parity stuck high"), "parityStuckHighStatus"],
                [qsTr("Parity stuck low"), "parityStuckLowStatus"], [qsTr("Valid inverted"), "validInvertedStatus"],
                [qsTr("Active inverted"), "activeInvertedStatus"]
            ]
            Fault { text: modelData[0]; driver: box.link[modelData[1]]; hasSignal: box.link.signalStatus.value }
        }
    }
    Remark { topPadding: Style.smallSpacing; text: qsTr("Ignore") }
    Flow {
        width: parent.width
        enabled: box.mayConfigure
        spacing: Style.smallSpacing

        Repeater {
            model: [
                [qsTr("Symbol errors"), "ignoreSymbolErrors"], [qsTr("Parity"), "ignoreParity"],
                [qsTr("Valid"), "ignoreValid"], [qsTr("Active"), "ignoreActive"]
            ]
            Ignore { text: modelData[0]; driver: box.link[modelData[1]]; linkNumber: box.link.linkNumber }
        }
    }
}
