/*
 * Links real widgets through their drivers to network objects and checks that values travel both
 * ways, by mouse, touch, wheel and a hardware knob. Network calls queue work for the widgets, so a
 * test changes one side, lets things settle and then looks at the other. The widgets belong to the
 * GUI thread, and two tests run the network from a second thread to prove that values wait for it
 * and that widgets can be deleted meanwhile. The last test needs no panel and checks the
 * arithmetic of knob turns by itself.
 */
#include "WidgetsTest.h"

#include "ui/drivers/SwitchDrivers.h"
#include "widgets/controls/RotaryWidget.h"
#include "widgets/controls/SwitchWidget.h"
#include "widgets/drivers/ComboBoxSwitchDriverQObject.h"
#include "widgets/drivers/UserControlDriverWrapper.h"
#include "widgets/drivers/WidgetWithValue.h"
#include "widgets/quick/QMLContinuousControllerBackend.h"
#include "widgets/quick/QMLListBoxBackend.h"

#include <QAbstractItemView>
#include <QHBoxLayout>

#include <thread>

using testing::ElementsAre;

namespace {

constexpr UWORD VALUE = 4096, RANGE = 4098, DELTA = 4100;
/// -50 dB, which is off, to +50 dB.
constexpr sControllerRange GAIN_RANGE{0x8000 - 12800, 0x8000 + 12800, true};

/// A hardware knob with its manager.
class cKnob : public cExternalControllerManagerBase, public cRecordingObject {
public:
    cKnob() : cRecordingObject("Knob") { }
    std::string GetControllerPath() const override { return "Knob"; }
    using cNetObject::InformEverybody;
};

/// A window with a labelled rotary and its value, a switch and a combo box, each linked to an object of the network.
class cPanelTest : public cWidgetsTest {
protected:
    cPanelTest()
    {
        // Not deleted here: the drivers go when their widgets are deleted, which
        // GoesWhileValuesArrive checks by looking for their names.
        auto *Driver = new cUserControlDriverWrapper({&mFormat, mRotary, "Rotary"}, GAIN_RANGE);
        Driver->Link("Gain", VALUE);
        (new cSwitchControlDriverWrapper(mSwitch, "Switch"))->Link("Mute", VALUE);
        mCombo->addItems({"Mic", "Line", "Player"});
        (new cComboBoxSwitchDriverQObject(mCombo, "Combo", &mKnob))->Link("Source", VALUE);

        auto *Row = new QHBoxLayout(&mWindow);
        Row->addWidget(new cLabeledComponent(
            "Gain", White(),
            new cWidgetWithValue(mRotary, Driver->GetValueInterpreter(), White(), White(), 2, LABEL_ALIGNMENT_BOTTOM)));
        Row->addWidget(mSwitch);
        Row->addWidget(mCombo);
        // The touch and drag tests count on this size; (40, 40) is the middle of the rotary.
        mRotary->SetStandardSize(cRotaryWidget::SIZE_80);
        mWindow.show();
        mGain.SetNetworkValue(0x8000);
        Settle();
    }

    // Joins the texts of the twin display, so number and unit are compared as one string.
    std::string ValueText() const
    {
        QString Text;
        for (const cTextDisplay *Display : mWindow.findChild<cTwinTextWidget *>()->findChildren<cTextDisplay *>())
            Text += Display->GetText();
        return Text.toStdString();
    }

    /// One that the knob can take.
    cRotaryWidget *NewRotary() { return new cRotaryWidget(cControlData::EXTERNAL_CONTROLLABLE, &mWindow); }

    cZuCCFormat mFormat{cZuCCFormat::GAIN_OFFSET_DB, cZuCCFormat::ONE_DECIMAL_PLACE};
    cKnob mKnob;
    cQtSignalSlotContinuousControllerDriver mGain{"Gain", GAIN_RANGE};
    cQtIntegerSwitchDriver mMute{"Mute"}, mSource{"Source"};
    cRotaryWidget *mRotary = new cRotaryWidget;
    cSwitchWidget *mSwitch = new cSwitchWidget;
    cComboBoxWidget *mCombo = new cComboBoxWidget;
};

} // namespace

// A network value of 0 lies below the range and means off, shown as -Inf. Source 200 is far beyond
// the three entries, and the combo box shows the last one.
TEST_F(cPanelTest, FollowsTheNetwork)
{
    EXPECT_EQ(ValueText(), "0.0 dB");
    mGain.SetNetworkValue(0);
    mMute.SetValue(1);
    mSource.SetValue(200);
    Settle();
    EXPECT_EQ(ValueText(), "-Inf dB");
    EXPECT_EQ(mRotary->GetAngle(), 45);
    EXPECT_TRUE(mSwitch->GetIsOn());
    EXPECT_EQ(mCombo->currentIndex(), 2);
}

// A widget that cannot show a value must not write a substitute back to the network. Source 3
// survives an emptied list and appears as Tone as soon as there is a fourth entry.
TEST_F(cPanelTest, KeepsValuesThatItCannotShow)
{
    ExpectErrorTrace("SwitchValue out of range (7)");
    ExpectErrorTrace("For: Switch");
    mMute.SetValue(7);
    mSource.SetValue(3);
    Settle();
    mCombo->clear();
    Settle();
    mCombo->addItems({"Mic", "Line", "Player", "Tone"});
    Settle();
    EXPECT_EQ(mMute.GetIntegerValue(), 7);
    EXPECT_EQ(mSource.GetIntegerValue(), 3);
    EXPECT_EQ(mCombo->currentText(), "Tone");
}

// Ten pixels to the right are a twentieth of the range: 25600 / 20 = 1280, or 5 dB.
TEST_F(cPanelTest, IsUsedByMouse)
{
    Drag(mRotary, {10, 0});
    QTest::mouseClick(mSwitch, Qt::LeftButton);
    QTest::mouseClick(mCombo, Qt::LeftButton);
    QAbstractItemView *List = mCombo->view();
    ASSERT_TRUE(List->isVisible());
    const QPoint Item = List->visualRect(List->model()->index(2, 0)).topLeft() + QPoint(5, 5);
    // The pointer moves onto the entry first, as a real mouse would before the click.
    Mouse(List->viewport(), QEvent::MouseMove, Item);
    QTest::mouseClick(List->viewport(), Qt::LeftButton, {}, Item);
    Settle();
    EXPECT_EQ(mGain.GetNetworkValue(), 0x8000 + 1280);
    EXPECT_EQ(ValueText(), "5.0 dB");
    EXPECT_EQ(mMute.GetIntegerValue(), 1);
    EXPECT_EQ(mSource.GetIntegerValue(), 2);
}

// Twenty pixels down lower the gain by a tenth of the range, 2560 or 10 dB.
TEST_F(cPanelTest, IsUsedByTouch)
{
    Touch(mRotary).press(0, {40, 40}, mRotary);
    Touch(mRotary).move(0, {40, 60}, mRotary);
    Touch(mRotary).release(0, {40, 60}, mRotary);
    Tap(mSwitch);
    Tap(mCombo);
    QAbstractItemView *List = mCombo->view();
    ASSERT_TRUE(List->isVisible());
    Tap(List->viewport(), List->visualRect(List->model()->index(1, 0)).topLeft() + QPoint(5, 5));
    Settle();
    EXPECT_EQ(mGain.GetNetworkValue(), 0x8000 - 2560);
    EXPECT_EQ(mMute.GetIntegerValue(), 1);
    EXPECT_EQ(mSource.GetIntegerValue(), 1);
}

// One notch is 256 steps or 1 dB, and a notch the other way takes the combo box to its next entry.
TEST_F(cPanelTest, IsUsedByWheel)
{
    Wheel(mRotary, 3);
    Wheel(mCombo, -1);
    Settle();
    EXPECT_EQ(mGain.GetNetworkValue(), 0x8000 + 3 * 256);
    EXPECT_EQ(mSource.GetIntegerValue(), 1);
}

TEST_F(cPanelTest, LeavesWidgetsToTheirOwnThread)
{
    mMute.SetValue(1);
    mSource.SetValue(1);
    mGain.SetNetworkValue(0);
    // Handles the network messages on another thread. The widgets must stay as they were until the
    // GUI thread processes its events.
    std::thread([] { Tick(3); }).join();
    EXPECT_FALSE(mSwitch->GetIsOn());
    EXPECT_EQ(mCombo->currentIndex(), 0);
    EXPECT_EQ(ValueText(), "0.0 dB");
    // Widgets that lag behind have not sent their old values back.
    EXPECT_EQ(mMute.GetIntegerValue(), 1);
    EXPECT_EQ(mSource.GetIntegerValue(), 1);

    QApplication::processEvents();
    EXPECT_TRUE(mSwitch->GetIsOn());
    EXPECT_EQ(mCombo->currentIndex(), 1);
    EXPECT_EQ(ValueText(), "-Inf dB");
}

// Deletes the widgets one by one while another thread keeps sending values to their drivers, so a
// driver that outlived its widget or went in the middle of a message would show.
TEST_F(cPanelTest, GoesWhileValuesArrive)
{
    std::atomic<int> Rounds = 0;
    std::jthread Network([&](const std::stop_token &Stop) {
        while (!Stop.stop_requested()) {
            const int Round = ++Rounds;
            mGain.SetValue(float(Round % 10) / 10);
            mMute.SetValue(Round % 2);
            mSource.SetValue(Round % 3);
            Tick();
        }
    });
    for (QWidget *Widget : std::initializer_list<QWidget *>{mRotary, mSwitch, mCombo}) {
        // At least ten more rounds of values pass before the widget goes, so messages are under
        // way when it is deleted.
        for (const int Until = Rounds + 10; Rounds < Until;)
            QApplication::processEvents();
        delete Widget;
    }
    // Assigning an empty thread asks the old one to stop and joins it, so nothing is sent during
    // the final check.
    Network = {};
    Settle();
    for (const char *Name : {"Rotary", "Switch", "Combo"}) {
        EXPECT_EQ(mKnob.Find(Name), INVALID_HANDLE) << Name;
    }
}

// Connecting one control releases the other. The knob is told the range 10 to 110, so its 60 means
// (60 - 10) / 100 = 0.5.
TEST_F(cPanelTest, GivesTheKnobToOneControlAtATime)
{
    cRotaryWidget *First = NewRotary(), *Second = NewRotary();
    new cUserControlDriverWrapper({&mFormat, First, "First", &mKnob}, {10, 110});
    new cUserControlDriverWrapper({&mFormat, Second, "Second", &mKnob}, {0, 1000}, cUserControl::DELTA);
    Drag(First, {50, 0});
    Settle();
    EXPECT_THAT(mKnob.Received(RANGE), ElementsAre(ElementsAre(0, 10, 0, 110, 0)));
    EXPECT_THAT(mKnob.Received(VALUE), ElementsAre(ElementsAre(0, 10)));
    mKnob.InformEverybody(VALUE, UWORD(60));
    Settle();
    EXPECT_EQ(First->GetPosition(), 0.5F);

    Drag(Second);
    Settle();
    EXPECT_FALSE(First->IsControlConnected() || First->IsDisplayedAsConnected());
    EXPECT_TRUE(Second->IsControlConnected() && Second->IsDisplayedAsConnected());
    // First has lost the knob, and Second listens to deltas, so the absolute 110 moves neither.
    // The delta of 5 in a range of 1000 gives 0.005.
    mKnob.InformEverybody(VALUE, UWORD(110));
    mKnob.InformEverybody(DELTA, SWORD(5));
    Settle();
    EXPECT_EQ(First->GetPosition(), 0.5F);
    EXPECT_FLOAT_EQ(Second->GetPosition(), 0.005F);

    // An open list takes the knob from the rotary, and closing it leaves the knob without a
    // control.
    mCombo->showPopup();
    Settle();
    mKnob.InformEverybody(DELTA, SWORD(43));
    Settle();
    EXPECT_FLOAT_EQ(Second->GetPosition(), 0.005F);
    EXPECT_EQ(mSource.GetIntegerValue(), 1);
    mCombo->hidePopup();
    EXPECT_EQ(mKnob.GetCurrentWidget(), nullptr);

    Drag(First);
    Settle();
    // Deleting the connected widget must clear the knob's pointer to it.
    delete First;
    EXPECT_EQ(mKnob.GetCurrentWidget(), nullptr);
}

// A new position starts the wait again. 80 ticks after the first change nothing has been sent; at
// 51 after the second the knob gets 0.5 * 200 = 100, and the 0.25 in between is skipped.
TEST_F(cPanelTest, SendsADelayedValueOnceItHasRested)
{
    cRotaryWidget *Rotary = NewRotary();
    (new cUserControlDriverWrapper({&mFormat, Rotary, "Late"}, {0, 200}, cUserControl::DELAYED_DELTA))
        ->ReverseLink("Knob", VALUE, false, false);
    Settle();
    mKnob.mMessages.clear();
    Rotary->SetCurrentPos(0.25F);
    Tick(30);
    Rotary->SetCurrentPos(0.5F);
    Tick(50);
    EXPECT_THAT(mKnob.Received(VALUE), ElementsAre());
    Tick(1);
    EXPECT_THAT(mKnob.Received(VALUE), ElementsAre(ElementsAre(0, 100)));
}

// The rotary rests on table entries, five of them at steps of 0.25. 0x8000 is nearest to 0x8100,
// entry 3, so it shows 0.75, yet the gain itself is not rounded.
TEST_F(cPanelTest, MovesAlongATable)
{
    static constexpr UWORD TABLE[] = {0x5000, 0x7000, 0x7800, 0x8100, 0x9000};
    cRotaryWidget *Rotary = NewRotary();
    auto *Driver = new cUserControlDriverWrapper({&mFormat, Rotary, "Fader", &mKnob}, cNonLinearLookup(TABLE, 4));
    Driver->Link("Gain", VALUE);
    Settle();
    EXPECT_EQ(Rotary->GetPosition(), 0.75F);
    EXPECT_EQ(mGain.GetNetworkValue(), 0x8000);

    // 0.3 * 4 = 1.2 goes to entry 1, which is 0.25 and 0x7000.
    Rotary->SetCurrentPos(0.3F);
    Settle();
    EXPECT_EQ(Rotary->GetPosition(), 0.25F);
    EXPECT_EQ(mGain.GetNetworkValue(), 0x7000);

    Rotary->PublicRequestConnection();
    Settle();
    EXPECT_THAT(mKnob.Received(RANGE), ElementsAre(ElementsAre(0, 0, 0, 4, 0)));
    // The knob was given the range 0 to 4, so 99 is held to the last entry, 0x9000.
    mKnob.InformEverybody(VALUE, UWORD(99));
    Settle();
    EXPECT_EQ(mGain.GetNetworkValue(), 0x9000);

    ExpectErrorTrace("LinkRange called for NON_LINEAR");
    Driver->LinkRange("Gain", RANGE);
}

TEST_F(cPanelTest, HasBackendsForQml)
{
    cQMLContinuousControllerBackend Fader("Fader", {&mKnob}, GAIN_RANGE);
    Fader.Driver().Link("Gain", VALUE);
    cQMLListBoxBackend List("List", {"Five", "Seven"}, {5, 7}, {&mKnob});
    // AddItem takes the value first and the text second. Source is still 0, which none of the
    // values 5, 7 and 9 matches, hence the index -1.
    List.AddItem(9, "Nine");
    List.Link("Source", VALUE);
    Settle();
    EXPECT_EQ(Fader.property("value"), 0.5);
    EXPECT_EQ(Fader.property("zeroValue"), 0.5);
    EXPECT_EQ(List.property("currentIndex"), -1);

    Fader.setProperty("value", 1.0);
    List.setProperty("value", 7);
    // No entry has the value 6, so the 7 stays.
    List.setProperty("value", 6);
    Settle();
    EXPECT_EQ(mGain.GetNetworkValue(), GAIN_RANGE.mMaximum);
    EXPECT_EQ(mSource.GetIntegerValue(), 7);

    Fader.requestToggleExternalControl();
    EXPECT_EQ(Fader.property("displayAsConnected"), true);
    // The list takes the knob over, and the fader loses its connected look at once, before
    // anything settles.
    List.requestToggleExternalControl();
    EXPECT_EQ(Fader.property("displayAsConnected"), false);
    Settle();
    mKnob.InformEverybody(DELTA, SWORD(100));
    Settle();
    EXPECT_EQ(List.currentDescription(), "Nine");
    EXPECT_EQ(mSource.GetIntegerValue(), 9);
}

// In a range of 10, counts add up until ten make one step, so 4 and 5 do nothing and one more
// moves to 6. A range of 100 goes one for one, and in a range of 1000 a turn of 27 moves 175. Off
// lies below the minimum: one count up from it gives 1001, and a large turn down ends at 0.
TEST(DeltaLaw, AccumulatesInSmallRangesAndAcceleratesInLargeOnes)
{
    const struct {
        const char *mName;
        sControllerRange mRange;
        UWORD mFrom;
        std::vector<SWORD> mDeltas;
        UWORD mTo;
    } CASES[] = {
        {"a range of 1 stays", {0, 1}, 0, {50}, 0},
        {"nine are no step", {0, 10}, 5, {4, 5}, 5},
        {"ten are one", {0, 10}, 5, {4, 5, 1}, 6},
        {"one for one", {0, 100}, 50, {-3}, 47},
        {"five up", {0, 1000}, 500, {5}, 505},
        {"five down are one", {0, 1000}, 500, {-5}, 499},
        {"fast", {0, 1000}, 500, {27}, 675},
        {"out of off", {1000, 2000, true}, 0, {1}, 1001},
        {"into off", {1000, 2000, true}, 1500, {-32768}, 0},
    };
    for (const auto &Case : CASES) {
        // A fresh law for each case, because it carries counts over from one move to the next.
        cDeltaLaw Law;
        float Position = Case.mRange.GetFloatForUWORD(Case.mFrom);
        for (const SWORD Delta : Case.mDeltas)
            Position = Law.Move(Case.mRange, Position, Delta);
        EXPECT_EQ(Case.mRange.GetUWORDForFloat(Position), Case.mTo) << Case.mName;
    }
}
