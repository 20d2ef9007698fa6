#pragma once

#include <QString>

/// Whether pages are drawn better by Qt's own software renderer: it is several times faster than OpenGL where that has
/// no graphics hardware, and starts sooner. Never where the user's environment says how to draw.
bool NeedsSoftwareRenderer(const QString &DeviceFolder = "/dev");
