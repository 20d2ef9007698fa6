/*
 * Checks that a scene recall with fade times never makes a path that was silent louder than the
 * preset itself. The fixture builds one chain from an input through two zones to a crossover way,
 * with eight faders in it, and adds up the gains along the chain as the DSP has them. The test
 * silences the chain in one place at a time, recalls a quieter scene, and interrupts the fade with
 * another recall, a fader move or an undo. It runs for two models of the unit.
 */
#include "SoundTest.h"

#include "model/protocol/Mixer.h"
#include "model/protocol/MixMixer.h"
#include "model/protocol/Scenes.h"
#include "model/protocol/SourceSelector.h"

namespace {

/// An input plays in a zone, that in another one, and that in the way of its crossover. Nothing else plays there.
class cFadeTest : public cSoundTest, public testing::WithParamInterface<nZemUnitType::eZemUnitType> {
protected:
    // WAY is also the number of zones: zones 0 to 3 take the first mixes, so the first way of the
    // crossover lands in mix 4.
    static constexpr int INPUT = 0, ZONE = 1, NEXT = 2, WAY = 4;
    // As many ticks as a fade takes, which is why the test can use it for both.
    static constexpr UWORD FADE_TIME = 50;
    static constexpr char SELECTOR[] = "Source Select Controller 02";

    // A level together with the parameter that sets its fade time. Both belong to the same object.
    struct sFader {
        const char *mObject;
        UWORD mLevel, mFadeTime;
    };
    /// All that the sound passes, with a control group of the input, of its send and of the first zone.
    static inline const sFader FADERS[] = {
        {"Mixer", nMixer::INPUT_LEVEL[INPUT].mId, nMixer::INPUT_FADE_TIME[INPUT].mId},
        {"Mixer", nMixer::GROUP_LEVEL[0].mId, nMixer::GROUP_FADE_TIME[0].mId},
        {"Mixer", nMixer::SENDS.mLevel[INPUT][ZONE].mId, nMixer::SENDS.mFadeTime[INPUT][ZONE].mId},
        {"Mixer", nMixer::GROUP_LEVEL[1].mId, nMixer::GROUP_FADE_TIME[1].mId},
        {"Mixer", nMixer::ZONE_LEVEL[ZONE].mId, nMixer::ZONE_FADE_TIME[ZONE].mId},
        {"Mixer", nMixer::GROUP_LEVEL[2].mId, nMixer::GROUP_FADE_TIME[2].mId},
        {"Mix Mixer", nMixMixer::SENDS.mLevel[ZONE][NEXT].mId, nMixMixer::SENDS.mFadeTime[ZONE][NEXT].mId},
        {"Mixer", nMixer::ZONE_LEVEL[NEXT].mId, nMixer::ZONE_FADE_TIME[NEXT].mId},
    };

    cFadeTest() : cSoundTest(GetParam())
    {
        Reconfigure([](auto &Zones) {
            Zones.SetNumberOfZones(WAY);
            Zones.SetXOverWays(NEXT, 2);
        });
        Send("Mixer", nMixer::SENDS.mOn[INPUT][ZONE].mId, true);
        Send("Mix Mixer", nMixMixer::SENDS.mOn[ZONE][NEXT].mId, true);
        Send("Mixer", nMixer::INPUT_IN_GROUP[INPUT][0].mId, true);
        // A flag for each of 32 groups. Group 1 takes the send, as groups 0 and 2 take the input
        // and the zone.
        std::vector<int> GroupsOfSend(32);
        GroupsOfSend[1] = 1;
        SendBytes("Mixer", nMixer::SEND_GROUPS[INPUT][ZONE].mId, GroupsOfSend);
        Send("Mixer", nMixer::ZONE_IN_GROUP[ZONE][2].mId, true);
        // Source 0 turns everything off and source 1 is the input, so sending false to the
        // selector silences the zone and true brings it back.
        const nSourceSelector::sSource Sources[nSourceSelector::MOST_SOURCES] = {
            {1, nSourceSelector::INPUT_SOURCE, nSourceSelector::ALL_OFF}, {1, nSourceSelector::INPUT_SOURCE, INPUT}};
        Send(SELECTOR, nSourceSelector::SOURCES.mId, Sources);
        // The fade times come last, after the chain has been set up.
        for (const sFader &Fader : FADERS)
            Send(Fader.mObject, Fader.mFadeTime, FADE_TIME);
    }

    void SetAll(double dB)
    {
        for (const sFader &Fader : FADERS)
            Send(Fader.mObject, Fader.mLevel, Word(dB));
    }

    double Heard()
    {
        // The gains are in dB, so the sum is the gain of the whole chain. Several closed stages
        // would add up to less than OFF; the limit lets the test compare silence exactly.
        return std::max(OFF, InputInto(INPUT, ZONE) + OutputOf(ZONE) + ZoneInto(ZONE, NEXT) + OutputOf(NEXT) +
                                 ZoneInto(NEXT, WAY) + OutputOf(WAY));
    }
};

TEST_P(cFadeTest, WhatWasSilentOpensNoLouderThanItsPreset)
{
    // Eight faders at -5 dB.
    constexpr double TARGET = -40;
    // The first zone is heard then, and glides down for both.
    constexpr double WITH_FIRST_ZONE = -10;
    // Rows with this value close a fader instead of sending a switch.
    constexpr std::nullopt_t FADER_OFF = std::nullopt;
    // Places to silence the chain, with the loudest that it may be when it opens. Behind the first
    // zone just two faders were silent, the zone send and the next zone: 2 * -5 = -10 dB. The six
    // before them are heard and may still glide down from 0 dB.
    const struct {
        const char *mWhat, *mObject;
        UWORD mParameter;
        std::optional<bool> mValue;
        double mOpensAt = TARGET;
    } SILENCES[] = {
        {"input muted", "Mixer", nMixer::INPUT_MUTE[INPUT].mId, true},
        {"input off", "Mixer", nMixer::INPUT_LEVEL[INPUT].mId, FADER_OFF},
        {"input's group muted", "Mixer", nMixer::GROUP_MUTE[0].mId, true},
        {"input's group off", "Mixer", nMixer::GROUP_LEVEL[0].mId, FADER_OFF},
        {"send muted", "Mixer", nMixer::SENDS.mMute[INPUT][ZONE].mId, true},
        {"send's group muted", "Mixer", nMixer::GROUP_MUTE[1].mId, true},
        {"no source", "Mixer", nMixer::SENDS.mOn[INPUT][ZONE].mId, false},
        {"selector off", SELECTOR, nSourceSelector::CURRENT_SOURCE.mId, false},
        {"zone muted", "Mixer", nMixer::ZONE_MUTE[ZONE].mId, true},
        {"zone off", "Mixer", nMixer::ZONE_LEVEL[ZONE].mId, FADER_OFF},
        {"zone's group muted", "Mixer", nMixer::GROUP_MUTE[2].mId, true},
        {"zone send muted", "Mix Mixer", nMixMixer::SENDS.mMute[ZONE][NEXT].mId, true, WITH_FIRST_ZONE},
        {"next zone muted", "Mixer", nMixer::ZONE_MUTE[NEXT].mId, true, WITH_FIRST_ZONE},
        {"next zone off", "Mixer", nMixer::ZONE_LEVEL[NEXT].mId, FADER_OFF, WITH_FIRST_ZONE},
    };
    // What interrupts the fade, with the limit right after it and the level in the end. The hand
    // puts the input at -10 instead of -5 dB, hence 5 dB below the target. The undo returns to the
    // silence before the recall.
    const struct {
        const char *mWhat, *mObject;
        UWORD mMethod, mValue;
        double mAtOnce, mInTheEnd;
    } NEXT_STEPS[] = {
        {"recalled again", "Unit Scene Manager", P_SCENE_RECALL, 0, TARGET, TARGET},
        {"a hand on the input", "Mixer", nMixer::INPUT_LEVEL[INPUT].mId, Word(-10), TARGET - 5, TARGET - 5},
        {"undone", "Unit Scene Manager", M_SCENE_UNDO_RECALL, 0, OFF, OFF},
    };
    SetAll(-5);
    // The scene is stored with nothing silenced, so that its recall opens the chain.
    Send("Unit Scene Manager", M_SCENE_STORE, UWORD(0));
    for (const auto &Silence : SILENCES) {
        for (const auto &Step : NEXT_STEPS) {
            SCOPED_TRACE(std::string(Silence.mWhat) + ", " + Step.mWhat);
            // At 0 dB the chain is 40 dB louder than the preset, so a glide from the old positions
            // would be noticed. It must come before the silence, or it would open a fader that was
            // just closed.
            SetAll(0);
            if (Silence.mValue)
                Send(Silence.mObject, Silence.mParameter, *Silence.mValue);
            else
                Send(Silence.mObject, Silence.mParameter, Word(OFF));
            EXPECT_EQ(Heard(), OFF);
            Send("Unit Scene Manager", P_SCENE_RECALL, UWORD(0));
            // Right after the recall the chain may still be silent, but if it is open, it has to
            // be at the preset's level already.
            EXPECT_THAT(Heard(), testing::AnyOf(OFF, Is(Silence.mOpensAt)));
            Tick(FADE_TIME / 2);
            EXPECT_LE(Heard(), Silence.mOpensAt + 0.2);
            Send(Step.mObject, Step.mMethod, Step.mValue);
            // Moves the step's limit up by 30 dB for the rows that open at -10 dB. For the hand on
            // the input that is -45 - 10 + 40 = -15 dB; in the other rows nothing is added.
            EXPECT_LE(Heard(), Step.mAtOnce + Silence.mOpensAt - TARGET + 0.2);
            Tick(FADE_TIME);
            EXPECT_THAT(Heard(), Is(Step.mInTheEnd));
        }
        // The undo has left the switch in its silent position, so it is turned back for the next
        // row. A closed fader needs no such step, since SetAll opens it.
        if (Silence.mValue)
            Send(Silence.mObject, Silence.mParameter, !*Silence.mValue);
    }
}

INSTANTIATE_TEST_SUITE_P(Models, cFadeTest, testing::Values(nZemUnitType::ZEM_16_MOBBET, nZemUnitType::ZEM_64_VARROW));

} // namespace
