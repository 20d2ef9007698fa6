#pragma once

#include <QColor>

/// The colours that channels can have; an index beyond them gives a trace and the first colour.
QColor ColourForIndex(int Index);
/// For what is drawn on them.
QColor ContrastColourForIndex(int Index);
