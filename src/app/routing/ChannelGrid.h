#pragma once

#include "app/channels/Sends.h"
#include "ui/grids/MatrixGrid.h"

/// A matrix with a cell at each position, whose rows and columns are channels. It follows their names and pairs. What
/// derives from it speaks of the channels' numbers, never of positions.
class cChannelGrid : public cMatrixGrid {
    Q_OBJECT

public:
    QString textAt(int Row, int Column) const override { return CellAt(Row, Column).mText; }

protected:
    explicit cChannelGrid(cPageContext &Context);

    virtual QVector<sGridHeader> Rows() = 0;
    virtual QVector<sGridHeader> Columns() = 0;
    /// All of the cell but its position.
    virtual sMatrixCell Look(int From, int To) = 0;
    virtual void Set(int From, int To, bool On) = 0;

    /// Something between the two channels has changed: their cell is looked at again, if there is one.
    void Changed(int From, int To);
    /// Inactive outside the grid.
    sMatrixCell CellAt(int Row, int Column) const;
    QVector<sGridHeader> SenderRows(const cSends &Sends) const;

    cPageContext &mContext;

private:
    sContents Build() override;
    bool IsOn(int Row, int Column) const override { return CellAt(Row, Column).mActive; }
    void SetOn(int Row, int Column, bool On) override { Set(RowHeader(Row).mIndex, ColumnHeader(Column).mIndex, On); }
    sMatrixCell LookAt(int From, int To);

    QHash<int, int> mRowOf;
    QHash<int, int> mColumnOf;
};
