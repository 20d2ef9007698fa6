import QtQuick 2.15

/// Stands wherever sockets are patched to inputs and zones.
Remark {
    text: qsTr("Presets that were stored earlier take back what you patch here, unless I/O Patchbay and all Preamps are cleared in their recall scope.")
}
