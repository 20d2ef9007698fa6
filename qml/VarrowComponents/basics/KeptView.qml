import QtQuick 2.15

/// One of several views in the same place. It is made when it is first shown and then stays, so coming back is quick.
/// Meanwhile it keeps its size: to lay out what nobody sees takes long.
Loader {
    property bool isShown: false

    anchors.fill: isShown ? parent : undefined
    visible: isShown
    focus: isShown
    active: false
    onIsShownChanged: active = active || isShown
    Component.onCompleted: active = isShown
}
