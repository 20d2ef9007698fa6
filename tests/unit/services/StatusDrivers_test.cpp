/*
 * Checks small status and service objects of the unit, mostly by the messages of a client. The
 * client looks an object up by name through the router and sends to the handle that comes back, or
 * links itself to a parameter and gathers its values. Doubles take the place of the hardware
 * underneath. The last two tests work without messages and call their code directly.
 */
#include "ScriptedBoard.h"
#include "UnitTest.h"

#include "unit/metering/RTAControl.h"
#include "unit/services/ClockSourceSelector.h"
#include "unit/services/CubbyTestDriver.h"
#include "unit/services/DateTimeManager.h"
#include "unit/services/PSUStatusMonitor.h"
#include "unit/services/RGBLED.h"

#include <QDate>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

/// Reaches objects by their names.
class cClient : public cRecordingObject {
public:
    cClient() : cRecordingObject("Client") { }

    // The router answers with the handle of the object. The name goes out with its closing NUL.
    void Find(const std::string &Object)
    {
        SendValues(LOCAL_CONNECTION, ROUTER_HANDLE, M_REG_FIND_OBJECT,
                   std::span<const char>(Object.c_str(), Object.size() + 1));
    }
    template <class... tValues>
    void SendToFound(UWORD Method, const tValues &...Values)
    {
        // The handle is in the first two bytes of the newest message, so the router's reply must
        // have been delivered and nothing may have come after it. Clearing the messages leaves
        // only what follows from this call.
        const UWORD Handle = mMessages.back().GetDataBufferUWORD(0);
        mMessages.clear();
        SendValues(LOCAL_CONNECTION, Handle, Method, Values...);
    }
};

class cStatusDriversTest : public cUnitTest {
protected:
    /// Begins to follow a parameter; gives its present value.
    std::vector<int> Follow(const char *Object, UWORD Parameter)
    {
        // With mSync the source tells its present value at once, without waiting for a change.
        Link({.mSourceParam = Parameter,
              .mDestParam = Parameter,
              .mSourcePath = Object,
              .mDestinationPath = "Client",
              .mSync = true});
        const auto Values = mClient.Received(Parameter);
        return Values.empty() ? std::vector<int>() : Values.back();
    }

    template <class... tValues>
    void Send(const char *Object, UWORD Method, const tValues &...Values)
    {
        // The first delivery brings the handle to which the second message is addressed.
        mClient.Find(Object);
        Deliver();
        mClient.SendToFound(Method, Values...);
        Deliver();
    }

    cClient mClient;
};

TEST_F(cStatusDriversTest, PowerSuppliesAreLookedAtTwiceASecond)
{
    const cTindlePSUStatusMonitorDriver Driver;
    EXPECT_THAT(Follow("Unit PSU Status Monitor", 0x1000), ElementsAre(0));
    EXPECT_THAT(Follow("Unit PSU Status Monitor", 0x1001), ElementsAre(0));
    mClient.mMessages.clear();
    // The change is told on the 26th tick. After 26 more the state is still 1, and an unchanged
    // value is not sent again.
    Tick(25);
    EXPECT_THAT(mClient.Received(0x1000), IsEmpty());
    Tick();
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(1)));
    Tick(26);
    EXPECT_THAT(mClient.Received(0x1000), SizeIs(1));
    EXPECT_THAT(mClient.Received(0x1001), IsEmpty());
}

TEST_F(cStatusDriversTest, TheBoardTellsWhichSupplyWorks)
{
    class cSecondSupplyOnly : public cHWGPIODriver {
        bool GetGPIState(UBYTE Input) override { return Input == GPI_POWER_SUPPLY_2; }
    } GPIODriver;
    cVarrowPSUStatusMonitorDriver Driver(GPIODriver);
    // The driver first gets 25 ticks by hand. The loop's variable hides the fixture's Tick(),
    // which is meant again below.
    for (int Tick = 0; Tick < 25; ++Tick)
        Driver.TickEvent();
    Tick(26);
    EXPECT_THAT(Follow("Unit PSU Status Monitor", 0x1000), ElementsAre(0));
    EXPECT_THAT(Follow("Unit PSU Status Monitor", 0x1001), ElementsAre(1));
}

TEST_F(cStatusDriversTest, TheLEDTakesColoursAloneAndTogether)
{
    class cRecordingLED : public cRGBLEDDriver {
    public:
        void SetRGBLED(UBYTE Red, UBYTE Green, UBYTE Blue) override { mColours = {Red, Green, Blue}; }
        std::vector<int> mColours;
    } LED;
    Send("Front Panel RGB LED", 0x1003, UBYTE(1), UBYTE(2), UBYTE(3));
    EXPECT_THAT(LED.mColours, ElementsAre(1, 2, 3));
    // Sets the third colour alone. Of 0x1209 only the low byte, 9, reaches the LED; 1 and 2 stay
    // as they were.
    Send("Front Panel RGB LED", 0x1002, UWORD(0x1209));
    EXPECT_THAT(LED.mColours, ElementsAre(1, 2, 9));
    EXPECT_THAT(Follow("Front Panel RGB LED", 0x1001), ElementsAre(0, 2));
}

TEST_F(cStatusDriversTest, NothingSetsTheStateOfTheClock)
{
    cScriptedBoard Board;
    const cClockSourceSelectorDriver Driver(*mStorage, Board);
    EXPECT_THAT(Follow("PLL Locked", 0x1000), ElementsAre(0));
    ExpectErrorTrace("PLL Locked should be read only");
    Send("PLL Locked", 0x1000, UBYTE(1));
    Tick();
    // Only one value, because Send() has cleared the one that Follow() received.
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(0))) << "the clock's own state again";
    Board.mIsClockLocked = true;
    Tick();
    EXPECT_THAT(mClient.Received(0x1000), ElementsAre(ElementsAre(0), ElementsAre(1)));
}

TEST_F(cStatusDriversTest, TheClockTakesOnlyRealDates)
{
    cSystemClock SystemClock;
    class cRecordingClock : public cVarrowDateTimeDriver {
    public:
        using cVarrowDateTimeDriver::cVarrowDateTimeDriver;
        void SetDateTime(UWORD Year, UBYTE Month, UBYTE Day, UBYTE Hour, UBYTE Minute, UBYTE Second) override
        {
            mSet.push_back({Year, Month, Day, Hour, Minute, Second});
        }
        std::vector<std::vector<int>> mSet;
    } Clock(SystemClock);
    Clock.SyncDateTime();
    const auto Set = [this](UWORD Year, UBYTE Month, UBYTE Day, UBYTE Hour) {
        Send("Date Time Manager", 256, Year, Month, Day, Hour, UBYTE(5), UBYTE(9));
    };
    Set(2024, 2, 29, 13);
    // Two dates are refused: 29 February outside a leap year, and hour 24.
    ExpectErrorTrace("Invalid date or time");
    Set(2023, 2, 29, 13);
    Set(2024, 2, 29, 24);
    EXPECT_THAT(Clock.mSet, ElementsAre(ElementsAre(2024, 2, 29, 13, 5, 9)));

    Send("Date Time Manager", 257);
    const auto Now = mClient.Received(M_REPLY_OK);
    ASSERT_THAT(Now, ElementsAre(SizeIs(7)));
    // The year takes the first two bytes, high byte first: 2024 would be 7 and 232.
    EXPECT_EQ(Now[0][0] * 256 + Now[0][1], QDate::currentDate().year());
}

TEST_F(cStatusDriversTest, TheAnalyserGetsItsFilters)
{
    cFPGAMonitorProc MonitorProc(mFDSPDriver);
    cRTAControl::InitaliseRTA(MonitorProc);
    const auto &Commands = mFDSPDriver.mCommands;
    // The commands fit 32 filters of five numbers, each sent twice, with the second copy 2 * 256
    // higher. Sixteen filters go into a block of 256, so the last one is number 15 of the second
    // block, at 256 + 75 + 14 = 345.
    ASSERT_THAT(Commands, SizeIs(64));
    const std::vector<ULONG> First = {0xFFFC4E11, 0, 0x3B2E0, 0xC0076540, 0x7FF89480};
    const std::vector<ULONG> Last = {0xF40CA711, 0, 0xBF359E0, 0xD7E6B350, 0x19A57050};
    EXPECT_EQ(Commands[0], (sDSPCommand{PROCESSOR_MONITOR, 14, First}));
    EXPECT_EQ(Commands[1], (sDSPCommand{PROCESSOR_MONITOR, 2 * 256 + 14, First}));
    EXPECT_EQ(Commands[62], (sDSPCommand{PROCESSOR_MONITOR, 256 + 15 * 5 + 14, Last}));
    EXPECT_EQ(Commands[63], (sDSPCommand{PROCESSOR_MONITOR, 3 * 256 + 15 * 5 + 14, Last}));
}

TEST(CubbyTestDriver, TellsATestModuleThatItWasFound)
{
    class cPort : public cSPIMaster {
    public:
        explicit cPort(UBYTE Answer) : mAnswer(Answer) { }
        void SPITransaction(sSPIConfig &Config, UBYTE *Data, ULONG) override
        {
            // A read gives the fixed answer. Of a write only the chip select and the first byte
            // are kept, whatever its length.
            if (Config.mRead)
                *Data = mAnswer;
            else
                mWritten.emplace_back(Config.mChipSelect, *Data);
        }
        const UBYTE mAnswer;
        std::vector<std::pair<int, int>> mWritten;
    } Fitted{0xE1}, Empty{0};
    EXPECT_TRUE(cCubbyTestDriver(Fitted).IsPresent());
    // 0x36 goes out in both cases. After the answer 0xE1 the second write is 27, after 0 it is 0.
    EXPECT_THAT(Fitted.mWritten, ElementsAre(std::pair(9, 0x36), std::pair(8, 27)));
    EXPECT_FALSE(cCubbyTestDriver(Empty).IsPresent());
    EXPECT_THAT(Empty.mWritten, ElementsAre(std::pair(9, 0x36), std::pair(8, 0)));
}

} // namespace
