import QtQuick 2.15
import VarrowComponents 1.0

/// One zone. Its blocks stand in the order of the signal.
SelectedChannelForm {
    id: form

    Block {
        key: "mix"; name: qsTr("Mix"); meter: form.channel.meterPostMatrixDriver
        CrosspointStrips { channel: form.channel }
    }
    Block {
        key: "peq"; name: qsTr("PEQ"); meter: form.channel.meterPostPEQDriver; backend: form.channel.bandDriverInterface
        PEQForm { driver: form.channel.bandDriverInterface }
    }
}
