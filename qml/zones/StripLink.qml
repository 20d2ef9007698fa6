import QtQuick 2.15
import QtQuick.Controls 2.15
import VarrowComponents 1.0

/// A few small words on a strip; a click opens the block that they tell of.
Button {
    id: link

    /// The texts only say that there is nothing.
    property bool isEmpty: false

    flat: true
    topInset: 0
    bottomInset: 0
    horizontalPadding: 0
    Accessible.description: text

    contentItem: PlainText {
        text: link.text
        font { family: Style.narrowFamily; pixelSize: Style.smallText }
        color: link.isEmpty ? Style.secondaryText : Style.text
        // Cut, output 128 would read as output 1.
        fontSizeMode: Text.HorizontalFit
        minimumPixelSize: Style.smallText - 3
        elide: Text.ElideRight
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
    }
}
