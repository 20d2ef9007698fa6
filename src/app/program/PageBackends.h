#pragma once

#include "app/backup/AudioPhase.h"
#include "app/backup/ConfigurationBackups.h"
#include "app/backup/CustomControllerPhase.h"
#include "app/controllers/ControllerBackends.h"
#include "app/routing/RoutingBackends.h"
#include "app/scenes/SceneBackends.h"
#include "app/services/ServiceBackends.h"
#include "app/tools/ToolBackends.h"

/// What pages work with while a unit is connected: the context, and a member for each area, which lists its own
/// backends. Made after the login in this order, released with the connection in reverse, both under the poll lock.
class cPageBackends {
public:
    cPageBackends(const sConnectedUnit &Unit, cMainView &MainView) : mContext(Unit, MainView)
    {
        mBackups.AddPhase(std::make_unique<cAudioPhase>(mContext, mServices.mAudioPlayback));
        mBackups.AddPhase(std::make_unique<cCustomControllerPhase>(Unit));
        QObject::connect(&mBackups, &cConfigurationBackups::RestoreBegins, &mTools.mMonitoring,
                         &cMonitoringNetObject::ClearMonitoringPoint);
    }

    cPageContext mContext;
    sChannelBackends mChannels{mContext};
    sRoutingBackends mRouting{mContext, mChannels};
    sToolBackends mTools{mContext, mChannels};
    sSceneBackends mScenes{mContext};
    sControllerBackends mControllers{mContext};
    sServiceBackends mServices{mContext};
    cConfigurationBackups mBackups{mContext};
};
