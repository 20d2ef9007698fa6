import QtQuick 2.15
import QtQuick.Controls 2.15
import Varrow 1.0
import VarrowComponents 1.0

/// Switches a zone to one of its sources. It shines while that is the current one, and while its input is heard there
/// or its group is up beside it: what was raised before it was listed plays on.
Button {
    property QtObject selector: null
    property QtObject source: null
    property int place: -1
    readonly property QtObject total: source ? source.totalDriver : null
    readonly property QtObject mute: source ? source.mutedDriver : null

    highlighted: selector !== null && place === selector.currentSource
                 || total !== null && total.networkValue > 0 && !(mute !== null && mute.value)
    flat: true
    Spoken.role: Accessible.RadioButton
    Spoken.checked: highlighted
    onClicked: selector.setCurrentSource(place)
}
