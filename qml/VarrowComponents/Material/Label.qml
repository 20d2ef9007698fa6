import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.Label {
    color: enabled ? Style.text : Style.disabledText
    linkColor: Style.accent
    font.pixelSize: Style.bodyText
}
