#pragma once

#include "base/Types.h"

#include <QImage>
#include <QMargins>

#include <array>

class QWidget;

/// How a switch looks in each of its states: released, pressed and disabled.
class cSwitchImages {
public:
    enum eDisplayState { DISPLAY_STATE_UP, DISPLAY_STATE_DOWN, DISPLAY_STATE_DISABLED, NUMBER_OF_DISPLAY_STATES };

    explicit cSwitchImages(UBYTE NumberOfStates) : mImages(NumberOfStates) { }

    /// Replacing an image leaves a trace.
    void SetPixmap(UBYTE State, eDisplayState DisplayState, const QImage &Image);
    void SetPixmapFromFile(UBYTE State, eDisplayState DisplayState, const QString &Path)
    {
        SetPixmap(State, DisplayState, QImage(Path));
    }
    QImage GetUpPixmap(UBYTE State) const { return mImages.at(State)[DISPLAY_STATE_UP]; }
    QImage GetDownPixmap(UBYTE State) const { return mImages.at(State)[DISPLAY_STATE_DOWN]; }
    QImage GetDisabledPixmap(UBYTE State) const { return mImages.at(State)[DISPLAY_STATE_DISABLED]; }
    UBYTE GetNumberOfStates() const { return UBYTE(mImages.size()); }

    /// Fills the widget but for the offsets. Rotate turns the image clockwise, and swaps the left and the right offset.
    void Paint(QWidget *Widget, UBYTE State, eDisplayState DisplayState, QMargins Offsets, bool Rotate) const;

private:
    std::vector<std::array<QImage, NUMBER_OF_DISPLAY_STATES>> mImages;
};
