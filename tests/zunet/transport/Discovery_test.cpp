/*
 * Tests both sides of finding units in the network. Announcements go straight into the finders
 * through AnnouncementReceived, and time passes by calls of TimerFired, so those tests need
 * neither sockets nor waiting. The finder's signals are kept as text and compared in order. The
 * cFindMe tests do use real UDP sockets on the loopback addresses and hold a cPortsLock meanwhile,
 * because the request port is a fixed one.
 */
#include "Peer.h"

#include "zunet/transport/ClientConnectionThread.h"
#include "zunet/transport/FindMe.h"
#include "zunet/transport/MultiUnitFinder.h"
#include "zunet/transport/UnitFinder.h"

#include <QNetworkDatagram>

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const QHostAddress SOMEWHERE("10.0.0.1");

class cMultiUnitFinderTest : public testing::Test {
protected:
    cMultiUnitFinderTest()
    {
        mFinder.StartFindingUnits("Varrow Find", false);
        // Makes one slot for each signal, which writes the word, the name and the details into the
        // common list. That way the order between found and lost is checked as well.
        const auto Note = [this](const char *What) {
            return [this, What](const sUnit &Unit) {
                mSignals.push_back(What + Unit.mUnitName.toStdString() + "," + Unit.mDetails.toStdString());
            };
        };
        QObject::connect(&mFinder, &cMultiUnitFinder::UnitFound, Note("found "));
        QObject::connect(&mFinder, &cMultiUnitFinder::UnitLost, Note("lost "));
    }

    /// Fields are separated by a bar.
    void Announce(const char *Fields, const QHostAddress &Sender = SOMEWHERE)
    {
        // The real separator is NUL, which would end the C string early; so it is put in only
        // after the QByteArray has been made.
        mFinder.AnnouncementReceived(QByteArray(Fields).replace('|', '\0'), Sender);
    }

    void Tick(int Count)
    {
        for (int i = 0; i < Count; ++i)
            mFinder.TimerFired();
    }

    cMultiUnitFinder mFinder;
    std::vector<std::string> mSignals;
};

TEST_F(cMultiUnitFinderTest, OnlyWholeAnnouncementsOfWantedUnitsCount)
{
    // In turn: nothing at all, no fields, empty details without their closing bar, a wrong first
    // field, another find name and the wrong case. Details with content, as V1 below, count even
    // without a closing bar.
    for (const char *Dropped : {"", "ZU_UFV2", "ZU_UFV2|Varrow Find|Foyer|", "ZU_UFV2x|Varrow Find|Foyer||",
                                "ZU_UFV2|Remo 1 Find|Foyer||", "ZU_UFV2|varrow find|Foyer||"})
        Announce(Dropped);
    EXPECT_THAT(mSignals, IsEmpty());
    Announce("ZU_UFV2|Varrow Find|Foyer|V1");
    // The sender is the same address written as IPv6, so this is the known unit again. Its changed
    // details give no second signal.
    Announce("ZU_UFV2|Varrow Find|Foyer|V2|", QHostAddress("::ffff:" + SOMEWHERE.toString()));
    Announce("ZU_UFV2|Varrow Find|||more");
    // The same name at another address is a unit of its own, but the lookup by name below still
    // gives the first address.
    Announce("ZU_UFV2|Varrow Find|Foyer|V1|", QHostAddress("10.0.0.2"));
    EXPECT_THAT(mSignals, ElementsAre("found Foyer,V1", "found ,", "found Foyer,V1"));
    EXPECT_EQ(mFinder.GetHostAddressByUnitName("Varrow Find", "Foyer"), SOMEWHERE);
    EXPECT_TRUE(mFinder.GetHostAddressByUnitName("Varrow Find", "Bar").isNull());
}

TEST_F(cMultiUnitFinderTest, AUnitIsLostOnTheFifthTickOfSilence)
{
    Announce("ZU_UFV2|Varrow Find|Foyer||");
    Announce("ZU_UFV2|Varrow Find|Bar||");
    Tick(4);
    // Bar's silence starts anew after four ticks, so the next tick is the fifth for Foyer but only
    // the first for Bar.
    Announce("ZU_UFV2|Varrow Find|Bar||");
    mSignals.clear();
    Tick(1);
    EXPECT_THAT(mSignals, ElementsAre("lost Foyer,"));
    EXPECT_EQ(mFinder.GetFoundUnits().size(), 1);
    // Stopping reports the units that are left as lost, and a later announcement adds nothing.
    mFinder.StopFindingAllUnits();
    EXPECT_THAT(mSignals, ElementsAre("lost Foyer,", "lost Bar,"));
    Announce("ZU_UFV2|Varrow Find|Bar||");
    EXPECT_THAT(mFinder.GetFoundUnits(), IsEmpty());
}

TEST_F(cMultiUnitFinderTest, MoreThan256UnitsAreNotWatched)
{
    for (quint32 i = 0; i < 257; ++i)
        Announce(("ZU_UFV2|Varrow Find|" + std::to_string(i) + "||").c_str(), QHostAddress(0x0A000000 + i));
    EXPECT_EQ(mFinder.GetFoundUnits().size(), 256);
    Tick(5);
    EXPECT_THAT(mFinder.GetFoundUnits(), IsEmpty());
}

TEST_F(cMultiUnitFinderTest, OneAddressWithAnyNumberOfNamesLeavesRoomForTheOthers)
{
    for (int i = 0; i < 5000; ++i)
        Announce(("ZU_UFV2|Varrow Find|" + std::to_string(i) + "||").c_str());
    // One address gets 8 places at most, whatever number of names it sends, so it can't use up the
    // 256.
    EXPECT_EQ(mFinder.GetFoundUnits().size(), 8);
    Announce("ZU_UFV2|Varrow Find|Foyer||", QHostAddress("10.0.0.2"));
    EXPECT_EQ(mFinder.GetHostAddressByUnitName("Varrow Find", "Foyer"), QHostAddress("10.0.0.2"));
}

TEST_F(cMultiUnitFinderTest, ANameIsSharedUntilOneOfThemHasAnother)
{
    // One round: the first address announces the given name, the second one Bar, and one tick
    // passes.
    const auto Second = [this](const char *OfFirst) {
        Announce(("ZU_UFV2|Varrow Find|" + std::string(OfFirst) + "||").c_str());
        Announce("ZU_UFV2|Varrow Find|Bar||", QHostAddress("10.0.0.2"));
        Tick(1);
    };
    const auto Places = [this] { return mFinder.GetAddressesOf("Varrow Find", "Bar").size(); };
    Second("Foyer");
    for (int i = 0; i < 2; ++i)
        Second("Bar");
    // With the tick of the last round this makes six silent ticks, enough to lose both units, and
    // still both addresses count for the name.
    Tick(5);
    EXPECT_EQ(Places(), 2);
    Second("Bar");
    // It is still known by the name that it gets back.
    for (int i = 0; i < 6; ++i)
        Second("Foyer");
    EXPECT_EQ(Places(), 1);
    Announce("ZU_UFV2|Varrow Find|Bar||", QHostAddress("10.0.0.3"));
    Tick(4);
    EXPECT_EQ(Places(), 1) << "it has moved";
}

TEST(cApplicationUnitFinderTest, AUnitAndAControllerMayHaveTheSameName)
{
    // The second argument asks for a controller (true) or a unit (false); left empty, it takes
    // either.
    const auto Resolve = cClientConnectionThreadWorker::ResolveHostName;
    const QHostAddress Unit("10.0.0.1"), Controller("10.0.0.2");
    for (const bool IsOfUnit : {false, true}) {
        for (const bool ControllerIsFirst : {false, true}) {
            cApplicationUnitFinder Finder(IsOfUnit);
            const auto Announce = [&](bool IsController) {
                QByteArray Datagram = IsController ? "ZU_UFV2|Remo 6 Find|Bar||" : "ZU_UFV2|Varrow Find|Bar||";
                Finder.AnnouncementReceived(Datagram.replace('|', '\0'), IsController ? Controller : Unit);
            };
            Announce(ControllerIsFirst);
            EXPECT_EQ(Resolve("Bar", {}), ControllerIsFirst ? Controller : Unit);
            // Only one of the two has been announced so far, and asking for the other kind must
            // not give it as a substitute.
            EXPECT_TRUE(Resolve("Bar", !ControllerIsFirst).isNull());
            Announce(!ControllerIsFirst);
            // With both known and no kind given, the finder's own side decides: that of a unit
            // prefers the controller, the other one the unit.
            EXPECT_EQ(Resolve("Bar", {}), IsOfUnit ? Controller : Unit);
            EXPECT_EQ(Resolve("Bar", true), Controller);
            EXPECT_EQ(Resolve("Bar", false), Unit);
        }
    }
}

TEST(cFindMeTest, AnswersWhoAsksEverybodyForExactlyItsFindName)
{
    const cPortsLock Ports;
    const cFindMe Unit("Remo 1 Find", "Café", "", nullptr, true);
    QUdpSocket Asker;
    Asker.bind(QHostAddress(QHostAddress::LocalHost));
    // The one exact request goes last, so an answer to either of the others would be in before or
    // with the expected one. The 15 bytes of the first are the name, a NUL, V2 and the closing
    // NUL.
    for (const QByteArray &Request :
         {QByteArray("Remo 1 Find\0V2", 15), QByteArray("Remo 6 Find"), QByteArray("Remo 1 Find")})
        Asker.writeDatagram(Request, QHostAddress("127.255.255.255"), cUnitFinder::FIND_REQUEST_PORT);
    EXPECT_TRUE(WaitUntil([&] { return Asker.hasPendingDatagrams(); }));
    // The name is sent in Latin-1 with its NUL, so the last letter is one byte and the whole
    // answer has 5.
    EXPECT_EQ(Asker.receiveDatagram().data(), QByteArray("Caf\xE9", 5));
    EXPECT_FALSE(Asker.hasPendingDatagrams());
}

TEST(cFindMeTest, AFloodOfRequestsIsAnsweredAndLetsOthersHaveTheirTurn)
{
    constexpr int REQUESTS = 100;
    const cPortsLock Ports;
    const cFindMe Unit("Remo 1 Find", "Bar", "", nullptr, true);
    QUdpSocket Asker;
    Asker.bind(QHostAddress(QHostAddress::LocalHost));
    int Answers = 0;
    const auto Count = [&] {
        // Answers adds up over the calls, so both checks below count from the start.
        for (; Asker.hasPendingDatagrams(); ++Answers)
            Asker.receiveDatagram();
        return Answers;
    };
    for (int i = 0; i < REQUESTS; ++i)
        Asker.writeDatagram("Remo 1 Find", QHostAddress(QHostAddress::LocalHost), cUnitFinder::FIND_REQUEST_PORT);
    // A single pass of the event loop must leave some requests unanswered; otherwise a flood could
    // hold up everything else in this thread.
    QCoreApplication::processEvents();
    EXPECT_LT(Count(), REQUESTS);
    EXPECT_TRUE(WaitUntil([&] { return Count() == REQUESTS; }));
}

} // namespace
