/*
 * Checks patching from the user's side: a test opens a picker of a channel, changes or chooses
 * items by page and index, and compares the patch that reaches the unit with the labels, warnings
 * and signals of the channels. A second program, mOther or a mirror of the unit's object, changes
 * the same settings to show that open pickers and lists follow it and do not undo its work. The
 * later tests use a zone's list of sources, where the setting lives in the unit and the backends
 * can be made anew from it. Indices count from 0, the texts from 1.
 */
#include "PatchingTest.h"

#include "Peer.h"

#include "model/protocol/MIDI.h"
#include "unit/midi/MIDITargets.h"

namespace {

TEST_F(cPatchingTest, AZoneSaysWhereItComesOutAndWarnsBeforeItTakesAnothersOutput)
{
    int Changes = 0;
    QObject::connect(&Zone(2), &cZoneChannelBackend::outputChangedSignal, [&] { ++Changes; });
    EXPECT_EQ(Zone(2).zoneOutputTargets(), QStringList{"Unassigned"});
    // Page 4 holds the local outputs. Change() returns the question that the user would be asked,
    // here none because both outputs are free, and then makes the change.
    EXPECT_EQ(sPicker(Zone(2).createZoneOutputRoutingGridSelection(0)).Change(4, {0, 1}, true), "");
    EXPECT_EQ(InUnit(eLocalOutput, 1), (sAudioSource{eZone, 2}));
    EXPECT_EQ(Zone(2).stripOutputs(), QStringList{"Local Output 1..."});
    EXPECT_EQ(Zone(2).zoneOutputTargets(), QStringList{"Local Output 1, Local Output 2"});
    // Two outputs have no single polarity to switch, so there is no driver. Zone 4 gets one below,
    // where it has one output.
    EXPECT_EQ(Zone(2).zoneOutputPolarityDrivers(), QList<QObject *>{nullptr});
    EXPECT_EQ(Zone(2).missingZoneOutputs(), QStringList{""});

    sPicker Picker(Zone(3).createZoneOutputRoutingGridSelection(0));
    EXPECT_EQ(Picker["title"], "Outputs for Zone 4\n(*: currently assigned elsewhere)");
    EXPECT_EQ(Picker.Item(4, 1).mText, "2*");
    Changes = 0;
    EXPECT_EQ(Picker.Change(4, {1}, true), "\nWARNING!\n\nThis will remove existing assignments!\n"
                                           "\nLocal Output 2 currently assigned to Zone 3\n\n\nApply changes anyway?");
    // Zone 3 hears that it has lost an output, although the change was made in the picker of zone
    // 4.
    EXPECT_EQ(Changes, 1);
    EXPECT_EQ(Zone(2).stripOutputs(), QStringList{"Local Output 1"});
    EXPECT_EQ(Zone(3).zoneOutputPolarityDrivers()[0], Context().mOutputPolarity.OutputPolarityDriver(4, 1));

    // Five outputs are unavailable: the text names three and counts the other 2. They are assigned
    // all the same, which makes 6 with Local Output 2.
    EXPECT_EQ(Picker.Change(7, {0, 1, 2, 3, 4}, true),
              "\nWARNING!\n\nChannels unavailable:\n\nI/O Port Output 1\nI/O Port Output 2\nI/O Port Output 3\n"
              "(... 2 more)\n\n\nApply changes anyway?");
    EXPECT_EQ(Zone(3).zoneOutputTargets(), QStringList{"Local Output 2, I/O Port Output 1... (6 Total)"});
    EXPECT_EQ(Zone(3).missingZoneOutputs(), QStringList{"I/O Port Output 1"});
}

TEST_F(cPatchingTest, WaysHaveOutputsThatAreFreeAgainWhenTheyGo)
{
    SetZones(4, {true}, {2, 2});
    EXPECT_EQ(Zone(1).zoneOutputs(), QStringList({"Full Range", "Low", "High"}));
    // Index 2 is High in the list above. Opened from Zone(1), the right half, the picker patches
    // that half alone, so the left one still has no output afterwards.
    sPicker High(Zone(1).createZoneOutputRoutingGridSelection(2));
    EXPECT_TRUE(High["title"].toString().startsWith("Outputs for Zone 1/2 High Right\n"));
    High.Change(4, {5}, true);
    EXPECT_EQ(InUnit(eLocalOutput, 5), (sAudioSource{eXOverWay, 0x101}));
    EXPECT_EQ(Zone(0).stripOutputs(), QStringList({"Left: no output", "Local Output 6"}));
    sPicker(Zone(0).createZoneOutputRoutingGridSelection(2)).Change(4, {4}, true);
    EXPECT_EQ(Zone(0).stripOutputs(), QStringList({"Local Output 5", "Local Output 6"}));
    EXPECT_EQ(sPicker(Zone(3).createZoneOutputRoutingGridSelection(0)).Item(4, 5).mHoveredInfo,
              "Local Output 6 currently assigned to Zone 2, High");

    // Without ways the crossover goes. The patch of Local Output 6 to the High way no longer
    // counts as taken: the item loses its star and the change asks nothing.
    SetZones(4, {true});
    EXPECT_EQ(Zone(0).stripOutputs(), QStringList());
    sPicker Picker(Zone(3).createZoneOutputRoutingGridSelection(0));
    EXPECT_EQ(Picker.Item(4, 5).mText, "6");
    EXPECT_EQ(Picker.Change(4, {5}, true), "");
}

TEST_F(cPatchingTest, AnOpenPickerShowsWhatAnotherProgramTakesAndLeavesItAlone)
{
    sPicker(Zone(0).createZoneOutputRoutingGridSelection(0)).Change(4, {3}, true);
    Run();
    sPicker Picker(Zone(0).createZoneOutputRoutingGridSelection(0));
    EXPECT_TRUE(Picker.Item(4, 3).mSelected);
    mOther->Set(eLocalOutput, 3, {eZone, 5});
    Run();
    // The open picker learns of the change by itself, but not at once, hence the wait.
    EXPECT_TRUE(WaitUntil([&] { return Picker.Item(4, 3).mText == "4*"; }));
    // Deselecting may clear an output that still belongs to this zone. This one has gone to zone 6
    // in the meantime, so it must stay as it is.
    EXPECT_EQ(Picker.Change(4, {3}, false), "");
    EXPECT_EQ(InUnit(eLocalOutput, 3), (sAudioSource{eZone, 5}));
}

TEST_F(cPatchingTest, TheInsertOfAPairIsSentReturnedAndUnassigned)
{
    SetInputPairs({false, true});
    SetZones(4, {false, true});
    // The same steps run for both inserts of an input and the one of a zone. mPrefix and a suffix
    // make the name of the property, such as "insertA" + "SendLabel".
    const struct {
        cPairedChannel &mLeft;
        int mInsert;
        QByteArray mPrefix;
        eAudioSourceType mSend;
        cChannelMapperBase::ePatchType mReturn;
        const char *mTitle;
    } CASES[] = {
        {Input(2), 0, "insertA", eInputInsertASend, eInputInsertReturn1, "Insert A Send for Input 3/4 Right\n"},
        {Input(2), 1, "insertB", eInputInsertBSend, eInputInsertReturn2, "Insert B Send for Input 3/4 Right\n"},
        {Zone(2), 0, "insertA", eZoneInsertSend, eZoneInsertReturn, "Insert Send for Zone 3/4 Right\n"},
    };
    for (const auto &Case : CASES) {
        SCOPED_TRACE(Case.mTitle);
        const auto Shown = [&](const char *Name) { return Case.mLeft.property(Case.mPrefix + Name); };
        int Changes = 0;
        // Ends the connection with each round. Without it the slot would outlive Changes, which it
        // holds by reference, because the channel lives on.
        const QObject Listener;
        QObject::connect(&Case.mLeft, &cPairedChannel::insertsChanged, &Listener, [&] { ++Changes; });

        sPicker Right(Case.mLeft.stereoRHSBackend()->createInsertSendGridSelection(Case.mInsert));
        EXPECT_TRUE(Right["title"].toString().startsWith(Case.mTitle));
        Right.Choose(4, 7);
        // The right half has been patched, but the signal comes from the left one, which speaks
        // for the pair.
        EXPECT_EQ(Changes, 1);
        EXPECT_EQ(Shown("SendAssigned"), true);
        sPicker Left(Case.mLeft.createInsertSendGridSelection(Case.mInsert));
        // Local Output 8 belongs to the right half of the same insert. That is as much a reason to
        // ask as another channel would be.
        EXPECT_TRUE(Left.Doubt(4, 7).contains("This will remove existing assignment!\nLocal Output 8 currently"));
        EXPECT_EQ(Left.Doubt(-1, -1), "");
        // A send has one output: the second choice moves it to Local Output 7 and frees Local
        // Output 1 again.
        Left.Choose(4, 0);
        Left.Choose(4, 6);
        // A return is patched for both halves at once, unlike a send: the left one gets Local
        // Input 5 and the right one, index 3, gets Local Input 6.
        sPicker(Case.mLeft.createInsertReturnGridSelection(Case.mInsert)).Choose(0, 4);
        EXPECT_EQ(InUnit(eLocalOutput, 0), sAudioSource());
        EXPECT_EQ(InUnit(eLocalOutput, 7), (sAudioSource{Case.mSend, 3}));
        EXPECT_EQ(InUnit(Case.mReturn, 3), (sAudioSource{eLocalInput, 5}));
        EXPECT_EQ(Shown("SendLabel"), "Local Output 7");
        EXPECT_EQ(Shown("ReturnLabel"), "Local Input 5/6");
        // Index 2 is the left return. With one half gone the label names both halves, and the
        // insert still counts as assigned.
        mOther->Set(Case.mReturn, 2, {});
        Run();
        EXPECT_EQ(Shown("ReturnLabel"), "Unassigned, Local Input 6");
        EXPECT_EQ(Shown("ReturnAssigned"), true);

        // Clears the sends and returns of both halves from the left one. The next round also needs
        // these outputs to be free again.
        Case.mLeft.unassignInsert(Case.mInsert);
        for (const int Half : {0, 1}) {
            EXPECT_EQ(InUnit(eLocalOutput, 6 + Half), sAudioSource());
            EXPECT_EQ(InUnit(Case.mReturn, 2 + Half), sAudioSource());
        }
        EXPECT_EQ(Shown("ReturnAssigned"), false);
    }
}

TEST_F(cPatchingTest, WhatIsNotFittedIsDimmedAndSaysWhy)
{
    SetInputPairs({true});
    sPicker(Input(0).createSourceSelectGrid()).Choose(5, 1);
    EXPECT_EQ(InUnit(eInputChannel, 1), (sAudioSource{eSignalGenerator, 1}));

    sPicker Sources(Input(0).createSourceSelectGrid());
    // The picker opens on the page of the current source. The tab is the position of that page, 3,
    // not the number 5 by which Choose() knows it.
    EXPECT_EQ(Sources["initialTab"], 3);
    EXPECT_EQ(Sources.Item(5, 1).mText, "Sig Gen 2");
    // A stereo input is offered local inputs in pairs, but signal generators one by one.
    EXPECT_EQ(Sources.Item(4, 0).mText, "1/2");
    EXPECT_EQ(Sources.Item(8, 0).mText, "none") << "only a Zem-64 has a Tether port";
    EXPECT_EQ(Sources.Item(7, 6).mHoveredInfo, "I/O Port Input 7: Unavailable");
    sPicker Sends(Input(4).createInsertSendGridSelection(0));
    EXPECT_TRUE(Sends.Item(7, 0).mDimmedText);
    EXPECT_EQ(Sends.Doubt(7, 0), "\nWARNING!\n\nChannel unavailable:\n\nI/O Port Output 1\n\n\nApply changes anyway?");

    // An input of a port without a card can be assigned, but the return does not count as
    // connected until the card is there.
    sPicker(Input(4).createInsertReturnGridSelection(0)).Choose(7, 6);
    bool Returns = Input(4).insertAReturnConnected();
    EXPECT_FALSE(Returns);
    // Returns changes nowhere but in this slot, so the wait below also proves that the signal is
    // sent.
    QObject::connect(&Input(4), &cPairedChannel::insertsChanged, [&] { Returns = Input(4).insertAReturnConnected(); });

    const sCard Card;
    Context().mChannelStatus.SetIOPort(&Card);
    EXPECT_TRUE(WaitUntil([&] { return Returns; }));
    EXPECT_TRUE(WaitUntil([&] { return !Sources.Item(7, 6).mDimmedText && !Sends.Item(7, 0).mDimmedText; }));
    EXPECT_TRUE(Sources.Item(7, 8).mDimmedText);
    // Numbers count anew for each kind: input index 2 is the third analogue one, and index 5 the
    // third digital one.
    EXPECT_EQ(Context().mChannelStatus.MicPreOf({eIOPortInput, 2}), "Port B Analogue Input, Number 03");
    EXPECT_EQ(Context().mChannelStatus.ConverterOf({eIOPortInput, 5}), "Port B Digital Input, Number 03");
    EXPECT_EQ(Context().mChannelStatus.ConverterOf(eIOPortOutput, 7), "Port B Digital Output, Number 04");
    // Card is a local object and goes at the end of this body, while the context lives on, so its
    // address is taken back first.
    Context().mChannelStatus.SetIOPort(nullptr);
}

TEST_F(cPatchingTest, PriorityInputsAndTheCompensatorsPointReachTheUnit)
{
    // Hubs of their own on the unit's objects show what has arrived there, independently of the
    // backends. Compensator 03 belongs to zone index 2.
    cParamHub Ducker("Other Ducker", "Multi Priority Ducker", 448);
    cParamHub Compensator("Other Compensator", "Ambient Noise Compensator 03", 13);
    const auto *Second = Ducker.UBYTEDriverForParam(0x1102);
    const auto *Type = Compensator.UBYTEDriverForParam(0x1000);
    EXPECT_EQ(Zone(2).priorityInput2(), nullptr);
    sPicker(Zone(2).createPriorityInputGridSelection(1)).Choose(6, 0);
    EXPECT_EQ(Zone(2).priorityInput2(), &Input(6));
    // Input 7 is already the second priority input of this zone and cannot be its first as well.
    EXPECT_FALSE(sPicker(Zone(2).createPriorityInputGridSelection(0)).Item(6, 0).mSelectable);

    cAmbientCompensatorBackend &Ambient = *Zone(2).ambientCompensatorBackend();
    // The second argument tells zones (1) from inputs (0), the third is the channel: (0, 1, 3) is
    // Zone 4 and (0, 0, 0) is Input 1.
    Ambient.gridItemChosen(0, 1, 4);
    Run();
    EXPECT_EQ(Second->value(), 6);
    EXPECT_EQ(Type->value(), 11);
    Ambient.ambientPointTypeDriver->setValue(Ambient.zonePointModelToMeter(2));
    Ambient.gridItemChosen(0, 1, 3);
    Run();
    // Choosing another zone keeps the point that was set before it. Choosing an input afterwards
    // changes the type, since the points of zones do not apply there.
    EXPECT_EQ(Type->value(), 18);
    EXPECT_EQ(Ambient.pointChannelName(), "4: Zone 4");
    EXPECT_EQ(sPicker(Ambient.createAmbientPointGridSelection())["initialTab"], 1);
    Ambient.gridItemChosen(0, 0, 0);
    Run();
    EXPECT_EQ(Type->value(), 1);
    EXPECT_EQ(Ambient.pointChannelName(), "1: Input 1");
}

TEST_F(cPatchingTest, AZoneShowsItsDuckingAndTheNoiseInItsRoom)
{
    cAmbientCompensatorBackend &Ambient = *Zone(2).ambientCompensatorBackend();
    const auto *Reduction = Zone(2).priorityInput1MeterGRDriver();
    auto *Room = Ambient.ambientMeterDriver();
    // A meter has to be watched to be followed.
    Room->AddWatches(1);
    sPicker(Zone(2).createPriorityInputGridSelection(0)).Choose(6, 0);
    Input(6).faderDriver->setNetworkValue(0x8000);
    // Faders and depths have 256 steps to a dB, with 0 dB at 0x8000. This is a depth of 15 dB,
    // which comes back below as a reduction of -15 * 256.
    Input(6).priorityDepthDriver->setNetworkValue(0x8000 + 15 * 256);
    Context().mMixer.Driver(nMixer::SENDS.mOn[6][2])->setValue(true);
    Context().mMixer.Driver(nMixer::SENDS.mLevel[6][2])->setNetworkValue(0x8000);
    Ambient.gridItemChosen(0, 0, 6);
    Ambient.bypassDriver->setValue(false);
    Run();
    EXPECT_EQ(Reduction->value(), 1);

    // -12 dB at all its meters.
    for (int Meter = 0; Meter < 7; ++Meter)
        mUnit->GetAudioCore().GetMeteringDriver().GetMeterData()[std::size_t(INPUT_METERS + 64 * Meter + 6)] = 0x80000;
    // Leaves time for the ducking to reach its full depth and for the room's level to settle.
    Run(100);
    EXPECT_EQ(Reduction->networkValue(), -15 * 256);
    EXPECT_NEAR(Room->networkValue() / 256.0, -12, 0.5);
    EXPECT_TRUE(Ambient.samplingActiveDriver->value());
}

// Works on the source list of zone 3, which starts as "Off", "Input 1" and "Input 2". Tests that
// need another list change this one, and SendOf() looks at the sends into the same zone.
class cSourceSelectorTest : public cPatchingTest {
protected:
    // For grid type 0 the list is pairs of page and index: {0xFFFF, 0} is "Off", {0, 0} is Input 1
    // and {0, 1} is Input 2.
    cSourceSelectorTest() { Add(0, {0xFFFF, 0, 0, 0, 0, 1}); }

    cSourceSelectorBackend &Selector() { return *Zone(2).sourceSelector(); }
    /// They come with the unit's answer.
    void Add(int GridType, const QList<int> &Chosen)
    {
        Selector().gridItemsChosen(GridType, Chosen);
        Run();
        Run();
    }
    cSourceSelectorSourceBackend &Source(int Which) { return *Selector().sourcesList()->itemAt(Which); }
    /// The current one ends in "*".
    QString Names()
    {
        Run();
        QStringList Names;
        for (int Which = 0; Which < Selector().sourcesList()->count(); ++Which)
            Names.append(Source(Which).name() + (Which == Selector().currentSource() ? "*" : ""));
        return Names.join(", ");
    }
    int SendOf(int Input) { return Context().mMixer.Driver(nMixer::SENDS.mLevel[Input][2])->networkValue(); }
};

TEST_F(cSourceSelectorTest, SendsTravelOverTheFadeTime)
{
    EXPECT_EQ(Names(), "Off*, Input 1, Input 2");
    // The values are not wanted yet. Asking early gives both drivers the coming Run() to follow
    // the unit.
    SendOf(0);
    SendOf(1);
    // 0x7A00 is 6 dB below 0x8000, so the level of this source can be told from that of Input 1,
    // which stays at 0 dB.
    Source(2).onLevelDriver()->setNetworkValue(0x7A00);
    Selector().setCurrentSource(1);
    Run();
    EXPECT_EQ(SendOf(0), 0x8000);
    EXPECT_EQ(SendOf(1), 0);

    Selector().onFadeTimeDriver()->setNetworkValue(100);
    Selector().offFadeTimeDriver()->setNetworkValue(100);
    Selector().setCurrentSource(2);
    // Run(50) ends in the middle of a fade of 100, and the Run(70) below goes past its end, to
    // 120.
    Run(50);
    // The driver jumps to the new setting, so the fade itself can be seen only in the unit's
    // mixer.
    const cMixer &Mixer = mUnit->GetAudioCore().GetMIDITargets().mMixer;
    const auto IsFading = [&](int Input) { return Mixer.GetSend(Input, 2).mGain.IsFading(); };
    EXPECT_TRUE(IsFading(0) && IsFading(1));
    EXPECT_EQ(SendOf(0), 0) << "the setting is there at once";
    EXPECT_EQ(SendOf(1), 0x7A00);
    Run(70);
    EXPECT_FALSE(IsFading(0) || IsFading(1));
}

TEST_F(cSourceSelectorTest, WhatPlaysKeepsItsLevelWhenTheListIsMadeAnew)
{
    SendOf(1);
    Source(2).onLevelDriver()->setNetworkValue(0x7A00);
    Selector().setCurrentSource(2);
    Run();
    // Empties the list but leaves the send as it is. The new list then finds Input 2 playing,
    // marks it and keeps its -6 dB instead of going back to 0 dB.
    Selector().resetAll();
    Run();
    Add(0, {0xFFFF, 0, 0, 0, 0, 1});
    EXPECT_EQ(Names(), "Off, Input 1, Input 2*");
    EXPECT_EQ(SendOf(1), 0x7A00);
}

TEST_F(cSourceSelectorTest, NamesSurviveAddingMovingAndReconnecting)
{
    Source(1).setName("Café");
    // Names are cut to 16 bytes, not characters: "Größere Terras" has 14 characters, of which ö
    // and ß take two bytes each in UTF-8.
    Source(2).setName("Größere Terrasse");
    Selector().setCurrentSource(1);
    // What others have added since the picker opened does not come again.
    Add(0, {0, 1, 1, 3});
    sPicker(Source(1).createSourceSelectGrid()).Choose(1, 0);
    EXPECT_EQ(Source(1).channel(), 0);
    Run();
    // "Café" moves above "Off" and stays the current source at its new place. The next call has
    // nowhere to move the first one to and changes nothing.
    Selector().moveSourceUp(1);
    Selector().moveSourceUp(0);
    EXPECT_EQ(Names(), "Café*, Off, Größere Terras, " + mChannels->mGroups.itemAt(3)->name());
    Selector().removeSource(3);
    Run();

    // New backends have nothing but the unit to read from, so the names and the order must have
    // been kept there.
    mChannels.reset();
    mChannels.emplace(Context());
    EXPECT_EQ(Names(), "Café*, Off, Größere Terras");
    EXPECT_EQ(Source(2).channelName(), "2: Input 2");
    Zone(3).sourceSelector()->SetFromOther(Selector());
    Selector().resetAll();
    EXPECT_EQ(Names(), "");

    mChannels.reset();
    mChannels.emplace(Context());
    Run();
    Selector().SetFromOther(*Zone(3).sourceSelector());
    EXPECT_EQ(Names(), "Café*, Off, Größere Terras");
}

TEST_F(cSourceSelectorTest, AnEditedListTellsControllersTheNameOfWhatPlays)
{
    cUnitMirror Panel("Panel", nMIDI::OBJECT.mName, nMIDI::OBJECT.mParameters);
    std::string Told;
    const auto Hear = [&](const cZuNetMessage &Bytes) { Told.append((const char *)Bytes.mData.get(), Bytes.mLength); };
    Panel.Follow(nMIDI::BYTES, Hear, cUnitMirror::eNotice);
    Selector().setCurrentSource(2);
    Run();
    // Drops what the switch itself has sent. What follows comes from the edit, which moves the
    // source that plays from place 2 to 1.
    Told.clear();
    Selector().removeSource(0);
    Run();
    EXPECT_THAT(Told, testing::HasSubstr("Input 2"));
}

TEST_F(cSourceSelectorTest, BothScreensMarkWhatIsHeardAfterAnotherProgramHasChangedTheList)
{
    using namespace nSourceSelector;
    cUnitMirror Other("Other Selector", "Source Select Controller 03", 86);
    int OthersMark = -1;
    Other.LinkToUnit(0x1000);
    Other.Follow(0x1040, [&](UBYTE Which) { OthersMark = Which; });
    Selector().setCurrentSource(2);
    Run();
    sPicker Picker(Source(1).createSourceSelectGrid());

    // The other 18 places are zero and count as empty. Input 2 moves from place 2 to 0, and both
    // marks have to follow it.
    const sSource Moved[20] = {{1, INPUT_SOURCE, 1}, {1, INPUT_SOURCE, ALL_OFF}};
    Other.Send(0x1000, Moved);
    Run();
    EXPECT_EQ(Selector().sourcesList()->count(), 2);
    EXPECT_EQ(Source(Selector().currentSource()).channelName(), "2: Input 2");
    EXPECT_EQ(OthersMark, 0);
    // Qt deletes an object given to deleteLater() when its DeferredDelete event is handled, which
    // is forced here.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_EQ(Picker.mPicker->resultObject(), nullptr) << "its source has gone";
}

TEST_F(cSourceSelectorTest, WhatIsAskedForWhileTheUnitIsSilentMeetsTheListAsOthersHaveLeftIt)
{
    using namespace nSourceSelector;
    cUnitMirror Other("Other Selector", "Source Select Controller 03", 86);
    Other.LinkToUnit(0x1000);
    Run();
    sSource List[20] = {{1, INPUT_SOURCE, ALL_OFF}, {1, INPUT_SOURCE, 0}, {1, INPUT_SOURCE, 1}, {1, INPUT_SOURCE, 7}};
    Other.Send(0x1000, List);
    // The news waits for the event loop.
    Tick(2);
    mConnectedUnit.mIsSilent = true;
    // The backend has not yet seen the four sources sent above. Input 9 must be added behind them,
    // not written over them, which makes five.
    Add(0, {0, 8});
    ASSERT_EQ(Selector().sourcesList()->count(), 5);
    EXPECT_EQ(Source(3).channel(), 7);

    std::swap(List[1], List[2]);
    Other.Send(0x1000, List);
    Tick(2);
    // The user still sees Input 1 at place 1, where Input 2 has moved to. The request is dropped
    // and "Off" stays current.
    Selector().setCurrentSource(1);
    Run();
    EXPECT_EQ(Source(1).channel(), 1);
    EXPECT_EQ(Selector().currentSource(), 0) << "Another source would be heard";

    Context().mConfiguration.SetInputsStereoConfig({false, false, false, false, false, true});
    Tick(2);
    // Index 11 has just become the right half of inputs 11/12. The request is dropped as a whole,
    // index 10 included, so four sources remain.
    Selector().gridItemsChosen(0, {0, 10, 0, 11});
    Source(3).gridItemChosen(0, 11, 0);
    Run();
    EXPECT_EQ(Selector().sourcesList()->count(), 4) << "The right half of a pair is silent as a source";
    EXPECT_EQ(Source(3).channel(), 7);
}

TEST_F(cSourceSelectorTest, TakesTwentySourcesAndEachChannelOnce)
{
    EXPECT_FALSE(sPicker(Selector().createAddSourcesGridSelection()).Item(0, 1).mSelectable);
    QList<int> Presets;
    while (Presets.size() < 17)
        Presets.append(Presets.size());
    // The list begins with three sources, so 20 - 3 = 17 presets still fit without a question. The
    // one added next is too many.
    EXPECT_EQ(Selector().shouldConfirmGridItemsChosen(1, Presets), "");
    Presets.append(99);
    EXPECT_EQ(Selector().shouldConfirmGridItemsChosen(1, Presets),
              "\nUnable to add all selected presets, some presets will not be added\n\n"
              "(Available source slots: 17)\n\nAdd anyway?");
    Add(1, Presets);
    sPicker(Source(19).createSourceSelectGrid()).Choose(60, 0);
    Run();
    EXPECT_EQ(Selector().sourcesList()->count(), 20);
    EXPECT_EQ(sPicker(Source(19).createSourceSelectGrid())["initialTab"], 1);
}

} // namespace
