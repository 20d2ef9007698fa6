/*
 * Makes small QML controls and asks Qt's accessibility interfaces what a screen reader would be
 * told about them. Each test calls TellReaders before it creates its control. The three cover the
 * end of an object, when its number must not pass to another and its interface must turn invalid,
 * and a password field, whose real text must not come out.
 */
#include "ui/items/Spoken.h"

#include <gtest/gtest.h>

#include <QAccessible>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>

namespace {

// Readers would take the new one for what they remember of the other.
TEST(Spoken, NothingGetsTheNumberOfWhatHasGone)
{
    cSpoken::TellReaders();
    QQmlEngine Engine;
    QQmlComponent Field(&Engine);
    Field.setData("import QtQuick 2.15\nimport QtQuick.Templates 2.15\nTextField { Accessible.name: \"Gain\" }", {});
    const auto Number = [&] {
        // The object is destroyed when the lambda returns, so the second call makes its field
        // after the first has gone. Without an interface the result is 0, which the ASSERT below
        // catches.
        const std::unique_ptr<QObject> Made(Field.create());
        QAccessibleInterface *Told = QAccessible::queryAccessibleInterface(Made.get());
        return Told ? QAccessible::uniqueId(Told) : 0;
    };
    const QAccessible::Id First = Number();
    ASSERT_NE(First, 0u) << Field.errorString().toStdString();
    EXPECT_NE(Number(), First);
}

// Qt asks the rows of a drop-down list that was open once for their role, when they go with their page.
TEST(Spoken, WhatIsBeingDeletedTellsNothingMore)
{
    cSpoken::TellReaders();
    QQmlEngine Engine;
    QQmlComponent Row(&Engine);
    Row.setData("import QtQuick 2.15\nimport QtQuick.Templates 2.15\nButton { Accessible.name: \"Playback\" }", {});
    QQuickItem List;
    auto *const Made = qobject_cast<QQuickItem *>(Row.create());
    ASSERT_TRUE(Made) << Row.errorString().toStdString();
    Made->setParentItem(&List);
    QAccessibleInterface *const Told = QAccessible::queryAccessibleInterface(Made);
    ASSERT_TRUE(Told && Told->isValid());
    // Empty until the signal comes, so the check at the end also fails if childrenChanged was not
    // emitted at all.
    std::optional<bool> IsValid;
    // The list loses its child while Made is being destroyed, which is the moment when the
    // interface has to call itself invalid.
    QObject::connect(&List, &QQuickItem::childrenChanged, [&] { IsValid = Told->isValid(); });
    delete Made;
    EXPECT_EQ(IsValid, false);
}

// A reader says what stands in a field aloud.
TEST(Spoken, APasswordIsToldAsItIsShown)
{
    cSpoken::TellReaders();
    QQmlEngine Engine;
    QQmlComponent Field(&Engine);
    Field.setData("import QtQuick 2.15\nimport QtQuick.Templates 2.15\n"
                  "TextField { Accessible.name: \"Password\"; text: \"secret\"; echoMode: TextInput.Password }",
                  {});
    const std::unique_ptr<QObject> Made(Field.create());
    QAccessibleInterface *const Told = QAccessible::queryAccessibleInterface(Made.get());
    ASSERT_TRUE(Told && Told->textInterface()) << Field.errorString().toStdString();
    const QString Shown = Made->property("displayText").toString();
    EXPECT_EQ(Shown.size(), 6);
    EXPECT_FALSE(Shown.contains("s"));
    // The value and the text interface are two ways to the same text, so both have to give the
    // masked one.
    EXPECT_EQ(Told->text(QAccessible::Value), Shown);
    EXPECT_EQ(Told->textInterface()->text(0, 6), Shown);
    EXPECT_EQ(Told->textInterface()->characterCount(), 6);
}

} // namespace
