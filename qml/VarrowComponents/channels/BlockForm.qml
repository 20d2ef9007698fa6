import QtQuick 2.15
import QtQuick.Controls 2.15

/// The form of a block that has no graph: a column that ends with its tabs on a laptop, stays readable on a wide screen
/// and scrolls on a small one.
Flickable {
    id: form

    default property alias content: column.data

    contentHeight: column.height
    boundsBehavior: Flickable.StopAtBounds
    interactive: contentHeight > height
    clip: interactive
    ScrollBar.vertical: ScrollBar { }

    Column {
        id: column
        width: Math.min(form.width, Style.formWidth)
        spacing: Style.panelGap
    }
}
