import QtQuick 2.15
import VarrowComponents 1.0

/// A line on a controller's screen.
PlainText {
    height: 5 * Style.unit
    font.pixelSize: Style.bodyText
    fontSizeMode: Text.HorizontalFit
    minimumPixelSize: 9
    horizontalAlignment: Text.AlignHCenter
    verticalAlignment: Text.AlignVCenter
}
