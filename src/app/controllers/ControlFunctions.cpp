/*
 * Describes the functions that a key or a rotary can have, and writes a setting as a short text
 * for a display. Each kind has a table indexed by function code, whose rows hold the texts, the
 * kind of data and the kinds of channel. The two display functions look up the row, choose by its
 * data kind which fields of the setting to read, and let TextOf put the numbers in.
 * PagingZonesLabel works without the tables.
 */
#include "ControlFunctions.h"

using enum sControlFunction::eChannel;
using enum sControlFunction::eData;

namespace {

const sControlFunction &RowOf(std::span<const sControlFunction> Table, int Code)
{
    // Stands in for any code outside the table, negative ones included, so callers need no check.
    // It is static because a reference to it is returned.
    static const sControlFunction UNKNOWN{QObject::tr("Unknown function type")};
    return Code >= 0 && Code < int(Table.size()) ? Table[Code] : UNKNOWN;
}

/// The numbers count from 0.
QString TextOf(const sControlFunction &Function, int First = 0, int Second = 0)
{
    // Channels 0 and 4 turn "IpXP %1/%2" into "IpXP 1/5". A text without a marker stays as it is,
    // so callers may pass numbers that the function does not use; arg() would warn there.
    return QString(Function.mText).replace("%1", QString::number(First + 1)).replace("%2", QString::number(Second + 1));
}

} // namespace

// A row's place is its code, so rows must keep the order of the enum. The texts are translated
// once, at the first call, and keep the language of that moment.
const sControlFunction &sControlFunction::OfKey(int Code)
{
    // By cSoftControlSetting::eSoftControlFunction.
    static const sControlFunction FUNCTIONS[] = {
        {tr("Unused")},
        {tr("I/P Mute"), tr("Ip %1 Mute "), MUTE, INPUT},
        {tr("Zone Mute"), tr("Zn %1 Mute "), MUTE, ZONE},
        {tr("Preset Recall"), tr("Preset %1"), SCENE},
        {tr("External Control"), tr("External Control"), MIDI},
        {tr("Layer Change"), tr("Layer %1"), LAYER},
        {tr("Audio Playback"), tr("Track %1"), TRACK},
        {tr("Control Group Mute"), tr("Gp %1 Mute "), MUTE, GROUP},
        {tr("Level Sensing"), tr("Lvl Sns"), SENSING, INPUT},
        {tr("I/P XPoint Mute"), tr("IpXP %1/%2 Mute "), MUTE, INPUT, ZONE},
        {tr("Zone XPoint Mute"), tr("ZnXP %1/%2 Mute "), MUTE, ZONE_FROM, ZONE_TO},
        {tr("I/P Level Up"), tr("Ip %1 Lvl Up"), LEVEL, INPUT},
        {tr("I/P Level Down"), tr("Ip %1 Lvl Dn"), LEVEL, INPUT},
        {tr("Zone Level Up"), tr("Zn %1 Lvl Up"), LEVEL, ZONE},
        {tr("Zone Level Down"), tr("Zn %1 Lvl Dn"), LEVEL, ZONE},
        {tr("Control Group Level Up"), tr("Gp %1 Lvl Up"), LEVEL, GROUP},
        {tr("Control Group Level Down"), tr("Gp %1 Lvl Dn"), LEVEL, GROUP},
        {tr("I/P XPoint Up"), tr("IpXP %1/%2 Lvl Up"), LEVEL, INPUT, ZONE},
        {tr("I/P XPoint Down"), tr("IpXP %1/%2 Lvl Dn"), LEVEL, INPUT, ZONE},
        {tr("Zone XPoint Up"), tr("ZnXP %1/%2 Lvl Up"), LEVEL, ZONE_FROM, ZONE_TO},
        {tr("Zone XPoint Down"), tr("ZnXP %1/%2 Lvl Dn"), LEVEL, ZONE_FROM, ZONE_TO},
        {tr("Paging"), tr("Paging Ip %1"), PAGING, INPUT},
        {tr("Static LED"), tr("Static LED"), COLOUR},
        {tr("IP Control"), tr("IP Control"), IP_MESSAGE},
        {tr("I/P Level"), tr("Ip %1 Lvl"), LEVEL, INPUT},
        {tr("Zone Level"), tr("Zn %1 Lvl"), LEVEL, ZONE},
        {tr("Control Group Level"), tr("Gp %1 Lvl"), LEVEL, GROUP},
        {tr("I/P XPoint Level"), tr("IpXP %1/%2 Lvl"), LEVEL, INPUT, ZONE},
        {tr("Zone XPoint Level"), tr("ZnXP %1/%2 Lvl"), LEVEL, ZONE_FROM, ZONE_TO},
        {tr("Zone Source Select"), tr("Zn %1 Source"), SOURCE, ZONE},
        {tr("Preset Select"), tr("Preset %1-%2"), SCENE_RANGE},
    };
    // Stops the build when the table's length no longer fits the enum's last code. It does not
    // notice rows that have changed places.
    static_assert(std::size(FUNCTIONS) == cSoftControlSetting::eSceneSelect + 1);
    return RowOf(FUNCTIONS, Code);
}

// Rotaries have codes of their own: 3 is the source select here but the preset recall in OfKey, so
// a code must go to the table of its kind.
const sControlFunction &sControlFunction::OfRotary(int Code)
{
    // By eIPCtlrContinuousControllerFunction.
    static const sControlFunction FUNCTIONS[] = {
        {tr("Unused")},
        {tr("I/P Level"), tr("Ip %1 Level"), LEVEL, INPUT},
        {tr("Zone Level"), tr("Zn %1 Level"), LEVEL, ZONE},
        {tr("Zone Source Select"), tr("Zn %1 Sel"), SOURCE, ZONE},
        {tr("Preset Select"), tr("Preset Sel"), SCENE_RANGE},
        {tr("Control Group Level"), tr("Grp %1 Level"), LEVEL, GROUP},
        {tr("I/P XPoint Level"), tr("IpXP %1/%2"), LEVEL, INPUT, ZONE},
        {tr("Zone XPoint Level"), tr("ZnXP %1/%2"), LEVEL, ZONE_FROM, ZONE_TO},
    };
    return RowOf(FUNCTIONS, Code);
}

QString SettingDisplayText(const cSoftControlSetting &Setting, sDisplayTextOptions Options)
{
    const sControlFunction &Function = sControlFunction::OfKey(Setting.mFunction);
    // Without the placeholder, an unused key gets the text of its row from the default branch
    // below.
    if (Setting.mFunction == cSoftControlSetting::eUnused && Options.mPlaceholder)
        return QObject::tr("UNUSED");
    // The kind of data tells which part of the setting counts for this function; the other parts
    // are not read.
    switch (Function.mData) {
    case MUTE:
        // The text ends in a blank so that the type can follow: channel 0 with type 0 gives "Ip 1
        // Mute Tog". For an LED the type is left out, and a type beyond the three adds nothing.
        return TextOf(Function, Setting.mMute.mChannelA, Setting.mMute.mChannelB) +
               (Options.mOfLED ? ""
                               : QStringList{QObject::tr("Tog"), QObject::tr("On "), QObject::tr("Off")}.value(
                                     Setting.mMute.mMuteType));
    case LEVEL:
        return TextOf(Function, Setting.mLevel.mChannelA, Setting.mLevel.mChannelB);
    case SCENE:
        return TextOf(Function, Setting.mSceneRecall.mScene);
    case LAYER:
        return TextOf(Function, Setting.mLayer.mLayer);
    case TRACK:
        // Tracks count from 1 already, and TextOf adds 1, so it is taken off first: track 4 goes
        // in as 3 and shows as "Track 4".
        return TextOf(Function, Setting.mAudioPlayback.mTrack - 1);
    case PAGING:
        return TextOf(Function, Setting.mPaging.mInput);
    case SOURCE:
        return TextOf(Function, Setting.mZoneControlSource.mZone);
    case SCENE_RANGE:
        // Both ends of the range are shown: scenes 0 and 9 give "Preset 1-10".
        return TextOf(Function, Setting.mSceneSelect.mFirstScene, Setting.mSceneSelect.mLastScene);
    default:
        // The functions that end up here have no numbers in their texts, so the text is used as it
        // stands. Only the static one has another wording for GPIO.
        return Function.mData == COLOUR && Options.mOfGPIO ? QObject::tr("Static State") : Function.mText;
    }
}

QString CCDisplayText(const cIPCtlrContinuousControllerSetting &Setting)
{
    const sControlFunction &Function = sControlFunction::OfRotary(int(Setting.mFunction));
    // A source function keeps its zone in a field of its own: source zone 2 gives "Zn 3 Sel". The
    // second number is passed in any case and shows only where the text has a place for it.
    return TextOf(Function, Function.mData == SOURCE ? Setting.mSourceZone : Setting.mChannelA, Setting.mChannelB);
}

QString PagingZonesLabel(std::span<const bool> Zones)
{
    constexpr int MOST_SHOWN = 4;
    QStringList Numbers;
    // The index is the zone, counted from 0; the label counts from 1.
    for (std::size_t Zone = 0; Zone < Zones.size(); ++Zone) {
        if (Zones[Zone])
            Numbers.append(QString::number(Zone + 1));
    }
    // An empty span ends here as well, like one in which no zone is set.
    if (Numbers.isEmpty())
        return QObject::tr("No Zones Set");
    // Zones 1, 2, 3, 5 and 8 give "Zn 1,2,3,5...", while exactly four are listed without dots.
    return QObject::tr("Zn ") + Numbers.mid(0, MOST_SHOWN).join(',') + (Numbers.size() > MOST_SHOWN ? "..." : "");
}
