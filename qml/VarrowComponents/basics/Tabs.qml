import QtQuick 2.15
import QtQuick.Controls 2.15

/// A row of tabs that are known by name. It marks `current` and nothing else: hand and keyboard only ask for another one.
Flickable {
    id: bar

    /// Each with its `id`, the `name` that people read, and `enabled: false` while it cannot be opened. A tab
    /// may be `struck` through, and have a `description` for those who can't see that.
    required property var tabs
    required property string current
    /// What the tabs open. After a click it has the keyboard itself.
    property Item view: null
    /// Drawn on each tab, which is `parent.tab`.
    property Component decoration: null
    property real leastTabWidth: 0

    signal chosen(string id)

    /// Asks for the tab so many places further, if there is one.
    function step(places) {
        const open = tabs.filter(tab => tab.enabled !== false)
        const next = open[open.findIndex(tab => tab.id === current) + places]
        if (next)
            chosen(next.id)
    }

    implicitWidth: contentWidth
    implicitHeight: Style.touchSize
    contentWidth: row.width
    clip: interactive
    interactive: contentWidth > width
    boundsBehavior: Flickable.StopAtBounds
    Accessible.role: Accessible.PageTabList

    Rectangle {
        y: bar.height - height
        width: Math.max(bar.width, row.width)
        height: 1
        color: Style.border
    }
    Row {
        id: row

        Repeater {
            // A count, so that the buttons stay while what they show changes.
            model: bar.tabs.length
            // A click may come before the next picture. Until then, the last tab would lie over the first.
            onItemAdded: row.forceLayout()

            TabButton {
                id: button

                readonly property var tab: bar.tabs[index] || {}

                width: Math.max(bar.leastTabWidth, implicitWidth)
                horizontalPadding: Style.panelGap
                text: tab.name || ""
                font.strikeout: Boolean(tab.struck)
                enabled: tab.enabled !== false
                autoExclusive: false
                checked: tab.id === bar.current
                Accessible.description: tab.description || ""
                onClicked: {
                    bar.chosen(tab.id)
                    checked = Qt.binding(() => tab.id === bar.current)
                    if (bar.view && focusReason === Qt.MouseFocusReason)
                        bar.view.forceActiveFocus(Qt.MouseFocusReason)
                }
                onCheckedChanged: {
                    if (checked && bar.interactive)
                        Scrolling.reveal(button)
                }

                Loader {
                    readonly property var tab: button.tab
                    anchors.fill: parent
                    sourceComponent: bar.decoration
                }
            }
        }
    }
}
