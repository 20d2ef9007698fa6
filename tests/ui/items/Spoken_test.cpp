#include "ui/items/Spoken.h"

#include <gtest/gtest.h>

#include <QAccessible>
#include <QQmlComponent>
#include <QQmlEngine>

namespace {

// Readers would take the new one for what they remember of the other.
TEST(Spoken, NothingGetsTheNumberOfWhatHasGone)
{
    cSpoken::TellReaders();
    QQmlEngine Engine;
    QQmlComponent Field(&Engine);
    Field.setData("import QtQuick 2.15\nimport QtQuick.Templates 2.15\nTextField { Accessible.name: \"Gain\" }", {});
    const auto Number = [&] {
        const std::unique_ptr<QObject> Made(Field.create());
        QAccessibleInterface *Told = QAccessible::queryAccessibleInterface(Made.get());
        return Told ? QAccessible::uniqueId(Told) : 0;
    };
    const QAccessible::Id First = Number();
    ASSERT_NE(First, 0u) << Field.errorString().toStdString();
    EXPECT_NE(Number(), First);
}

} // namespace
