/*
 * Compares the paths that clients ask for with the objects and parameter numbers they should
 * resolve to. Resolve builds one fixed unit, passes the path through ResolveRequestPath and turns
 * result and entries into a line of text, so that both tests are plain tables of strings. The
 * first table holds forms that the resolver knows, the second those that a unit of this shape
 * cannot serve.
 */
#include "ErrorTraces.h"

#include "unit/layouts/RequestPaths.h"

#include <gtest/gtest.h>

using namespace CustomController;

namespace {

/// 32 inputs of which 2 and 3 are a pair, 8 zones of which 6 and 7 are, and 4 mic mixers.
std::string Resolve(const char *Path)
{
    sUnitShape Unit = {cMixerConfiguration(32, 32), 4};
    Unit.mMixer.SetNumberOfZones(8);
    // Pairs count from 0 with two channels each, so pair 1 is inputs 2 and 3, and pair 3 below is
    // zones 6 and 7.
    Unit.mMixer.SetInputPairStereo(1, true);
    Unit.mMixer.SetZonePairStereo(3, true);
    const sResolution Resolution = ResolveRequestPath(Path, Unit);
    std::string Text = Resolution.mResult == 0 ? "" : "failed ";
    // Entries are listed after a failure too. One that stands for nothing has an empty object and
    // parameter 0 and reads "( 0)".
    for (const sObjectParameter &Entry : Resolution.mEntries)
        Text += "(" + Entry.mObject + " " + std::to_string(Entry.mParameter) + ")";
    return Text;
}

TEST(RequestPaths, EachFormNamesItsParameters)
{
    // The right half of a pair mostly answers with the parameter of the left: mute/ip/3 gives
    // 28800 + 2, and xpmute/ip/3/zone/7 gives 16384 + 2 * 64 + 6 = 16518. Meters such as
    // meter/postpre/ip/3, 4104 + 3, and the zone limiter keep the halves apart. Object names count
    // from 1, so sourcesel/7 turns into 6 and then into "07".
    const std::pair<const char *, const char *> CASES[] = {
        {"mute/ip/3", "(Mixer 28802)"},
        {"mute/ip/00031/more", "(Mixer 28831)"},
        {"mute/zone/7/", "(Mixer 29126)"},
        {"mute/controlgrp/31", "(Mixer 29407)"},
        {"levelup/ip/1", "(Mixer 28673)"},
        {"faderstart/zone/7", "(Mixer 28934)"},
        {"mainlevel/controlgrp/3", "(Mixer 29315)"},
        {"sendlevel/ip/0/zone/5", "(Mixer 8197)"},
        {"sendlevelup/zone/5/ip/0", "(Mixer 8197)"},
        {"sendlevel/ip/0/zone/261", "(Mixer 8197)"},
        {"sendleveldown/zone/1/zone/2", "(Mix Mixer 8258)"},
        {"xpmute/ip/3/zone/7", "(Mixer 16518)"},
        {"xpmute/zone/1/zone/2", "(Mix Mixer 16450)"},
        {"outputBal//zone/7", "(Mixer 29254)"},
        {"paging/1/0/x/8/7", "(Mixer 16448)(Mixer 16454)"},
        {"sourcesel/7", "(Source Select Controller 07 4159)(Source Select Controller 07 4160)"
                        "(Source Select Controller 07 4117)(Source Select Controller 07 4137)"},
        {"sourcesel/31", "(Source Select Controller 32 4159)(Source Select Controller 32 4160)"
                         "(Source Select Controller 32 4117)(Source Select Controller 32 4137)"},
        {"meter/postpre/ip/3", "(Metering Repeater 4107)"},
        {"meter/postpeq/ip/0", "(Metering Repeater 4168)"},
        {"meter/postcomp/ip/0", "(Metering Repeater 4232)"},
        {"meter/postdelay/ip/0", "(Metering Repeater 4296)"},
        {"meter/postpre/zone/7", "(Metering Repeater 4751)"},
        {"meter/postins/zone/0", "(Metering Repeater 5192)"},
        {"meter/postpeq/zone/0", "(Metering Repeater 4872)"},
        {"meter/postgeq/zone/0", "(Metering Repeater 4936)"},
        {"meter/postcomp/zone/0", "(Metering Repeater 5000)"},
        {"meter/postfad/zone/0", "(Metering Repeater 5064)"},
        {"meter/postlim/zone/0", "(Metering Repeater 5128)"},
        {"grmeter/comp/ip/3", "(Metering Repeater 4618)(Compressor Input Channel 03 4103)"},
        {"grmeter/gate/ip/3", "(Metering Repeater 4554)(Gate Input Channel 03 4102)"},
        {"grmeter/comp/zone/7", "(Metering Repeater 5326)(Compressor, Zone 07 4103)"},
        {"grmeter/limiter/zone/7", "(Metering Repeater 5391)(Limiter, Zone 08 4099)"},
        {"scenerecall/499", "(Unit Scene Manager 4096)"},
        {"scenename/499", "(Custom Controller Scene Names 4596)"},
        {"ammchactive/3", "(Automatic Mic Mixer 4100)"},
        {"amminout/3", "(Automatic Mic Mixer 4438)"},
        {"custmidi", "(MIDI Manager 4096)"},
        {"playback/any", "(Playback Manager 4102)(Playback Manager 4103)(Playback Manager 4098)"},
        {"channelname/ip/3", "(Input Channel Name Colour Manager 4162)(Input Channel Name Colour Manager 4098)"},
        {"channelname/zone/7", "(Zone Channel Name Colour Manager 4166)(Zone Channel Name Colour Manager 4102)"},
        {"channellevel/mainlevel/controlgrp/4", "(Group Channel Name Colour Manager 4132)(Mixer 29316)"},
        {"channellevel/sendlevel/ip/0/zone/5", "(Input Channel Name Colour Manager 4160)(Mixer 8197)"},
        {"channellevel/sendlevel/controlgrp/4/zone/5", "(Group Channel Name Colour Manager 4132)( 0)"},
        {"channellevel/sendlevel/ip/0/zone/261", "failed (Input Channel Name Colour Manager 4160)( 0)"},
    };
    // A send level takes its target zone modulo 256, so 261 means 5, but behind channellevel the
    // same number fails. A control group has no send level: there the name resolves, the level
    // stays "( 0)", and the path still does not count as failed.
    for (const auto &[Path, Expected] : CASES)
        EXPECT_EQ(Resolve(Path), Expected) << Path;
}

TEST(RequestPaths, WhatTheUnitDoesNotHaveIsNotResolved)
{
    // Limiter meters exist for zones but not for inputs, so meter/postlim/ip/0 leaves this trace.
    ExpectErrorTrace("Invalid Metering Source Point for input channel type postlim");
    // Words heed case, and an empty part counts as a part, which is why mute//ip/1 fails. Numbers
    // have at most five digits: 00031 is accepted above, 000001 is not. Indices end one below the
    // count, so input 32, zone 8 and mic mixer 4 do not exist. Unlike the target zone, the source
    // of a send level is not reduced, so input 256 fails.
    for (const char *Path : {"",
                             "/",
                             "MUTE/ip/1",
                             "mute/IP/1",
                             "mute/ip",
                             "mute//ip/1",
                             "mute/ip/01x",
                             "mute/ip/-1",
                             "mute/ip/000001",
                             "mute/ip/32",
                             "mute/zone/8",
                             "mute/controlgrp/32",
                             "sendlevel/ip/0/ip/1",
                             "sendlevel/ip/256/zone/1",
                             "outputBal/bal/zone/3",
                             "outputBal/zone/7",
                             "sourcesel",
                             "sourcesel/32",
                             "meter/postlim/ip/0",
                             "scenename/500",
                             "amminout/4",
                             "ammchactive/32",
                             "paging/1/8",
                             "paging/32/0",
                             "grmeter/gate/zone/0"})
        EXPECT_EQ(Resolve(Path), "failed ( 0)") << Path;
}

} // namespace
