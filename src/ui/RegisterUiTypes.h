#pragma once

/// Makes the types of this library known to QML and to queued signals. Once, before the first QML engine; again does
/// no harm.
void RegisterUiTypes();
