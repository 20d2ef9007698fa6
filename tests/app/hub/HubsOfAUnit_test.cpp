/*
 * Lets one or two programs work on a running unit at the same time, all within one process. A
 * cStrips stands for a program: three hubs, shared by sixteen strips that each pick their own
 * parameters from them. Tests edit through the drivers of one program, call Run() to let the
 * messages through, and read the result from the other program or from the same one. They also
 * stop and restart the unit while hubs are still linking.
 */
#include "RunningUnitTest.h"

#include "app/hub/HubBackend.h"
#include "model/mixer/MeteringRepeaterBase.h"
#include "model/protocol/Names.h"

namespace {

constexpr int INPUTS = 16;

/// What the strips of a program share.
struct sHubs {
    explicit sHubs(const std::string &Program) : mProgram(Program) { }

    // Must stay above the hubs, whose initialisers read it. It gives each program's hubs names of
    // their own beside those of another program.
    const std::string mProgram;
    cParamHub mMixer{mProgram + " Mixer Hub", "Mixer", 33504};
    cParamHub mNames{mProgram + " Input Names and Colours", "Input Channel Name Colour Manager", 128};
    cParamHub mMeters{mProgram + " Meters", "SM Meter Repeater", 1607};
};

// One strip. Its input number picks one entry from each table of parameter ids, so strips share
// hubs but no parameter. It holds the hubs by reference and must not outlive them.
class cStripBackend : public cQObjectCppOwned {
    Q_OBJECT

    sHubs &mHubs;
    const UWORD mInput;

    HUB_PARAMETER(mHubs.mMixer, faderDriver, nMixer::INPUT_LEVEL[mInput])
    HUB_PARAMETER(mHubs.mMixer, muteSwitchDriver, nMixer::INPUT_MUTE[mInput])
    HUB_PARAMETER(mHubs.mNames, nameDriver, nNames::OF_INPUTS.mName[mInput])
    HUB_PARAMETER(mHubs.mNames, colourDriver, nNames::OF_INPUTS.mColour[mInput])
    HUB_PARAMETER(mHubs.mMeters, meterDriver, nMetering::INPUT_POST_TRIM[mInput])

public:
    cStripBackend(sHubs &Hubs, UWORD Input) : mHubs(Hubs), mInput(Input) { }
};

/// A program with a strip for each input.
class cStrips {
public:
    explicit cStrips(const std::string &Program) : mHubs(Program)
    {
        for (UWORD Input = 0; Input < INPUTS; ++Input)
            mStrips.push_back(std::make_unique<cStripBackend>(mHubs, Input));
    }

    cStripBackend &operator[](int Input) { return *mStrips[std::size_t(Input)]; }

private:
    // Declared before the strips so that it is destroyed after them.
    sHubs mHubs;
    std::vector<std::unique_ptr<cStripBackend>> mStrips;
};

class cHubsOfAUnitTest : public cRunningUnitTest {
protected:
    // Members are made before this body runs, so the meter repeater already exists when the unit
    // starts.
    cHubsOfAUnitTest() { Start(); }

    cMeteringRepeaterBase mMeteringRepeater{"SM Meter Repeater", "", INPUTS, INPUTS};
};

TEST_F(cHubsOfAUnitTest, TwoProgramsSeeAndChangeTheSameUnit)
{
    cStrips Mine("Mine");
    Run();
    for (int Input = 0; Input < INPUTS; ++Input) {
        EXPECT_EQ(Mine[Input].nameDriver->value(), QString("Input %1").arg(Input + 1));
        // The values differ from input to input, so a driver tied to the wrong strip would show
        // up.
        Mine[Input].faderDriver->setValueUWORD(0x7000 + Input);
        Mine[Input].muteSwitchDriver->setValue(Input % 2);
        Mine[Input].nameDriver->setValue(QString("Café %1").arg(Input));
        Mine[Input].colourDriver->setValue(Input);
    }
    Run();

    const auto ExpectValues = [](cStrips &Strips) {
        for (int Input = 0; Input < INPUTS; ++Input) {
            EXPECT_EQ(Strips[Input].faderDriver->valueUWORD(), 0x7000 + Input);
            EXPECT_EQ(Strips[Input].muteSwitchDriver->value(), Input % 2);
            EXPECT_EQ(Strips[Input].nameDriver->value(), QString("Café %1").arg(Input));
            EXPECT_EQ(Strips[Input].colourDriver->value(), Input);
        }
    };
    // Made only after the edits, so it can have their values from nowhere but the unit.
    auto Other = std::make_unique<cStrips>("Other");
    Run();
    ExpectValues(*Other);

    Other->operator[](3).faderDriver->setValue(0);
    Run();
    EXPECT_EQ(Mine[3].faderDriver->valueUWORD(), 0);
    EXPECT_EQ(Mine[3].faderDriver->value(), 0);
    // Puts back what ExpectValues() looks for in input 3.
    Mine[3].faderDriver->setValueUWORD(0x7003);
    Run();

    // The unit goes in the middle of a program's linking, and comes back.
    Other.reset();
    Other = std::make_unique<cStrips>("Other");
    // No Run() has come between making the program and this stop, so its links are unfinished.
    Stop();
    Other.reset();
    Start();
    Other = std::make_unique<cStrips>("Other");
    Run();
    ExpectValues(*Other);
}

TEST_F(cHubsOfAUnitTest, MetersFollowTheUnit)
{
    cStrips Strips("Mine");
    for (int Input = 0; Input < INPUTS; ++Input)
        Strips[Input].meterDriver->AddWatches(1);
    Run();
    constexpr int METERS_OF_AN_INPUT = 5;
    SWORD Levels[INPUTS * METERS_OF_AN_INPUT];
    // Five equal levels for each input: indexes 15 to 19 belong to input 3 and hold -768. Each
    // step of 256 lowers the meter by 1/48, so input 3 shows 45/48, or 0.9375.
    for (int i = 0; i < INPUTS * METERS_OF_AN_INPUT; ++i)
        Levels[i] = SWORD(-256 * (i / METERS_OF_AN_INPUT));
    cRecordingObject Sources("Sources");
    for (int i = 0; i < 20; ++i)
        Sources.Send(mMeteringRepeater, 0x1000, Levels);
    Run();
    for (int Input = 0; Input < INPUTS; ++Input)
        EXPECT_FLOAT_EQ(Strips[Input].meterDriver->value(), float(48 - Input) / 48);
}

} // namespace

#include "HubsOfAUnit_test.moc"
