#pragma once

#include "model/controllers/IPCtlrContinuousControllerSetting.h"
#include "model/controllers/SoftControlSetting.h"

#include <QCoreApplication>
#include <QStringList>

/// What pages know of a function of a key, an LED or a rotary: what it is called, and what has to be chosen for it.
struct sControlFunction {
    Q_DECLARE_TR_FUNCTIONS(sControlFunction)

public:
    /// An editor keeps a channel of each of these kinds.
    enum eChannel { INPUT, ZONE, GROUP, ZONE_FROM, ZONE_TO, NO_CHANNEL };
    /// Which record of the setting it has.
    enum eData {
        NO_DATA,
        MUTE,
        SCENE,
        MIDI,
        LAYER,
        TRACK,
        SENSING,
        LEVEL,
        PAGING,
        COLOUR,
        IP_MESSAGE,
        SOURCE,
        SCENE_RANGE
    };

    /// The function of that code; for an unknown code a row that says so.
    static const sControlFunction &OfKey(int Code);
    static const sControlFunction &OfRotary(int Code);

    QString mLabel;
    /// On the drawing of a controller; %1 and %2 are its numbers.
    QString mText = {};
    eData mData = NO_DATA;
    eChannel mChannelA = NO_CHANNEL;
    eChannel mChannelB = NO_CHANNEL;
};

struct sDisplayTextOptions {
    bool mOfLED = false;
    bool mOfGPIO = false;
    /// "UNUSED" instead of nothing.
    bool mPlaceholder = false;
};

/// "Ip 2 Mute Tog".
QString SettingDisplayText(const cSoftControlSetting &Setting, sDisplayTextOptions Options);
/// "Zn 3 Level".
QString CCDisplayText(const cIPCtlrContinuousControllerSetting &Setting);
/// "Zn 1,2,5,9...".
QString PagingZonesLabel(std::span<const bool> Zones);
