/*
 * Tests what a preset carries besides the mixer's state: a custom MIDI and IP message, a track to
 * play, and recalls of other presets embedded in it. A value is written through mPresets or mForm,
 * Settle lets the unit take it, and a request then brings it back into the properties that are
 * compared. Other programs are played by changing a preset directly or by sending to the unit. The
 * backends count presets from 0, while Preset(), Add and Check count from 1, so scene 11 is
 * Preset(12).
 */
#include "ErrorTraces.h"
#include "FullDisk.h"
#include "Peer.h"
#include "PresetsTest.h"

#include "model/protocol/CustomIPSend.h"
#include "model/protocol/SceneMIDI.h"
#include "model/scenes/CustomIPMessageForPresets.h"

#include <QNetworkDatagram>
#include <QScopedValueRollback>
#include <QTcpServer>
#include <QTcpSocket>
#include <QUdpSocket>

using namespace testing;
using namespace nEmbeddedRecall;

namespace {

TEST_F(cPresetsTest, TheMessageOfOnePresetNeverShowsForAnother)
{
    mPresets->setCustomMIDIAndIPForScene(11, {}, "10.0.0.9", true, 4000, {1, 2, 255});
    std::vector<QVariantList> Shown;
    // Takes a picture of the four properties at the moment of each signal, so a value left over
    // from another preset would show up in the list.
    QObject::connect(&*mPresets, &cSceneManagerBackend::customMIDIAndIPReady, [&] {
        Shown.push_back({mPresets->property("customIPAddressForScene"), mPresets->property("customIPIsTCPForScene"),
                         mPresets->property("customIPPortForScene"),
                         mPresets->property("customIPMessageForScene").value<QList<int>>().size()});
    });
    mPresets->requestCustomMIDIAndIPForScene(11);
    Settle();
    // Three requests are made but two pictures expected: the repeated one for scene 11 must add
    // none, and the one for scene 12 must come with empty fields.
    mPresets->requestCustomMIDIAndIPForScene(11);
    Run();
    mPresets->requestCustomMIDIAndIPForScene(12);
    Settle();
    EXPECT_THAT(Shown, ElementsAre(QVariantList{"10.0.0.9", true, 4000, 3}, QVariantList{"", false, 0, 0}));
    EXPECT_TRUE(Preset(12).hasExternalControl());

    // Address, port and TCP are still given, but without a message they do not count as external
    // control.
    mPresets->setCustomMIDIAndIPForScene(11, {}, "10.0.0.9", true, 4000, {});
    Settle();
    EXPECT_FALSE(Preset(12).hasExternalControl());
    EXPECT_THAT(mDialogs, IsEmpty());
}

TEST_F(cPresetsTest, WhatWasLeftAsItWasShownStaysAsAnotherOneHasChangedIt)
{
    // Only the IP message differs from call to call. The MIDI string, the address and the track
    // are the same each time, which makes them "left as shown" in the second call.
    const auto Enter = [this](int Message) {
        mPresets->setCustomMIDIAndIPForScene(4, {1}, "10.0.0.9", true, 4000, {Message});
        mPresets->setPlaybackInfoForScene(4, 1, 0);
        Settle();
    };
    const auto Show = [this] {
        mPresets->requestCustomMIDIAndIPForScene(4);
        mPresets->requestPlaybackInfoForScene(4);
        Settle();
    };
    Enter(1);
    Show();
    Preset(5).AddObject({nSceneMIDI::OBJECT.mName, SceneMessage(nSceneMIDI::M_SET_STRING, nSceneMIDI::sString{{2}})},
                        "");
    Preset(5).AddObject({nPlayback::OBJECT.mName, SceneMessage(nPlayback::SCENE_TRACK.mId, nPlayback::sSceneTrack{2})},
                        "");
    sCustomIPMessageForPresets Moved;
    std::tie(Moved.mAddress, Moved.mPort, Moved.mLength) = std::tuple("10.0.0.30", 4000, 1);
    Preset(5).AddObject({nCustomIPSend::OBJECT.mName, SceneMessage(nCustomIPSend::M_SET_MESSAGE, Moved)}, "");
    Settle();
    // Differs from what was shown in the message alone, 3 instead of 1. So just that may be
    // written; sending the MIDI string, address or track along would undo the changes made above.
    Enter(3);
    Show();
    EXPECT_EQ(mPresets->property("customMIDIForScene").value<QList<int>>(), QList({2}));
    EXPECT_EQ(mPresets->property("customIPMessageForScene").value<QList<int>>(), QList({3}));
    EXPECT_EQ(mPresets->property("customIPAddressForScene"), "10.0.0.30");
    EXPECT_EQ(mPresets->playbackTrackForScene(), 2);
}

TEST_F(cPresetsTest, ARecallSendsThePresetsMessages)
{
    // An upper limit of two minutes for a slow machine. The waits return as soon as something
    // arrives.
    constexpr int PATIENCE_MS = 120000;
    QTcpServer Server;
    QUdpSocket Datagrams;
    // No port is named, so the system picks free ones. The presets below get them from
    // serverPort() and localPort(), which is why both sockets must be open first.
    ASSERT_TRUE(Server.listen(QHostAddress::LocalHost) && Datagrams.bind(QHostAddress(QHostAddress::LocalHost)));
    QByteArrayList MIDI;
    cUnitMirror Listener("Listener", "Scene Custom MIDI", 1);
    // The byte array is built with a length, which copies the bytes and keeps zeros among them.
    // The list thus does not depend on the buffer of the notice.
    Listener.Follow(
        UWORD(0x1000),
        [&](const cZuNetMessage &Bytes) {
            MIDI.append({reinterpret_cast<char *>(Bytes.mData.get()), Bytes.mLength});
        },
        cUnitMirror::eNotice);

    mPresets->setCustomMIDIAndIPForScene(0, {0xC5, 1}, "127.0.0.1", true, Server.serverPort(), {'t', 'c', 'p'});
    mPresets->setCustomMIDIAndIPForScene(1, {0xC5, 2}, "127.0.0.1", false, Datagrams.localPort(), {'u', 'd', 'p'});
    // Has to be announced before the call that causes it. The 50 values are refused, so the recall
    // of preset 3 adds nothing to the two MIDI strings expected below.
    ExpectErrorTrace("MIDI string too long (50)");
    mPresets->setCustomMIDIAndIPForScene(2, QVector<int>(50, 1).toList(), "", false, 0, {});
    // Storing a preset that already has messages must keep them: preset 1 is still expected to
    // send both of its own.
    Preset(1).store();
    // Asking for a message is reading and must not send it, hence the empty MIDI list before the
    // first recall.
    mPresets->requestCustomMIDIAndIPForScene(0);
    Settle();
    EXPECT_EQ(mPresets->property("customMIDIForScene").value<QList<int>>(), QList({0xC5, 1}));
    EXPECT_THAT(MIDI, IsEmpty());
    for (const int Number : {1, 2, 3})
        Preset(Number).recall();
    Settle();

    EXPECT_THAT(MIDI, ElementsAre("\xC5\x01", "\xC5\x02"));
    // The connection may have come in during Settle already, and waitForNewConnection would then
    // wait for a further one. So what is pending is looked at first, here and for the data below.
    ASSERT_TRUE(Server.hasPendingConnections() || Server.waitForNewConnection(PATIENCE_MS));
    // The socket belongs to the server as its child and goes with it, so nothing deletes it here.
    QTcpSocket &Stream = *Server.nextPendingConnection();
    ASSERT_TRUE(Stream.bytesAvailable() > 0 || Stream.waitForReadyRead(PATIENCE_MS));
    EXPECT_EQ(Stream.readAll(), "tcp");
    ASSERT_TRUE(Datagrams.hasPendingDatagrams() || Datagrams.waitForReadyRead(PATIENCE_MS));
    EXPECT_EQ(Datagrams.receiveDatagram().data(), "udp");
}

TEST_F(cPresetsTest, EachPresetKeepsItsOwnTrack)
{
    // Tracks 300 to 302 do not fit into one byte, so a number cut short on its way would be
    // noticed.
    for (const int Scene : {0, 1, 2})
        mPresets->setPlaybackInfoForScene(Scene, 300 + Scene, 1);
    // Track 0 takes the playback away again. Scene 2 had track 302 on channel 1 and must now
    // answer with 0 for both.
    mPresets->setPlaybackInfoForScene(2, 0, 0);
    for (const auto &[Scene, Track] : {std::pair(0, 300), {1, 301}, {2, 0}}) {
        mPresets->requestPlaybackInfoForScene(Scene);
        Settle();
        EXPECT_EQ(mPresets->playbackTrackForScene(), Track);
        EXPECT_EQ(mPresets->playbackChannelForScene(), Track == 0 ? 0 : 1);
        EXPECT_EQ(Preset(Scene + 1).hasTrackPlayback(), Track != 0);
    }
}

TEST_F(cPresetsTest, WhatAPresetIsGivenDuringARecallIsNotThatOfTheRecalledOne)
{
    // Scene 0 gets the value 1 everywhere and scene 1 will get 2, so a 1 at the end tells that
    // something of the recalled preset has slipped in.
    mPresets->setCustomMIDIAndIPForScene(0, {1}, "127.0.0.1", false, 9, {1});
    mPresets->setPlaybackInfoForScene(0, 1, 0);
    Settle();
    // The first edit repeats the IP message of scene 0 and differs in the MIDI string; the second
    // changes the IP message too, and the third sets the track.
    const std::function<void()> EDITS[] = {
        [this] { mPresets->setCustomMIDIAndIPForScene(1, {2}, "127.0.0.1", false, 9, {1}); },
        [this] { mPresets->setCustomMIDIAndIPForScene(1, {2}, "127.0.0.1", false, 9, {2}); },
        [this] { mPresets->setPlaybackInfoForScene(1, 2, 0); }};
    for (const auto &Edit : EDITS) {
        // There is no Settle between the recall and the edit, so the edit is made before the
        // backend has had the time to follow the recall.
        SendToUnit(SceneMessage(P_SCENE_RECALL, UWORD(0)));
        Edit();
        Settle();
    }
    mPresets->requestCustomMIDIAndIPForScene(1);
    mPresets->requestPlaybackInfoForScene(1);
    Settle();
    EXPECT_EQ(mPresets->property("customMIDIForScene").value<QList<int>>(), QList({2}));
    EXPECT_EQ(mPresets->property("customIPMessageForScene").value<QList<int>>(), QList({2}));
    EXPECT_EQ(mPresets->playbackTrackForScene(), 2);
}

class cEmbeddedRecallsTest : public cPresetsTest {
protected:
    // The unit's own name. A recall aimed at "Hall" therefore leads back to this unit, just as one
    // aimed at "This Zem" does.
    cEmbeddedRecallsTest() { mConnectedUnit.mName = "Hall"; }

    // The target travels through the scene number driver and not as an argument, so it has to be
    // set before storing. The host becomes an index, but the target is passed as it is: 500 is
    // listed as "Preset 500".
    void Add(int Host, int Target, const QString &Unit = "This Zem")
    {
        mForm.sceneNumberDriver()->SetNetworkValue(Target);
        mForm.storeEmbeddedRecall(Host - 1, Unit);
        Settle();
    }

    // Returns the status that loopsChecked reports, or -1 with a failed expectation if none comes.
    // Nothing is stored, so one check does not influence the next.
    int Check(int Host, int Target)
    {
        int Result = -1;
        // The connection ends with this object. Without it, the next check would also call this
        // lambda, whose Result is gone by then.
        QObject Context;
        QObject::connect(&mForm, &cEmbeddedRecallFormBackend::loopsChecked, &Context,
                         [&](int Status, const QString &MissingUnit) {
                             Result = Status;
                             mMissingUnit = MissingUnit;
                         });
        mForm.sceneNumberDriver()->SetNetworkValue(Target);
        mForm.checkForLoops(Host - 1, "This Zem");
        EXPECT_TRUE(WaitUntil([&] {
            Settle();
            return Result >= 0;
        }));
        return Result;
    }

    // Fetched once at construction, so a test built on this class must not replace mPresets: the
    // reference would stay with the former one.
    cEmbeddedRecallFormBackend &mForm = *mPresets->embeddedRecallBackend();
    QString mMissingUnit;
};

TEST_F(cEmbeddedRecallsTest, TheListIsWhatTheUnitHolds)
{
    mForm.setHostScene(0);
    // Set before the additions, because storing takes the delay from the control. It comes back as
    // the last digits of the text compared below.
    mForm.delayControlDriver()->SetNetworkValue(61440);
    Add(1, 2);
    Add(1, 500, "Café Müllergasse");
    ASSERT_EQ(mForm.embeddedRecalls()->count(), 2);
    EXPECT_EQ(mForm.embeddedRecalls()->itemAt(0)->mUnitName, "Local Unit");
    // The first row goes, so the one aimed at preset 500 must move up to index 0. Until the list
    // has been read anew, reading() is true and the rows are not to be relied on.
    mForm.deleteEmbeddedRecall(0, 0);
    EXPECT_TRUE(mForm.reading());
    Settle();
    ASSERT_EQ(mForm.embeddedRecalls()->count(), 1);
    const cEmbeddedRecallInfo &Left = *mForm.embeddedRecalls()->itemAt(0);
    EXPECT_EQ(Left.mUnitName + Left.mSceneName + QString::number(Left.mDelay), "Café MüllergassePreset 50061440");
    EXPECT_FALSE(mForm.reading());
    EXPECT_THAT(mDialogs, IsEmpty());
}

TEST_F(cEmbeddedRecallsTest, AFailedRemovalIsSaidEvenAfterClosing)
{
    mForm.setHostScene(0);
    Add(1, 2);
    Add(1, 3);
    ExpectErrorTrace("Could not write file");
    // Comes after both additions, which still have to be written, and lasts until the end of the
    // test, so the removal meets the full disk.
    const cFullDisk Full(100);
    mForm.deleteEmbeddedRecall(0, 1);
    // Closed before the unit could answer. The message must come all the same, and still name the
    // preset.
    mForm.close();
    Settle();
    ASSERT_EQ(mDialogs.size(), 1);
    EXPECT_THAT(mDialogs[0].toStdString(), StartsWith("The embedded recall could not be removed from preset 1."));
}

TEST_F(cEmbeddedRecallsTest, AListThatCantBeReadIsNotShownAsEmpty)
{
    Add(1, 2);
    // With no time allowed, the reading is given up. The limit is shared by all readers, so the
    // former value is put back when the test ends.
    const QScopedValueRollback Limit(cEmbeddedRecallReader::mLimit, std::chrono::milliseconds(0));
    bool IsOpen = true;
    QObject::connect(&mForm, &cEmbeddedRecallFormBackend::fetchFailed, [&] {
        mForm.close();
        IsOpen = false;
    });
    mForm.setHostScene(0);
    EXPECT_TRUE(WaitUntil([&] { return !IsOpen; }));
    EXPECT_THAT(mDialogs, ElementsAre("The embedded recalls of preset 1 could not be read."));
}

/// Another unit is looked for on the port where other tests take connections.
class cOtherUnitTest : cPortsLock, public cEmbeddedRecallsTest { };

TEST_F(cOtherUnitTest, StaysChosenWhenItIsNoLongerSeen)
{
    cApplicationUnitFinder Finder;
    Finder.UnitSeen({QHostAddress::LocalHost, "Foyer", "Varrow Find", ""});
    mForm.initialise();
    mForm.newUnitSelected(int(mForm.unitNames().indexOf("Foyer")));
    // Lets the finder's timer fire until the unit has dropped out of its list, without real
    // waiting.
    while (!Finder.GetFoundUnits().isEmpty())
        Finder.TimerFired();
    mForm.initialise();
    EXPECT_EQ(mForm.unitNames()[mForm.currentIndex()], "Foyer");
    // The choice lasts as long as the form is open. Once closed and opened again, the form offers
    // just what the finder sees, which is nothing now.
    mForm.close();
    mForm.initialise();
    EXPECT_FALSE(mForm.unitNames().contains("Foyer"));
}

TEST_F(cOtherUnitTest, IsToldByItsAddressWhenItIsCalledLikeThisOne)
{
    cApplicationUnitFinder Finder;
    Finder.UnitSeen({QHostAddress("10.0.0.20"), "This Zem", "Varrow Find", ""});
    mForm.initialise();
    mForm.setHostScene(0);
    Add(1, 2);
    // A namesake is offered with its address in brackets. The address alone is kept as the unit's
    // name, while the plain "This Zem" stands for the local unit.
    Add(1, 3, "This Zem (10.0.0.20)");
    ASSERT_EQ(mForm.embeddedRecalls()->count(), 2);
    EXPECT_EQ(mForm.embeddedRecalls()->itemAt(0)->mUnitName, "Local Unit");
    EXPECT_EQ(mForm.embeddedRecalls()->itemAt(1)->mUnitName, "10.0.0.20");
}

TEST_F(cEmbeddedRecallsTest, LoopsAreFound)
{
    // Builds 2 to 3, 3 to 1 by the unit's name, 4 and 5 in a circle, and 6 to a unit that nobody
    // finds. Preset 1 holds nothing itself.
    Add(2, 3);
    Add(3, 1, "Hall");
    Add(4, 5);
    Add(5, 4);
    Add(6, 1, "Nowhere");
    EXPECT_EQ(Check(1, 1), LS_LOOP_DETECTED);
    EXPECT_EQ(Check(1, 2), LS_LOOP_DETECTED) << "by the unit's name";
    // The way goes 7, 2, 3, 1 and ends there. From host 1 the same way was a loop, as it came back
    // to its start.
    EXPECT_EQ(Check(7, 2), LS_NO_LOOP);
    EXPECT_EQ(Check(1, 4), LS_NO_LOOP) << "a circle that does not lead back ends the search";
    EXPECT_EQ(Check(1, 6), LS_WARNING);
    EXPECT_EQ(mMissingUnit, "Nowhere");
}

} // namespace
