#pragma once

/// Makes the program's types known to QML and to queued signals. Once, before the first QML engine; again does no harm.
void RegisterMetaTypes();
