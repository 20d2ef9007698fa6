#pragma once

#include "CheckBoxGridAxis.h"

#include <functional>

enum CheckBoxGridCellStatus { CELL_CHECKED, CELL_UNCHECKED, CELL_PARTIAL };

/// A grid of check boxes between two trees of headings. Only where two leaves cross is there a state; every other cell
/// tells of all those below its headings, and sets them. As a table it has the cells that show, and X and Y count
/// those.
class cSafesFilterBackend : public QAbstractTableModel {
    Q_OBJECT
    Q_PROPERTY(QString label MEMBER mLabel CONSTANT)
    Q_PROPERTY(QString note MEMBER mNote CONSTANT)
    Q_PROPERTY(QObject *xAxisNodes READ xAxisNodes CONSTANT)
    Q_PROPERTY(QObject *yAxisNodes READ yAxisNodes CONSTANT)
    Q_PROPERTY(int xAxisNodesTotalVisible READ columnCount NOTIFY axisNodesTotalVisibleChanged)
    Q_PROPERTY(int yAxisNodesTotalVisible READ rowCount NOTIFY axisNodesTotalVisibleChanged)
    /// With the role cellStatus.
    Q_PROPERTY(QObject *cells READ cells CONSTANT)
    /// That of the whole grid.
    Q_PROPERTY(int rootCellStatus READ rootCellStatus NOTIFY rootCellStatusChanged)

public:
    /// IsChecked is asked for each pair of leaves, by their first indexes.
    cSafesFilterBackend(const QString &Label, const cCheckBoxGridAxisNode &Columns, const cCheckBoxGridAxisNode &Rows,
                        const std::function<bool(int Column, int Row)> &IsChecked);

    /// Tells the state of each pair of indexes that the leaves stand for.
    void ForEachState(const std::function<void(int Column, int Row, bool Checked)> &Take) const;

    QObject *xAxisNodes() { return &mColumns; }
    QObject *yAxisNodes() { return &mRows; }
    QObject *cells() { return this; }
    int rootCellStatus() const { return statusAt(0, 0); }

    /// Places outside the grid are unchecked, and stay so.
    Q_INVOKABLE int statusAt(int X, int Y) const;
    Q_INVOKABLE void setStatusAt(int X, int Y, bool Checked);
    /// Unchecks a checked cell, checks any other.
    Q_INVOKABLE void clickAt(int X, int Y) { setStatusAt(X, Y, statusAt(X, Y) != CELL_CHECKED); }
    Q_INVOKABLE void toggleOpenX(int X) { mColumns.ToggleOpen(X); }
    Q_INVOKABLE void toggleOpenY(int Y) { mRows.ToggleOpen(Y); }

    int columnCount(const QModelIndex & = {}) const override { return mColumns.rowCount(); }
    int rowCount(const QModelIndex & = {}) const override { return mRows.rowCount(); }
    QVariant data(const QModelIndex &Index, int) const override { return statusAt(Index.column(), Index.row()); }
    QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "cellStatus"}}; }

    const QString mLabel;
    /// Stands under the grid; most have none.
    QString mNote;

signals:
    void axisNodesTotalVisibleChanged();
    /// After every change of the grid.
    void rootCellStatusChanged();

private:
    void FollowAxes();

    cCheckBoxGridAxis mColumns;
    cCheckBoxGridAxis mRows;
    /// By the places of the row's leaf and the column's.
    std::vector<std::vector<char>> mChecked;
};
