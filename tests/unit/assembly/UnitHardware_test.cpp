/*
 * Runs a unit against fake hardware: a test puts its own SPI bus, GPIO driver or command runner
 * into mHardware, calls Start, sends messages to objects by name and checks what the fake
 * recorded. Fakes are in place before Start, so that calls made while starting are recorded too.
 * Time passes through TickHardware and Tick. Two tests start no unit: one makes a preamp driver
 * directly, the other draws with Qt.
 */
#include "VelBoxTest.h"

#include <QImage>
#include <QPainter>

using namespace nZemUnitType;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using cUnitHardwareTest = cVelBoxTest;

TEST_F(cUnitHardwareTest, ThePreampsAreSetOnTheHardwaresTick)
{
    struct sBus : cSPIMaster {
        void SPITransaction(sSPIConfig &Config, UBYTE *Data, ULONG Count) override
        {
            // Traffic for other chips is left out. The last byte of a transaction is kept, so
            // Count must be at least 1.
            if (Config.mChipSelect == 0)
                mGainsOfFirstInput.push_back(Data[Count - 1]);
        }
        std::vector<int> mGainsOfFirstInput;
    };
    const auto Bus = std::make_shared<sBus>();
    mHardware.mSPIMaster = Bus;
    Start(ZEM_16_MOBBET);
    // The value is 0x9400, that is 20 steps of 256 above 0x8000.
    Send("Unit Analogue Input, Number 01", 0x1001, UWORD(0x8000 + 20 * 256));
    EXPECT_THAT(Bus->mGainsOfFirstInput, IsEmpty());
    TickHardware(3);
    // A single element after three ticks also shows that an unchanged gain is not written again.
    EXPECT_THAT(Bus->mGainsOfFirstInput, ElementsAre(0x64));
}

TEST_F(cUnitHardwareTest, TheBoardSwitchesTheOutputsOnAndTellsOfItsSupplies)
{
    struct sBoard : cHWGPIODriver {
        void SetGPOState(eHWGPIOIdents Output, bool On) override { mOutputs[Output] = On; }
        bool GetGPIState(UBYTE Input) override { return Input == 22; }
        std::map<int, bool> mOutputs;
    };
    const auto Board = std::make_shared<sBoard>();
    mHardware.mGPIODriver = Board;
    Start(ZEM_64_VARROW);
    // If output 0 had never been set, the map would add it here as false and the check would fail.
    EXPECT_TRUE(Board->mOutputs[0]);
    Link({.mSourceParam = 0x1001,
          .mDestParam = 0x1001,
          .mSourcePath = "Unit PSU Status Monitor",
          .mDestinationPath = "Client"});
    TickHardware(25);
    Tick(26);
    // The outer list holds messages, the inner one bytes: one message with the single byte 1, not
    // one per tick.
    EXPECT_THAT(mClient.Received(0x1001), ElementsAre(ElementsAre(1)));
}

TEST_F(cUnitHardwareTest, TheOutputsAreSwitchedOnWhenThePowerUpSceneIsThere)
{
    struct sBoard : cHWGPIODriver {
        void SetGPOState(eHWGPIOIdents Output, bool On) override
        {
            if (Output == 0 && On)
                mSwitchedOn();
        }
        std::function<void()> mSwitchedOn;
    };
    Start(ZEM_16_MOBBET);
    // Zone 1 is off in the scene, which takes 10 s to get there.
    Send("Mixer", 0x7180, UWORD(500));
    Send("Unit Scene Manager", 258, UWORD(3));
    Send("Unit Scene Manager", 0x1001, UWORD(3));
    // These levels come after the scene messages, so the unit stops with others than the scene
    // has.
    Send("Digital Attenuator Input Channel 01", 0x1000, UWORD(0x9000));
    Send("Mixer", 0x7100, UWORD(0x8000));
    Stop();

    std::vector<ULONG> Trims, Outputs;
    const auto Board = std::make_shared<sBoard>();
    Board->mSwitchedOn = [&] {
        // Read at the very moment of switching on; at() throws if the word has not been written by
        // then.
        Trims.push_back(mDSPWords.at({PROCESSOR_INPUT, 3}));
        Outputs.push_back(mDSPWords.at({PROCESSOR_MIX, 213}));
    };
    mHardware.mGPIODriver = Board;
    Start(ZEM_16_MOBBET);
    Send("Unit Scene Manager", 0x1000, UWORD(3));
    EXPECT_THAT(Trims, ElementsAre(0x10000000));
    EXPECT_THAT(Outputs, ElementsAre(0));
}

TEST_F(cUnitHardwareTest, WithoutATypeThePreampBoardIsAskedWhatItIs)
{
    struct sBus : cSPIMaster {
        void SPITransaction(sSPIConfig &, UBYTE *Data, ULONG) override { *Data = mBoardId; }
        UBYTE mBoardId = 0;
    } Bus;
    const auto InputsWith = [&](UBYTE BoardId) {
        Bus.mBoardId = BoardId;
        return cUnitMicPreInputDriver(Bus, *mHardware.mGPIODriver, ZEM_REAL_HW).NumberOfInputs();
    };
    EXPECT_EQ(InputsWith(2), 12);
    EXPECT_EQ(InputsWith(24), 8);
    // The bus still answers 24 from the call before.
    EXPECT_EQ(cUnitMicPreInputDriver(Bus, *mHardware.mGPIODriver, ZEM_REAL_HW).GetZemUnitType(), ZEM_16_MOBBET);
    ExpectErrorTrace("Wrong BoardID!");
    EXPECT_EQ(InputsWith(40), 12);
    ExpectErrorTrace("Unknown Board ID");
    EXPECT_EQ(InputsWith(0), 12);
}

TEST_F(cUnitHardwareTest, ARebootGoesToTheCommandRunnerWhichOnADesktopRefuses)
{
    struct sRunner : cCommandRunner {
        sResult Run(const QStringList &Command) override
        {
            // Words of successive commands are joined into one list, so the comparison below also
            // rules out a second command.
            mCommands += Command;
            return {};
        }
        QStringList mCommands;
    };
    // Really running "true" would give exit code 0.
    EXPECT_EQ(mHardware.mCommandRunner->Run({"true"}).mExitCode, 1);
    const auto Runner = std::make_shared<sRunner>();
    mHardware.mCommandRunner = Runner;
    Start(ZEM_16_MOBBET);
    Send("Box Identification", 266);
    EXPECT_EQ(Runner->mCommands, QStringList{"reboot"});
}

TEST_F(cUnitHardwareTest, TextCanBeDrawnWithoutAScreen)
{
    QImage Display(64, 16, QImage::Format_RGB32);
    Display.fill(Qt::white);
    const QImage Blank = Display.copy();
    // The temporary painter ends with this statement, before the images are compared.
    QPainter(&Display).drawText(Display.rect(), "Hall");
    EXPECT_NE(Display, Blank);
}

} // namespace
