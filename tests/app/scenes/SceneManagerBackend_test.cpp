/*
 * Tests storing, recalling, undoing, naming, locking and deleting presets against a running unit.
 * Wishes are made through Preset() or mPresets and carried out in their order while Settle runs;
 * SendToUnit plays another program that changes the unit meanwhile. A short Tick in place of
 * Settle leaves the backend with an outdated picture, which is how the tests provoke conflicts
 * between two users. What is refused or fails ends as a text in mDialogs, so its size is checked
 * as closely as the presets themselves.
 */
#include "ErrorTraces.h"
#include "FullDisk.h"
#include "PresetsTest.h"

#include "unit/scenes/UnitSceneStorageManager.h"

#include <QEventLoop>
#include <QScopedValueRollback>

using namespace testing;

namespace {

TEST_F(cPresetsTest, APresetIsStoredRecalledAndUndone)
{
    // The fader is the witness: 0x7A00 is stored in preset 12 and 0x6C00 set afterwards, so a
    // recall must bring the first level back and an undo the second.
    auto *Fader = Context().mMixer.Driver(nMixer::INPUT_LEVEL[0]);
    const auto Move = [&](UWORD Level) {
        Fader->setValueUWORD(Level);
        Settle();
    };
    Settle();
    Move(0x7A00);
    // 0xFFFF stands for no preset at all, as at the start and after the undo further down.
    EXPECT_EQ(mPresets->lastSceneNumberRecalled(), 0xFFFF);
    Preset(12).setNameFromUI("Evening");
    Preset(12).store();
    Settle();
    Move(0x6C00);
    Preset(5).recall();
    Settle();
    EXPECT_FALSE(mPresets->canUndoRecall());
    EXPECT_FALSE(mPresets->isRecallFresh()) << "the unit recalls nothing that is empty";
    Preset(12).recall();
    Settle();
    EXPECT_TRUE(mPresets->canUndoRecall());
    EXPECT_TRUE(mPresets->isRecallFresh());
    EXPECT_EQ(Fader->valueUWORD(), 0x7A00);
    EXPECT_EQ(Context().mPresets.sceneLabelForIndex(mPresets->lastSceneNumberRecalled()), "12: Evening");
    // By another program.
    SendToUnit(SceneMessage(M_SCENE_UNDO_RECALL));
    Settle();
    EXPECT_FALSE(mPresets->canUndoRecall());
    EXPECT_EQ(Fader->valueUWORD(), 0x6C00);
    EXPECT_EQ(mPresets->lastSceneNumberRecalled(), 0xFFFF);

    Preset(1).store();
    Settle();
    // No Settle in between, so the second press on 12 comes while the first is under way. Were it
    // a recall of its own, the undo would lead to index 11 and not to 0.
    for (const int Number : {1, 12, 12})
        Preset(Number).recall();
    mPresets->undoRecall();
    Settle();
    EXPECT_EQ(mPresets->lastSceneNumberRecalled(), 0) << "who presses twice means one recall";
    EXPECT_FALSE(mPresets->canUndoRecall());

    // Who comes now has heard of no undo.
    mPresets.emplace(Context());
    Settle();
    EXPECT_TRUE(mPresets->canUndoRecall());
    // The undo was used up before this backend existed, yet it offers one. Its own attempt is what
    // teaches it otherwise.
    mPresets->undoRecall();
    Settle();
    EXPECT_FALSE(mPresets->canUndoRecall());

    Move(0x5A00);
    // The second round sends index 11, the very preset recalled here. Somebody else's recall must
    // therefore be told apart by more than its number.
    for (const UWORD Others : {0, 11}) {
        const int Before = mPresets->recalls();
        Preset(12).recall();
        Preset(12).recall();
        Settle();
        // Own recalls leave this count as it was, even when pressed twice; a recall from elsewhere
        // changes it.
        EXPECT_EQ(mPresets->recalls(), Before);
        EXPECT_TRUE(mPresets->isRecallFresh());
        SendToUnit(SceneMessage(P_SCENE_RECALL, Others));
        Settle();
        EXPECT_NE(mPresets->recalls(), Before);
        EXPECT_FALSE(mPresets->isRecallFresh()) << "somebody else's is not the one that an undo is meant for";
    }
    // With the option off, an embedded recall does not become the last preset recalled, which
    // stays at 11. The undo still goes by it, hence 0 below.
    mPresets->setTrackEmbeddedRecallsOption(false);
    Settle();
    SendToUnit(SceneMessage(P_SCENE_EMBEDDED_RECALL, UWORD(0)));
    Settle();
    EXPECT_EQ(mPresets->lastSceneNumberRecalled(), 11);
    EXPECT_EQ(mPresets->sceneToUndo(), 0);
    EXPECT_THAT(mDialogs, IsEmpty());

    // The news of it is still on its way.
    Preset(12).recall();
    Settle();
    SendToUnit(SceneMessage(P_SCENE_RECALL, UWORD(0)));
    Tick(10);
    // Pressed with the recall of 12 in mind, while the unit has gone on to preset 1. The undo must
    // not take back the other one's recall, so index 0 remains.
    mPresets->undoRecall();
    Settle();
    EXPECT_EQ(mPresets->lastSceneNumberRecalled(), 0);
    SendToUnit(SceneMessage(P_SCENE_RECALL, UWORD(11)));
    Tick(10);
    mPresets->storeScene(4);
    Settle();
    EXPECT_FALSE(Preset(5).hasData());
    EXPECT_THAT(mDialogs, SizeIs(2));
    // The same press again is obeyed, since by now the news has arrived and the user has been
    // told.
    mPresets->storeScene(4);
    Settle();
    EXPECT_TRUE(Preset(5).hasData());

    SendToUnit(SceneMessage(M_SCENE_DELETE, UWORD(4)));
    Tick(10);
    // The backend still takes preset 5 for filled. It must not note a recall that the unit did not
    // carry out, so the undo stays with index 11.
    Preset(5).recall();
    Settle();
    EXPECT_EQ(mPresets->sceneToUndo(), 11) << "the unit recalls nothing that is gone";
}

TEST_F(cPresetsTest, APlaceThatSomebodyElseHasFilledMeanwhileIsLeftToHim)
{
    // The news of it is still on its way.
    SendToUnit(SceneMessage(M_SCENE_STORE, UWORD(4)));
    Tick(10);
    // Place 4 looks empty here but has just been filled. The store is refused with a dialog
    // instead of overwriting it.
    mPresets->storeScene(4);
    Settle();
    EXPECT_THAT(mDialogs, SizeIs(1));
    SendToUnit(SceneMessage(M_SCENE_SET_NAME, UWORD(4), sTerminatedText{"Sunday"}));
    Tick(10);
    // The preset was renamed since it was last seen, so it is no longer the one that was to be
    // deleted. The second press below, made with "Sunday" in view, deletes it.
    mPresets->deleteScene(4);
    Settle();
    EXPECT_EQ(Preset(5).name(), "Sunday");
    EXPECT_TRUE(Preset(5).hasData());
    EXPECT_THAT(mDialogs, SizeIs(2));
    mPresets->deleteScene(4);
    Settle();
    EXPECT_FALSE(Preset(5).hasData());

    // The press on "Store" also finishes the name.
    mConnectedUnit.mIsSilent = true;
    Preset(5).setNameFromUI("Monday");
    // Follows the name without a Settle. The own renaming under way must not pass for somebody
    // else's change, or this store would be refused.
    mPresets->storeScene(4);
    Settle();
    EXPECT_EQ(Preset(5).name(), "Monday");
    EXPECT_TRUE(Preset(5).hasData());
    // Nor does the press on "Recall" wait for one that is left as it is.
    Preset(5).setNameFromUI("Monday");
    EXPECT_FALSE(mMainView.IsBusy());

    // The news of it comes while another one is being stored.
    SendToUnit(SceneMessage(M_SCENE_STORE, UWORD(6)));
    Tick(10);
    mPresets->storeScene(5);
    // This one has to wait for the store of index 5. The news that place 6 is taken comes in the
    // meantime and must count, although the button was pressed earlier; that gives the third
    // dialog.
    mPresets->storeScene(6);
    Settle();
    EXPECT_TRUE(Preset(6).hasData());
    EXPECT_THAT(mDialogs, SizeIs(3));
}

TEST_F(cPresetsTest, WhatSomebodyElseRecallsIsNotStoredUnderTheNameThatWasJustTyped)
{
    Preset(1).store();
    Settle();
    // The news of it is still on its way.
    SendToUnit(SceneMessage(P_SCENE_RECALL, UWORD(0)));
    Tick(10);
    Preset(5).setNameFromUI("Ann");
    // The unit now sounds as the other one wanted, not as the user heard it when typing "Ann".
    // Nothing is stored, and name and store together give one dialog.
    mPresets->storeScene(4);
    Settle();
    EXPECT_FALSE(Preset(5).hasData());
    EXPECT_THAT(mDialogs, SizeIs(1));
}

TEST_F(cPresetsTest, WishesAreServedInTheirOrderAndNoneIsDropped)
{
    // Ends as it must only if the order is kept: with the deletion last, preset 1 would have no
    // name below.
    Preset(1).store();
    Preset(1).deleteScene();
    Preset(1).store();
    Preset(2).setNameFromUI("Two");
    // Cut between characters. In UTF-8 "Größe größer gr" takes 19 bytes, ö and ß counting two
    // each, and the next ö would make it 21.
    Preset(3).setNameFromUI("Größe größer größt äää");
    Preset(3).setDescriptionFromUI(QString(301, 'x'));
    Preset(3).setLockedFromUI(true);
    Settle();
    const cSceneNameBackend &Names = Context().mPresets;
    EXPECT_EQ(Names.sceneNameForIndex(0), "Preset 1");
    EXPECT_EQ(Names.sceneLabelForIndex(1), "2: Two");
    // Preset 2 has been named but not stored, so it has a label and no name yet.
    EXPECT_EQ(Names.sceneNameForIndex(1), "");
    EXPECT_EQ(Names.sceneLabelForIndex(2), "3: Größe größer gr");
    // The label counts from 1 without checking the index, so -1 gives number 0 and an empty name.
    EXPECT_EQ(Names.sceneLabelForIndex(-1), "0: ");
    EXPECT_EQ(Preset(3).description().size(), 300);
    EXPECT_TRUE(Preset(3).locked());

    // Nor does anything wait for the unit to answer, or overtake what does.
    mPresets->storeScene(4);
    // The place is filled by the own first press, so the second must not be taken for a conflict;
    // no dialog is expected.
    mPresets->storeScene(4);
    Preset(5).setNameFromUI("Five");
    Preset(1).recall();
    Preset(2).store();
    mPresets->undoRecall();
    // Preset 1 was recalled and undone further up in the queue, so it may go now. Had the deletion
    // overtaken them, that recall would have met an empty preset.
    mPresets->deleteScene(0);
    Preset(5).recall();
    EXPECT_FALSE(mMainView.IsBusy());
    Settle();
    EXPECT_EQ(Preset(5).name(), "Five");
    EXPECT_FALSE(Preset(1).hasData());
    EXPECT_EQ(mPresets->lastSceneNumberRecalled(), 4);
    EXPECT_TRUE(mPresets->canUndoRecall());
    EXPECT_THAT(mDialogs, IsEmpty());
}

TEST_F(cPresetsTest, WhatALockRefusesIsSaidAndTheOldNameReturns)
{
    Preset(12).store();
    Settle();
    SendToUnit(SceneMessage(270, UWORD(11), true));
    Settle();
    Preset(12).setNameFromUI("Party");
    // The new name shows at once, before the unit has answered, and gives way to the old one when
    // the refusal comes.
    EXPECT_EQ(Preset(12).name(), "Party");
    Preset(12).store();
    Preset(12).deleteScene();
    Settle();
    EXPECT_EQ(Preset(12).name(), "Preset 12");
    EXPECT_THAT(mDialogs, ElementsAre("Preset 12 could not be renamed. It is locked.",
                                      "Preset 12 could not be stored. It is locked.",
                                      "Preset 12 could not be deleted. It is locked."));
}

TEST_F(cPresetsTest, ANameThatIsGivenWhileThePresetIsStoredStays)
{
    Preset(4).store();
    Preset(4).setNameFromUI("Launch");
    QStringList Names;
    // Connected after the typing, so it hears just what comes later. The store must not make the
    // default name, "Preset 4", show up in between.
    QObject::connect(&Preset(4), &cSceneBackend::nameChanged, [&] { Names += Preset(4).name(); });
    Settle();
    EXPECT_EQ(Context().mPresets.sceneNameForIndex(3), "Launch");
    EXPECT_EQ(Names, QStringList()) << "It has shown another one meanwhile";
}

TEST_F(cPresetsTest, AFullDiskIsSaid)
{
    ExpectErrorTrace("Could not write file");
    const cFullDisk Full(100);
    Preset(1).store();
    // A lock is written to the disk as well, so it fails too and gets a dialog of its own.
    Preset(2).setLockedFromUI(true);
    Settle();
    EXPECT_FALSE(Preset(1).hasData());
    EXPECT_THAT(
        mDialogs,
        ElementsAre(
            Truly([](const QString &Text) { return Text.startsWith("Preset 1 could not be stored. The unit's disk"); }),
            Truly([](const QString &Text) { return Text.startsWith("Preset 2 could not be locked."); })));
}

TEST_F(cPresetsTest, ARequestWithoutAnAnswerIsGivenUp)
{
    // The limit below is shared by all watches, so the fixture's backend must not be around with a
    // limit of one millisecond.
    mPresets.reset();
    const QScopedValueRollback Limit(cSilenceWatch::mLimit, std::chrono::milliseconds(1));
    cSceneRequests Requests(Context(), "Test");
    ExpectErrorTrace("No answer from the scene manager");
    QEventLoop Loop;
    // Begins with the opposite of what is expected, so only the callback can make the test pass.
    auto Ended = cSceneRequests::eDone;
    Requests.Ask(SceneMessage(282), [&](cSceneRequests::eOutcome Outcome, const cZuNetMessage &) { Ended = Outcome; });
    // Runs after the question is over, answered or not. It is what ends the loop below.
    Requests.Then([&] { Loop.quit(); });
    Loop.exec();
    EXPECT_EQ(Ended, cSceneRequests::eUnanswered);
}

TEST_F(cPresetsTest, AUnitThatGoesWithChangesLeavesAWordOfThem)
{
    mPresets->requestPlaybackInfoForScene(0);
    mPresets->UnitHasGone();
    EXPECT_THAT(mDialogs, IsEmpty()) << "reading changes nothing";
    Settle();
    // Not settled, so the store is still open when the unit goes, and one dialog tells of it.
    mPresets->storeScene(0);
    mPresets->UnitHasGone();
    EXPECT_EQ(mDialogs.size(), 1);
    Settle();
    mPresets->UnitHasGone();
    EXPECT_EQ(mDialogs.size(), 1) << "all is done";
}

TEST_F(cPresetsTest, ASceneThatIsTooLargeIsSaid)
{
    cUnitScene Full;
    // Adds objects of 1000 bytes until one is refused, so less room is left than another would
    // need. The scene is saved past the backend, and storing preset 1 then has to fit its data in
    // beside them.
    while (Full.mData.AddObject("Embedded Scene Recall", std::vector<UBYTE>(1000))) {
    }
    ASSERT_TRUE(cUnitSceneStorageManager::SaveScene(0, Full));
    ExpectErrorTrace("Scene exceeds maximum size");
    Preset(1).store();
    Settle();
    ASSERT_EQ(mDialogs.size(), 1);
    EXPECT_THAT(mDialogs[0].toStdString(), AllOf(HasSubstr("could not be stored"), HasSubstr("too large")));
}

TEST_F(cPresetsTest, TheStartupPresetIsChosenAmongThoseWithData)
{
    Preset(3).store();
    Settle();
    cUnitMirror Other("Other", "Unit Scene Manager", 13);
    UWORD Startup = 0;
    Other.Follow(UWORD(0x1001), [&](UWORD Scene) { Startup = Scene; });
    EXPECT_EQ(mPresets->powerUpSceneNumber(), -1);
    // No startup preset is -1 here and 0xFFFF on the wire. Index 2 is the preset stored above, the
    // one with data.
    for (const auto &[Chosen, Sent] : {std::pair(2, 2), std::pair(-1, 0xFFFF)}) {
        mPresets->gridItemChosen(0, Chosen, 0);
        Settle();
        EXPECT_EQ(Startup, Sent);
    }
}

} // namespace
