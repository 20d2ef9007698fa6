import QtQuick 2.15

/// Which blocks of a strip are in use: a BlockMark for each.
Grid {
    /// By its key.
    signal opened(string block)

    width: parent.width
    columns: children.length > 6 ? 4 : 3
    spacing: 2
    bottomPadding: Style.unit
}
