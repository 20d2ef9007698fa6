#pragma once

#include "base/Types.h"

#include <QWidget>

/// The base of all controls: the names and properties by which tools find them.
class cSquishableWidget : public QWidget {
    Q_OBJECT
    Q_PROPERTY(bool Squishable MEMBER mSquishable)
    Q_PROPERTY(bool SquishNominalParent MEMBER mSquishNominalParent)
    Q_PROPERTY(bool DynamicWidget MEMBER mDynamicWidget)
    Q_PROPERTY(QString DynamicBaseName MEMBER mDynamicBaseName)

public:
    using QWidget::QWidget;

    /// Drops the prefix of a member or a class: "mGain" and "cGain" become "Gain".
    void setObjectName(const QString &Name)
    {
        QWidget::setObjectName(Name.startsWith('m') || Name.startsWith('c') ? Name.mid(1) : Name);
    }

    /// For one of a row of widgets.
    void SetDynamicName(const QString &BaseName, UBYTE Index)
    {
        mDynamicBaseName = BaseName;
        mDynamicWidget = true;
        setObjectName(BaseName + QString::number(Index));
    }

    static void ClearObjectNameIllegalChars(QString &Name) { Name.remove('\n').remove('\'').remove('\\'); }

private:
    bool mSquishable = true;
    bool mSquishNominalParent = false;
    bool mDynamicWidget = false;
    QString mDynamicBaseName;
};
