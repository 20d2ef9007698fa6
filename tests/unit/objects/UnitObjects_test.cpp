/*
 * Holds the unit objects to one set of shared rules. Each row of a table tells how to build one
 * kind of object and gives two valid status records for it, the defaults and another one. The
 * parameterised tests send and request these records as messages, restart the object on reopened
 * storage, and look at the words written to the DSP. A few tests at the end deal with the settings
 * base class itself and with a record of an older version.
 */
#include "UnitTest.h"

#include "unit/processing/Compressor.h"
#include "unit/processing/Delay.h"
#include "unit/processing/Gate.h"
#include "unit/processing/GraphicEQ.h"
#include "unit/processing/Limiter.h"
#include "unit/processing/ParametricEQ.h"
#include "unit/processing/SideChainPEQNetObject.h"
#include "unit/processing/SideChainSelect.h"
#include "unit/processing/XOverLevelControl.h"
#include "unit/services/ClockSourceSelector.h"
#include "unit/services/FrontPanelBrightness.h"

using testing::ElementsAre;

namespace {

using tBytes = std::vector<int>;

/// An object and what owns it: its driver, or itself.
struct sBuiltObject {
    // The shared pointer to void still deletes the owner as its real type. mObject owns nothing
    // and is valid only as long as mOwner is held.
    std::shared_ptr<void> mOwner;
    cUnitObject *mObject;
};

// Bundles what a builder may need. Start passes it as a temporary, so a builder may hand on the
// things it refers to but must not keep the bundle itself.
struct sFixture {
    cNonVolatileStorageManager &mStorage;
    cFPGAAudioProc &mProcessor;
    cFPGADelayUnitBase &mDelayUnit;
    const sRecall &mRecall;
};

template <class tOwner, class... tArguments>
sBuiltObject Build(tArguments &&...Arguments)
{
    const auto Owner = std::make_shared<tOwner>(std::forward<tArguments>(Arguments)...);
    // An object that is a cUnitObject itself is its own owner; anything else is taken for a driver
    // and asked for its Object().
    if constexpr (std::is_base_of_v<cUnitObject, tOwner>)
        return {Owner, Owner.get()};
    else
        return {Owner, &Owner->Object()};
}

constexpr sCompressorParamAddressList COMPRESSOR_ADDRESSES = {1,  2,  3,  4,  5,  6,  7,  8, 9,
                                                              10, 11, 12, 13, 14, 15, 16, 17};

/// With the equaliser that shares its place in the DSP.
class cBuiltGraphicEQ {
public:
    explicit cBuiltGraphicEQ(const sFixture &F)
        : mParametricEQ("Companion", F.mStorage, F.mProcessor, 43, {.mEnabled = false}),
          mDriver("Object", F.mStorage, F.mProcessor, {43, 183, 184}, mParametricEQ.Object())
    {
    }

    cGraphicEQUnit &Object() const { return mDriver.Object(); }

private:
    // Has to stand before mDriver, whose constructor takes the equaliser object from it.
    cParametricEQDriver mParametricEQ;
    cGraphicEQDriver mDriver;
};

/// With the patch bay that finds its source.
class cBuiltSideChainSelect {
public:
    explicit cBuiltSideChainSelect(const sFixture &F)
        : mConfiguration(64, 64), mChannelMapper(F.mStorage, mConfiguration, 12, F.mRecall, nullptr),
          mDriver("Object", mChannelMapper, {INPUT_CHANNEL, 5, true, 2, 3}, false, F.mStorage, F.mProcessor)
    {
    }

    cSideChainSelect &Object() const { return mDriver.Object(); }

private:
    // The order matters: the mapper is built on the configuration and the driver on the mapper.
    const cMixerConfiguration mConfiguration;
    cChannelMapper mChannelMapper;
    cSideChainSelectDriver mDriver;
};

/// The filter in front of a detector, as several records have it.
const tBytes SIDE_CHAIN_DEFAULTS = {0x10, 0,    0,    8,    0xE0, 0x12, 0x65, 0x52, 0x0F, 0xED, 0xA5, 0xF3, 0x1F,
                                    0xED, 0x9A, 0xBE, 0xF0, 0x12, 0x5A, 0x1D, 0,    0,    0x41, 0x97, 0x0D, 0,
                                    0x0A, 0,    0,    0x10, 0,    0,    8,    0xFB, 0x57, 3,    0xC9, 2,    2,
                                    0x17, 0x67, 4,    0xA8, 0xFC, 0x47, 0xFD, 0xFD, 0xE8, 0xA9, 0,    0,    0xDD,
                                    0x2E, 0x0D, 0,    4,    0,    0,    1,    0,    0x65, 0x97};
// Has no version byte, like the defaults above, so that it can be appended to a compressor's own
// fields or to a bare {1}. Both have to be defined ahead of OBJECTS, since its rows copy them
// while the globals of this file are being initialised in order.
const tBytes OTHER_SIDE_CHAIN = {0x10, 0,    0, 0x18, 0xE0, 0,    0,    8,    0x0F, 0,    0, 8, 0x1F, 0,    0, 8,
                                 0xF1, 0,    0, 8,    0xFA, 0,    0x70, 0,    3,    0,    0, 1, 1,    0x10, 0, 0,
                                 0x28, 0xE0, 0, 0,    8,    0x0F, 0,    0,    8,    0x1F, 0, 0, 8,    0xF1, 0, 0,
                                 8,    6,    0, 0x80, 0,    4,    0,    0x11, 0,    0,    0, 0, 0x70, 0};

/// The same section and fader for every band, or flat ones.
tBytes GraphicEQRecord(bool Flat)
{
    tBytes Record = {1};
    const tGraphicEQSections FlatSections = sGraphicEQSettings().mSections;
    for (const sBiquadWords &Section : FlatSections) {
        UBYTE Words[20];
        WriteFields(Flat ? Section : sBiquadWords{0x11000008, 8, 8, 8, 8}, Words, sizeof(Words));
        Record.insert(Record.end(), {Flat ? 0x80 : 0x81, 0});
        Record.insert(Record.end(), std::begin(Words), std::end(Words));
    }
    Record.insert(Record.end(), {!Flat, Flat ? GEQ_CONSTANT_Q : GEQ_HYBRID});
    return Record;
}

// Takes the front part by value and appends to that copy, so the shared records stay as they are.
tBytes operator+(tBytes Front, const tBytes &Back)
{
    Front.insert(Front.end(), Back.begin(), Back.end());
    return Front;
}

/// One kind of unit object. Every rule that all of them share is tested with each row.
struct sObjectCase {
    const char *mName;
    sBuiltObject (*mBuild)(const sFixture &Fixture);
    /// The record of an object that was just built, and another valid one.
    tBytes mDefaults;
    // Has to differ from mDefaults, or the tests could not tell a record that was taken from one
    // that was refused.
    tBytes mOther;
    // False for objects that must not write a single DSP word, neither when they are built nor
    // when they take a status.
    bool mWritesDSP = true;
};

// To cover a new kind of object, add a row. The first byte of both records is the version, which
// is 2 for the crossover levels and 1 for the others.
const sObjectCase OBJECTS[] = {
    {"Gate",
     [](const sFixture &F) { return Build<cGateDriver>("Object", F.mStorage, F.mProcessor, UWORD(128)); },
     {1,    0,    0xDC, 0x00, 0x14, 0x00, 0x7A, 0x8E, 0x00, 0x00, 0x45, 0x2A, 0x70,
      0xB4, 0x00, 0x00, 0x9C, 0xF2, 0x2F, 0x28, 0x01, 0x7E, 0xB9, 0x05, 0x00},
     {1,    1,    0xF0, 0x00, 0x0A, 0x00, 0x10, 0x00, 0x00, 0x00, 0x00, 0x20, 0x30,
      0x00, 0x00, 0x01, 0x00, 0x00, 0x20, 0x00, 0x00, 0x02, 0x00, 0x00, 0x01}},
    {"Limiter",
     [](const sFixture &F) {
         return Build<cLimiterDriver>("Object", F.mStorage, F.mProcessor,
                                      cLimiterDriver::sAddresses{214, 217, 215, 216}, false);
     },
     {1, 0x00, 0x00, 0x25, 0x49, 0x6D, 0x5C, 1},
     {1, 0xF6, 0x00, 0x10, 0x00, 0x20, 0x00, 0}},
    {"Delay",
     [](const sFixture &F) { return Build<cDelayDriver>("Object", F.mDelayUnit, UWORD(3), F.mStorage); },
     {1, 0, 0, 1},
     {1, 0x12, 0x34, 0}},
    {"ParametricEQ",
     [](const sFixture &F) {
         // One band, so after the version byte the record holds a single section with its
         // settings.
         return Build<cParametricEQDriver>("Object", F.mStorage, F.mProcessor, UWORD(24),
                                           cParametricEQ::sKind{.mNumberOfBands = 1});
     },
     {1,    0x10, 0,    0,    8,    0xE0, 0x24, 0xCA, 0x78, 0x0F, 0xDB, 0x62, 0x4C, 0x1F, 0xDB,
      0x35, 0x98, 0xF0, 0x24, 0x9D, 0xC4, 0,    0,    0x53, 0x96, 2,    0,    0x0A, 0,    0},
     {1, 0x10, 0,    0, 0x18, 0xE0, 0,    0, 8,    0x0F, 0, 0, 8, 0x1F, 0,
      0, 8,    0xF1, 0, 0,    8,    0xFA, 0, 0x70, 0,    3, 0, 2, 1,    1}},
    {"SideChainFilter",
     [](const sFixture &F) { return Build<cSideChainPEQDriver>("Object", F.mStorage, F.mProcessor, UWORD(4)); },
     tBytes{1} + SIDE_CHAIN_DEFAULTS, tBytes{1} + OTHER_SIDE_CHAIN},
    {"Compressor",
     [](const sFixture &F) {
         return Build<cCompressorDriver>("Object", F.mStorage, F.mProcessor, COMPRESSOR_ADDRESSES, UWORD(64));
     },
     tBytes{1, 1, 0, 0, 0,    0x80, 1, 0,    0xFA, 0, 0x55, 0x3F, 0x7A, 0x8E, 0, 20, 0, 0,
            0, 0, 0, 0, 0,    0,    0, 0x7A, 0x8E, 0, 0xBA, 0x2D, 0x84, 0x9F, 0, 0,  0, 0,
            0, 0, 0, 0, 0x6D, 0x5C, 0, 0,    0,    0, 0,    0,    0,    0,    0, 0,  0, 0} +
         SIDE_CHAIN_DEFAULTS,
     tBytes{1, 0, 1, 0xF0, 0,    0xF8, 0, 1,    0xE0, 0, 0x40, 0,    0x50, 0,    0, 40, 6, 0,
            1, 0, 0, 0,    0,    0,    0, 0x7A, 0x8E, 0, 0xBA, 0x2D, 0x84, 0x9F, 0, 0,  0, 0,
            0, 0, 0, 0,    0x6D, 0x5C, 0, 0,    0,    0, 0,    0,    0,    0,    0, 0,  0, 0} +
         OTHER_SIDE_CHAIN},
    {"GraphicEQ", [](const sFixture &F) { return Build<cBuiltGraphicEQ>(F); }, GraphicEQRecord(true),
     GraphicEQRecord(false)},
    {"SideChainSelect",
     [](const sFixture &F) { return Build<cBuiltSideChainSelect>(F); },
     {1, 0, 5},
     {1, 0, 63},
     false},
    {"XOverLevels",
     [](const sFixture &F) {
         return Build<cXOverLevelControl>("Object", UBYTE(0), cMixerConfiguration(64, 64), F.mStorage);
     },
     {2, 0x80, 0, 0, 0x80, 0, 0, 0x80, 0, 0, 0x80, 0, 0},
     {2, 0x70, 0, 1, 0x90, 0, 0, 0x80, 0, 1, 0x80, 1, 0},
     false},
    {"ClockSource", [](const sFixture &F) { return Build<cClockSourceSelector>(F.mStorage); }, {1, 0}, {1, 2}, false},
    {"FrontPanelBrightness",
     [](const sFixture &F) { return Build<cFrontPanelBrightness>(F.mStorage, F.mRecall); },
     {1, 255, 255, 255, 255, 255, 255},
     {1, 0x12, 0x34, 0, 0, 255, 0},
     false},
};

class cUnitObjectsTest : public cUnitTest, public testing::WithParamInterface<sObjectCase> {
protected:
    cUnitObjectsTest() { Start(); }
    ~cUnitObjectsTest() override
    {
        // Emptied here so that the object goes while the lock is held; left to the member
        // destructors it would go after the lock is released.
        cPollLock Lock;
        mBuilt = {};
    }

    void Start() { mBuilt = GetParam().mBuild({*mStorage, mProcessor, mDelayUnit, mRecall}); }

    void Restart()
    {
        // The old object has to be gone before the storage is reopened, and before a second one is
        // built under the same name.
        mBuilt = {};
        ReopenStorage();
        Start();
    }

    // Clears old messages first, so the reply belongs to this request. Without a reply the result
    // is empty, which makes the comparison fail instead of reading past the end.
    tBytes Status()
    {
        mClient.mMessages.clear();
        mClient.Send(*mBuilt.mObject, M_ALL_GET_CURRENT_STORE);
        Deliver();
        const auto Replies = mClient.Received(M_REPLY_OK);
        return Replies.empty() ? tBytes() : Replies.back();
    }

    // Sends the bytes exactly as given, so that cut records and wrong versions can be sent too.
    void SendStatus(UWORD Method, const tBytes &Status)
    {
        cZuNetMessage Message(UWORD(Status.size()));
        std::copy(Status.begin(), Status.end(), Message.mData.get());
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = mBuilt.mObject->GetHandle();
        Message.mSource = mClient.GetHandle();
        Message.mMethod = Method;
        SyscallSendMessage(Message);
        Deliver();
    }

    // The drivers in mBuilt work on these members, so they stand before it and outlive it.
    cFPGAAudioProc mProcessor{mFDSPDriver, PROCESSOR_INPUT};
    cFPGADelayUnit mDelayUnit{mFDSPDriver, 128};
    const sRecall mRecall;
    cRecordingObject mClient{"Client"};
    sBuiltObject mBuilt;
};

TEST_P(cUnitObjectsTest, BeginsWithDefaults)
{
    EXPECT_EQ(Status(), GetParam().mDefaults);
}

TEST_P(cUnitObjectsTest, TakesAStatusAndKeepsItOverARestart)
{
    SendStatus(M_ALL_SET_CURRENT_STORE, GetParam().mOther);
    EXPECT_EQ(Status(), GetParam().mOther);
    Tick(4);
    // Words must have been written exactly when the row says so. Nothing was taken from the
    // recorder earlier in the test, so for the rows with false this covers construction as well.
    EXPECT_NE(mFDSPDriver.TakeWords().empty(), GetParam().mWritesDSP);

    SendStatus(M_ALL_SET_CURRENT_STORE, GetParam().mOther);
    Tick(4);
    // TakeWords has emptied the recorder above, so any word found here comes from the second
    // sending.
    EXPECT_THAT(mFDSPDriver.TakeWords(), testing::IsEmpty()) << "the same settings again write nothing";

    Restart();
    EXPECT_EQ(Status(), GetParam().mOther);
}

TEST_P(cUnitObjectsTest, IgnoresARecallOnlyWhileItIsSafe)
{
    // With NEVER the recall leaves the defaults alone, and with ALWAYS the same message is taken,
    // which shows that the flag made the difference and not the record.
    mBuilt.mObject->SetRecallFlag(cUnitObject::NEVER);
    SendStatus(M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED, GetParam().mOther);
    EXPECT_EQ(Status(), GetParam().mDefaults);

    mBuilt.mObject->SetRecallFlag(cUnitObject::ALWAYS);
    SendStatus(M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED, GetParam().mOther);
    EXPECT_EQ(Status(), GetParam().mOther);
}

TEST_P(cUnitObjectsTest, RefusesRecordsThatAreCutOrOfAnotherVersion)
{
    ExpectErrorTrace("Message too short");
    tBytes Cut = GetParam().mOther;
    // One byte less is enough for a refusal. The bytes before it are all valid, so the unchanged
    // defaults show that nothing of a short record is applied.
    Cut.pop_back();
    SendStatus(M_ALL_SET_CURRENT_STORE, Cut);
    EXPECT_EQ(Status(), GetParam().mDefaults);

    // The fragment lacks its first letter, so it fits traces that write the word with a capital or
    // a small one.
    ExpectErrorTrace("ersion");
    tBytes Future = GetParam().mOther;
    Future[0] = 99;
    SendStatus(M_ALL_SET_CURRENT_STORE, Future);
    EXPECT_EQ(Status(), GetParam().mDefaults);
}

TEST_P(cUnitObjectsTest, GoesBackToItsDefaults)
{
    SendStatus(M_ALL_SET_CURRENT_STORE, GetParam().mOther);
    // The other record is in force at this point, so the reset has real changes to undo.
    mBuilt.mObject->Reset();
    EXPECT_EQ(Status(), GetParam().mDefaults);
}

using cUnitSettingsTest = cUnitTest;

TEST_F(cUnitSettingsTest, AnObjectThatForgetsToStartIsTraced)
{
    struct cForgetful : cUnitSettings {
        using cUnitSettings::cUnitSettings;
        // Unregisters in the destructor of the derived class, the last moment at which its own
        // Apply is still the one that virtual calls reach.
        ~cForgetful() override { Unregister(); }
        void Apply(int) override { }
    };
    ExpectErrorTrace("Forgetful was never started");
    const cForgetful Object("Forgetful", cLimiter::TABLE, *mStorage);
}

TEST_F(cUnitSettingsTest, ATableWithoutSentinelsIsKeptUnderItsObjectsName)
{
    // Static, because the local class below can use no other variables of the function.
    static constexpr sUnitSetting SETTINGS[] = {Setting(sWordParameter{.mId = PARAMETER_BASE, .mDefault = 5})};
    static constexpr sSettingsTable TABLE = {.mSettings = SETTINGS, .mVersionTrace = ""};
    struct cNewBlock : cUnitSettings {
        cNewBlock(const std::string &Name, cNonVolatileStorageManager &Storage) : cUnitSettings(Name, TABLE, Storage)
        {
            // Called here and not by the base class, since during the base constructor a virtual
            // call would not reach this Apply yet.
            Start();
        }
        ~cNewBlock() override { Unregister(); }
        void Apply(int) override { }
    };
    const std::size_t Layout = mStorage->GetNextFreeAddress();
    // A temporary: it is destroyed at the end of the statement, so the 77 read back below can only
    // come from storage. Block 1 is built from the same table and still gets the default 5, so the
    // name keeps the two apart.
    cNewBlock("Block 2", *mStorage).SetAndInform(0, 77);
    EXPECT_EQ(cNewBlock("Block 1", *mStorage).Value(0), 5);
    EXPECT_EQ(cNewBlock("Block 2", *mStorage).Value(0), 77);
    // The next free address has not moved, so storing such a block shifts nothing that is laid out
    // by address.
    EXPECT_EQ(mStorage->GetNextFreeAddress(), Layout) << "those of the first version keep their places";
}

TEST_F(cUnitSettingsTest, ADelayTakesARecordOfVersion0)
{
    cFPGADelayUnit DelayUnit(mFDSPDriver, 128);
    const cDelayDriver Driver("Delay", DelayUnit, 0, *mStorage);
    // The fields are the version byte 0, the delay 960, which is 0x03C0, and the bypass flag. A
    // new delay starts with bypass on, as its default record ends in 1, so finding it off shows
    // that the last field was read too.
    cRecordingObject("Page").Send(Driver.Object(), M_ALL_SET_CURRENT_STORE, UBYTE(0), UWORD(960), false);
    Deliver();
    EXPECT_EQ(Driver.Object().Value(cDelay::eDelay), 960);
    EXPECT_FALSE(Driver.Object().Value(cDelay::eBypass));
}

// The row's name becomes the last part of the test's name. GoogleTest wants such names to be
// unique and made of letters and digits, so mName may hold no spaces.
INSTANTIATE_TEST_SUITE_P(, cUnitObjectsTest, testing::ValuesIn(OBJECTS),
                         [](const auto &Info) { return std::string(Info.param.mName); });

} // namespace
