#pragma once

#include <QColor>

/// The colours that channels can have; an index beyond them gives a trace and the first colour.
QColor ColourForIndex(int Index);
/// The colour for what is drawn on that of the index.
QColor ContrastColourForIndex(int Index);
