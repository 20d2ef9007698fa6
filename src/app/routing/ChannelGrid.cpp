/*
 * Translates between channel numbers, which derived classes use, and positions in the grid. Build
 * asks for rows and columns, notes the place of each number and then fills the cells row by row;
 * Changed and CellAt count on that order to find a cell.
 */
#include "ChannelGrid.h"

#include "app/context/GridHeaders.h"

static QHash<int, int> PlacesOf(const QVector<sGridHeader> &Headers)
{
    QHash<int, int> Places;
    for (int Place = 0; Place < Headers.size(); ++Place)
        Places[Headers[Place].mIndex] = Place;
    return Places;
}

cChannelGrid::cChannelGrid(cPageContext &Context) : mContext(Context)
{
    FollowChannels(*this, Context.mChannels);
}

cMatrixGrid::sContents cChannelGrid::Build()
{
    sContents Contents{Rows(), Columns()};
    // LookAt reads both maps, so they must be filled before the first cell.
    mRowOf = PlacesOf(Contents.mRows);
    mColumnOf = PlacesOf(Contents.mColumns);
    for (const sGridHeader &Row : std::as_const(Contents.mRows)) {
        for (const sGridHeader &Column : std::as_const(Contents.mColumns))
            Contents.mCells.append(LookAt(Row.mIndex, Column.mIndex));
    }
    return Contents;
}

// A number without a place would land at 0, so callers pass only numbers that the maps hold.
sMatrixCell cChannelGrid::LookAt(int From, int To)
{
    sMatrixCell Looks = Look(From, To);
    Looks.mRow = mRowOf.value(From);
    Looks.mColumn = mColumnOf.value(To);
    return Looks;
}

void cChannelGrid::Changed(int From, int To)
{
    // Row 2 and column 3 in a grid of 8 columns is cell 19.
    if (showing() && mRowOf.contains(From) && mColumnOf.contains(To))
        ShowCell(mRowOf.value(From) * columns() + mColumnOf.value(To), LookAt(From, To));
}

sMatrixCell cChannelGrid::CellAt(int Row, int Column) const
{
    return Contains({Column, Row}) ? Cell(Row * columns() + Column) : sMatrixCell();
}

QVector<sGridHeader> cChannelGrid::SenderRows(const cSends &Sends) const
{
    if (Sends.Kind() == cStripBackend::eZoneInputCross)
        return ChannelRows(mContext.mChannels.mInputs);
    if (Sends.Kind() == cStripBackend::eZoneZoneCross)
        return ChannelRows(mContext.mChannels.mZones);
    QVector<sGridHeader> Returns;
    for (int Return = 0; Return < Sends.NumberOfSenders(); ++Return)
        Returns.append({.mIndex = Return});
    return Returns;
}
