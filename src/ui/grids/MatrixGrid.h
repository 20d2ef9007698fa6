#pragma once

#include "GridItems.h"

#include "ui/lists/QQmlObjectListModel.h"

#include <QRect>
#include <QTimer>

/// What GridControl.qml shows: two axes and the marked cells between them, with clicks, lines and boxes. It is built
/// only while it is showing. A grid says what it consists of, and what "on" means at a position; positions outside it
/// never reach IsOn and SetOn.
class cMatrixGrid : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QObject *leftAxis READ leftAxis CONSTANT)
    Q_PROPERTY(QObject *topAxis READ topAxis CONSTANT)
    Q_PROPERTY(int rows READ rows NOTIFY cellsChanged)
    Q_PROPERTY(int columns READ columns NOTIFY cellsChanged)
    Q_PROPERTY(QList<QObject *> cells READ cells NOTIFY cellsChanged)
    /// The columns and rows that the page has room for: only their cells are drawn.
    Q_PROPERTY(QRect view READ view WRITE setView NOTIFY viewChanged)
    Q_PROPERTY(bool showing READ showing WRITE setShowing NOTIFY showingChanged)
    Q_PROPERTY(bool allowControls READ allowControls NOTIFY modeChanged)
    Q_PROPERTY(bool showText READ showText NOTIFY modeChanged)

public:
    using tAxis = QQmlObjectListModel<cIOGridAxisItemBackend>;
    /// What a line or a box is about to do.
    enum eOutline { eSwitchesOff, eSwitchesOn, eOpensPicker };

    tAxis *leftAxis() { return &mLeftAxis; }
    tAxis *topAxis() { return &mTopAxis; }
    int rows() const { return mLeftAxis.count(); }
    int columns() const { return mTopAxis.count(); }
    QList<QObject *> cells() const { return {mCells.begin(), mCells.end()}; }
    QRect view() const { return mView; }
    void setView(const QRect &View);
    std::vector<cIOGridCellBackend *> DisplayedCells(const QRect &Within) const;
    /// Null where nothing can be marked.
    Q_INVOKABLE QObject *cellAt(int Row, int Column) const;
    bool showing() const { return mShowing; }
    void setShowing(bool Showing);
    virtual bool allowControls() const { return false; }
    virtual bool showText() const { return false; }

    /// Builds it anew if it is showing: at once, or once for a burst of causes.
    void Refresh();
    void ScheduleRefresh();

    Q_INVOKABLE bool valueAt(int Row, int Column) const { return Contains({Column, Row}) && IsOn(Row, Column); }
    Q_INVOKABLE virtual QString textAt(int /*Row*/, int /*Column*/) const { return {}; }
    /// What else there is to know before the cell is switched.
    Q_INVOKABLE virtual QString remarkAt(int /*Row*/, int /*Column*/) const { return {}; }
    /// Toggles the cell. True: it does not, and the page opens clickedGridSelection.
    Q_INVOKABLE bool clicked(int Row, int Column);
    Q_INVOKABLE QObject *clickedGridSelection(int Row, int Column) { return Draw({{Column, Row}}, eClick); }

    /// A line or a box whose cells are all on switches them off, any other on; or it returns a picker for them.
    Q_INVOKABLE int getLineColour(const QVector<int> &Rows, const QVector<int> &Columns) const;
    Q_INVOKABLE QObject *shiftLineClick(const QVector<int> &Rows, const QVector<int> &Columns);
    Q_INVOKABLE int getBoxColour(int MinRow, int MinColumn, int Rows, int Columns) const;
    Q_INVOKABLE QObject *shiftBoxClick(int MinRow, int MinColumn, int Rows, int Columns);
    Q_INVOKABLE virtual bool shiftLineForbidRowDupes() const { return false; }
    Q_INVOKABLE virtual bool shiftLineForbidColumnDupes() const { return false; }
    Q_INVOKABLE virtual bool shiftBoxPermitted() const { return true; }

signals:
    /// The grid has been built anew.
    void cellsChanged();
    /// Before that, when its rows or columns are others than they were: a line that is being drawn means nothing now.
    /// Each former row and column has its present place here, or -1.
    void positionsChanged(const QVector<int> &Rows, const QVector<int> &Columns);
    void viewChanged();
    void cellChanged();
    void showingChanged();
    void modeChanged();

protected:
    /// Columns are x, rows y.
    using tPositions = QVector<QPoint>;
    enum eGesture { eClick, eLine, eBox };

    struct sContents {
        QVector<sGridHeader> mRows = {};
        QVector<sGridHeader> mColumns = {};
        /// One for each thing that can be marked, whether it is now or not.
        QVector<sMatrixCell> mCells = {};
    };

    explicit cMatrixGrid(QObject *Parent = nullptr);

    virtual sContents Build() = 0;
    virtual bool IsOn(int Row, int Column) const = 0;
    /// Called only for a change. The cell follows by ShowCell.
    virtual void SetOn(int Row, int Column, bool On) = 0;
    /// While this is true gestures switch nothing: CreatePicker gets their positions, at least one.
    virtual bool OpensPicker() const { return false; }
    virtual QObject *CreatePicker(const tPositions &, eGesture) { return nullptr; }

    bool Contains(QPoint Position) const { return QRect(0, 0, columns(), rows()).contains(Position); }
    /// Call both only for a row or a column that exists.
    const sGridHeader &RowHeader(int Row) const { return mLeftAxis.itemAt(Row)->Get(); }
    const sGridHeader &ColumnHeader(int Column) const { return mTopAxis.itemAt(Column)->Get(); }
    /// By its place in what Build gave. A cell that does not exist is inactive, and can't be changed.
    sMatrixCell Cell(int Index) const;
    void ShowCell(int Index, const sMatrixCell &Cell);
    /// The headers ask again whether their hardware is there.
    void AvailabilityChanged();

private:
    eOutline OutlineOf(const tPositions &Positions) const;
    QObject *Draw(tPositions Positions, eGesture Gesture);

    tAxis mLeftAxis{this};
    tAxis mTopAxis{this};
    QVector<cIOGridCellBackend *> mCells;
    QRect mView;
    bool mShowing = false;
    QTimer mRefreshTimer;
};
