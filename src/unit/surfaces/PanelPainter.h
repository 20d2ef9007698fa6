#pragma once

#include "model/protocol/FrontPanel.h"

#include <QImage>
#include <QPainter>

/// Draws on a black picture of the size of the front panel's screen. Colours are eRGBLEDColours.
class cPanelPainter {
public:
    /// Both ends belong to it.
    static constexpr QRect Box(int Left, int Top, int Right, int Bottom)
    {
        return QRect(QPoint(Left, Top), QPoint(Right, Bottom));
    }
    static constexpr QRect SCREEN{0, 0, nFrontPanel::WIDTH, nFrontPanel::HEIGHT};
    static constexpr QRect LEVEL_BAR{132, 20, 5, 80};
    /// Left and right.
    static constexpr QRect METERS[] = {{140, 20, 5, 80}, {148, 20, 5, 80}};

    enum eStyle { eCentred, eLeft, eLeftBold };

    cPanelPainter();

    void Frame(const QRect &Box, UBYTE Colour, int PenWidth = 4);
    /// White. A text that is too wide gets smaller letters.
    void Text(const QRect &Box, const QString &Text, int PixelSize, eStyle Style = eCentred);
    /// A list in which the arrow keys choose; its ends have empty neighbours.
    void Choice(const QString &Title, const QString &Previous, const QString &Chosen, const QString &Next);
    /// Where Choice has what is chosen.
    void Headline(const QString &Text);
    void LevelBar(UWORD GainWord);
    void Meter(int Side, int Height);
    /// How many rows of a meter a level lights.
    static int MeterHeight(GAIN Level);

    const QImage &Image() const { return mImage; }

private:
    QImage mImage{SCREEN.size(), QImage::Format_RGB32};
    QPainter mPainter{&mImage};
};
