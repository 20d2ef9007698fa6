import QtQuick 2.15
import VarrowComponents 1.0
import "qrc:/qml/ZuQml/ZuNet"

/// What an input does to the zones whose priority input it is.
Column {
    id: form

    required property QtObject channel

    spacing: Style.smallSpacing

    Row {
        spacing: Style.panelGap

        ValueField { label: qsTr("Threshold"); format: "dB"; driver: form.channel.priorityThresholdDriver }
        ValueField { label: qsTr("Depth"); format: "dBSpan"; driver: form.channel.priorityDepthDriver }
        ValueField { label: qsTr("Release"); format: "dB/s"; driver: form.channel.priorityReleaseDriver }
    }
    Remark {
        text: qsTr("Above the threshold it lowers all else in the zones that name it under Priority.")
    }
}
