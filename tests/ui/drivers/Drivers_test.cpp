/*
 * Checks the drivers through which the user interface reads and edits parameters of the unit, with
 * small objects in the test playing the unit. A case links a driver to such an object, runs Tick
 * or Deliver so that waiting messages arrive, and then compares the driver's value, the signals
 * that it gave and the messages that the object received. Signals land in one list that is emptied
 * whenever it is read, so an expectation covers what happened since the last reading. The last
 * case does the same through a QML page, with the values coming from another thread.
 */
#include "MessagingCoreTest.h"

#include "ui/drivers/AdaptingDrivers.h"
#include "ui/drivers/QtSignalSlotContinuousControllerDriver.h"
#include "ui/drivers/QtSignalSlotMeterDriver.h"
#include "ui/drivers/SwitchDrivers.h"
#include "ui/RegisterUiTypes.h"

#include <QCoreApplication>
#include <QQmlComponent>
#include <QQmlEngine>

#include <thread>

using testing::ElementsAre;

namespace {

constexpr UWORD VALUE = PARAMETER_BASE;
// A continuous driver offers its own range here, which is why a second driver can serve as the
// source for LinkRange.
constexpr UWORD RANGE = PARAMETER_BASE + 2;

/// A parameter of the unit: it keeps its value, tells it to new subscribers and passes changes on.
template <class tValue>
class cUnitParameter : public cRecordingObject {
public:
    using cRecordingObject::cRecordingObject;

    // The new value is stored before it is passed on, so a subscriber that comes later is told the
    // same value as those who follow already.
    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod == VALUE) {
            Message.GetValues(mValue);
            InformOtherObjects(Message);
        }
        // Messages of every kind go on to the base, not only VALUE: what Received returns is
        // recorded there, and requests to subscribe need their normal handling too.
        cRecordingObject::EntrypointMessage(Message);
    }

    // Answers only the one who subscribed, with the value of this moment. A driver that subscribes
    // again after an edit learns in this way what the unit really holds.
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD) override
    {
        SendValues(ConnectionId, Handle, DestinationMethod, mValue);
    }

    // Tests count on this start: it gives the first "value 7" after linking, and 7 in a range of 0
    // to 28 reads as 0.25.
    tValue mValue = 7;
};

/// Tells its subscribers what a test wants.
class cSource : public cRecordingObject {
public:
    using cNetObject::InformEverybody;
    using cRecordingObject::cRecordingObject;
};

class cDriversTest : public cMessagingCoreTest {
protected:
    /// Notes every signal with its value.
    template <class tDriver, class tValue>
    void Note(std::type_identity_t<tDriver> &Driver, void (tDriver::*Signal)(tValue), const char *Name)
    {
        // The text is built from the value, so a bool appears as 0 or 1. The signal's type alone
        // decides tDriver, because type_identity_t keeps the first argument out of deduction; a
        // signal of a base class can thus be noted on a derived driver.
        QObject::connect(&Driver, Signal, [this, Name](tValue Value) {
            mSignals.push_back(QStringLiteral("%1 %2").arg(Name).arg(Value).toStdString());
        });
    }

    template <class tDriver>
    void Note(std::type_identity_t<tDriver> &Driver, void (tDriver::*Signal)(), const char *Name)
    {
        QObject::connect(&Driver, Signal, [this, Name] { mSignals.push_back(Name); });
    }

    // Hands over the list and leaves an empty one, so a second call without new signals returns
    // nothing.
    std::vector<std::string> Signals() { return std::exchange(mSignals, {}); }

    cSource mSource{"Source"};
    std::vector<std::string> mSignals;
};

TEST_F(cDriversTest, SwitchesFollowTheUnitAndSetIt)
{
    cUnitParameter<UBYTE> Unit("Unit");
    cQtIntegerSwitchDriver Driver("Driver");
    Note(Driver, &cQtIntegerSwitchDriver::ValueChanged, "value");
    Driver.Link("Unit", VALUE);
    Tick();
    EXPECT_THAT(Signals(), ElementsAre("value 7"));

    // Both changes are signalled, but the unit gets a single message with the latest value, 9.
    // Setting 9 again changes nothing and gives no signal.
    Driver.SetValue(8);
    Driver.SetValue(9);
    Driver.SetValue(9);
    Tick(2);
    EXPECT_THAT(Unit.Received(VALUE), ElementsAre(ElementsAre(9)));
    EXPECT_THAT(Signals(), ElementsAre("value 8", "value 9"));

    // A destroyed driver keeps its last value but no longer follows: the unit takes the 1 and
    // passes it on, and the driver still says 9.
    Driver.DestroyDriver();
    EXPECT_EQ(Driver.GetIntegerValue(), 9);
    mSource.Send(Unit, VALUE, UBYTE(1));
    Tick();
    EXPECT_EQ(Driver.GetIntegerValue(), 9);
}

TEST_F(cDriversTest, EachSwitchHasItsOwnSignals)
{
    cQtBooleanSwitchDriver Boolean("Boolean");
    Note(Boolean, &cQtBooleanSwitchDriver::valueChanged, "bool");
    Note(Boolean, &cQtBooleanSwitchDriver::ValuePropertyChanged, "property");
    cQtIntegerSwitchDriver Integer("Integer");
    Note(Integer, &cQtIntegerSwitchDriver::ValueChanged, "int");
    cQtSignalSlotSwitchDriver Both("Both");
    Note(Both, qOverload<int>(&cQtSignalSlotSwitchDriver::ValueChanged), "int");
    Note(Both, qOverload<bool>(&cQtSignalSlotSwitchDriver::ValueChanged), "bool");
    Note(Both, &cQtSignalSlotSwitchDriver::ValuePropertyChanged, "property");
    Note(Both, &cQtSignalSlotSwitchDriver::IntegerValuePropertyChanged, "integer property");

    // mFromUser lists the signals after the property is set, mFromUnit those after the unit writes
    // 0. The combined driver gives its ValueChanged signals only for the unit's writes, while the
    // other two give theirs both ways.
    struct sCase {
        cQtSwitchDriver &mDriver;
        const char *mProperty;
        int mUser;
        std::vector<std::string> mFromUser;
        std::vector<std::string> mFromUnit;
    };
    const sCase CASES[] = {
        {Boolean, "value", 1, {"bool 1", "property"}, {"bool 0", "property"}},
        {Integer, "value", 300, {"int 300"}, {"int 0"}},
        {Both, "value", 1, {"property", "integer property"}, {"int 0", "bool 0", "property", "integer property"}},
        {Both,
         "integerValue",
         5,
         {"property", "integer property"},
         {"int 0", "bool 0", "property", "integer property"}},
    };
    // The drivers are shared between cases. Each case ends with the switch at 0, so the second one
    // on the combined driver starts from a known value.
    for (const sCase &Case : CASES) {
        SCOPED_TRACE(Case.mDriver.metaObject()->className());
        Case.mDriver.setProperty(Case.mProperty, Case.mUser);
        EXPECT_EQ(Signals(), Case.mFromUser);
        // The second write repeats the value and must be silent, so the expected list holds the
        // signals of one write only.
        for (int i = 0; i < 2; ++i)
            Case.mDriver.WriteSwitch(0);
        EXPECT_EQ(Signals(), Case.mFromUnit);
    }
}

TEST_F(cDriversTest, ASecondNetObjectIsRefused)
{
    cQtBooleanSwitchDriver Driver;
    Note(Driver, &cQtBooleanSwitchDriver::netObjectNameChanged, "name");
    // An empty name is no change and gives no signal. Of the four calls only the first "First" and
    // the last "Second" take effect, hence two signals at the end.
    Driver.setNetObjectName("");
    EXPECT_EQ(Driver.netObjectName(), "");
    Driver.setNetObjectName("First");
    ExpectErrorTrace("Driver already has a net object");
    Driver.setNetObjectName("Second");
    EXPECT_EQ(Driver.netObjectName(), "First");
    // Destroying the driver gives up its net object, after which another name is accepted.
    Driver.DestroyDriver();
    Driver.setNetObjectName("Second");
    EXPECT_EQ(Driver.netObjectName(), "Second");
    EXPECT_THAT(Signals(), ElementsAre("name", "name"));
}

// With the flag set, 0 is a value of its own below the range, meaning off: the lowest position
// gives 0 and not 0x4400. Without it, as for TRIM, the lowest position is the bottom of the range,
// 0x6800.
constexpr sControllerRange LEVEL = {0x4400, 0x8A00, true};
constexpr sControllerRange TRIM = {0x6800, 0x9800, false};

TEST_F(cDriversTest, ContinuousValuesKeepToTheirRange)
{
    struct sCase {
        sControllerRange mRange;
        const char *mProperty;
        double mSet;
        int mNetworkValue;
        float mValue;
    };
    // The middle of LEVEL is (0x4400 + 0x8A00) / 2 = 0x6700, that of TRIM 0x8000. 70000 does not
    // fit into 16 bits and must end at the top; cut to 16 bits it would be 4464 and end at the
    // bottom.
    const sCase CASES[] = {
        {LEVEL, "value", 0, 0, 0},
        {LEVEL, "value", 0.5, 0x6700, 0.5},
        {LEVEL, "value", 2, 0x8A00, 1},
        {LEVEL, "value", std::nan(""), 0x6700, 0.5},
        {LEVEL, "networkValue", 0x4400, 0, 0},
        {LEVEL, "networkValue", 0, 0, 0},
        {TRIM, "networkValue", 0, 0x6800, 0},
        {TRIM, "networkValue", 70000, 0x9800, 1},
        {TRIM, "value", 0.5, 0x8000, 0.5},
    };
    for (const sCase &Case : CASES) {
        SCOPED_TRACE(testing::Message() << Case.mProperty << " " << Case.mSet);
        cQtSignalSlotContinuousControllerDriver Driver("", Case.mRange);
        // Starting from the middle shows that NaN leaves the driver as it was, since 0x6700 and
        // 0.5 are expected again.
        Driver.SetValue(0.5F);
        Driver.setProperty(Case.mProperty, Case.mSet);
        EXPECT_EQ(Driver.GetNetworkValue(), Case.mNetworkValue);
        EXPECT_EQ(Driver.GetValue(), Case.mValue);
    }
}

TEST_F(cDriversTest, ContinuousValuesFollowTheUnitAndSetIt)
{
    cUnitParameter<UWORD> Unit("Unit");
    cQtSignalSlotContinuousControllerDriver Driver("Driver", {17664, 35328});
    Note(Driver, qOverload<int>(&cQtSignalSlotContinuousControllerDriver::ValueChanged), "value");
    Note(Driver, &cQtSignalSlotContinuousControllerDriver::rangeChanged, "range");
    Driver.Link("Unit", VALUE);
    Tick();
    // The range may come after the value.
    EXPECT_THAT(Signals(), ElementsAre("value 7"));
    // 7 lies below 17664 and reads as 0, yet the driver keeps the 7 itself. When the range 0 to 28
    // arrives, the same 7 gives 7 / 28 = 0.25, without another value signal.
    EXPECT_EQ(Driver.GetValue(), 0);
    cQtSignalSlotContinuousControllerDriver RangeSource("Range", {0, 28});
    Driver.LinkRange("Range", RANGE);
    Deliver();
    EXPECT_THAT(Signals(), ElementsAre("range"));
    EXPECT_EQ(Driver.GetValue(), 0.25);

    Driver.SetNetworkValue(8);
    Driver.SetNetworkValue(9);
    Tick(2);
    // One message for two edits, and the word arrives as two bytes with the high one first: 9 is
    // 0, 9.
    EXPECT_THAT(Unit.Received(VALUE), ElementsAre(ElementsAre(0, 9)));
}

TEST_F(cDriversTest, ALevelThatIsOffStaysOffWhenItsRangeComes)
{
    cQtSignalSlotContinuousControllerDriver Driver("Driver", LEVEL);
    // Off is stored as 0, which is below the bottom of 0x4400. Fitting it into the arriving range
    // like any other value would raise it to the bottom and turn the level on.
    Driver.SetValue(0);
    cQtSignalSlotContinuousControllerDriver RangeSource("Range", LEVEL);
    Tick();
    Driver.LinkRange("Range", RANGE);
    Deliver();
    EXPECT_EQ(Driver.GetNetworkValue(), 0);
}

TEST_F(cDriversTest, EditsThatCrossEndWithTheValueOfTheUnit)
{
    cUnitParameter<UWORD> Unit("Unit");
    cQtSignalSlotContinuousControllerDriver Here("Here");
    cQtSignalSlotContinuousControllerDriver There("There");
    for (auto *Driver : {&Here, &There})
        Driver->Link("Unit", VALUE);
    Tick();

    // Forgets the subscriptions made by linking, so that the counts below hold only those that
    // follow an edit.
    Unit.mMessages.clear();
    // Both edit before either hears of the other. Each then subscribes again, two requests in all,
    // and the unit's answer replaces whatever the drivers believed.
    Here.SetNetworkValue(100);
    There.SetNetworkValue(200);
    Tick();
    EXPECT_EQ(Here.GetNetworkValue(), Unit.mValue);
    EXPECT_EQ(There.GetNetworkValue(), Unit.mValue);
    EXPECT_EQ(Unit.Received(M_OBJECT_ADD_TO_INFORM_LIST).size(), 2);

    // Who only follows asks for nothing.
    Here.SetNetworkValue(300);
    Tick();
    EXPECT_EQ(There.GetNetworkValue(), 300);
    // The count goes on from the 2 above: one more for the edit of 300, and none from waiting long
    // afterwards.
    Tick(60);
    EXPECT_EQ(Unit.Received(M_OBJECT_ADD_TO_INFORM_LIST).size(), 3);
}

TEST_F(cDriversTest, MetersShowTheirLevel)
{
    cQtSignalSlotMeterDriver Meter("Meter");
    Note(Meter, &cQtSignalSlotMeterDriver::valueChanged, "changed");
    Meter.Link("Source", VALUE);
    Deliver();
    std::vector<float> Values;
    // The scale runs from -12288 to 0, so -6144 is the middle, and levels outside it stay at 0 or
    // 1. Of five levels only two alter the shown value, hence two signals.
    for (SWORD Level : {-32767, -12288, -6144, 0, 14}) {
        mSource.InformEverybody(VALUE, Level, Level);
        Deliver();
        Values.push_back(Meter.GetValue());
    }
    EXPECT_THAT(Values, ElementsAre(0, 0, 0.5, 1, 1));
    EXPECT_THAT(Signals(), ElementsAre("changed", "changed"));

    // A gain reduction falls by itself.
    cQtSignalSlotMeterDriver Reduction("Reduction", cQtSignalSlotMeterDriver::GAIN_REDUCTION_BOTTOM, eMeterBallistics);
    Reduction.Link("Source", VALUE + 1);
    Deliver();
    for (SWORD Level : {0, -6400}) {
        mSource.InformEverybody(VALUE + 1, Level, false);
        Deliver();
    }
    // After 0 the drop to -6400 is not shown at once: the meter has come down by 768 on a scale of
    // 6400, to 0.88.
    EXPECT_FLOAT_EQ(Reduction.GetValue(), 1 - 768 / 6400.0F);

    // Without any message it shows level 0, which lies 3072 above the bottom on a scale of 4096 in
    // height: 0.75.
    const cQtSignalSlotMeterDriver Tall({}, -3072, eNoBallistics, nullptr, {.mTop = 1024, .mStartsAtZero = true});
    EXPECT_EQ(Tall.GetValue(), 0.75F);
}

TEST_F(cDriversTest, SwitchesAreReadAsOftenAsTheyAsk)
{
    cQtIntegerSwitchDriver Often("Often", nullptr, {.mReadsPerSignal = 2});
    cQtIntegerSwitchDriver Never("Never", nullptr, {.mReadsPerSignal = 2, .mScan = false});
    Note(Often, &cQtSwitchDriver::SwitchRead, "often");
    Note(Never, &cQtSwitchDriver::SwitchRead, "never");
    // With a signal for every second read, five ticks give two signals and leave one read over.
    // With mScan off there are none.
    Tick(5);
    EXPECT_THAT(Signals(), ElementsAre("often 0", "often 0"));
}

TEST_F(cDriversTest, AdaptersEditWhatAnotherObjectHas)
{
    // Holds no value itself but reads and writes Owner. Its setter gives no signal, so the
    // expected "changed" comes from the base class when the property is set.
    struct cAdapter : cAdaptingCCDriver {
        explicit cAdapter(int &Owner) : cAdaptingCCDriver(0, 100, true, nullptr), mOwner(Owner) { }
        int networkValue() const override { return mOwner; }
        void setNetworkValue(int Value) override { mOwner = Value; }
        int &mOwner;
    };
    int Owner = 5;
    cAdapter Adapter(Owner);
    Note(Adapter, &cAdaptingCCDriver::networkValueChanged, "changed");
    EXPECT_EQ(Adapter.property("networkValue"), 5);
    Adapter.setProperty("valueUWORD", 6);
    EXPECT_EQ(Owner, 6);
    EXPECT_THAT(Signals(), ElementsAre("changed"));
}

TEST_F(cDriversTest, PagesFollowValuesThatComeOnTheSyscallThread)
{
    // The page's import of ZuDrivers needs these types, so they are registered before the
    // component is created.
    RegisterUiTypes();
    QQmlEngine Engine;
    QQmlComponent Component(&Engine);
    Component.setData(R"(import QtQml 2.15
        import ZuDrivers 1.0
        QtObject {
            property var mute: QtBooleanSwitchDriver { netObjectName: "Mute" }
            property var mode: QtIntegerSwitchDriver { netObjectName: "Mode" }
            property var bypass: QtSignalSlotSwitchDriver { netObjectName: "Bypass" }
            property var fader: QtSignalSlotContinuousControllerDriver { netObjectName: "Fader" }
            property var meter: QtSignalSlotMeterDriver { netObjectName: "Meter" }
            property var format: ZuCCFormat { zuCCType: ZuCCFormat.RAW_HEX }
            property string text: [mute.value, mode.integerValue, bypass.value, format.interpretValue(fader.networkValue),
                                   fader.max, meter.value].join(" ")
            Component.onCompleted: fader.setRange(0, 1000, false)
        })",
                      {});
    const std::unique_ptr<QObject> Page(Component.create());
    ASSERT_TRUE(Page) << Component.errorString().toStdString();
    EXPECT_EQ(Page->property("text").toString(), "false 0 false 0x0000 1000 0");

    for (const char *Driver : {"Mute", "Mode", "Bypass", "Fader"})
        Link({.mSourceParam = VALUE, .mDestParam = VALUE, .mSourcePath = "Source", .mDestinationPath = Driver});
    Link({.mSourceParam = VALUE, .mDestParam = VALUE + 1, .mSourcePath = "Source", .mDestinationPath = "Meter"});
    // The thread is joined before the page is read, so the unchanged text shows that the new
    // values wait for the page's own event loop and do not just come late.
    std::thread([this] {
        mSource.InformEverybody(VALUE, UWORD(0x0102), UWORD(0));
        Deliver();
    }).join();
    EXPECT_EQ(Page->property("text").toString(), "false 0 false 0x0000 1000 0");
    QCoreApplication::processEvents();
    // The switches take the first byte of 0x0102, which is 1, and the fader the whole word. For
    // the meter 258 is above the top of its scale, so it shows 1.
    EXPECT_EQ(Page->property("text").toString(), "true 1 true 0x0102 1000 1");
}

} // namespace
