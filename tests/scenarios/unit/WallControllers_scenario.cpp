// The unit in this process finds wall controllers on the network, and serves them.

#include "Peer.h"
#include "ScriptedController.h"
#include "SurfacesTest.h"

#include "base/FormatText.h"
#include "zunet/transport/MultiUnitFinder.h"
#include "zunet/transport/NetworkConnection.h"

#include <QDeadlineTimer>
#include <QFile>

#include <deque>

using testing::ElementsAre;

namespace {

constexpr const char *HOLDER = "IP Controller Holder";
// StatusOf joins the two status bytes, so this is {3, 0}: 3 << 8 | 0 = 0x300.
constexpr int CONNECTED = 0x300;

// The tests write a controller's name or address into a slot of the holder with Assign, then play
// the controller's side through cScriptedController. The unit answers over real connections while
// Until lets its time pass, so a result is waited for, and a check right after an action holds
// only where the unit acts at once. Before a model or case is followed by another at the same
// address, its slot is emptied and the test waits for zero connections.
class WallControllers : public cSurfacesTest {
protected:
    /// Of the first slots: the holder's parameter of the target.
    enum eSlot { REMO_6 = 4096, REMO_8 = 4112, REMO_1 = 4128, GPIO = 4192 };

    // A 1 in this parameter ends the connections and keeps the unit from calling controllers, as
    // the rename test shows at its end. The tests need it at 0 from the start.
    WallControllers() { Set({HOLDER, 4304}, {0}); }

    // The closing zero is part of the value: "Bar" becomes 4 bytes, and an empty string becomes
    // one zero byte, which is what Assign writes to free a slot.
    static tBytes Text(const std::string &Letters) { return {Letters.c_str(), Letters.c_str() + Letters.size() + 1}; }

    /// Time passes up to twenty times faster.
    static bool Until(const std::function<bool()> &Condition)
    {
        // The deadline has already expired, so the first pass ticks at once.
        QDeadlineTimer NextTick(0);
        return WaitUntil([&] {
            if (NextTick.hasExpired()) {
                Tick(5);
                // The next deadline counts from the end of the ticks, so a slow pass means fewer
                // ticks and not a burst to catch up. A busy machine therefore slows the unit's
                // time rather than racing it against the controllers.
                NextTick.setRemainingTime(5);
            }
            Deliver();
            return Condition();
        });
    }

    void Assign(int Slot, const std::string &Target)
    {
        // The status of a slot stands 104 parameters after its target: 4096 has its status at
        // 4200. It is recorded under the slot's own number, which is how StatusOf finds it. The
        // link comes before the target, so that the changes which the target causes are recorded
        // too.
        Link({UWORD(Slot + 104), UWORD(Slot), HOLDER, "Statuses", false, true});
        Set({HOLDER, UWORD(Slot)}, Text(Target));
    }

    int StatusOf(int Slot)
    {
        // There must be a recorded status, since back() of an empty list is undefined: call Assign
        // for the slot first and let messages be delivered.
        const auto Status = mStatuses.Received(UWORD(Slot)).back();
        return Status[0] << 8 | Status[1];
    }

    /// Until the last of its links is made.
    static bool IsLinked(cScriptedController &Controller, const char *Last = "Brightness Object")
    {
        // An object that was never linked has shown nothing, so the last one to be linked stands
        // for the rest. The tests of keys and contacts name "Soft LED 08" instead of the default.
        return Until([&] { return !Controller.Shown(Last).empty(); });
    }

    bool Becomes(sValue Value, int Expected)
    {
        return Until([&] { return Number(Value) == Expected; });
    }

    void Package(const QString &Name, const QByteArray &Bytes)
    {
        // The folder is made first, as opening a file for writing doesn't create it. The root
        // moves to the test's own folder, so the unit finds just the firmware that the test has
        // put there. Call this before Assign, because the versions are compared when a controller
        // connects.
        QDir().mkpath(mFolder.filePath("Unit/Resources/PackagedFirmware"));
        cFileLocations::SetRoot(mFolder.filePath("Unit"));
        QFile File(mFolder.filePath("Unit/Resources/PackagedFirmware/" + Name));
        ASSERT_TRUE(File.open(QFile::WriteOnly));
        File.write(Bytes);
    }

    cApplicationUnitFinder mFinder;
    cRecordingObject mStatuses{"Statuses"};
};

TEST_F(WallControllers, KeysAndLEDsOfEveryModelWorkTheUnitOnEveryLayer)
{
    // mPress and mLED are the parameters of key 1 on layer 0, and the layers follow one another,
    // mKeys apart. Key 2 on layer 3 of the Remo6 has its press function at 4189 + 3 * 19 + 1 =
    // 4247.
    const struct {
        const char *mManager;
        eSlot mSlot;
        UBYTE mUnitType;
        int mKeys, mLayers, mPress, mLED;
    } MODELS[] = {{"Remo6 Manager 01", REMO_6, 3, 19, 6, 4189, 4417},
                  {"Remo8 Manager 01", REMO_8, 2, 23, 6, 4173, 4449},
                  {"RemoGPIO Manager 01", GPIO, 8, 8, 1, 4114, 4130}};
    for (const auto &Model : MODELS) {
        SCOPED_TRACE(Model.mManager);
        // Key 2 mutes the input of the layer's number, key 8 goes on to the next layer.
        for (int Layer = 0; Layer < Model.mLayers; ++Layer) {
            // The key and its LED get the same function. Its third byte, 0, makes a press toggle
            // the mute, and the fourth is the input: on layer 3 that is Mixer 0x7083.
            for (const int First : {Model.mPress, Model.mLED})
                Set({Model.mManager, UWORD(First + Layer * Model.mKeys + 1)}, {1, 1, 0, UBYTE(Layer), 0, 0});
            if (Layer + 1 < Model.mLayers)
                Set({Model.mManager, UWORD(Model.mPress + Layer * Model.mKeys + 7)}, {5, 1, UBYTE(Layer + 1)});
            Set({"Mixer", UWORD(0x7080 + Layer)}, {0});
        }
        // The fifth letter of the manager's name tells the controllers apart: "Bar 6", "Bar 8" and
        // "Bar G".
        cScriptedController Controller(std::string("Bar ") + Model.mManager[4], Model.mUnitType);
        Assign(Model.mSlot, Controller.mName);
        ASSERT_TRUE(IsLinked(Controller, "Soft LED 08"));
        EXPECT_EQ(StatusOf(Model.mSlot), CONNECTED);
        for (int Layer = 0; Layer < Model.mLayers; ++Layer) {
            // The input of the layer before was left muted and this layer's isn't, so an LED going
            // from 1 to 0 proves that the new layer has arrived. A key pressed earlier could still
            // toggle the old input.
            ASSERT_TRUE(Until([&] { return Controller.Shown("Soft LED 02") == std::vector{0}; }));
            WaitForLinks();
            for (const UBYTE Down : {1, 0})
                Controller.Move("Soft Switch 02", {Down});
            ASSERT_TRUE(Until([&] { return Controller.Shown("Soft LED 02") == std::vector{1}; }));
            EXPECT_EQ(Number({"Mixer", UWORD(0x7080 + Layer)}), 1);
            for (const UBYTE Down : {1, 0})
                Controller.Move("Soft Switch 08", {Down});
        }
        Assign(Model.mSlot, "");
        EXPECT_TRUE(Until([&] { return Controller.Connections() == 0; }));
        // These are the requests of the connection in their order. 0x1003, which carries a block
        // of firmware, is not among them, since this test packages none.
        EXPECT_THAT(std::vector(Controller.mRequests.end() - 5, Controller.mRequests.end()),
                    ElementsAre(0x1000, 0x1001, 0x1004, 0x1006, 0x1008));
    }
}

TEST_F(WallControllers, RotariesAndScreensOfEveryModelWorkTheUnitAndFollowIt)
{
    // Setting is the parameter of the first control on layer 0, and Controls is the step from one
    // layer to the next: layer 2 of the Remo6 has its first control at 4531 + 2 * 12 = 4555.
    const std::tuple<const char *, eSlot, UBYTE, UWORD, int, int> MODELS[] = {
        {"Remo6 Manager 01", REMO_6, 1, 4531, 12, 6},
        {"Remo8 Manager 01", REMO_8, 4, 4587, 8, 6},
        {"Remo1 Manager 01", REMO_1, 6, 4111, 2, 1}};
    for (const auto &[Manager, Slot, UnitType, Setting, Controls, Layers] : MODELS) {
        SCOPED_TRACE(Manager);
        // This control works on Mixer 0x7102 and has 0x8A00 as its upper end, which the full turn
        // {0, 255} must reach. The 1 before the last byte makes it count from 0 to 255; with 0
        // there, as on the other layers below, it shows and takes the level's own two bytes.
        Set({Manager, Setting}, {1, 2, 2, 0, 0x45, 0, 0x8A, 0, 0, 0, 1, 0});
        cScriptedController Controller("Bar", UnitType);
        // A slot takes an address as well as a name.
        Assign(Slot, "127.0.0.9");
        ASSERT_TRUE(IsLinked(Controller));
        EXPECT_THAT(Controller.Shown("Continuous Ctlr 01", 4098), ElementsAre(0, 0, 0, 255, 0));
        Controller.Move("Continuous Ctlr 01", {0, 255});
        EXPECT_TRUE(Becomes({"Mixer", 0x7102}, 0x8A00));
        Set({"Mixer", 0x7102}, {0x80, 0});
        Set({"Zone Channel Name Colour Manager", 0x1002}, Text(std::string("Hall ") + Manager[4]));
        // Manager is a structured binding, which not every compiler lets a lambda capture by
        // reference, hence the copy.
        EXPECT_TRUE(Until([&, Manager = Manager] {
            return Controller.ShownText("LCD Screen 01", 4101) == std::string("Hall ") + Manager[4];
        }));
        EXPECT_THAT(Controller.Shown("Continuous Ctlr 01"), ElementsAre(0, 196));
        // On the other layers it has the input of the layer's number.
        for (UBYTE Layer = 1; Layer < Layers; ++Layer) {
            const sValue Level = {"Mixer", UWORD(0x7000 + Layer)};
            // The low byte differs from layer to layer, so the value shown proves which layer the
            // controller is on.
            Set(Level, {0x70, Layer});
            Set({Manager, UWORD(Setting + Layer * Controls)}, {1, 1, Layer, 0, 0x45, 0, 0x8A, 0, 0, 0, 0, 0});
            Set({Manager, 4101}, {Layer});
            ASSERT_TRUE(Until([&] { return Controller.Shown("Continuous Ctlr 01") == std::vector<int>{0x70, Layer}; }));
            Controller.Move("Continuous Ctlr 01", {0x60, 0});
            EXPECT_TRUE(Becomes(Level, 0x6000));
        }
        // The turns on the other layers must not have reached the input of layer 0.
        EXPECT_EQ(Number({"Mixer", 0x7102}), 0x8000);
        Assign(Slot, "");
        EXPECT_TRUE(Until([&] { return Controller.Connections() == 0; }));
    }
}

TEST_F(WallControllers, AnOlderOneIsGivenTheFirmwareOnceWhateverItReportsAfterwards)
{
    // One byte more than two blocks of 512, so that the last block isn't full.
    const QByteArray Image(1025, char(0xFF));
    Package("Remo1FirmwareVersion.txt", "V2.000 final\n");
    Package("Remo1Firmware.bin", Image);
    const struct {
        const char *mBefore, *mAfter;
        UBYTE mUnitType;
        int mBlocks;
    } CASES[] = {{"V1.00", "V2.000", 6, 3}, {"V1.00", "V1.00", 6, 3}, {"V9.99b", "", 6, 0}, {"V1.00", "", 5, 0}};
    for (const auto &Case : CASES) {
        cScriptedController Controller("Bar", Case.mUnitType);
        Controller.mVersion = Case.mBefore;
        Controller.mVersionOfFirmware = Case.mAfter;
        Assign(REMO_1, "Bar");
        ASSERT_TRUE(IsLinked(Controller));
        EXPECT_EQ(std::ranges::count(Controller.mRequests, 0x1003), Case.mBlocks);
        if (Case.mBlocks > 0) {
            // The header is the sum of the image's bytes and then its length, four bytes each with
            // the high byte first: 1025 * 255 = 0x0003FCFF, and 1025 = 0x00000401.
            EXPECT_THAT(Controller.mFirmwareHeader, ElementsAre(0, 3, 0xFC, 0xFF, 0, 0, 4, 1));
            EXPECT_EQ(Controller.mFirmware, Image);
        }
        // Just the first case gets here. The same name and address come back with the old version,
        // so what was given on the earlier connection must not count for this one.
        if (Controller.mVersion == "V2.000") {
            Controller.mVersion = Case.mBefore;
            Controller.DropConnections();
            EXPECT_TRUE(Until([&] { return Controller.mVersion == "V2.000"; })) << "a spare takes its place";
            EXPECT_TRUE(Until([&] { return StatusOf(REMO_1) == CONNECTED; }));
        }
        Assign(REMO_1, "");
        EXPECT_TRUE(Until([&] { return Controller.Connections() == 0; }));
    }
    EXPECT_THAT(mStatuses.Received(REMO_1), testing::Contains(std::vector{2, 0}));
}

TEST_F(WallControllers, OneThatMisbehavesHoldsUpNobodyAndConnectsOnceItIsWell)
{
    ExpectErrorTrace("ACTION_ERROR");
    Package("Remo1FirmwareVersion.txt", "V2.00");
    Package("Remo1Firmware.bin", "new");
    // Each has an address of its own, so that they are separate hosts to the unit. Full is of unit
    // type 6 because type 5 isn't given firmware, and it has to refuse some.
    cScriptedController Silent("Silent", 5, "127.0.0.3"), Refusing("Refusing", 5, "127.0.0.4"),
        Nameless("Nameless", 5, "127.0.0.5"), Full("Full", 6, "127.0.0.6"), Blind("Blind", 5, "127.0.0.7");
    Silent.mFallsSilentAt = "LCD Screen 01";
    Refusing.mRefuses = {0x1004};
    Nameless.mLacks = {"Identity"};
    Full.mRefuses = {0x1003};
    Blind.mLacks = {"LCD Screen 01"};
    int Slot = REMO_1;
    for (const auto *Controller : {&Silent, &Refusing, &Nameless, &Full})
        Assign(Slot++, Controller->mName);
    // Three of them must have reached the request at which they get stuck before Blind is
    // assigned. Otherwise it might be linked before there is anything to hold it up.
    ASSERT_TRUE(Until([&] {
        return std::ranges::count(Silent.mRequests, 0x1006) && std::ranges::count(Refusing.mRequests, 0x1004) &&
               std::ranges::count(Full.mRequests, 0x1003);
    }));

    Assign(Slot, "Blind");
    // Blind lacks an object that the unit links, and is linked up to the last one all the same.
    // The missing one must not leave the system builder waiting either.
    EXPECT_TRUE(IsLinked(Blind));
    EXPECT_FALSE(gSystemBuilder->IsBusy());

    Silent.mFallsSilentAt = "";
    // Silent's connection may still stand although nothing comes over it, so it is cut. The others
    // are left for the unit to call again.
    Silent.DropConnections();
    Refusing.mRefuses = Full.mRefuses = {};
    Nameless.mLacks = {};
    for (auto *Controller : {&Silent, &Refusing, &Nameless, &Full}) {
        EXPECT_TRUE(IsLinked(*Controller)) << Controller->mName;
        // The repeated calls must not have left a second connection open.
        EXPECT_EQ(Controller->Connections(), 1);
    }
}

TEST_F(WallControllers, PagingEndsWithTheCableAndTheControllerComesBack)
{
    // The sends of an input are 64 parameters apart: input 3 to mix 1 is 0x4000 + 3 * 64 + 1 =
    // 0x40C1. Paging opens it by clearing its mute.
    const sValue SendMute = {"Mixer", 0x4000 + 3 * 64 + 1};
    Set({"RemoGPIO Manager 01", 4114}, Paging(3, {1}));
    cScriptedController Controller("Desk", 8);
    Assign(GPIO, "Desk");
    ASSERT_TRUE(IsLinked(Controller, "Soft LED 08"));
    Set(SendMute, {1});
    Controller.Move("Soft Switch 01", {1});
    ASSERT_TRUE(Becomes(SendMute, 0));
    Controller.DropConnections();
    EXPECT_TRUE(Becomes(SendMute, 1));
    // The mute and the status change together: when the send is closed again, the slot no longer
    // claims to be connected.
    EXPECT_NE(StatusOf(GPIO), CONNECTED);
    EXPECT_TRUE(Until([&] { return StatusOf(GPIO) == CONNECTED; }));
}

TEST_F(WallControllers, OneThatFallsSilentWhilePagingIsGivenUpAndComesBack)
{
    const sValue SendMute = {"Mixer", 0x4000 + 3 * 64 + 1};
    Set({"RemoGPIO Manager 01", 4114}, Paging(3, {1}));
    Set(SendMute, {1});
    cScriptedController Controller("Desk", 8);
    // Patience lasts 6 seconds: a busy machine must not use it up.
    cNetworkConnection::Instance()->InitialiseLostComms(200);
    Assign(GPIO, "Desk");
    ASSERT_TRUE(IsLinked(Controller, "Soft LED 08"));
    WaitForLinks();
    Controller.Move("Soft Switch 01", {1});
    EXPECT_TRUE(Becomes(SendMute, 0));
    // The connection stays up without a word, so nothing but the lost patience can end the paging.
    Controller.FallSilent();
    EXPECT_TRUE(Becomes(SendMute, 1));
    cNetworkConnection::Instance()->UninitialiseLostComms();
    // The current status alone might be the one from before the loss, so {3, 0} must have been
    // recorded more than once.
    EXPECT_TRUE(Until([&] {
        return StatusOf(GPIO) == CONNECTED && std::ranges::count(mStatuses.Received(GPIO), std::vector{3, 0}) > 1;
    }));
}

TEST_F(WallControllers, AHandTapsNeitherInNoTimeNorWithAKeyThatIsToldAgain)
{
    constexpr const char *SLOT = "RemoGPIO Manager 01";
    const sValue SendMute = {"Mixer", 0x4000 + 3 * 64 + 1};
    Set({SLOT, 4114}, Paging(3, {1}));
    Set(SendMute, {1});
    cScriptedController Controller("Desk", 8);
    Assign(GPIO, "Desk");
    ASSERT_TRUE(IsLinked(Controller, "Soft LED 08"));
    // 4098 is the state of the first key as the unit has heard it. Tell counts its changes at the
    // client.
    Link({4098, 0x1001, SLOT, "Client"});
    /// No time passes until the unit has heard it.
    const auto Tell = [&](const std::vector<UBYTE> &States) {
        // Without this the count below would include the states of earlier calls.
        mClient.mMessages.clear();
        for (const UBYTE IsDown : States)
            Controller.Move("Soft Switch 01", {IsDown});
        // WaitUntil, unlike Until, doesn't tick, so the tests decide how much of the unit's time
        // lies between a press and its release.
        EXPECT_TRUE(WaitUntil([&] {
            Deliver();
            return mClient.Received(0x1001).size() == States.size();
        }));
    };
    // Both arrive within the same tick, which is no tap: the send closes with the release. With
    // five ticks between them, as next, it stays open until the key is pressed again.
    Tell({1, 0});
    EXPECT_EQ(Number(SendMute), 1) << "the network has held both up";
    Tell({1});
    Tick(5);
    Tell({0});
    EXPECT_EQ(Number(SendMute), 0) << "a tap";
    Tell({1});
    EXPECT_EQ(Number(SendMute), 1) << "and the next one";

    Controller.DropConnections();
    // The loss is heard as a release, and the new connection tells the key as down again. That
    // opens the send but doesn't begin a tap, so the release five ticks later closes it.
    ASSERT_TRUE(Until([&] { return mClient.Received(0x1001).back() == std::vector{0}; }));
    ASSERT_TRUE(Until([&] { return mClient.Received(0x1001).back() == std::vector{1}; }));
    EXPECT_EQ(Number(SendMute), 0) << "still held";
    Tick(5);
    Tell({0});
    EXPECT_EQ(Number(SendMute), 1);
}

TEST_F(WallControllers, AfterEveryLossTheUnitIsAsTheContactsSayAndNobodyIsHeardMeanwhile)
{
    constexpr int CONTACTS = 7, FENCE = 8;
    /// What each mutes while it is open; the last while it is closed.
    const struct {
        // In the third byte of the mute functions 2 clears the mute, 1 sets it and 0 toggles it.
        // The toggling one has the same function on press and release, so it is right only as long
        // as no change is missed or counted twice.
        tBytes mOnPress, mOnRelease;
        sValue mMute;
        bool mSpeaks = false, mToggles = false;
    } FUNCTIONS[CONTACTS] = {
        {Paging(3, {1}), {0}, {"Mixer", 0x4000 + 3 * 64 + 1}, true},
        {{1, 1, 2, 4, 0, 0}, {1, 1, 1, 4, 0, 0}, {"Mixer", 0x7084}, true},
        {{9, 1, 2, 5, 2, 0}, {9, 1, 1, 5, 2, 0}, {"Mixer", 0x4000 + 5 * 64 + 2}, true},
        {{10, 1, 2, 1, 2, 0}, {10, 1, 1, 1, 2, 0}, {"Mix Mixer", 0x4000 + 1 * 64 + 2}},
        {{2, 1, 2, 1, 0, 0}, {2, 1, 1, 1, 0, 0}, {"Mixer", 0x71C1}},
        {{7, 1, 2, 9, 0, 0}, {7, 1, 1, 9, 0, 0}, {"Mixer", 0x72C9}},
        {{1, 1, 0, 6, 0, 0}, {1, 1, 0, 6, 0, 0}, {"Mixer", 0x7086}, false, true},
    };
    for (UWORD Contact = 0; Contact < CONTACTS; ++Contact) {
        Set({"RemoGPIO Manager 01", UWORD(4114 + Contact)}, FUNCTIONS[Contact].mOnPress);
        Set({"RemoGPIO Manager 01", UWORD(4122 + Contact)}, FUNCTIONS[Contact].mOnRelease);
        // The contacts begin open: the mutes are on, except for the toggling one, which starts at
        // 0.
        Set(FUNCTIONS[Contact].mMute, {!FUNCTIONS[Contact].mToggles});
    }
    Set({"RemoGPIO Manager 01", 4114 + FENCE - 1}, {1, 1, 0, 7, 0, 0});
    // Behind a pointer, because one of the losses replaces the whole box. The lambdas below refer
    // to the pointer and so reach the new one.
    auto Box = std::make_unique<cScriptedController>("Desk", 8);
    Assign(GPIO, "Desk");

    const auto Put = [&](int Contact, bool Closed) { Box->Move("Soft Switch 0" + std::to_string(Contact), {Closed}); };
    const auto PutAll = [&](bool Closed) {
        for (int Contact = 1; Contact <= CONTACTS; ++Contact)
            Put(Contact, Closed);
    };
    const auto Mutes = [&] {
        std::vector<int> Mutes;
        for (const auto &Function : FUNCTIONS)
            Mutes.push_back(Number(Function.mMute));
        return Mutes;
    };
    const auto MutesWhile = [&](bool Closed, bool Lost = false) {
        std::vector<int> Mutes;
        // A lost box mutes what speaks, whatever its contact was. The rest keeps its state: 0 for
        // a closed contact and 1 for an open one, and the other way round for the one that
        // toggles.
        for (const auto &Function : FUNCTIONS)
            Mutes.push_back(Function.mSpeaks && Lost ? 1 : Function.mToggles == Closed);
        return Mutes;
    };
    /// All that the box has told so far has been dealt with.
    const auto HasTold = [&] {
        const sValue Fence = {"Mixer", 0x7087};
        const int Before = Number(Fence);
        // After a loss the box must be linked again before the fence is moved, or the press might
        // not be heard as a change.
        if (!Until([&] { return Box->IsFollowed("Soft Switch 0" + std::to_string(FENCE)); }))
            return false;
        // Messages of one connection arrive in order, so once the fence has toggled its own mute,
        // whatever the box told before it has been dealt with. It is released again so that the
        // next call has a new press.
        Put(FENCE, true);
        Put(FENCE, false);
        return Becomes(Fence, !Before);
    };

    const std::pair<const char *, std::function<void(bool After)>> LOSSES[] = {
        {"cut", [&](bool) { Box->DropConnections(); }},
        {"frozen", [&](bool) { Box->FallSilent(); }},
        {"restarted",
         [&](bool) {
             // The old box goes first, because the new one needs its name and address.
             Box.reset();
             Box = std::make_unique<cScriptedController>("Desk", 8);
         }},
        {"cut, with news that still wait",
         [&](bool After) {
             Box->DropConnections();
             // The news must come after the unit has noticed the loss, like messages that were
             // still in a queue. They carry the later state of the contacts and no valid
             // connection, and the mutes must not follow them.
             EXPECT_TRUE(Until([&] { return StatusOf(GPIO) != CONNECTED; }));
             for (UWORD Contact = 0; Contact < CONTACTS; ++Contact) {
                 cZuNetMessage News;
                 News.SetValues(After);
                 News.mConnectionId = INVALID_CONNECTION;
                 News.mDestination = mClient.Find("RemoGPIO Manager 01");
                 News.mMethod = 4098 + Contact;
                 // The message goes straight to the unit's objects from here, so the lock is held
                 // as for other calls into them.
                 const cPollLock Lock;
                 gRegistryRouter->Deliver(News);
             }
         }},
    };
    cNetworkConnection::Instance()->InitialiseLostComms(100);
    for (const auto &[Name, Lose] : LOSSES) {
        // Each pair begins as the one before it ended, and the last ends open, where the next loss
        // begins. So every change between open and closed, and both cases without one, are met
        // while the box is lost.
        for (const auto &[Before, After] : {std::pair(false, true), {true, true}, {true, false}, {false, false}}) {
            SCOPED_TRACE(FormatText("%s while %d, then %d", Name, Before, After));
            ASSERT_TRUE(HasTold());
            PutAll(Before);
            ASSERT_TRUE(HasTold());
            EXPECT_EQ(Mutes(), MutesWhile(Before));
            Lose(After);
            // The contacts move while the unit can't hear them. It learns of it when the box is
            // back, and until then the mutes must be those of before, with speech muted.
            PutAll(After);
            EXPECT_TRUE(Until([&] { return StatusOf(GPIO) != CONNECTED; }));
            EXPECT_EQ(Mutes(), MutesWhile(Before, true));
            ASSERT_TRUE(HasTold());
            EXPECT_EQ(Mutes(), MutesWhile(After));
        }
    }
    cNetworkConnection::Instance()->UninitialiseLostComms();

    PutAll(true);
    ASSERT_TRUE(HasTold());
    // After a restart only a unit in a rack calls its controllers, and without a call the box
    // could tell nothing.
    mHardware.mIsInRack = true;
    for (const bool After : {true, false}) {
        Stop();
        EXPECT_TRUE(Until([&] { return Box->Connections() == 0; }));
        PutAll(After);
        Start(nZemUnitType::ZEM_32_TINDLE);
        ASSERT_TRUE(HasTold());
        EXPECT_EQ(Mutes(), MutesWhile(After)) << "the unit restarts";
    }
}

TEST_F(WallControllers, TheyLeaveTwoConnectionsToProgramsAndTheRestWaitTheirTurn)
{
    // A deque doesn't move its elements when it grows, and the controllers have to stay where they
    // are while they are connected.
    std::deque<cScriptedController> Controllers;
    for (int Index = 0; Index < 21; ++Index) {
        Controllers.emplace_back("Room " + std::to_string(Index), 5, QString("127.0.1.%1").arg(Index + 1));
        Assign(REMO_1 + Index, Controllers.back().mName);
    }
    const auto SlotsThatAre = [&](int Status) {
        std::vector<int> Slots;
        for (int Slot = REMO_1; Slot < REMO_1 + 21; ++Slot) {
            if (StatusOf(Slot) == Status)
                Slots.push_back(Slot);
        }
        return Slots;
    };
    // Twenty connections less the two for programs leave 18, so 3 of the 21 slots wait with status
    // 0.
    const auto IsFull = [&] { return SlotsThatAre(CONNECTED).size() == 18 && SlotsThatAre(0).size() == 3; };
    ASSERT_TRUE(Until(IsFull));
    // Time for the waiting ones to be tried again, which must not let another one in.
    Tick(251);
    EXPECT_TRUE(IsFull());
    EXPECT_EQ(cNetworkConnection::Instance()->GetNumberOfConnections(), 18);

    Assign(SlotsThatAre(CONNECTED).front(), "");
    // The emptied slot has status 0 as well, so the numbers are the same as before: 18 connected,
    // two that wait and the empty one.
    EXPECT_TRUE(Until(IsFull));
}

TEST_F(WallControllers, OneWaitsWhileOthersHaveTheLastConnections)
{
    std::deque<cScriptedController> Others, Controllers;
    for (int Index = 1; Index <= 3; ++Index) {
        const QString Address = QString("127.0.2.%1").arg(Index);
        Others.emplace_back("Rack " + std::to_string(Index), 5, Address);
        // These connections belong to no slot, but they count towards the twenty.
        cNetworkConnection::Instance()->OutgoingRemoteConnection(Address.toStdString());
    }
    const auto IsThere = [](const cScriptedController &Other) { return Other.Connections() > 0; };
    ASSERT_TRUE(Until([&] { return std::ranges::all_of(Others, IsThere); }));
    for (int Index = 0; Index < 18; ++Index) {
        Controllers.emplace_back("Room " + std::to_string(Index), 5, QString("127.0.1.%1").arg(Index + 1));
        Assign(REMO_1 + Index, Controllers.back().mName);
    }
    const auto SlotsThatAre = [&](int Status) {
        int Count = 0;
        for (int Slot = REMO_1; Slot < REMO_1 + 18; ++Slot)
            Count += StatusOf(Slot) == Status;
        return Count;
    };
    // 3 others and 17 controllers make 20, so the last controller waits although controllers alone
    // could have 18. When one of the others leaves, 2 + 18 make 20 again.
    ASSERT_TRUE(Until([&] { return SlotsThatAre(CONNECTED) == 17; }));
    Tick(251);
    EXPECT_EQ(SlotsThatAre(0), 1);
    cNetworkConnection::Instance()->DisconnectFromHost("127.0.2.1");
    EXPECT_TRUE(Until([&] { return SlotsThatAre(CONNECTED) == 18; }));
}

TEST_F(WallControllers, TheSlotFollowsARenameAndKnowsAnotherModelAndTheInhibit)
{
    cScriptedController Controller("Bar", 4);
    Assign(REMO_6, "Bar");
    // Status 0x101 is for a controller of another model than the slot's: unit type 4 belongs to a
    // Remo8.
    EXPECT_TRUE(Until([&] { return StatusOf(REMO_6) == 0x101; }));
    Assign(REMO_8, "Bar");
    ASSERT_TRUE(IsLinked(Controller));
    Assign(REMO_6, "");

    Set({"Remo8 Manager 01", 4096}, Text("Caf\xE9"));
    EXPECT_EQ(StatusOf(REMO_8), 0);
    ASSERT_TRUE(Until([&] { return Bytes({"Remo8 Manager 01", 4097}).at(1) == 127; }));
    EXPECT_EQ(Controller.mName, "Caf\xE9");
    // The holder's target must follow the rename, or the unit would go on looking for "Bar".
    EXPECT_EQ(Bytes({HOLDER, REMO_8}), Bytes({"Remo8 Manager 01", 4096}));

    const tBytes Network = {1, 10, 0, 0, 7, 255, 255, 0, 0, 10, 0, 0, 1, 0};
    Set({"Remo8 Manager 01", 4097}, Network);
    ASSERT_TRUE(Until([&] { return StatusOf(REMO_8) == CONNECTED; }));
    EXPECT_EQ(Controller.mNetwork, Network);

    Assign(REMO_8, "127.0.0.9");
    ASSERT_TRUE(Until([&] { return Bytes({"Remo8 Manager 01", 4097}).at(1) == 10; }));
    Set({"Remo8 Manager 01", 4097}, Network);
    EXPECT_TRUE(Until([&] { return StatusOf(REMO_8) == CONNECTED; })) << "With DHCP its address stays as it is";

    ASSERT_TRUE(Until([&] { return Bytes({"Remo8 Manager 01", 4097}).at(1) == 10; }));
    Set({"Remo8 Manager 01", 4097}, {0, 127, 0, 0, 9, 255, 0, 0, 0, 0, 0, 0, 0, 0});
    EXPECT_TRUE(Until([&] { return Controller.mRequests.back() == 0x1008; })) << "Its web page goes when it restarts";
    EXPECT_TRUE(Until([&] { return StatusOf(REMO_8) == CONNECTED; }));

    Set({HOLDER, 4304}, {1});
    EXPECT_TRUE(Until([&] { return Controller.Connections() == 0; }));
    // Time enough for another call, which must not come.
    Tick(600);
    EXPECT_EQ(StatusOf(REMO_8), 0);
}

TEST_F(WallControllers, AfterARestartOnlyAUnitInARackCallsThem)
{
    cScriptedController Controller("Bar", 4);
    Assign(REMO_8, "Bar");
    for (const bool IsInRack : {true, false}) {
        Stop();
        EXPECT_TRUE(Until([&] { return Controller.Connections() == 0; }));
        mHardware.mIsInRack = IsInRack;
        Start(nZemUnitType::ZEM_32_TINDLE);
        if (IsInRack)
            EXPECT_TRUE(IsLinked(Controller));
        // When the unit isn't in a rack there is no event to wait for, so this gives it time to
        // make a call it shouldn't. In a rack there must still be exactly one connection.
        Tick(600);
        EXPECT_EQ(Controller.Connections(), IsInRack);
    }
}

} // namespace
