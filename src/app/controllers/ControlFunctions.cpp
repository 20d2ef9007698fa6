#include "ControlFunctions.h"

using enum sControlFunction::eChannel;
using enum sControlFunction::eData;

namespace {

/// By cSoftControlSetting::eSoftControlFunction.
constexpr sControlFunction OF_KEYS[] = {
    {"Unused"},
    {"I/P Mute", "Ip %1 Mute ", MUTE, INPUT},
    {"Zone Mute", "Zn %1 Mute ", MUTE, ZONE},
    {"Preset Recall", "Preset %1", SCENE},
    {"External Control", "External Control", MIDI},
    {"Layer Change", "Layer %1", LAYER},
    {"Audio Playback", "Track %1", TRACK},
    {"Control Group Mute", "Gp %1 Mute ", MUTE, GROUP},
    {"Level Sensing", "Lvl Sns", SENSING, INPUT},
    {"I/P XPoint Mute", "IpXP %1/%2 Mute ", MUTE, INPUT, ZONE},
    {"Zone XPoint Mute", "ZnXP %1/%2 Mute ", MUTE, ZONE_FROM, ZONE_TO},
    {"I/P Level Up", "Ip %1 Lvl Up", LEVEL, INPUT},
    {"I/P Level Down", "Ip %1 Lvl Dn", LEVEL, INPUT},
    {"Zone Level Up", "Zn %1 Lvl Up", LEVEL, ZONE},
    {"Zone Level Down", "Zn %1 Lvl Dn", LEVEL, ZONE},
    {"Control Group Level Up", "Gp %1 Lvl Up", LEVEL, GROUP},
    {"Control Group Level Down", "Gp %1 Lvl Dn", LEVEL, GROUP},
    {"I/P XPoint Up", "IpXP %1/%2 Lvl Up", LEVEL, INPUT, ZONE},
    {"I/P XPoint Down", "IpXP %1/%2 Lvl Dn", LEVEL, INPUT, ZONE},
    {"Zone XPoint Up", "ZnXP %1/%2 Lvl Up", LEVEL, ZONE_FROM, ZONE_TO},
    {"Zone XPoint Down", "ZnXP %1/%2 Lvl Dn", LEVEL, ZONE_FROM, ZONE_TO},
    {"Paging", "Paging Ip %1", PAGING, INPUT},
    {"Static LED", "Static LED", COLOUR},
    {"IP Control", "IP Control", IP_MESSAGE},
    {"I/P Level", "Ip %1 Lvl", LEVEL, INPUT},
    {"Zone Level", "Zn %1 Lvl", LEVEL, ZONE},
    {"Control Group Level", "Gp %1 Lvl", LEVEL, GROUP},
    {"I/P XPoint Level", "IpXP %1/%2 Lvl", LEVEL, INPUT, ZONE},
    {"Zone XPoint Level", "ZnXP %1/%2 Lvl", LEVEL, ZONE_FROM, ZONE_TO},
    {"Zone Source Select", "Zn %1 Source", SOURCE, ZONE},
    {"Preset Select", "Preset %1-%2", SCENE_RANGE},
};
static_assert(std::size(OF_KEYS) == cSoftControlSetting::eSceneSelect + 1);

/// By eIPCtlrContinuousControllerFunction.
constexpr sControlFunction OF_ROTARIES[] = {
    {"Unused"},
    {"I/P Level", "Ip %1 Level", LEVEL, INPUT},
    {"Zone Level", "Zn %1 Level", LEVEL, ZONE},
    {"Zone Source Select", "Zn %1 Sel", SOURCE, ZONE},
    {"Preset Select", "Preset Sel", SCENE_RANGE},
    {"Control Group Level", "Grp %1 Level", LEVEL, GROUP},
    {"I/P XPoint Level", "IpXP %1/%2", LEVEL, INPUT, ZONE},
    {"Zone XPoint Level", "ZnXP %1/%2", LEVEL, ZONE_FROM, ZONE_TO},
};

const sControlFunction &RowOf(std::span<const sControlFunction> Table, int Code)
{
    static constexpr sControlFunction UNKNOWN{"Unknown function type"};
    return Code >= 0 && Code < int(Table.size()) ? Table[Code] : UNKNOWN;
}

/// The numbers count from 0.
QString TextOf(const sControlFunction &Function, int First = 0, int Second = 0)
{
    return QString(Function.mText).replace("%1", QString::number(First + 1)).replace("%2", QString::number(Second + 1));
}

} // namespace

const sControlFunction &sControlFunction::OfKey(int Code)
{
    return RowOf(OF_KEYS, Code);
}

const sControlFunction &sControlFunction::OfRotary(int Code)
{
    return RowOf(OF_ROTARIES, Code);
}

QString SettingDisplayText(const cSoftControlSetting &Setting, sDisplayTextOptions Options)
{
    const sControlFunction &Function = sControlFunction::OfKey(Setting.mFunction);
    if (Setting.mFunction == cSoftControlSetting::eUnused && Options.mPlaceholder)
        return "UNUSED";
    switch (Function.mData) {
    case MUTE:
        return TextOf(Function, Setting.mMute.mChannelA, Setting.mMute.mChannelB) +
               (Options.mOfLED ? "" : QStringList{"Tog", "On ", "Off"}.value(Setting.mMute.mMuteType));
    case LEVEL:
        return TextOf(Function, Setting.mLevel.mChannelA, Setting.mLevel.mChannelB);
    case SCENE:
        return TextOf(Function, Setting.mSceneRecall.mScene);
    case LAYER:
        return TextOf(Function, Setting.mLayer.mLayer);
    case TRACK:
        return TextOf(Function, Setting.mAudioPlayback.mTrack - 1);
    case PAGING:
        return TextOf(Function, Setting.mPaging.mInput);
    case SOURCE:
        return TextOf(Function, Setting.mZoneControlSource.mZone);
    case SCENE_RANGE:
        return TextOf(Function, Setting.mSceneSelect.mFirstScene, Setting.mSceneSelect.mLastScene);
    default:
        return Function.mData == COLOUR && Options.mOfGPIO ? "Static State" : Function.mText;
    }
}

QString CCDisplayText(const cIPCtlrContinuousControllerSetting &Setting)
{
    const sControlFunction &Function = sControlFunction::OfRotary(int(Setting.mFunction));
    return TextOf(Function, Function.mData == SOURCE ? Setting.mSourceZone : Setting.mChannelA, Setting.mChannelB);
}

QString PagingZonesLabel(std::span<const bool> Zones)
{
    constexpr int MOST_SHOWN = 4;
    QStringList Numbers;
    for (std::size_t Zone = 0; Zone < Zones.size(); ++Zone) {
        if (Zones[Zone])
            Numbers.append(QString::number(Zone + 1));
    }
    if (Numbers.isEmpty())
        return "No Zones Set";
    return "Zn " + Numbers.mid(0, MOST_SHOWN).join(',') + (Numbers.size() > MOST_SHOWN ? "..." : "");
}
