/*
 * Paints frames, texts, a level bar and meters into one picture of the front panel's screen. The
 * constructor lays the only black background: texts and frames go on top of what is there, while
 * the bar and the meters repaint their whole strip.
 */
#include "PanelPainter.h"

#include "FrontPanel.h"

namespace {

constexpr int SMALLEST_LETTERS = 10;

constexpr int BOTTOM_OF_BAR = GainWordOf(-59);
constexpr int TOP_OF_BAR = GainWordOf(10);
// Of the bar's 80 rows, which end at row 99, 0 dB fills the lowest 59 * 80 / 69 = 68, and these
// begin at row 32.
constexpr int ROW_OF_0_DB = 32;

constexpr int BOTTOM_OF_METER = GainOf(-48);
// The zones join without a gap and fill rows 20 to 99, just as the strips in METERS do.
constexpr struct {
    int mTop;
    int mBottom;
    Qt::GlobalColor mLit;
    Qt::GlobalColor mDark;
} METER_ZONES[] = {
    {20, 25, Qt::red, Qt::darkRed},
    {26, 45, Qt::yellow, Qt::darkYellow},
    {46, 99, Qt::green, Qt::darkGreen},
};

int RowsOf(int Value, int Bottom, int Top, const QRect &Column)
{
    return std::clamp((Value - Bottom) * Column.height() / (Top - Bottom), 0, Column.height());
}

QRect LowestRows(const QRect &Column, int Rows)
{
    return {Column.left(), Column.bottom() + 1 - Rows, Column.width(), Rows};
}

} // namespace

cPanelPainter::cPanelPainter()
{
    // A new QImage holds arbitrary pixels.
    mPainter.fillRect(SCREEN, Qt::black);
}

void cPanelPainter::Frame(const QRect &Box, UBYTE Colour, int PenWidth)
{
    mPainter.setPen(
        QPen(cFrontPanel::GetQtColourFromColour(Colour), PenWidth, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin));
    mPainter.drawRect(QRectF(Box));
}

void cPanelPainter::Text(const QRect &Box, const QString &Text, int PixelSize, eStyle Style)
{
    QFont Font("sans-serif");
    Font.setStyleStrategy(QFont::NoSubpixelAntialias);
    Font.setBold(Style == eLeftBold);
    // A box may reach beyond the screen; only its visible part counts.
    const int Width = (Box & SCREEN).width();
    // From 15 it tries every size down to 10. What is still too wide then is drawn at 10 and ends
    // in an ellipsis.
    do
        Font.setPixelSize(PixelSize);
    while (QFontMetrics(Font).horizontalAdvance(Text) > Width && --PixelSize >= SMALLEST_LETTERS);
    mPainter.setFont(Font);
    mPainter.setPen(Qt::white);
    mPainter.drawText(Box, int(Style == eCentred ? Qt::AlignCenter : Qt::AlignLeft) | Qt::TextDontClip,
                      QFontMetrics(Font).elidedText(Text, Qt::ElideRight, Width));
}

void cPanelPainter::Choice(const QString &Title, const QString &Previous, const QString &Chosen, const QString &Next)
{
    Text(Box(0, 4, 159, 18), Title, 15);
    Text(Box(4, 33, 163, 50), Previous, 15, eLeft);
    Headline(Chosen);
    Text(Box(4, 90, 163, 107), Next, 15, eLeft);
}

void cPanelPainter::Headline(const QString &Headline)
{
    Text(Box(4, 60, 155, 84), Headline, 20, eLeftBold);
}

void cPanelPainter::LevelBar(UWORD GainWord)
{
    mPainter.fillRect(LEVEL_BAR, Qt::gray);
    mPainter.fillRect(LEVEL_BAR.adjusted(1, 1, -1, -1), Qt::black);
    mPainter.fillRect(LowestRows(LEVEL_BAR, RowsOf(GainWord, BOTTOM_OF_BAR, TOP_OF_BAR, LEVEL_BAR)), Qt::white);
    // Comes last, so that the mark also shows on the white part.
    mPainter.fillRect(LEVEL_BAR.left(), ROW_OF_0_DB, LEVEL_BAR.width() + 1, 1, Qt::gray);
}

int cPanelPainter::MeterHeight(GAIN Level)
{
    return RowsOf(Level, BOTTOM_OF_METER, 0, METERS[0]);
}

void cPanelPainter::Meter(int Side, int Height)
{
    const QRect &Strip = METERS[Side];
    for (const auto &Zone : METER_ZONES) {
        const QRect Rows = Box(Strip.left(), Zone.mTop, Strip.right(), Zone.mBottom);
        mPainter.fillRect(Rows, Zone.mDark);
        // At height 60, rows 40 to 99 are lit: all of green, rows 40 to 45 of yellow, and nothing
        // of red.
        mPainter.fillRect(Rows & LowestRows(Strip, Height), Zone.mLit);
    }
}
