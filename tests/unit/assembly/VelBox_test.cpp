#include "UnitTest.h"

#include "assembly/VelBox.h"

#include "FileLocations.h"
#include "objects/RegistryRouter.h"

#include <map>
#include <random>

using namespace nZemUnitType;

namespace {

/// What the DSP holds after all commands so far, by processor and address.
class cDSPMemory : public cFDSPDriver {
public:
    using tWords = std::map<std::pair<int, ULONG>, ULONG>;

    explicit cDSPMemory(tWords &Words) : mWords(Words) { }

    void SetDSPCommand(eFPGAProcessors Processor, ULONG Address, const ULONG *Words, UBYTE Count) override
    {
        for (ULONG i = 0; i < Count; ++i)
            mWords[{Processor, Address + i}] = Words[i];
    }

private:
    tWords &mWords;
};

/// Whole units, with stored memory in a folder of their own.
class cVelBoxTest : public cMessagingCoreTest {
protected:
    ~cVelBoxTest() override { Stop(); }

    void Start(eZemUnitType UnitType, const QString &Folder = "Unit")
    {
        cFileLocations::SetRoot(mFolder.filePath(Folder));
        cFileLocations::ConfigureForUnitType(UnitType);
        mDSPWords.clear();
        {
            const cPollLock Lock;
            mUnit = std::make_unique<cVelBox>(UnitType, std::make_unique<cDSPMemory>(mDSPWords));
            mUnit->Initialise("Hall");
        }
        WaitForLinks();
    }

    void Stop()
    {
        const cPollLock Lock;
        mUnit.reset();
    }

    static void WaitForLinks()
    {
        do {
            Tick();
        } while (gSystemBuilder->IsBusy());
    }

    /// All objects, by name.
    std::map<std::string, UWORD> Registry()
    {
        std::map<std::string, UWORD> Handles;
        for (UWORD Handle = 1; Handle <= cRegistryRouter::MAX_HANDLE; ++Handle) {
            const std::string Name = gRegistryRouter->GetObjectName(Handle);
            if (!Name.empty() && mClient.Find(Name) == Handle)
                Handles[Name] = Handle;
        }
        return Handles;
    }

    template <class... tValues>
    void Send(const std::string &Name, UWORD Method, const tValues &...Values)
    {
        cZuNetMessage Message;
        Message.SetValues(Values...);
        Send(Name, Method, Message);
    }

    void Send(const std::string &Name, UWORD Method, cZuNetMessage &Message)
    {
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = mClient.Find(Name);
        ASSERT_NE(Message.mDestination, INVALID_HANDLE) << Name;
        Message.mSource = mClient.GetHandle();
        Message.mMethod = Method;
        SyscallSendMessage(Message);
        Deliver();
    }

    void Configure(const cMixerConfigurationBase &Configuration, bool AtOnce = false)
    {
        cZuNetMessage Message;
        Configuration.PackZones(Message, AtOnce);
        Send("Mixer Configuration", 0x1000, Message);
        Configuration.PackInputPairs(Message);
        Send("Mixer Configuration", 0x1001, Message);
        WaitForLinks();
    }

    std::vector<int> Status(const std::string &Name)
    {
        mClient.mMessages.clear();
        Send(Name, M_ALL_GET_CURRENT_STORE);
        const auto Replies = mClient.Received(M_REPLY_OK);
        return Replies.empty() ? std::vector<int>() : Replies.back();
    }

    QTemporaryDir mFolder;
    cRecordingObject mClient{"Client"};
    cDSPMemory::tWords mDSPWords;
    std::unique_ptr<cVelBox> mUnit;
};

class cVelBoxOfAnyTypeTest : public cVelBoxTest, public testing::WithParamInterface<eZemUnitType> { };

TEST_P(cVelBoxOfAnyTypeTest, StartsWithTheSettingsOfItsLastRunAndLeavesNothingBehind)
{
    const auto Before = Registry();
    Start(GetParam());
    const auto Running = Registry();
    const auto Defaults = Status("Gate Input Channel 02");
    auto Changed = Defaults;
    Changed[1] = 1;
    cZuNetMessage Message(UWORD(Changed.size()));
    std::ranges::copy(Changed, Message.mData.get());
    Send("Gate Input Channel 02", M_ALL_SET_CURRENT_STORE, Message);
    Stop();
    EXPECT_EQ(Registry(), Before);

    Start(GetParam());
    EXPECT_TRUE(std::ranges::equal(
        Registry(), Running, {}, [](auto &Entry) { return Entry.first; }, [](auto &Entry) { return Entry.first; }));
    EXPECT_EQ(Status("Gate Input Channel 02"), Changed);
    Stop();
    EXPECT_EQ(Registry(), Before);
}

INSTANTIATE_TEST_SUITE_P(, cVelBoxOfAnyTypeTest, testing::Values(ZEM_64_VARROW, ZEM_32_TINDLE, ZEM_16_MOBBET),
                         [](const auto &Info) { return "Type" + std::to_string(Info.param); });

TEST_F(cVelBoxTest, PagesSeeOneChannelForAStereoPairOfInputs)
{
    Start(ZEM_16_MOBBET);
    cMixerConfiguration Configuration(mUnit->GetAudioCore().GetMixerConfiguration());
    const auto Before = Registry();

    Configuration.SetInputPairStereo(1, true);
    Configure(Configuration);
    const auto Paired = Registry();
    EXPECT_FALSE(Paired.contains("Delay, Input Channel 04 - Intermediate"));
    for (const auto &[Name, Handle] : Paired) {
        if (Name.find("Channel 03 - ") == std::string::npos)
            EXPECT_EQ(Before.at(Name), Handle) << Name;
    }

    // The right channel follows the left one.
    Send("Gate Input Channel 03 - Intermediate", 0x1000, UBYTE(1));
    WaitForLinks();
    EXPECT_EQ(Status("Gate Input Channel 04"), Status("Gate Input Channel 03"));

    Configuration.SetInputPairStereo(1, false);
    Configure(Configuration);
    EXPECT_NE(mClient.Find("Delay, Input Channel 04 - Intermediate"), INVALID_HANDLE);
}

TEST_F(cVelBoxTest, ANewMixerConfigurationKeepsWhatTheZonesHave)
{
    Start(ZEM_16_MOBBET);
    Send("Limiter, Zone 02", 0x1000, UWORD(0x7000));
    const auto Changed = Status("Limiter, Zone 02");
    const auto Defaults = Status("Limiter, Zone 03");
    ASSERT_NE(Changed, Defaults);

    cMixerConfiguration Configuration(16, 16);
    for (const UBYTE Ways : {2, 3, 0, 2}) {
        Configuration.SetNumberOfZones(UBYTE(14 - Ways));
        Configuration.SetXOverWays(0, Ways);
        Configure(Configuration);
        EXPECT_EQ(Status("Limiter, Zone 02"), Changed);
    }
    EXPECT_NE(mClient.Find("Limiter, XOver 01 Way 02 - Intermediate"), INVALID_HANDLE);
    EXPECT_NE(mClient.Find("Limiter, Unused Mix 15"), INVALID_HANDLE);
    EXPECT_EQ(Status("Limiter, XOver Zone 01 Way 02 - 02"), Defaults);
}

TEST_F(cVelBoxTest, ACrossoverCutsTheEqualisersOfItsWays)
{
    constexpr UWORD HZ_1000 = 36707;
    constexpr std::size_t BAND_SIZE = 28, FREQUENCY_IN_BAND = 1 + 22;

    Start(ZEM_16_MOBBET);
    cMixerConfiguration Configuration(16, 16);
    Configuration.SetNumberOfZones(10);
    Configuration.SetXOverWays(2, 2);
    Configuration.SetZonePairStereo(1, true);
    Configure(Configuration);
    Send("XOver 03 - Intermediate", 0x1011, HZ_1000);
    for (const auto &[Name, Band] : std::map<std::string, std::size_t>{
             {"Zone 03 Way 01", 6}, {"Zone 03 Way 02", 0}, {"Zone 04 Way 01", 6}, {"Zone 04 Way 02", 0}}) {
        const auto Bytes = Status("Parametric EQ, XOver " + Name + " - 02");
        const std::size_t Frequency = BAND_SIZE * Band + FREQUENCY_IN_BAND;
        ASSERT_GT(Bytes.size(), Frequency + 1) << Name;
        EXPECT_EQ(Bytes[Frequency] * 256 + Bytes[Frequency + 1], HZ_1000) << Name;
    }
}

/// Everything that takes part in the mixer, in the order in which its status is loaded.
const struct {
    const char *mName;
    unsigned mNumberOfParameters;
} MIXER_OBJECTS[] = {
    {"Channel Mapper", 12}, {"Multi Priority Ducker", 600}, {"Mixer", 33504}, {"Expander Return Mixer", 10240}};

TEST_F(cVelBoxTest, StatusAfterRandomTrafficMakesAnotherUnitTheSame)
{
    ExpectErrorTrace("");
    Start(ZEM_16_MOBBET);
    std::mt19937 Random(1);
    const auto Below = [&](unsigned End) { return Random() % End; };

    for (int i = 0; i < 5000; ++i) {
        const auto &Object = MIXER_OBJECTS[Below(std::size(MIXER_OBJECTS))];
        cZuNetMessage Message(UWORD(Below(5)));
        std::generate_n(Message.mData.get(), Message.mLength, [&] { return UBYTE(Random()); });
        Send(Object.mName, UWORD(PARAMETER_BASE + Below(Object.mNumberOfParameters)), Message);
        if (i % 20 == 0)
            Tick();
        if (i % 100 == 0) {
            cMixerConfiguration Configuration(16, 16);
            Configuration.SetNumberOfZones(UBYTE(1 + Below(20)));
            for (UBYTE Pair = 0; Pair < 8; ++Pair) {
                Configuration.SetInputPairStereo(Pair, Below(2));
                Configuration.SetZonePairStereo(Pair, Below(2));
            }
            for (UBYTE Zone = 0; Zone < 3; ++Zone)
                Configuration.SetXOverWays(Zone, UBYTE(Below(5)));
            Configure(Configuration, Below(2));
        }
    }

    // A status says nothing about mixes that are no zones.
    cMixerConfiguration Configuration(mUnit->GetAudioCore().GetMixerConfiguration());
    Configuration.SetNumberOfZones(16);
    for (UBYTE Zone = 0; Zone < 16; ++Zone)
        Configuration.SetXOverWays(Zone, 0);
    Configure(Configuration);

    std::map<std::string, std::vector<int>> Statuses;
    for (const auto &[Object, NumberOfParameters] : MIXER_OBJECTS)
        Statuses[Object] = Status(Object);
    const auto Load = [&] {
        for (const auto &[Object, NumberOfParameters] : MIXER_OBJECTS) {
            const auto &Bytes = Statuses[Object];
            cZuNetMessage Message(UWORD(Bytes.size()));
            std::ranges::copy(Bytes, Message.mData.get());
            Send(Object, M_ALL_SET_CURRENT_STORE, Message);
        }
        Tick(10);
    };
    // Gains that were still on their way arrive.
    Load();
    const auto Words = mDSPWords;
    Stop();

    Start(ZEM_16_MOBBET, "Other unit");
    Configure(Configuration);
    Load();
    for (const auto &[Object, NumberOfParameters] : MIXER_OBJECTS)
        EXPECT_EQ(Status(Object), Statuses[Object]) << Object;
    EXPECT_EQ(mDSPWords, Words);
}

} // namespace
