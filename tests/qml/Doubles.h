#pragma once

#include "ui/grids/MatrixGrid.h"
#include "ui/items/PainterPathWrapper.h"
#include "ui/lists/GridSelection.h"

#include <QColor>
#include <QImage>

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

/// A matrix that holds nothing but its cells.
class cTestGrid : public cMatrixGrid {
    Q_OBJECT

public:
    cTestGrid(int Rows, int Columns, QObject *Parent) : cMatrixGrid(Parent), mSize(Columns, Rows) { }

    bool allowControls() const override { return true; }
    Q_INVOKABLE void resize(int Rows, int Columns, int FirstRow = 0);

protected:
    sContents Build() override;
    bool IsOn(int Row, int Column) const override { return Cell(Row * columns() + Column).mActive; }
    void SetOn(int Row, int Column, bool On) override;

private:
    QSize mSize;
    int mFirstRow = 0;
};

/// What backends would hand to the controls, for pages that are written in QML alone.
class cDoubles : public QObject {
    Q_OBJECT

public:
    Q_INVOKABLE QObject *grid(int Rows, int Columns) { return new cTestGrid(Rows, Columns, this); }
    /// A picker of three pages whose answers go to `ResultObject`.
    Q_INVOKABLE QObject *picker(QObject *ResultObject, int Mode, bool HasValidation = false);
    /// As the application would: QML may not delete what a picker answers to.
    Q_INVOKABLE void remove(QObject *Object) { Object->deleteLater(); }
    /// Grid lines at each fraction of the size.
    Q_INVOKABLE QObject *lines(QList<qreal> AcrossAt, QList<qreal> DownAt, QSizeF Size);
    /// A response with one hill, as a line or as the area to the line in the middle.
    Q_INVOKABLE QObject *hill(qreal Centre, qreal Height, qreal Breadth, QSizeF Size, bool IsArea);
    /// What an input method shows in the focused field, and writes there only when it is told to commit.
    Q_INVOKABLE void compose(const QString &Text);
    /// What a keyboard sends of a key that is held down.
    Q_INVOKABLE void repeatKey(int Key, const QString &Text);
    /// Of a picture that grabToImage took.
    Q_INVOKABLE QColor colourAt(const QImage &Picture, QPoint Place) { return Picture.pixelColor(Place); }

private:
    QObject *Wrap(const QPainterPath &Path);
};
