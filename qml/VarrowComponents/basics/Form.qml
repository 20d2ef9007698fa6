import QtQuick 2.15
import QtQuick.Controls 2.15

/// A page of settings: a column that stays readable on a wide screen and scrolls on a small one.
Flickable {
    id: form

    default property alias content: column.data
    property alias spacing: column.spacing

    contentHeight: column.height + 2 * Style.panelGap
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    ScrollBar.vertical: ScrollBar { }

    Column {
        id: column
        x: Math.round((form.width - width) / 2)
        y: Style.panelGap
        width: Style.pageWidthIn(form.width)
        spacing: Style.panelGap
    }
}
