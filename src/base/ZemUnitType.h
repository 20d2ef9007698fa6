#pragma once

#include <QObject>

/// The kinds of unit. QML and queued signals know them, too.
namespace nZemUnitType {
Q_NAMESPACE

enum eZemUnitType : int {
    ZEM_REAL_HW = 0,
    ZEM_64_VARROW = 1,
    ZEM_32_TINDLE = 2,
    ZEM_16_MOBBET = 3,
    /// No unit, or a model that nobody recognised.
    NUMBER_OF_ZEM_UNIT_TYPES = 4
};
Q_ENUM_NS(eZemUnitType)

} // namespace nZemUnitType
