/*
 * Edits soft controls in a running unit and checks where the edits arrive: in the texts of a
 * second manager, in messages to recording objects, in the mixer and at the outputs of a scripted
 * board. Open() turns both managers to one type and slot, and Press() selects a control in the
 * first and returns its press editor. What an edit does elsewhere shows only after Run(), so
 * edits, Run() and checks alternate. Other tests work on simulators, the front panel and the
 * picker of devices in the same way.
 */
#include "Peer.h"
#include "RunningUnitTest.h"
#include "ScriptedBoard.h"

#include "app/controllers/ControllerBackends.h"
#include "ui/items/KeyRules.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/transport/MultiUnitFinder.h"

#include <QElapsedTimer>
#include <qpa/qwindowsysteminterface.h>
#include <QWindow>

using namespace nSystemManagerControllers;
using testing::ElementsAre;

namespace {

class IPCUnitManager : public cRunningUnitTest {
protected:
    // The board has to be in mHardware before Start(). Context() is called for its effect, as its
    // result is dropped, and the second Run() lets that settle.
    IPCUnitManager()
    {
        mHardware.mGPIODriver = mBoard;
        Start();
        Run();
        Context();
        Run();
    }

    // Creates the managers on the first call only; later calls turn the same two to another type
    // or slot, so a test can go through several types.
    void Open(int Type, int Slot = 0)
    {
        for (auto *Manager : {&mOwn, &mOther}) {
            if (!*Manager)
                Manager->emplace(Context(), Manager == &mOwn ? "Own" : "Other", INTERNAL_GPIO_TYPE);
            (*Manager)->selectedSlotChanged(Type, Slot);
        }
        Run();
    }

    // Needs Open() first, and a control that has a press editor, as the pointer is followed
    // unchecked. Each call selects anew: a plain Press() goes back to control 0, position 0, also
    // for the LED and release editors. mOther isn't touched and needs a selection of its own.
    cIPCSoftControlSettingBackend &Press(int Index = 0, int Position = 0)
    {
        mOwn->setSoftControlBeingConfigured(Index, Position);
        return *mOwn->PressEditor();
    }

    static std::string Text(QObject *Display, const char *Which = "text")
    {
        return Display->property(Which).toString().toStdString();
    }

    const std::shared_ptr<cScriptedBoard> mBoard = std::make_shared<cScriptedBoard>();
    // Empty until Open(). Being members of the derived class, both managers end before the unit in
    // the base class does.
    std::optional<cIPCUnitManager> mOwn;
    /// As in another program.
    std::optional<cIPCUnitManager> mOther;
};

TEST_F(IPCUnitManager, AContactMutesTheInputThatWasChosenLast)
{
    Open(INTERNAL_GPIO_TYPE);
    Press().setFunctionIndex(1);
    Press().Set_inputChannel(3);
    Tick();
    Press().Set_inputChannel(1);
    // Position 1 of this type is an output: it has an LED editor but no press editor, so Press()
    // can't be used here.
    mOwn->setSoftControlBeingConfigured(0, 1);
    ASSERT_EQ(mOwn->PressEditor(), nullptr);
    mOwn->LEDEditor()->setFunctionIndex(1);
    mOwn->LEDEditor()->Set_inputChannel(1);
    Run();
    EXPECT_EQ(Text(mOther->getSwitchItemDisplay(0, 0)), "Ip 2 Mute Tog");
    EXPECT_EQ(Text(mOther->getSwitchItemDisplay(0, 1), "altText"), "Ip 2 Mute ");

    const auto *Second = Context().mMixer.Driver(nMixer::INPUT_MUTE[1]),
               *Fourth = Context().mMixer.Driver(nMixer::INPUT_MUTE[3]);
    // Closing the contact has to mute input index 1, not 3, which was chosen first and may already
    // have been sent by the Tick() in between. The output follows the mute.
    mBoard->mInputs[GPI_1] = true;
    Run();
    EXPECT_TRUE(Second->value());
    EXPECT_FALSE(Fourth->value());
    EXPECT_TRUE(mBoard->mOutputs[GPO_1]);
}

TEST_F(IPCUnitManager, ASimulatorThatMovesToAnotherSlotLetsGoOfItsKeys)
{
    cIPCPopoutManager Simulators(Context());
    const auto Add = [&](int Slot) {
        return static_cast<cIPCSimulatorBackend *>(Simulators.addIPSimulator(Slot, REMO_6_TYPE));
    };
    // The key is fetched again after Run() each time, since a move to another type changes the
    // strips.
    const auto FirstKey = [](cIPCSimulatorBackend *Simulator) {
        Run();
        return Simulator->strips().first()->property("upperSwitchDriver").value<cPanelKey *>();
    };
    cIPCSimulatorBackend *const Moving = Add(0), *const Taken = Add(1);
    FirstKey(Moving)->setValue(true);
    // Slot 1 is taken and 64 is refused too. Add() returns the simulator that already has a slot,
    // which shows that both stayed where they were, and the held key is still down.
    Moving->selectedSlotChanged(REMO_6_TYPE, 1);
    Moving->selectedSlotChanged(REMO_6_TYPE, 64);
    EXPECT_EQ(Add(0), Moving);
    EXPECT_EQ(Add(1), Taken);
    EXPECT_TRUE(FirstKey(Moving)->value());

    Moving->selectedSlotChanged(REMO_GPIO_TYPE, 2);
    EXPECT_EQ(Moving->strips().size(), 8);
    EXPECT_EQ(Moving->utilityStrip(), nullptr);
    cRecordingObject Unit("Witness");
    // Slot 0 is "Manager 01" and slot 2 is "Manager 03". The key of the old slot was down when the
    // simulator left, so a 0 from there means that it was let go; the 1 comes from the new slot's
    // key.
    Link({0x1007, 0x1000, "Remo6 Manager 01", "Witness", false, true});
    Link({0x1002, 0x1001, "RemoGPIO Manager 03", "Witness"});
    FirstKey(Moving)->setValue(true);
    Run();
    EXPECT_THAT(Unit.Received(0x1000), ElementsAre(ElementsAre(0)));
    EXPECT_THAT(Unit.Received(0x1001), ElementsAre(ElementsAre(1)));
}

TEST_F(IPCUnitManager, AHoldThatTheProgramHearsOfTooLateIsNoTapForTheUnit)
{
    cIPCPopoutManager Simulators(Context());
    auto *const Simulator = static_cast<cIPCSimulatorBackend *>(Simulators.addIPSimulator(0, REMO_6_TYPE));
    auto *const Key = Simulator->strips().first()->property("upperSwitchDriver").value<cPanelKey *>();
    cRecordingObject Unit("Witness");
    Link({0x1007, 0x1000, "Remo6 Manager 01", "Witness"});
    Run();

    const cKeyRules Hand(qApp);
    QWindow Window;
    const auto Tell = [&](QEvent::Type Type, ulong Time) {
        // The event is queued with a made-up time and sendWindowSystemEvents() delivers it at
        // once, so the program knows the time before the key changes its value.
        QWindowSystemInterface::handleExtendedKeyEvent(&Window, Time, Type, Qt::Key_Space, Qt::NoModifier, 65, 0, 0);
        QWindowSystemInterface::sendWindowSystemEvents(QEventLoop::AllEvents);
        Key->setValue(Type == QEvent::KeyPress);
    };
    QElapsedTimer Hold;
    Hold.start();
    // By their times the key is held for 1000 ms, yet both events are handled right after each
    // other. The unit must still see press and release at least 320 ms apart.
    Tell(QEvent::KeyPress, 1000);
    Tell(QEvent::KeyRelease, 2000);
    ASSERT_TRUE(WaitUntil([&] {
        Run();
        return Unit.Received(0x1000).size() == 2;
    }));
    EXPECT_GE(Hold.elapsed(), 320);
}

TEST_F(IPCUnitManager, EveryFunctionTravelsWithItsFieldsAndReadsAsItShould)
{
    // Each message starts with the function. Values of two bytes have the high byte first: scene
    // 499 is 0x01F3 and arrives as 1, 0xF3, and levelRangeMin 0x7000 as 0x70, 0. MIDI bytes follow
    // their count. Texts count from 1, so zoneChannel 2 reads "Zn 3".
    const struct {
        int mType;
        int mFunction;
        QVariantMap mFields;
        const char *mText;
        std::vector<int> mBytes;
    } Cases[] = {
        {4, 2, {{"zoneChannel", 2}, {"muteType", 1}}, "Zn 3 Mute On ", {2, 1, 1, 2, 0, 0}},
        {6, 7, {{"groupChannel", 31}, {"invertMute", true}}, "Gp 32 Mute Tog", {7, 1, 0, 31, 0, 1}},
        {4, 9, {{"inputChannel", 1}, {"zoneChannel", 2}, {"muteType", 2}}, "IpXP 2/3 Mute Off", {9, 1, 2, 1, 2, 0}},
        {4, 10, {{"zoneFromChannel", 1}, {"zoneToChannel", 3}}, "ZnXP 2/4 Mute Tog", {10, 1, 0, 1, 3, 0}},
        {4, 3, {{"sceneIndex", 499}}, "Preset 500", {3, 1, 1, 0xF3}},
        {4, 4, {{"midi", QVariant::fromValue(QList<int>{0xC0, 5})}}, "External Control", {4, 1, 2, 0xC0, 5}},
        {4, 6, {{"audioTrackIndex", 7}, {"audioTrackMode", 1}}, "Track 7", {6, 1, 0, 7, 1}},
        {5, 12, {{"inputChannel", 4}, {"levelRangeMin", 0x7000}}, "Ip 5 Lvl Dn", {12, 1, 4, 0, 0x70, 0, 0x8A, 0, 1}},
        {4, 19, {{"minusInfMin", false}}, "ZnXP 1/3 Lvl Up", {19, 1, 0, 2, 0x44, 0, 0x8A, 0, 0}},
        {4,
         23,
         {{"customIPAddress", "10.0.0.9"}, {"customIPSendType", 1}, {"midi", QVariant::fromValue(QList<int>{65})}},
         "IP Control",
         {23, 1, 1, '1', '0', '.'}},
        {6, 27, {{"inputChannel", 2}, {"levelRangeMax", 0x8000}}, "IpXP 3/1 Lvl", {27, 1, 2, 0, 0x44, 0, 0x80, 0, 1}},
        {6, 29, {{"zoneChannel", 3}}, "Zn 4 Source", {29, 1, 3, 0x44, 0, 0x8A, 0, 1}},
        {6, 30, {{"sceneIndexHigh", 60}}, "Preset 42-61", {30, 1, 0, 41, 0, 60}},
    };
    // The receiving numbers are 0x1000 plus the type, which lets the loop find the messages of a
    // row by its mType.
    cRecordingObject Watcher("Watcher");
    Link({4100, 0x1004, "GPIO Manager", "Watcher"});
    Link({4096, 0x1005, "level Sensing Soft Switch Manager", "Watcher"});
    Link({4117, 0x1006, "Unit Front Panel", "Watcher"});
    for (const auto &Case : Cases) {
        SCOPED_TRACE(Case.mText);
        Open(Case.mType);
        mOther->setSoftControlBeingConfigured(0, 0);
        // Rows of one type edit the same control, so function 0 comes in between and a row doesn't
        // start from the fields of the one before.
        Press().setFunctionIndex(0);
        Press().setFunctionIndex(Case.mFunction);
        // setProperty() returns false for a name that isn't a declared property, so a misspelt
        // field stops the test.
        for (const QString &Field : Case.mFields.keys())
            ASSERT_TRUE(mOwn->PressEditor()->setProperty(qPrintable(Field), Case.mFields[Field]));
        Run();
        // Several edits may have sent several messages; the last one has them all. It is cut to
        // the length of the expected bytes, so a row may list just the beginning, as the one with
        // the IP address does.
        std::vector<int> Bytes = Watcher.Received(UWORD(0x1000 + Case.mType)).back();
        Bytes.resize(Case.mBytes.size());
        EXPECT_EQ(Bytes, Case.mBytes);
        EXPECT_EQ(Text(mOther->getSwitchItemDisplay(0, 0)), Case.mText);
        EXPECT_EQ(mOther->PressEditor()->ToSetting(), mOwn->PressEditor()->ToSetting());
    }
}

TEST_F(IPCUnitManager, EachKindOfControlOffersItsFunctions)
{
    // Opens the type on every call, so calls don't depend on each other's order. The order of the
    // functions offered is compared too.
    const auto Offered = [&](int Type, int Position, auto Editor) {
        Open(Type);
        mOwn->setSoftControlBeingConfigured(0, Position);
        return ((*mOwn).*Editor)()->availableFunctions();
    };
    EXPECT_THAT(Offered(4, 0, &cIPCUnitManager::PressEditor),
                ElementsAre(0, 1, 2, 7, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 3, 4, 6, 21, 23));
    EXPECT_THAT(Offered(4, 1, &cIPCUnitManager::LEDEditor), ElementsAre(0, 1, 2, 7, 9, 10, 3, 6, 8, 22));
    EXPECT_EQ(Offered(5, 0, &cIPCUnitManager::PressEditor), Offered(4, 0, &cIPCUnitManager::ReleaseEditor));
    EXPECT_THAT(Offered(6, 0, &cIPCUnitManager::PressEditor),
                ElementsAre(0, 1, 2, 7, 9, 10, 24, 25, 26, 27, 28, 3, 30, 4, 6, 21, 23, 29));
    EXPECT_THAT(Offered(6, 0, &cIPCUnitManager::ReleaseEditor), ElementsAre(0, 1, 2, 7, 9, 10, 3, 4, 6, 23));
    mOwn->setSoftControlBeingConfigured(4, 0);
    EXPECT_EQ(mOwn->PressEditor(), nullptr) << "a Zem-16 has four keys";
}

TEST_F(IPCUnitManager, TheLEDFollowsThePressUntilItIsSetByItself)
{
    Open(FRONT_PANEL_TYPE);
    Press().setFunctionIndex(3);
    EXPECT_EQ(mOwn->LEDEditor()->functionIndex(), 3);
    // Function 27 keeps the input chosen under 24, but the LED falls back to 0. Setting the LED to
    // 22 by hand then cuts it loose from the press, until setPressSetsLED(true) ties them again
    // and copies the function at once.
    Press().setFunctionIndex(24);
    Press().Set_inputChannel(5);
    Press().setFunctionIndex(27);
    EXPECT_EQ(Press().inputChannel(), 5) << "levels keep their values";
    EXPECT_EQ(mOwn->LEDEditor()->functionIndex(), 0);
    mOwn->LEDEditor()->setFunctionIndex(22);
    Press().setFunctionIndex(1);
    EXPECT_EQ(mOwn->LEDEditor()->functionIndex(), 22);
    Press().setPressSetsLED(true);
    EXPECT_EQ(mOwn->LEDEditor()->functionIndex(), 1);
}

TEST_F(IPCUnitManager, PagingTakesTheReleaseAndTheOutput)
{
    Open(INTERNAL_GPIO_TYPE);
    Press();
    mOwn->ReleaseEditor()->setFunctionIndex(3);
    Press().setFunctionIndex(21);
    // Zone indices 0, 1, 4, 8 and 11 read as 1, 2, 5, 9 and dots, as only four are written out.
    Press().gridItemsChanged(5, {0, 1, 4, 8, 11}, {true, true, true, true, true});
    Run();
    EXPECT_EQ(Text(mOther->getSwitchItemDisplay(0, 0)), "Paging Ip 1\nZn 1,2,5,9...");
    mOther->setSoftControlBeingConfigured(0, 0);
    // mOther adds index 2 and mOwn removes 4. Both changes survive only because an editor sends
    // what it changed and not its whole list: 0, 1, 2, 8, 11 remain.
    mOther->PressEditor()->gridItemsChanged(5, {2}, {true});
    Run();
    Press().gridItemsChanged(5, {4}, {false});
    Run();
    EXPECT_EQ(Text(mOther->getSwitchItemDisplay(0, 0)), "Paging Ip 1\nZn 1,2,3,9...") << "each changes only his";
    mBoard->mInputs[GPI_1] = true;
    Run();
    EXPECT_TRUE(mBoard->mOutputs[GPO_1]);
    Press().setFunctionIndex(1);
    Run();
    EXPECT_EQ(Text(mOther->getSwitchItemDisplay(0, 0)), "Ip 1 Mute Tog");
    EXPECT_EQ(Text(mOther->getSwitchItemDisplay(0, 1), "altText"), "");
}

TEST_F(IPCUnitManager, ThresholdsAreShown18dBAboveWhatIsStored)
{
    Open(LEVEL_SENSING_TYPE);
    Press(3);
    cIPCSoftControlSettingBackend &Sensing = *mOwn->LEDEditor();
    // A shown value is the stored one plus 37376, that is 32768 and 4608, the latter being 18 dB
    // at 256 steps each. So 16896 is stored as 16896 - 37376 = -20480. The off threshold, which
    // isn't set here, ends at the same value.
    EXPECT_EQ(Sensing.levelSensingOn(), 37376 - 4608);
    EXPECT_EQ(Sensing.inputChannel(), 3);
    Sensing.Set_levelSensingOn(16896);
    Sensing.Set_levelSensingMeter(14);
    Sensing.Set_zoneChannel(2);
    const sLevelSensingData Stored = Sensing.ToSetting().mLevelSensing;
    EXPECT_EQ(std::tuple(Stored.mChannel, Stored.mOnThreshold, Stored.mOffThreshold), std::tuple(2, -20480, -20480));
}

TEST_F(IPCUnitManager, AnEditorSaysWhyItsFunctionDoesNothing)
{
    Open(INTERNAL_GPIO_TYPE);
    cIPCSoftControlSettingBackend &Editor = Press();
    Editor.setFunctionIndex(2);
    Editor.Set_zoneChannel(7);
    Run();
    QString Shown;
    // The text is read when the signal comes, so this also checks that coreChanged is emitted
    // whenever the problem changes, be it by an edit or by a new zone configuration.
    QObject::connect(&Editor, &cSettingEditor::coreChanged, [&] { Shown = Editor.problem(); });
    Context().mConfiguration.SetZonesConfig(4, {false, false}, {0, 0, 0, 0});
    Run(10);
    EXPECT_THAT(Shown.toStdString(), testing::StartsWith("Zone 8 does not exist"));
    Editor.setFunctionIndex(21);
    Editor.gridItemsChanged(5, {1, 3}, {true, true});
    EXPECT_EQ(Shown.toStdString(), "");
    Context().mConfiguration.SetZonesConfig(2, {false}, {0, 0});
    Run(10);
    EXPECT_THAT(Shown.toStdString(), testing::StartsWith("Zone 4 is gone"));
    Editor.setFunctionIndex(3);
    EXPECT_EQ(Shown.toStdString(), "This preset is empty.");
    // The slot writes to Shown, a local that ends before the editor does; a later signal would
    // write to a dead string.
    Editor.disconnect();
}

TEST_F(IPCUnitManager, EditsGoToTheirSlotLayerAndControl)
{
    const cRecordingObject First("First");
    // Layer 1 lies 19 settings after layer 0 for keys and 12 for continuous controls. Key 2 at
    // position 1 has offset 8. For continuous control 2 it is position 1 that has offset 2, and
    // position 0 that has 8.
    for (const UWORD Setting : {4189 + 19 + 8, 4531 + 12 + 2, 4531 + 12 + 8})
        Link({Setting, Setting, "Remo6 Manager 01", "First"});
    Open(REMO_6_TYPE);
    mOwn->setLayerToConfigure(1);
    Press(2, 1).setFunctionIndex(3);
    mOwn->LEDEditor()->setFunctionIndex(0);
    EXPECT_EQ(Text(mOwn->getSwitchItemDisplay(2, 1)), "Preset 1\nLED: UNUSED");
    mOwn->setContinuousControlBeingConfigured(2, 1);
    mOwn->ContinuousEditor()->setFunctionIndex(2);
    mOwn->ContinuousEditor()->Set_zoneChannel(2);
    EXPECT_EQ(Text(mOwn->getCCItemDisplay(2, 1)), "Zn 3 Level");
    mOwn->setContinuousControlBeingConfigured(2, 0);
    mOwn->ContinuousEditor()->setFunctionIndex(4);
    mOwn->ContinuousEditor()->Set_sceneIndexLow(2);

    // No Run() comes before the change of slot, so edits still under way have to reach the slot
    // they were made for, each setting in a single message.
    mOwn->selectedSlotChanged(REMO_6_TYPE, 1);
    mOwn->setSoftControlBeingConfigured(0, 0);
    EXPECT_EQ(mOwn->PressEditor(), nullptr) << "until the slot's settings are known";
    Run();
    EXPECT_THAT(First.Received(4189 + 19 + 8), ElementsAre(ElementsAre(3, 1, 0, 0)));
    EXPECT_THAT(First.Received(4531 + 12 + 2), ElementsAre(ElementsAre(1, 2, 2, 0, 0x45, 0, 0x8A, 0, 0, 0, 1, 0)));
    EXPECT_THAT(First.Received(4531 + 12 + 8), ElementsAre(ElementsAre(1, 4, 0, 0, 0, 200, 0, 200, 0, 0, 0, 0)));
    EXPECT_NE(mOwn->PressEditor(), nullptr);
}

TEST_F(IPCUnitManager, ClosingTheFrontPanelReleasesItsKeys)
{
    Open(FRONT_PANEL_TYPE);
    Press().setFunctionIndex(21);
    Press().gridItemsChanged(5, {1}, {true});
    Press(1).setFunctionIndex(24);
    const auto *Muted = Context().mMixer.Driver(nMixer::SENDS.mMute[0][1]);
    const auto *Fader = Context().mMixer.Driver(nMixer::INPUT_LEVEL[0]);
    std::optional<cFrontPanelBackend> Panel(Context());
    Run();
    // Kept to compare with the screen while keys are held.
    const QImage Own = Panel->screen();
    for (QObject *Key : {Panel->mSwitches[0], Panel->mSwitches[1], static_cast<QObject *>(Panel->mUp)})
        Key->setProperty("value", true);
    Run(20);
    EXPECT_FALSE(Muted->value());
    EXPECT_EQ(Panel->mLEDs[0]->property("integerValue"), 2);
    EXPECT_NE(Panel->screen(), Own);
    EXPECT_EQ(Panel->screen().pixelColor(159, 127), Qt::green);

    // Closes the panel with its keys still down. The paged zone has to be muted again and the
    // fader to stop: Reached is taken after one Run(), and twenty more may not move it.
    Panel.reset();
    Run();
    const int Reached = Fader->networkValue();
    Run(20);
    EXPECT_TRUE(Muted->value());
    EXPECT_EQ(Fader->networkValue(), Reached);
}

TEST_F(IPCUnitManager, DevicesKeepTheirPlacesInAnOpenPicker)
{
    cApplicationUnitFinder Finder;
    const auto Announce = [&](const char *Name) {
        Finder.UnitSeen({QHostAddress("10.0.0.9"), Name, "Remo 6 Find", {}});
    };
    cIPCStatusHub Hub(Context());
    const auto Devices = [&](bool IsOpen) {
        const std::unique_ptr<QObject> Picker(Hub.createIpcAvailableDevicesGrid(IsOpen));
        const auto ListOf = [](const QObject *Object, const char *Name) {
            return qvariant_cast<QObject *>(Object->property(Name));
        };
        const auto *Grids = static_cast<QQmlObjectListModelBase *>(ListOf(Picker.get(), "grids"));
        const auto *Items = static_cast<QQmlObjectListModelBase *>(ListOf(Grids->get(0), "items"));
        std::vector<std::string> Names;
        for (int Place = 0; Place < Items->count(); ++Place) {
            QObject *const Item = Items->get(Place);
            Names.push_back(Text(Item) + (Item->property("selectable").toBool() ? "" : " (gone)"));
        }
        return Names;
    };
    Announce("Hall");
    Announce("Foyer");
    EXPECT_THAT(Devices(false), ElementsAre("Foyer", "Hall"));
    // Hall is announced before each timer tick and stays, while Foyer falls silent and expires. An
    // open picker keeps Foyer's place, marked as gone, and puts Bar last; a newly opened one drops
    // Foyer and sorts by name.
    for (int Second = 0; Second < 5; ++Second) {
        Announce("Hall");
        Finder.TimerFired();
    }
    Announce("Bar");
    EXPECT_THAT(Devices(true), ElementsAre("Foyer (gone)", "Hall", "Bar"));
    EXPECT_THAT(Devices(false), ElementsAre("Bar", "Hall"));
}

TEST_F(IPCUnitManager, APickerTakesNoSlotFromSomebodyElse)
{
    cIPCStatusHub Hub(Context());
    // The picker itself isn't needed, only what the hub remembers from making it. Bar is set
    // afterwards, so the choice is refused; once a picker has been made with Bar in place, the
    // same choice is accepted and removes it.
    delete Hub.createIpcAvailableDevicesGrid();
    Hub.setDevice("Bar");
    Run();
    EXPECT_FALSE(Hub.gridItemChosen(0, -1, -1));
    EXPECT_TRUE(Hub.ipcAvailableDevices().contains("Bar"));

    delete Hub.createIpcAvailableDevicesGrid();
    EXPECT_TRUE(Hub.gridItemChosen(0, -1, -1));
    Run();
    EXPECT_FALSE(Hub.ipcAvailableDevices().contains("Bar"));

    mConnectedUnit.mIsSilent = true;
    cZuNetMessage Foyer;
    Foyer.mMethod = 4096;
    // The 6 covers the five letters and the closing zero.
    Foyer.SetValues(std::span<const char>("Foyer", 6));
    Context().mCommands.Send("IP Controller Holder", Foyer);
    // The news waits for the event loop.
    Tick(2);
    Hub.setDevice("Bar");
    Run();
    EXPECT_TRUE(Hub.ipcAvailableDevices().contains("Foyer"));
}

} // namespace
