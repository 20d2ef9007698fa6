/*
 * Paints the marks of a cMatrixGrid that are in its view from a store of finished images, one for
 * each different look. Signals of the grid, of the item's own properties and of the fader and mute
 * drivers end in Redraw, which asks for a polish and a paint. The polish connects the drivers of
 * cells that have newly come into view; the paint then turns each cell into a look and draws an
 * image only if the store has none that fits.
 */
#include "MatrixCells.h"

#include "ui/formats/ZuCCFormat.h"

#include <QMetaProperty>
#include <QPainter>

namespace {

// Levels can take very many texts, so the store has to be bounded.
constexpr int MOST_LOOKS = 1000;

/// As the controls of levels write it.
QString LevelText(UWORD Level)
{
    const QString Text =
        cZuCCFormat::InterpretValue(Level, 0, cZuCCFormat::GAIN_OFFSET_DB, cZuCCFormat::ONE_DECIMAL_PLACE, false).value;
    // The written text decides, not the raw level: "3.5" becomes "+3.5", but what is written as
    // zero gets no plus.
    return Text.toDouble() > 0 ? '+' + Text : Text;
}

} // namespace

cMatrixCells::cMatrixCells(QQuickItem *Parent) : QQuickPaintedItem(Parent)
{
    // Fonts, sizes and most colours are not part of a look, so images drawn with the old ones
    // would still be found if they were kept.
    connect(this, &cMatrixCells::changed, this, [this] {
        mLooks.clear();
        Redraw();
    });
}

void cMatrixCells::SetGrid(QObject *Grid)
{
    if (mGrid)
        mGrid->disconnect(this);
    // An object that is no cMatrixGrid counts as no grid, and then nothing is painted.
    mGrid = qobject_cast<cMatrixGrid *>(Grid);
    if (mGrid) {
        connect(mGrid, &cMatrixGrid::cellsChanged, this, &cMatrixCells::Redraw);
        connect(mGrid, &cMatrixGrid::cellChanged, this, &cMatrixCells::Redraw);
        connect(mGrid, &cMatrixGrid::viewChanged, this, &cMatrixCells::Redraw);
    }
    emit changed();
}

void cMatrixCells::Redraw()
{
    polish();
    update();
}

std::vector<cIOGridCellBackend *> cMatrixCells::CellsInView() const
{
    return mGrid ? mGrid->DisplayedCells(mGrid->view()) : std::vector<cIOGridCellBackend *>();
}

/// Listens to the levels and mutes that have come into view.
void cMatrixCells::updatePolish()
{
    if (!mShowLevels)
        return;
    // The slot is looked up by its text, so renaming Redraw must change this line too.
    const QMetaMethod Slot = metaObject()->method(metaObject()->indexOfSlot("Redraw()"));
    for (cIOGridCellBackend *Cell : CellsInView()) {
        // ShowCell takes this mark back when a cell changes, because its drivers may then be
        // others.
        if (std::exchange(Cell->mIsFollowed, true))
            continue;
        for (const auto &[Driver, Property] :
             {std::pair(Cell->faderDriver(), "networkValue"), std::pair(Cell->muteSwitchDriver(), "value")}) {
            if (Driver) {
                const QMetaObject &Class = *Driver->metaObject();
                // A changed cell often keeps its driver, and without UniqueConnection each such
                // change would add one more redraw per signal.
                connect(Driver, Class.property(Class.indexOfProperty(Property)).notifySignal(), this, Slot,
                        Qt::UniqueConnection);
            }
        }
    }
}

cMatrixCells::sLook cMatrixCells::LookOf(const cIOGridCellBackend &Cell) const
{
    if (!mShowLevels || !Cell.faderDriver())
        return {mGrid->showText() ? Cell.text() : QString(), Cell.colour().rgb(), false, false};
    return {LevelText(UWORD(Cell.faderDriver()->property("networkValue").toInt())), mBackground.rgb(), true,
            Cell.muteSwitchDriver() && Cell.muteSwitchDriver()->property("value").toBool()};
}

QImage cMatrixCells::Draw(const sLook &Look, double Scale) const
{
    // The missing unit leaves the line beside and below the cell free: 40 by 20 gives 39 by 19,
    // and 78 by 38 pixels at a scale of 2.
    const QRectF Cell(0, 0, mCellSize.width() - 1, mCellSize.height() - 1);
    QImage Image((Cell.size() * Scale).toSize(), QImage::Format_ARGB32_Premultiplied);
    Image.setDevicePixelRatio(Scale);
    Image.fill(Look.mColour);
    QPainter Painter(&Image);
    Painter.setRenderHint(QPainter::Antialiasing);

    // A text that is too long for its cell gets smaller.
    constexpr int SMALLEST_TEXT = 8;
    const QRectF TextPlace = Look.mHasMute ? QRectF(0, 0, mMutePlace.left(), Cell.height()) : Cell;
    QFont Font = mFont;
    const double Width = QFontMetricsF(Font).horizontalAdvance(Look.mText);
    // A text of 16 pixels that is 80 wide gets 8 pixels in a place 40 wide; it never gets smaller
    // than that.
    if (Width > TextPlace.width())
        Font.setPixelSize(std::max(SMALLEST_TEXT, int(Font.pixelSize() * TextPlace.width() / Width)));
    Painter.setFont(Font);
    Painter.setPen(Look.mHasMute ? mTextColour : QColor(cIOGridCellBackend::TextColourOn(Look.mColour)));
    Painter.drawText(TextPlace, Qt::AlignCenter | Qt::TextDontClip, Look.mText);
    if (!Look.mHasMute)
        return Image;

    Painter.setPen(Qt::NoPen);
    Painter.setBrush(Look.mIsMuted ? mLitMuteColour : mMuteColour);
    Painter.drawRoundedRect(mMutePlace, 4, 4);
    Painter.setFont(mMuteFont);
    Painter.setPen(Look.mIsMuted ? mLitTextColour : mTextColour);
    Painter.drawText(mMutePlace, Qt::AlignCenter, "M");
    return Image;
}

void cMatrixCells::paint(QPainter *Painter)
{
    if (mCellSize.isEmpty())
        return;
    const double Scale = Painter->transform().m11();
    for (const cIOGridCellBackend *Cell : CellsInView()) {
        const sLook Look = LookOf(*Cell);
        auto Drawn = mLooks.find(Look);
        // The scale is not in the key: an image of another scale is found, but drawn anew and
        // replaced.
        if (Drawn == mLooks.end() || Drawn->devicePixelRatio() != Scale) {
            if (mLooks.size() >= MOST_LOOKS)
                mLooks.clear();
            Drawn = mLooks.insert(Look, Draw(Look, Scale));
        }
        // A cell at column 12 and row 5, in a view that begins at column 10 and row 4, is painted
        // two cells across and one down.
        const QPoint Place = QPoint(Cell->column(), Cell->row()) - mGrid->view().topLeft();
        Painter->drawImage(QPointF(Place.x() * mCellSize.width(), Place.y() * mCellSize.height()), *Drawn);
    }
}
