#pragma once

#include "ExternalControllerManagerBase.h"

#include <QPointer>

/// What controls of one kind are built with.
struct cControlData {
    enum ControlFlags {
        EXTERNAL_CONTROLLABLE = 1,
        /// For a control that no external controller can take: it looks connected while it is dragged.
        CONNECTED_LOOK_WHILE_DRAGGED = 2,
    };

    QPointer<cExternalControllerManagerBase> mManager = {};
    QFlags<ControlFlags> mFlags = {};
};
