#pragma once

#include "ui/items/PainterPathWrapper.h"
#include "ui/lists/GridSelection.h"
#include "ui/lists/QQmlObjectListModel.h"

#include <QColor>
#include <QImage>

/// A row or column header of a matrix.
class cTestHeader : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString label MEMBER mLabel CONSTANT)
    Q_PROPERTY(QString name MEMBER mName CONSTANT)
    Q_PROPERTY(QString extraText MEMBER mExtraText CONSTANT)
    Q_PROPERTY(bool hasColour MEMBER mHasColour CONSTANT)
    Q_PROPERTY(QColor colour MEMBER mColour CONSTANT)
    Q_PROPERTY(bool available MEMBER mAvailable CONSTANT)

public:
    QString mLabel, mName, mExtraText;
    bool mHasColour = false;
    QColor mColour;
    bool mAvailable = true;
};

/// A level or a switch of the unit.
class cTestDriver : public QObject {
    Q_OBJECT
    Q_PROPERTY(int networkValue MEMBER mLevel NOTIFY changed)
    Q_PROPERTY(bool value MEMBER mValue NOTIFY changed)
    Q_PROPERTY(int min MEMBER mMin CONSTANT)
    Q_PROPERTY(int max MEMBER mMax CONSTANT)
    Q_PROPERTY(bool zeroAtMin MEMBER mZeroAtMin CONSTANT)

public:
    cTestDriver(int Level, bool Value, QObject *Parent) : QObject(Parent), mLevel(Level), mValue(Value) { }

signals:
    void changed();

private:
    int mLevel;
    bool mValue;
    const int mMin = 0x4400, mMax = 0x8A00;
    const bool mZeroAtMin = true;
};

class cTestCell : public QObject {
    Q_OBJECT
    Q_PROPERTY(bool displayed MEMBER mSet NOTIFY changed)
    Q_PROPERTY(int row MEMBER mRow CONSTANT)
    Q_PROPERTY(int column MEMBER mColumn CONSTANT)
    Q_PROPERTY(QColor colour MEMBER mColour CONSTANT)
    Q_PROPERTY(QColor textColour MEMBER mColour CONSTANT)
    Q_PROPERTY(QString text MEMBER mText CONSTANT)
    Q_PROPERTY(QObject *faderDriver MEMBER mDriver CONSTANT)
    Q_PROPERTY(QObject *muteSwitchDriver MEMBER mDriver CONSTANT)

public:
    cTestCell(int Row, int Column, QObject *Parent) : QObject(Parent), mRow(Row), mColumn(Column) { }

    int mRow, mColumn;
    bool mSet = false;
    QColor mColour = "#DDDDDD";
    QString mText;
    QObject *mDriver = new cTestDriver(0x8000 - 128 * mColumn, mRow == 1, this);

signals:
    void changed();
};

/// A matrix that sets what is clicked, line by line and box by box.
class cTestGrid : public QObject {
    Q_OBJECT
    Q_PROPERTY(QQmlObjectListModel<cTestHeader> *leftAxis MEMBER mLeftAxis CONSTANT)
    Q_PROPERTY(QQmlObjectListModel<cTestHeader> *topAxis MEMBER mTopAxis CONSTANT)
    Q_PROPERTY(QList<QObject *> cells MEMBER mCells CONSTANT)
    Q_PROPERTY(bool showing MEMBER mShowing)
    Q_PROPERTY(bool allowControls MEMBER mAllowControls CONSTANT)
    Q_PROPERTY(bool showText MEMBER mShowText CONSTANT)

public:
    cTestGrid(int Rows, int Columns, QObject *Parent);

    Q_INVOKABLE bool valueAt(int Row, int Column) const { return At(Row, Column).mSet; }
    Q_INVOKABLE QString textAt(int, int) const { return {}; }
    Q_INVOKABLE bool clicked(int Row, int Column);
    Q_INVOKABLE bool shiftLineForbidRowDupes() const { return false; }
    Q_INVOKABLE bool shiftLineForbidColumnDupes() const { return false; }
    Q_INVOKABLE bool shiftBoxPermitted() const { return true; }
    Q_INVOKABLE int getLineColour(QVector<int>, QVector<int>) const { return 1; }
    Q_INVOKABLE int getBoxColour(int, int, int, int) const { return 1; }
    Q_INVOKABLE QObject *shiftLineClick(QVector<int> Rows, QVector<int> Columns);
    Q_INVOKABLE QObject *shiftBoxClick(int MinRow, int MinColumn, int Rows, int Columns);

private:
    cTestCell &At(int Row, int Column) const
    {
        return static_cast<cTestCell &>(*mCells.at(Row * mTopAxis->count() + Column));
    }

    QQmlObjectListModel<cTestHeader> *const mLeftAxis = new QQmlObjectListModel<cTestHeader>(this);
    QQmlObjectListModel<cTestHeader> *const mTopAxis = new QQmlObjectListModel<cTestHeader>(this);
    QList<QObject *> mCells;
    bool mShowing = false;
    bool mAllowControls = true;
    bool mShowText = false;
};

/// What backends would hand to the controls, for pages that are written in QML alone.
class cDoubles : public QObject {
    Q_OBJECT

public:
    Q_INVOKABLE QObject *grid(int Rows, int Columns) { return new cTestGrid(Rows, Columns, this); }
    /// A picker of three pages whose answers go to `ResultObject`.
    Q_INVOKABLE QObject *picker(QObject *ResultObject, int Mode, bool HasValidation = false);
    /// Grid lines at each fraction of the size.
    Q_INVOKABLE QObject *lines(QList<qreal> AcrossAt, QList<qreal> DownAt, QSizeF Size);
    /// A response with one hill, as a line or as the area to the line in the middle.
    Q_INVOKABLE QObject *hill(qreal Centre, qreal Height, qreal Breadth, QSizeF Size, bool IsArea);
    /// Of a picture that grabToImage took.
    Q_INVOKABLE QColor colourAt(const QImage &Picture, QPoint Place) { return Picture.pixelColor(Place); }

private:
    QObject *Wrap(const QPainterPath &Path);
};
