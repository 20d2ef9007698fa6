#pragma once

/// By nZemUnitType::eZemUnitType: what people call a model, and what it calls itself to others and in files.
inline constexpr const char *UNIT_MODEL_NAMES[] = {"Error", "Zem-64", "Zem-32", "Zem-16"};
inline constexpr const char *UNIT_TYPE_NAMES[] = {"Error", "Zem-64-Unit", "Zem-32-Unit", "Zem-16-Unit"};
