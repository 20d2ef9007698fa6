#include "Doubles.h"

#include <cmath>

cTestGrid::cTestGrid(int Rows, int Columns, QObject *Parent) : QObject(Parent)
{
    const QStringList Names = {"Lectern", "Radio", "Tape", "Piano", "Choir left of the altar", ""};
    const QList<QColor> Colours = {"#740000", "#004E00", "#6E6E00", "#006396", "#3D2286", "#167272"};
    const auto Fill = [&](QQmlObjectListModel<cTestHeader> &Axis, int Count) {
        for (int Place = 0; Place < Count; ++Place) {
            auto *Header = new cTestHeader;
            Header->mName = Names.at(Place % Names.size());
            Header->mLabel = QString::number(Place + 1) + (&Axis == mLeftAxis ? ": " + Header->mName : "");
            Header->mHasColour = Place % 4 != 3;
            Header->mColour = Colours.at(Place / 2 % Colours.size());
            Header->mAvailable = Place % 7 != 6;
            Axis.append(Header);
        }
    };
    Fill(*mLeftAxis, Rows);
    Fill(*mTopAxis, Columns);
    for (int Row = 0; Row < Rows; ++Row) {
        for (int Column = 0; Column < Columns; ++Column)
            mCells.append(new cTestCell(Row, Column, this));
    }
}

bool cTestGrid::clicked(int Row, int Column)
{
    cTestCell &Cell = At(Row, Column);
    Cell.mSet = !Cell.mSet;
    emit Cell.changed();
    return false;
}

QObject *cTestGrid::shiftLineClick(QVector<int> Rows, QVector<int> Columns)
{
    for (int Place = 0; Place < Rows.size(); ++Place)
        clicked(Rows.at(Place), Columns.at(Place));
    return nullptr;
}

QObject *cTestGrid::shiftBoxClick(int MinRow, int MinColumn, int Rows, int Columns)
{
    for (int Row = MinRow; Row < MinRow + Rows; ++Row) {
        for (int Column = MinColumn; Column < MinColumn + Columns; ++Column)
            clicked(Row, Column);
    }
    return nullptr;
}

QObject *cDoubles::picker(QObject *ResultObject, int Mode, bool HasValidation)
{
    auto *Picker = new cGridSelectionTabsBackend({.mGridType = 7,
                                                  .mSelectionMode = static_cast<eGridSelectionMode>(Mode),
                                                  .mTitle = "Select Source for Input 5",
                                                  .mResultObject = ResultObject,
                                                  .mTopLevelChoice = "Unassigned",
                                                  .mTopLevelChoiceParam1 = -1,
                                                  .mMinimumWidth = 250,
                                                  .mMinimumHeight = 150,
                                                  .mHasValidation = HasValidation});
    for (const QString Title : {"Local Inputs", "Playback", "Tether Inputs"}) {
        QVector<sGridSelectionItem> Items;
        for (int Number = 0; Number < (Title == "Playback" ? 0 : 21); ++Number) {
            Items.append({.mText = Number == 3 ? "Choir left of the altar" : QString::number(Number + 1),
                          .mParam1 = Number,
                          .mParam2 = 100 + Number,
                          .mSelected = Mode != eChooseOne && Number == 2,
                          .mSelectable = Number != 9,
                          .mHighlighted = Mode == eChooseOne && Number == 4,
                          .mVisible = Number != 11,
                          .mDimmedText = Number > 16,
                          .mHoveredInfo = Title + ' ' + QString::number(Number + 1),
                          .mBorderColour = Number < 2 ? QColor("#006396") : QColor()});
        }
        Picker->AddPage({.mTitle = Title,
                         .mColumns = 8,
                         .mItemWidth = 60,
                         .mItemHeight = 40,
                         .mEmptyInfo = "No tracks on this unit. Load some on the Playback page."},
                        Items);
    }
    return Picker;
}

QObject *cDoubles::Wrap(const QPainterPath &Path)
{
    auto *Wrapper = new QPainterPathWrapper(this);
    Wrapper->setPainterPath(Path);
    return Wrapper;
}

QObject *cDoubles::lines(QList<qreal> AcrossAt, QList<qreal> DownAt, QSizeF Size)
{
    QPainterPath Path;
    for (const qreal Part : AcrossAt) {
        Path.moveTo(0, std::floor(Part * Size.height()) + 0.5);
        Path.lineTo(Size.width(), Path.currentPosition().y());
    }
    for (const qreal Part : DownAt) {
        Path.moveTo(std::floor(Part * Size.width()) + 0.5, 0);
        Path.lineTo(Path.currentPosition().x(), Size.height());
    }
    return Wrap(Path);
}

QObject *cDoubles::hill(qreal Centre, qreal Height, qreal Breadth, QSizeF Size, bool IsArea)
{
    QPolygonF Points;
    for (int X = 0; X <= Size.width(); X += 2) {
        const double Way = (X / Size.width() - Centre) / Breadth;
        Points.append({double(X), Size.height() * (0.5 - Height * std::exp(-Way * Way))});
    }
    if (IsArea)
        Points << QPointF(Size.width(), Size.height() / 2) << QPointF(0, Size.height() / 2);
    QPainterPath Path;
    Path.addPolygon(Points);
    return Wrap(Path);
}
