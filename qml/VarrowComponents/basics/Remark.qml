import QtQuick 2.15
import QtQuick.Controls 2.15

/// A few quiet words that explain the controls around them.
Label {
    width: parent.width
    color: Style.secondaryText
    wrapMode: Text.Wrap
}
