#pragma once

#include <QObject>

/// Whether pages are drawn better by Qt's own software renderer: it is several times faster than OpenGL where that has
/// no graphics hardware, and starts sooner. Never where the user's environment says how to draw.
bool NeedsSoftwareRenderer(const QString &DeviceFolder = "/dev");

/// Qt's software renderer paints only what has changed. Where a pixel of the pages is no whole number of the screen's,
/// as at 125 %, its rounding leaves edges of what was there before. There this has all of a window painted now and then
/// while something changes, and once behind that. An event filter of the application, for all of its windows.
class cEdgeSweeper : public QObject {
public:
    bool eventFilter(QObject *Object, QEvent *Event) override;
};
