import QtQuick 2.15
import QtQuick.Templates 2.15 as T
import ".."

T.ApplicationWindow {
    color: Style.background
}
