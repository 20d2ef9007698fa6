/*
 * Drives the channel backends for zones, inputs and control groups against a running unit, and
 * checks what they show and what reaches the shared configuration. Pairs come first: two zones
 * become one strip, share their settings and are separated again. The other tests cover crossovers
 * set while another program changes the configuration, the summary of an input's groups, and the
 * channels that pickers offer. Changes travel through the event loop, so the helpers call Run()
 * after making them.
 */
#include "RunningUnitTest.h"

#include "app/channels/ChannelBackends.h"
#include "app/context/PickerKit.h"

namespace {

class cZonesAndGroupsTest : public cRunningUnitTest {
protected:
    cZonesAndGroupsTest()
    {
        Start();
        mChannels.emplace(Context());
        Run();
    }

    cInputChannelBackend &Input(int Number) { return *mChannels->mInputs.itemAt(Number); }
    cZoneChannelBackend &Zone(int Number) { return *mChannels->mZones.itemAt(Number); }
    cGroupBackend &Group(int Number) { return *mChannels->mGroups.itemAt(Number); }

    void SetZones(int Zones, const QList<bool> &Pairs)
    {
        Context().mConfiguration.SetZonesConfig(Zones, Pairs, {});
        Run();
    }

    void Split(int Number, int Ways)
    {
        Zone(Number).setXOversConfig(Ways);
        Run();
        Run();
    }

    /// The items of a picker, which goes: a gap is "-", a selected one ends in "*".
    static QStringList Items(QObject *Picker)
    {
        // Takes the picker over and deletes it on return, so callers pass one that nobody else
        // keeps.
        const std::unique_ptr<QObject> Owned(Picker);
        QStringList Texts;
        for (const auto *Item : Picker->findChildren<cGridSelectionBackendItem *>())
            Texts.append(Item->Get().mVisible ? Item->Get().mText + (Item->Get().mSelected ? "*" : "") : "-");
        return Texts;
    }

    std::optional<sChannelBackends> mChannels;
};

TEST_F(cZonesAndGroupsTest, APairOfZonesIsOneStripAndItsHalvesKeepWhatItHad)
{
    EXPECT_TRUE(Zone(15).channelConnectionCompleted());
    SetZones(4, {true});
    // Four zones with the first two paired make three strips: zone 2 is the right half and is left
    // out.
    EXPECT_EQ(mChannels->mZones.WithoutRightHalves(), (QList<QObject *>{&Zone(0), &Zone(2), &Zone(3)}));
    Zone(0).setName("Hall");
    EXPECT_EQ(Zone(1).numberedName(), "1/2: Hall");
    EXPECT_EQ(Zone(0).stereoRHSBackend(), &Zone(1));
    EXPECT_EQ(Zone(2).rhsMeterDriver(), nullptr);

    Zone(0).faderDriver->setNetworkValue(0x7A00);
    Group(31).gridItemsChanged(1, {0}, {true});
    Run();
    // Ends the pair. Zone 2 must carry on with the fader and the group that were set through zone
    // 1, or its level would jump.
    SetZones(2, {});
    EXPECT_EQ(Zone(1).faderDriver->networkValue(), 0x7A00);
    EXPECT_TRUE(Group(31).ZoneIsMember(1));

    SetZones(2, {true});
    Split(0, 3);
    EXPECT_EQ(Zone(1).numberOfXOvers(), 3);
    // Two zones and three ways for each half take 2 + 2 * 3 = 8 of 16 mixes.
    EXPECT_EQ(Context().mConfiguration.NumberOfSpareChannels(), 8);
}

TEST_F(cZonesAndGroupsTest, ANewCrossoverLeavesWhatOthersHaveSetUpWhileTheUnitWasSilent)
{
    const auto SetZonesElsewhere = [&](int Zones, const QList<int> &Ways) {
        Context().mConfiguration.SetZonesConfig(Zones, {}, Ways);
        // The news waits for the event loop.
        Tick(10);
    };
    SetZones(8, {});
    mConnectedUnit.mIsSilent = true;
    SetZonesElsewhere(10, {0, 2});
    // The new crossover goes into the list as the others have left it, so their ten zones and the
    // two ways of zone 2 stay.
    Split(0, 3);
    EXPECT_EQ(Context().mConfiguration.Get().GetNumberOfZones(), 10);
    EXPECT_EQ(Context().mConfiguration.GetZonesXOverConfig().mid(0, 3), QList<int>({3, 2, 0}));

    // Zone 1 now has four ways, while the user still sees three. The change to two was meant for
    // that older state and is given up.
    SetZonesElsewhere(10, {4, 2});
    Split(0, 2);
    EXPECT_EQ(Zone(0).numberOfXOvers(), 4) << "The user was told of another crossover";
}

TEST_F(cZonesAndGroupsTest, MembersSayWhatTheirGroupsDo)
{
    int Changes = 0;
    QObject::connect(&Input(1), &cPairedChannel::groupGainSummaryChanged, [&] { ++Changes; });
    Group(0).setName("Choir");
    EXPECT_EQ(Input(1).groupGainSummary(), "");
    Group(0).gridItemsChanged(0, {1}, {true});
    Group(0).faderDriver->setNetworkValue(0x8180);
    Input(1).faderDriver->setNetworkValue(0x7F00);
    Run();
    // Joining the group and moving its fader change the summary. The input's own fader is not part
    // of it.
    EXPECT_EQ(Changes, 2);
    EXPECT_EQ(Input(1).groupGainSummary(), "Control Groups Assigned:\n\nChoir: +1.5 dB");
    // With 256 steps to a dB, -1 dB (0x7F00) and the group's +1.5 dB (0x8180) add up to +0.5 dB,
    // 0x8080.
    EXPECT_EQ(Input(1).totalGainDriver->networkValue(), 0x8080);
    EXPECT_EQ(Group(0).assignedInputs(), QStringList{"2: Input 2"});

    for (int Number = 1; Number < 7; ++Number) {
        Group(Number).setName(QString(QChar('A' + Number)));
        Group(Number).gridItemsChanged(0, {1}, {true});
    }
    Group(1).faderDriver->setValue(0);
    Group(2).faderDriver->setNetworkValue(0x7D00);
    Group(3).faderDriver->setNetworkValue(0x8000);
    Group(6).muteSwitchDriver->setValue(true);
    // The muted group comes first, the others in their order. Five of the seven are named, so E
    // and F are the "2 others".
    EXPECT_EQ(Input(1).groupGainSummary(), "Control Groups Assigned:\n\nG: MUTED\nChoir: +1.5 dB\nB: -Inf dB\n"
                                           "C: -3.0 dB\nD: 0.0 dB\n(+2 others...)");
}

TEST_F(cZonesAndGroupsTest, PickersOfferTheChannelsThatExist)
{
    SetZones(3, {true, true});
    // Index 1 is a right half and 99 does not exist, so both are passed over. Zone 3 joins: its
    // pair would need a zone 4, so it is mono.
    Group(2).gridItemsChanged(1, {1, 2, 99}, {true, true, true});
    EXPECT_EQ(Items(Group(2).createZoneAssignGrid()), QStringList({"1/2: Zone 1", "-", "3: Zone 3*"}));
    EXPECT_FALSE(Group(2).ZoneIsMember(1));

    auto *Picker = NewPicker({});
    AddChannelPage(*Picker, Context().mChannels.mZones, {.mBothHalves = true});
    EXPECT_EQ(Items(Picker), QStringList({"1/2: Zone 1 Left", "1/2: Zone 1 Right", "3: Zone 3"}));

    // A number outside the 16 inputs gives a channel that does not exist, so callers may ask
    // without checking the range first.
    for (const int Number : {-1, 16, 255}) {
        EXPECT_FALSE(Context().mChannels.mInputs[Number].Exists());
        EXPECT_EQ(Context().mChannels.mInputs[Number].NumberedName(), "");
    }
}

} // namespace
