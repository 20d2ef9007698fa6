/*
 * Brings up the echo canceller's expansion module against a scripted one, first with the driver
 * alone and then within a whole unit. The driver moves on by one transaction per call, so the
 * first group steps it by hand and looks at flash, restarts and fan. The second group sends
 * messages to the channels, lets the hardware tick and reads what has arrived in the module's
 * FPGAs. In both groups the scripted module outlives the driver or the unit, so its flash and
 * counters carry over from one start to the next.
 */
#include "ErrorTraces.h"
#include "ScriptedAECModule.h"
#include "VelBoxTest.h"

#include "base/FormatText.h"
#include "unit/automix/AEC16ModuleDriver.h"

namespace {

using namespace std::chrono_literals;
using tBytes = std::vector<UBYTE>;

class cAECModuleTest : public testing::Test {
protected:
    cAECModuleTest()
    {
        // The pattern repeats after 251 bytes, a prime, so a block written at a wrong round
        // address does not match. The image is 124 bytes longer than 64 KiB and does not end on a
        // round address either.
        for (std::size_t i = 0; i < mImage.size(); ++i)
            mImage[i] = UBYTE(i % 251);
    }

    /// Whether the module runs by then.
    bool BringUp(std::span<const UBYTE> Image)
    {
        // A new driver meets the same module, like a restart of the unit with the flash as it was
        // left.
        mDriver.emplace(mModule, Image);
        for (int Step = 0; Step < 2000; ++Step)
            mDriver->DoNextTransaction();
        return mDriver->IsRunning();
    }

    cScriptedAECModule mModule;
    tBytes mImage = tBytes(0x10000 + 124);
    std::optional<cAEC16ModuleDriver> mDriver;
};

TEST_F(cAECModuleTest, WithoutAnImageTheFlashIsNeverErased)
{
    EXPECT_TRUE(BringUp({}));
    EXPECT_EQ(mModule.mErasures, 0);
    EXPECT_EQ(mModule.mFlash.back(), 0x55);
    EXPECT_EQ(mModule.mFanDrive, 216);
}

TEST_F(cAECModuleTest, AnImageIsWrittenOnce)
{
    for (int Start = 0; Start < 2; ++Start) {
        EXPECT_TRUE(BringUp(mImage));
        // Still 3 in the second round: the version in the last byte of the flash tells the driver
        // that the image is there.
        EXPECT_EQ(mModule.mErasures, 3);
        EXPECT_TRUE(std::equal(mImage.begin(), mImage.end(), mModule.mFlash.begin()));
        EXPECT_EQ(mModule.mFlash[mImage.size()], 0xFF);
        EXPECT_EQ(mModule.mFlash.back(), 253);
    }
}

TEST_F(cAECModuleTest, AnImageThatDidNotArriveGetsNoVersion)
{
    mModule.mWornAddress = 0x123;
    ExpectErrorTrace("Expansion module program verify failed, address 0x000123, aborting");
    ExpectErrorTrace("Expansion module programming operation failed");
    EXPECT_FALSE(BringUp(mImage));
    // The version stays erased, so an image that failed its check cannot pass for a complete one
    // at the next start.
    EXPECT_EQ(mModule.mFlash.back(), 0xFF);
}

TEST_F(cAECModuleTest, AModuleThatNeverAnswersIsGivenUp)
{
    ExpectErrorTrace("Expansion module boot failed after 5 attempts");
    // It neither boots, nor is its flash ever ready.
    mModule.mStuckAt = 0x01;
    for (const std::span<const UBYTE> Image : {std::span<const UBYTE>(), std::span<const UBYTE>(mImage)}) {
        mModule.mRestarts = 0;
        const auto Before = mModule.Now();
        EXPECT_FALSE(BringUp(Image));
        // 2000 steps took none of the module's time: the driver returns when it has to wait, and
        // does not block its caller. Only the waits below let it reach its five attempts.
        EXPECT_EQ(mModule.Now(), Before);
        for (int Step = 0; Step < 1000; ++Step) {
            mModule.Wait(1s);
            mDriver->DoNextTransaction();
        }
        EXPECT_EQ(mModule.mRestarts, 5);
    }
}

TEST_F(cAECModuleTest, FailedMemoryTestsAreNamed)
{
    mModule.mStatus = 0xC3;
    mModule.mFPGAStatus[0] = 0x0F;
    mModule.mFPGAStatus[1] = 0xBA;
    ExpectErrorTrace("Expansion module on-board reset asserted");
    ExpectErrorTrace("AEC FPGA 0 SPI communication failed (expected 0x17. received 0x01)");
    ExpectErrorTrace("AEC FPGA 1 fabric DDR 0 calibration failed.");
    ExpectErrorTrace("AEC FPGA 1 PS DDR test failed.");
    // The faults are reported, but the module is used all the same.
    EXPECT_TRUE(BringUp({}));
}

TEST_F(cAECModuleTest, TheFanFollowsTheWarmerFPGA)
{
    BringUp({});
    const auto DriveAt = [&](float Degrees) {
        // Both sensors need a reading before each step, though only the second one's temperature
        // is changed.
        mDriver->mSensors[0].mReadingTaken = mDriver->mSensors[1].mReadingTaken = true;
        mDriver->mSensors[1].mCoreTemperature = Degrees;
        mDriver->DoNextTransaction();
        return mModule.mFanDrive;
    };
    // Of a full drive of 255, 229 is about 90 percent, and the 76 below is about 30.
    EXPECT_EQ(DriveAt(70), 229);
    EXPECT_EQ(DriveAt(1), 76);
    ExpectErrorTrace("AEC12 card core temperature 140.0 exceeds maximum!");
    ExpectErrorTrace("AEC12 Expansion Module fan stalled");
    mModule.mFanTach = 255;
    EXPECT_EQ(DriveAt(140), 255);
}

class cEchoCancellerTest : public cVelBoxTest {
protected:
    cEchoCancellerTest()
    {
        // The unit talks to the module from its start on, so the module has to be in place before.
        mHardware.mSPIMaster = mModule;
        Start(nZemUnitType::ZEM_32_TINDLE);
        TickHardware(70);
    }

    /// The other channels get a near end there, or nothing.
    void Patch(const std::map<int, int> &FarEnds)
    {
        cZuNetMessage Table;
        Table.SetLength(768);
        cFieldWriter Points(Table.mData.get(), Table.mLength);
        // Each of the 256 points takes three bytes, a kind and a number, which makes 768. A
        // channel's far end is at four times its index: {2, 5} puts kind 13 and number 5 at point
        // 8.
        for (int Point = 0; Point < 256; ++Point) {
            const auto FarEnd = Point % 4 == 0 ? FarEnds.find(Point / 4) : FarEnds.end();
            const bool IsPatched = FarEnd != FarEnds.end();
            Points.Field(UBYTE(IsPatched ? 13 : Point == 12 ? 12 : 1));
            Points.Field(UWORD(IsPatched ? FarEnd->second : Point == 12 ? 5 : 0));
        }
        Send("Channel Mapper", 0x1008, Table);
    }

    SLONG InFPGA(int Channel, int Command)
    {
        TickHardware(12);
        // Throws if the setting never went out, so a missing one fails the test, too.
        return mModule->mSettings.at({Channel, Command});
    }

    const std::shared_ptr<cScriptedAECModule> mModule = std::make_shared<cScriptedAECModule>();
};

TEST_F(cEchoCancellerTest, TheModuleGetsAllSettingsOnceItRunsAndGivesItsMeters)
{
    EXPECT_EQ(mModule->mSettings.size(), 120U);
    // After two bytes of header come entries of six: command, channel and a value of four bytes.
    // 0xFFFFBA00 is -17920, or -70 * 256.
    tBytes Second{0, 1, 5, 0, 0xFF, 0xFF, 0xBA, 0x00, 6, 0, 0, 0, 0, 6};
    Second.resize(50);
    EXPECT_EQ(mModule->mHostFrames.at(2), Second);

    mModule->mHostFrames.clear();
    mModule->mMeters[47] = 0x1234;
    Send("AEC Channel 12", 4114, UWORD(2));
    Send("AEC Channel 12", 4098, UWORD(3));
    Send("AEC Channel 12", 4114, UWORD(9));
    EXPECT_EQ(InFPGA(11, 19), 9);
    // The 2 is replaced by the 9 before it goes out, and both settings that remain fit into one
    // frame.
    EXPECT_EQ(std::ranges::count_if(mModule->mHostFrames, [](const tBytes &Frame) { return Frame[2] || Frame[8]; }), 1);
    EXPECT_EQ(mUnit->GetAudioCore().GetMeteringDriver().GetMeterAECDataPointer()[47], 0x123400U);

    Stop();
    Start(nZemUnitType::ZEM_32_TINDLE);
    EXPECT_EQ(
        Status("AEC Channel 12"),
        (std::vector<int>{1, 0,    0x80, 0,    0, 3, 1, 244, 0, 6, 0, 40, 0, 10, 0x3A, 0, 1, 1, 0, 0x77, 0, 0, 0x44,
                          0, 0x62, 0,    0x7A, 0, 1, 1, 0,   9, 0, 0, 4,  0, 8,  0,    0, 0, 0, 0, 100,  0, 5}));
}

TEST_F(cEchoCancellerTest, ChannelsWithOneFarEndShareItsTrim)
{
    Patch({{2, 5}, {7, 5}});
    Send("AEC Channel 3", 4097, UWORD(0x7A00));
    Send("AEC Channel 3", 4114, UWORD(9));
    // 0x7A00 is 6 below the middle of 0x80, and -6 * 256 = -1536.
    EXPECT_EQ(InFPGA(2, 1), -1536);
    EXPECT_EQ(InFPGA(7, 1), -1536);
    EXPECT_EQ(InFPGA(3, 1), 0);
    EXPECT_EQ(InFPGA(7, 19), 4);
    EXPECT_EQ(Status("AEC Channel 8").at(2), 0x80);
}

TEST_F(cEchoCancellerTest, TheTrimInForceIsTheOneThatPagesShowAlsoAfterChannelsWereRegrouped)
{
    for (int Channel = 0; Channel < 12; ++Channel)
        Send(FormatText("AEC Channel %d", Channel + 1), 4097, UWORD(0x8000 + 0x100 * Channel));
    const auto Shown = [&](int Channel) {
        return 256 * (Status(FormatText("AEC Channel %d", Channel + 1)).at(2) - 0x80);
    };
    // Channel n starts with a trim of n dB. When two channels join a far end together, the first
    // one's trim holds; later, a newcomer takes the trim of those already there. In the last step
    // channel 1 moves to far end 9, where channel 2 was, and gets 2.
    const struct {
        std::map<int, int> mFarEnds;
        /// Whose trim each of the first four channels has then.
        std::vector<int> mTrims;
    } STEPS[] = {
        {{{1, 5}, {3, 5}}, {0, 1, 2, 1}},
        {{{0, 5}, {1, 5}, {2, 9}}, {1, 1, 2, 1}},
        {{{0, 5}, {1, 9}, {2, 9}, {3, 5}}, {1, 2, 2, 1}},
    };
    for (const auto &Step : STEPS) {
        Patch(Step.mFarEnds);
        for (int Channel = 0; Channel < 4; ++Channel) {
            EXPECT_EQ(Shown(Channel), 256 * Step.mTrims[std::size_t(Channel)]) << Channel;
            EXPECT_EQ(InFPGA(Channel, 1), Shown(Channel)) << Channel;
        }
    }
}

TEST_F(cEchoCancellerTest, TheSmallestUnitHasNone)
{
    Stop();
    Start(nZemUnitType::ZEM_16_MOBBET);
    // The fixture has already started a larger unit with this module, so its count is cleared.
    mModule->mRestarts = 0;
    TickHardware(10);
    EXPECT_EQ(mModule->mRestarts, 0);
    EXPECT_FALSE(Registry().contains("AEC Channel 1"));
}

} // namespace
