import QtQuick 2.15
import QtQuick.Controls 2.15
import QtQuick.Layouts 1.15
import Varrow 1.0
import VarrowComponents 1.0

/// The unit's users. Its administrator changes them, others see who there is.
Item {
    id: page

    readonly property QtObject users: systemManager.userProfileManager
    readonly property bool isAdmin: users !== null && users.currentUserProfile.isAdmin
    property int row: 0
    readonly property QtObject user: users === null ? null : users.userProfiles.get(row)

    readonly property var passwordField: ({ label: qsTr("Your password"), password: true, maximumLength: Texts.password.bytes })

    function nameOf(user) {
        return user.userName || "-"
    }
    /// Two who add users may both take the first free row.
    function aboutUser() {
        return nameOf(user)
    }
    function check(isChanged) {
        if (!isChanged)
            Shell.ask({ title: qsTr("Nothing was changed"), sign: "warning", text: qsTr("Check your password and try again.") })
    }
    function rename() {
        Shell.ask({
            title: qsTr("Rename %1").arg(nameOf(user)), accept: qsTr("Rename"), reject: qsTr("Cancel"),
            about: aboutUser, fields: [{
                label: qsTr("Name"), text: user.userName, limits: Texts.userName,
                error: name => users.verifyNewUserName(row, name) ? "" : qsTr("The name is empty or already in use.")
            }, passwordField],
            accepted: (name, password) => check(users.changeUserName(row, password, name))
        })
    }
    function changePassword() {
        Shell.ask({
            title: qsTr("New password for %1").arg(nameOf(user)), accept: qsTr("Change"), reject: qsTr("Cancel"),
            about: aboutUser, fields: [
                passwordField,
                { label: qsTr("New password"), password: true, limits: Texts.password },
                {
                    label: qsTr("New password again"), password: true, limits: Texts.password,
                    error: (again, values) => again === values[1] ? "" : qsTr("The passwords do not match.")
                }
            ],
            accepted: (password, newPassword) => check(users.changeUserPassword(row, password, newPassword))
        })
    }
    function toggleActive() {
        const activate = !user.isActive
        Shell.ask({
            title: (activate ? qsTr("Let %1 log in?") : qsTr("Keep %1 from logging in?")).arg(nameOf(user)),
            text: activate ? "" : qsTr("This also ends a present login."),
            accept: activate ? qsTr("Activate") : qsTr("Deactivate"), reject: qsTr("Cancel"),
            about: aboutUser, fields: [passwordField],
            accepted: password => check(users.setUserActive(row, password, activate))
        })
    }

    GridLayout {
        x: Math.round((parent.width - width) / 2)
        y: Style.panelGap
        width: Style.pageWidthIn(parent.width)
        height: parent.height - 2 * y
        columns: 2
        columnSpacing: Style.panelGap
        rowSpacing: Style.panelGap

        Banner {
            Layout.fillWidth: true
            Layout.columnSpan: 2
            visible: systemManager.isRunningOffline
            text: qsTr("Backups hold no users: add them in the rack.")
        }
        Panel {
            Layout.fillWidth: true
            Layout.preferredWidth: 2
            Layout.fillHeight: true
            title: qsTr("Users")

            RowList {
                id: list
                anchors.fill: parent
                // The marks of rows reach beyond their texts, which stand under the title.
                anchors.leftMargin: -2 * Style.unit
                anchors.rightMargin: anchors.leftMargin
                model: page.users === null ? null : page.users.userProfiles
                onCurrentIndexChanged: page.row = currentIndex
                Accessible.name: qsTr("Users")

                delegate: ItemDelegate {
                    id: entry

                    width: list.width - 3 * Style.unit
                    height: 11 * Style.unit
                    leftPadding: 2 * Style.unit
                    rightPadding: leftPadding
                    focusPolicy: Qt.NoFocus
                    highlighted: ListView.isCurrentItem
                    Accessible.name: page.nameOf(qtObject)
                    Accessible.description: status.text
                    onClicked: {
                        list.forceActiveFocus(Qt.MouseFocusReason)
                        list.currentIndex = index
                    }

                    contentItem: RowLayout {
                        Label {
                            Layout.fillWidth: true
                            text: page.nameOf(qtObject)
                            font.pixelSize: Style.valueText
                            color: qtObject.isActive ? Style.text : Style.secondaryText
                            elide: Text.ElideRight
                        }
                        Label {
                            id: status
                            text: qtObject.isAdmin ? qsTr("administrator") : qtObject.isActive ? qsTr("active") : qsTr("off")
                            color: Style.secondaryText
                        }
                    }
                    FocusRing {
                        target: list
                        anchors.margins: 1
                        visible: list.activeFocus && entry.highlighted
                    }
                }
            }
        }
        Panel {
            Layout.fillWidth: true
            Layout.preferredWidth: 3
            Layout.fillHeight: true
            title: page.user === null ? "" : page.nameOf(page.user)

            Column {
                width: parent.width
                visible: page.user !== null
                enabled: page.isAdmin
                spacing: Style.smallSpacing

                Row {
                    spacing: Style.smallSpacing

                    Button {
                        visible: !page.user.isAdmin
                        text: qsTr("Rename...")
                        onClicked: page.rename()
                    }
                    Button {
                        text: qsTr("Change password...")
                        onClicked: page.changePassword()
                    }
                }
                TextEntry {
                    width: parent.width
                    label: qsTr("Comment")
                    kept: page.user.comment
                    limits: Texts.userComment
                    onFinished: {
                        if (Shell.mayReplace(kept, text, ["", keptBefore], qsTr("the comment on %1").arg(page.nameOf(page.user))))
                            page.users.changeComment(page.row, text)
                    }
                }
                CheckBox {
                    enabled: !page.user.isAdmin
                    text: qsTr("Active: may log in")
                    checked: page.user.isActive
                    nextCheckState: () => checkState
                    onClicked: page.toggleActive()
                }
                Label {
                    topPadding: Style.smallSpacing
                    text: qsTr("Permissions")
                    font.pixelSize: Style.smallText
                    color: Style.secondaryText
                }
                Repeater {
                    model: page.user.permissions.length

                    CheckBox {
                        enabled: !page.user.isAdmin
                        text: page.users.textForPermission(index)
                        checked: page.user.permissions[index]
                        onToggled: page.users.setPermissions(page.row, page.user.permissions.map(
                            (present, other) => other === index ? checked : present))
                    }
                }
                Label {
                    visible: !page.isAdmin
                    text: qsTr("Only the administrator changes users.")
                    color: Style.secondaryText
                }
            }
        }
    }
}
