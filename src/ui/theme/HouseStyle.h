#pragma once

/// Makes every control of every page look as this program's controls do. Before the first QML engine.
void UseHouseStyle();
