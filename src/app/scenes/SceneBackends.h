#pragma once

#include "SceneManagerBackend.h"
#include "ScheduledEventsManagerBackend.h"

/// The backends of presets and of what recalls them, in the order of making.
struct sSceneBackends {
    cPageContext &mContext;

    cSceneManagerBackend mSceneManager{mContext};
    cScheduledEventsManagerBackend mSchedule{mContext};
};
