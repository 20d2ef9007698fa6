import QtQuick 2.15
import VarrowComponents 1.0

/// At the foot of a simulation's window: who tries a key there may not mean to silence the house.
Remark {
    width: parent.width
    y: parent.height - height - Style.panelGap
    text: qsTr("Works the unit, as the real one does.")
    horizontalAlignment: Text.AlignHCenter
}
