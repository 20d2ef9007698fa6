import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.Label {
    color: enabled ? Style.text : Style.disabledText
    textFormat: Text.PlainText
    font.pixelSize: Style.bodyText
}
