/*
 * Checks the recall scope of presets, the tick boxes that decide which settings a recall may
 * change, at three levels. Some tests map boxes to filter flags without storing a preset. Others
 * edit a running unit, recall preset 1 and look at which settings came back. The rest change
 * scopes from two sides, copy them between presets or change the zones in between. Work on a
 * stored scope has a fixed order: setSafesFiltersFromScene loads it, Settle lets the answers
 * arrive, clicks change it, and applySafesFiltersToScene sends it back. Preset numbers count from
 * one, scene places from zero.
 */
#include "PresetsTest.h"
#include "ScriptedBus.h"

#include "model/protocol/ParametricEQ.h"
#include "unit/scenes/UnitSceneStorageManager.h"

using namespace testing;

namespace {

using cFilter = cUnitSceneSafesOrRecallFilter;

/// The place of a heading, whose parents are opened on the way.
int PlaceOf(QObject *Nodes, const QString &Label)
{
    auto &Axis = *qobject_cast<cCheckBoxGridAxis *>(Nodes);
    // The row count is read anew in each round, because opening a branch adds rows below the
    // current place.
    for (int Place = 0; Place < Axis.rowCount(); ++Place) {
        // Labels are matched by their beginning, so "9: " finds input 9 and not 19. The test comes
        // before the opening, so a heading that matches is not itself opened.
        if (Axis.labelOneLineAt(Place).startsWith(Label))
            return Place;
        if (!Axis.data(Axis.index(Place), Axis.roleNames().key("childrenVisible")).toBool())
            Axis.ToggleOpen(Place);
    }
    ADD_FAILURE() << "No heading " << Label.toStdString();
    return -1;
}

// Finds a grid by its label. The search stops at the last grid at the latest, so the reference is
// valid even when the label is missing; the expectation then reports it.
cSafesFilterBackend &GridOf(cCombinedSafesFiltersBackend &Scope, const QString &Label)
{
    auto &Grids = *Scope.safesFiltersBackends();
    int Grid = 0;
    while (Grid < Grids.count() - 1 && Grids.itemAt(Grid)->mLabel != Label)
        ++Grid;
    EXPECT_EQ(Grids.itemAt(Grid)->mLabel, Label);
    return *Grids.itemAt(Grid);
}

// Finding the places may open branches in both axes, which changes row counts but not what is
// ticked.
void Click(cSafesFilterBackend &Grid, const QString &Column, const QString &Row)
{
    Grid.clickAt(PlaceOf(Grid.xAxisNodes(), Column), PlaceOf(Grid.yAxisNodes(), Row));
}

// The flat indices of the flags that are off. Comparing these lists shows which flags differ,
// where comparing whole filters would only tell that they do.
std::vector<long> Cleared(const cFilter &Filter)
{
    std::vector<long> Places;
    // The flag must be taken by reference, since its index comes from its address within the
    // contiguous entries.
    for (const bool &Flag : Filter.Entries()) {
        if (!Flag)
            Places.push_back(&Flag - Filter.Entries().data());
    }
    return Places;
}

using tBytes = std::vector<UBYTE>;

const tBytes ON = {1}, OFF = {0}, GAIN = {0x7A, 0}, WORD = {0, 7}, RECALL_KEY = {3, 1, 0, 5};
const tBytes LEVEL_ROTARY = {1, 1, 0, 0, 0x44, 0, 0x8A, 0, 1, 0, 0, 0};

/// A table of the patch bay whose points all have the first source of that kind.
tBytes Patched(int Points, UBYTE Kind)
{
    // Three bytes a point, the kind and then a zero index, so twelve points make 36 bytes.
    tBytes Table;
    for (int Point = 0; Point < Points; ++Point)
        Table.insert(Table.end(), {Kind, 0, 0});
    return Table;
}

/// A box, and an edit of the unit that it guards. No preset recalls a source selector, whatever its box says.
const struct sGuardedEdit {
    // Labels count from one, parameters from zero: "XPt 2: " in row "3: " is 0x2000 + 2 * 64 + 1.
    // Row labels end in a colon and a space where a bare number would also fit longer ones.
    const char *mGrid, *mColumn, *mRow, *mObject;
    int mParameter;
    // The value must differ from what the unit holds at the start, or the edit changes nothing and
    // the test fails. That is why a delay or a limiter is sent OFF where most switches are sent
    // ON.
    tBytes mValue;
    // An edit runs only on its own model, so a row for a feature of another model must name that
    // model here.
    nZemUnitType::eZemUnitType mModel = nZemUnitType::ZEM_32_TINDLE;
} GUARDED_EDITS[] = {
    {"Input Processing", "Trim", "9: ", "Digital Attenuator Input Channel 09", 0x1000, GAIN},
    {"Input Processing", "Stereo Image", "9: ", "Stereo Image Input Channel 09", 0x1000, WORD},
    {"Input Processing", "Gate", "9: ", "Gate Input Channel 09", 0x1006, ON},
    {"Input Processing", "Inserts Attr", "9: ", "Insert 2, Input Channel 09", 0x1002, ON},
    {"Input Processing", "PEQ", "9: ", "Parametric EQ, Input Channel 09", 0x1002, ON},
    {"Input Processing", "Compressor", "9: ", "Compressor Input Channel 09", 0x1007, ON},
    {"Input Processing", "Delay", "9: ", "Delay, Input Channel 09", 0x1001, OFF},
    {"Input Processing", "I/P Direct Out", "9: ", "Direct Output, Input Channel 09", 0x1001, GAIN},
    {"Input Processing", "Name & Colour", "9: ", "Input Channel Name Colour Manager", 0x1048, ON},
    {"Input Mixing", "Level", "3: ", "Mixer", 0x7002, GAIN},
    {"Input Mixing", "Mute", "3: ", "Mixer", 0x7082, ON},
    {"Input Mixing", "Control Group Assigns", "3: ", "Mixer", 0x72E0 + 2 * 32, ON},
    {"Input Mixing", "XPt 2: ", "3: ", "Mixer", 0x2000 + 2 * 64 + 1, GAIN},
    {"Input Mixing", "Mute 2: ", "3: ", "Mixer", 0x4000 + 2 * 64 + 1, ON},
    {"Input Mixing", "On 2: ", "3: ", "Mixer", 0x5000 + 2 * 64 + 1, ON},
    {"Zone Processing", "Inserts Attr", "2: ", "Insert, Zone 02", 0x1002, ON},
    {"Zone Processing", "PEQ", "2: ", "Parametric EQ, Zone 02", 0x1002, ON},
    {"Zone Processing", "GEQ/PEQ", "2: ", "GEQ, Zone 02", 0x1000, ON},
    {"Zone Processing", "Compressor", "2: ", "Compressor, Zone 02", 0x1007, ON},
    {"Zone Processing", "Delay", "2: ", "Mix Delay, Zone 02", 0x1001, OFF},
    {"Zone Processing", "Limiter", "2: ", "Limiter, Zone 02", 0x1003, OFF},
    {"Zone Processing", "Name & Colour", "2: ", "Zone Channel Name Colour Manager", 0x1041, ON},
    {"Zone Processing", "ANC", "2: ", "Ambient Noise Compensator 02", 0x1004, {0, 77}},
    {"Zone Processing", "Speaker Processing", "4: ", "Mix Delay, XOver Zone 04 Way 02 - 02", 0x1001, OFF},
    {"Zone Mixing", "Level", "2: ", "Mixer", 0x7101, GAIN},
    {"Zone Mixing", "Mute", "2: ", "Mixer", 0x71C1, ON},
    {"Zone Mixing", "Balance", "7: ", "Mixer", 0x7246, WORD},
    {"Zone Mixing", "Control Group Assigns", "2: ", "Mixer", 0x7AE0 + 32, ON},
    {"Zone Mixing", "Priority Inputs", "2: ", "Multi Priority Ducker", 0x10C1, ON},
    {"Zone Mixing", "To 3: ", "2: ", "Mix Mixer", 0x2000 + 64 + 2, GAIN},
    {"Zone Mixing", "Mute 3: ", "2: ", "Mix Mixer", 0x4000 + 64 + 2, ON},
    {"Zone Mixing", "On 3: ", "2: ", "Mix Mixer", 0x5000 + 64 + 2, ON},
    {"Zone Mixing", "Send AEC 12", "2: ", "Expander Return Mixer", 0x1800 + 11 * 64 + 1, GAIN},
    {"Zone Mixing", "Mute AEC 12", "2: ", "Expander Return Mixer", 0x2800 + 11 * 64 + 1, ON},
    {"Zone Mixing", "On AEC 12", "2: ", "Expander Return Mixer", 0x3000 + 11 * 64 + 1, ON},
    {"Control Groups", "Level", "32: ", "Mixer", 0x729F, GAIN},
    {"Control Groups", "Mute", "32: ", "Mixer", 0x72DF, ON},
    {"Control Groups", "Name & Colour", "32: ", "Group Channel Name Colour Manager", 0x103F, {5}},
    {"Unit Preamps", "Preamp", "Preamp 12", "Unit Analogue Input, Number 12", 0x1003, ON},
    {"Tether Preamps", "Tether Preamp", "128", "Unit Tether Analogue Input, Number 128", 0x1003, ON,
     nZemUnitType::ZEM_64_VARROW},
    {"I/O Port Preamps", "I/O Port Preamp", "128", "Port B Analogue Input, Number 128", 0x1003, ON},
    {"IP Controllers", "Controller State", "Remo6 8", "Remo6 Manager 08", 4189, RECALL_KEY},
    {"IP Controllers", "Controller State", "Remo8 8", "Remo8 Manager 08", 4173, RECALL_KEY},
    {"IP Controllers", "Controller State", "Remo1 32", "Remo1 Manager 32", 4111, LEVEL_ROTARY},
    {"GPIO Controllers", "GPI 3", "GPIO 2", "RemoGPIO Manager 02", 4116, RECALL_KEY},
    {"GPIO Controllers", "GPO 3", "GPIO 2", "RemoGPIO Manager 02", 4132, RECALL_KEY},
    {"Unit GPIO", "Unit GPI 2", "Unit GPIO", "GPIO Manager", 0x1005, RECALL_KEY},
    {"Unit GPIO", "Unit GPO 2", "Unit GPIO", "GPIO Manager", 0x1009, RECALL_KEY},
    {"I/O Patchbay", "Input Patchbay", "I/O Patchbay", "Channel Mapper", 0x1000, Patched(32, 5)},
    {"I/O Patchbay", "Insert Patchbay", "I/O Patchbay", "Channel Mapper", 0x1001, Patched(32, 0)},
    {"I/O Patchbay", "Output Patchbay", "I/O Patchbay", "Channel Mapper", 0x1004, Patched(12, 5)},
    {"Level Sensing Switches", "Switch 10", "Setup", "level Sensing Soft Switch Manager", 0x1009, RECALL_KEY},
    {"Other", "I/O Port Setup", "Other", "Port B MADI Mk2", 0x101B, ON},
    {"Other", "Output polarity", "Other", "Output Socket Polarity", 0x1000, ON},
    {"Other", "AMM", "Other", "Automatic Mic Mixer", 0x1044, {0, 77}},
    {"Other", "Priority I/P Settings", "Other", "Multi Priority Ducker", 0x1000, GAIN},
    {"Other", "Front Panel Brightness", "Other", "Unit Front Panel Brightness", 0x1000, GAIN},
    {"Other", "AEC 12", "Other", "AEC Channel 12", 0x1013, ON},
    {"Front Panel Controls", "Button 8", "Switch", "Unit Front Panel", 0x101C, RECALL_KEY},
    {"Front Panel Controls", "Button 8", "LED", "Unit Front Panel", 0x102C, RECALL_KEY},
};

sUnitHardware WithMADICard()
{
    sUnitHardware Hardware;
    // The card goes into the description before the unit starts, as the fixture passes this to the
    // constructor of its base.
    cScriptedBus::FitTo(Hardware)->mSlot.mCardId = 0x2A;
    return Hardware;
}

class cScopeOfAUnitTest : public cPresetsTest {
protected:
    cScopeOfAUnitTest(nZemUnitType::eZemUnitType Model, int Channels) : cPresetsTest(Model, Channels, WithMADICard())
    {
        // Set after the base has started the unit; the table reaches up to preamp 12.
        mConnectedUnit.mNumberOfMicPres = 12;
    }

    // Takes each edit through a full circle: edit, recall with the box unticked, recall with it
    // ticked. The last recall puts the stored state back and the second click the full scope, so
    // each edit starts from the same unit.
    void TryGuardedEditsOfThisModel()
    {
        // Each category that this unit offers needs at least one row in the table, so a new
        // category fails here until it gets an edit.
        for (const sRecallCategory &Category : sRecallCategory::AllOf(Context()))
            EXPECT_GT(std::ranges::count(GUARDED_EDITS, Category.mLabel, &sGuardedEdit::mGrid), 0);
        Preset(1).store();
        for (const sGuardedEdit &Edit : GUARDED_EDITS) {
            if (Edit.mModel != mConnectedUnit.mType)
                continue;
            SCOPED_TRACE(std::string(Edit.mGrid) + ", " + Edit.mColumn + ", " + Edit.mRow);
            // StateOf also settles, so the store of preset 1 is done before the first edit goes
            // out.
            const tBytes Stored = StateOf(Edit.mObject);
            SendToUnit(SceneMessage(UWORD(Edit.mParameter), std::span(Edit.mValue)), Edit.mObject);
            Settle();
            const tBytes Changed = StateOf(Edit.mObject);
            // Guards the two checks below, which would prove nothing if the edit had no effect. It
            // also catches a misspelt object name, because StateOf then returns nothing both
            // times.
            EXPECT_TRUE(Changed != Stored);
            ClickAndRecall(Edit.mGrid, Edit.mColumn, Edit.mRow);
            EXPECT_TRUE(StateOf(Edit.mObject) == Changed) << "unticked";
            ClickAndRecall(Edit.mGrid, Edit.mColumn, Edit.mRow);
            EXPECT_TRUE(StateOf(Edit.mObject) == Stored) << "ticked";
        }
    }

private:
    /// What the object holds now, as a scene keeps it.
    std::vector<UBYTE> StateOf(std::string_view Name)
    {
        // Goes by way of preset 2, which is place 1 in the storage, so that preset 1 keeps the
        // state to be recalled.
        Preset(2).store();
        Settle();
        cUnitScene Scene;
        EXPECT_TRUE(cUnitSceneStorageManager::LoadScene(1, Scene));
        // The objects lie one behind another, and the end of each is the start of the next.
        for (auto Object = Scene.mData.GetObject(0); Object; Object = Scene.mData.GetObject(Object->mEnd)) {
            if (Object->mName == Name)
                return {Object->mStatus.begin(), Object->mStatus.end()};
        }
        return {};
    }

    /// Clicks a box in the scope of preset 1, and recalls that.
    void ClickAndRecall(const char *Grid, const char *Column, const char *Row)
    {
        // Loads the scope anew each time, so a click turns over what the last call applied, and
        // two calls with the same box cancel out.
        mPresets->setSafesFiltersFromScene(0);
        Settle();
        Click(GridOf(*mPresets->combinedSafesFiltersBackend(), Grid), Column, Row);
        mPresets->applySafesFiltersToScene(0);
        // The recall follows the new scope without a pause; the single Settle after it covers both
        // requests.
        Preset(1).recall();
        Settle();
    }
};

struct cScopeOfZem32Test : cScopeOfAUnitTest {
    cScopeOfZem32Test() : cScopeOfAUnitTest(nZemUnitType::ZEM_32_TINDLE, 32) { }
};

struct cScopeOfZem64Test : cScopeOfAUnitTest {
    cScopeOfZem64Test() : cScopeOfAUnitTest(nZemUnitType::ZEM_64_VARROW, 64) { }
};

TEST_F(cScopeOfZem32Test, EachBoxIsItsFlag)
{
    // All flags start as set, and one at a time is cleared below.
    cFilter F;
    const struct {
        const char *mGrid, *mColumn, *mRow;
        // A reference into F, so clearing it changes the filter itself. Indices are a base plus a
        // number from zero: "XPt 2: " is 12 + 1, "On 2: " is 76 + 1 and "Mute 2: " is 140 + 1. The
        // three kinds of IP controller start at 0, 16 and 32, which makes "Remo1 32" 32 + 31 = 63.
        bool &mFlag;
    } BOXES[] = {
        {"Input Processing", "Trim", "1: ", F.mInputs[0][0]},
        {"Input Processing", "Stereo Image", "2: ", F.mInputs[1][1]},
        {"Input Processing", "Gate", "9: ", F.mInputs[8][2]},
        {"Input Processing", "Inserts Attr", "9: ", F.mInputs[8][9]},
        {"Input Processing", "PEQ", "9: ", F.mInputs[8][3]},
        {"Input Processing", "Compressor", "9: ", F.mInputs[8][4]},
        {"Input Processing", "Delay", "9: ", F.mInputs[8][5]},
        {"Input Processing", "I/P Direct Out", "9: ", F.mInputs[8][10]},
        {"Input Processing", "Name & Colour", "32: ", F.mInputs[31][8]},
        {"Input Mixing", "Level", "3: ", F.mInputs[2][6]},
        {"Input Mixing", "Mute", "3: ", F.mInputs[2][7]},
        {"Input Mixing", "Control Group Assigns", "3: ", F.mInputs[2][11]},
        {"Input Mixing", "XPt 2: ", "3: ", F.mInputs[2][13]},
        {"Input Mixing", "On 2: ", "3: ", F.mInputs[2][77]},
        {"Input Mixing", "Mute 2: ", "3: ", F.mInputs[2][141]},
        {"Zone Processing", "Inserts Attr", "2: ", F.mMixes[1][1]},
        {"Zone Processing", "PEQ", "2: ", F.mMixes[1][2]},
        {"Zone Processing", "GEQ/PEQ", "2: ", F.mMixes[1][3]},
        {"Zone Processing", "Compressor", "2: ", F.mMixes[1][4]},
        {"Zone Processing", "Delay", "2: ", F.mMixes[1][5]},
        {"Zone Processing", "Limiter", "2: ", F.mMixes[1][6]},
        {"Zone Processing", "Name & Colour", "2: ", F.mMixes[1][10]},
        {"Zone Processing", "Source Selector", "2: ", F.mMixes[1][11]},
        {"Zone Processing", "ANC", "2: ", F.mANC[1]},
        {"Zone Processing", "Speaker Processing", "2: ", F.mMixes[1][13]},
        {"Zone Mixing", "Level", "2: ", F.mMixes[1][7]},
        {"Zone Mixing", "Mute", "2: ", F.mMixes[1][8]},
        {"Zone Mixing", "Balance", "2: ", F.mMixes[1][9]},
        {"Zone Mixing", "Control Group Assigns", "2: ", F.mMixes[1][12]},
        {"Zone Mixing", "Priority Inputs", "2: ", F.mMixes[1][0]},
        {"Zone Mixing", "To 3: ", "2: ", F.mMixes[1][16]},
        {"Zone Mixing", "On 3: ", "2: ", F.mMixes[1][80]},
        {"Zone Mixing", "Mute 3: ", "2: ", F.mMixes[1][144]},
        {"Zone Mixing", "Send AEC 12", "2: ", F.mMixes[1][217]},
        {"Zone Mixing", "On AEC 12", "2: ", F.mMixes[1][249]},
        {"Zone Mixing", "Mute AEC 12", "2: ", F.mMixes[1][281]},
        {"Control Groups", "Mute", "32: ", F.mGroups[31][1]},
        {"Unit Preamps", "Preamp", "Preamp 12", F.mUnitMicPres[11][0]},
        {"I/O Port Preamps", "I/O Port Preamp", "128", F.mIOPortMicPres[127][0]},
        {"IP Controllers", "Controller State", "Remo1 32", F.mIPControllers[63]},
        {"IP Controllers", "Controller State", "Remo6 8", F.mIPControllers[7]},
        {"IP Controllers", "Controller State", "Remo8 8", F.mIPControllers[23]},
        {"GPIO Controllers", "GPO 3", "GPIO 2", F.mGPIOControllers[1][10]},
        {"Unit GPIO", "Unit GPO 2", "Unit GPIO", F.mOther[9]},
        {"I/O Patchbay", "Insert Patchbay", "I/O Patchbay", F.mChannelMapper[1]},
        {"Level Sensing Switches", "Switch 10", "Setup", F.mOther[19]},
        {"Other", "AMM", "Other", F.mOther[2]},
        {"Other", "Front Panel Brightness", "Other", F.mOther[5]},
        {"Other", "AEC 12", "Other", F.mExpanderControl[11]},
        {"Front Panel Controls", "Button 8", "LED", F.mOther[35]},
    };
    for (const auto &Box : BOXES) {
        SCOPED_TRACE(std::string(Box.mGrid) + ", " + Box.mColumn);
        Box.mFlag = false;
        // Built anew for each box, so that it starts from F with exactly one flag off.
        cCombinedSafesFiltersBackend Scope(Context(), F);
        EXPECT_EQ(Scope.statusAll(), CELL_PARTIAL);
        // Reading a filter in and giving it out again without a click must lose nothing.
        EXPECT_EQ(Cleared(Scope.ApplyAllFilters()), Cleared(F));
        Click(GridOf(Scope, Box.mGrid), Box.mColumn, Box.mRow);
        // One click makes everything ticked, so this box stands for the cleared flag and for no
        // other that was off.
        EXPECT_EQ(Scope.statusAll(), CELL_CHECKED);
        Box.mFlag = true;
    }
}

// The edits of "Speaker Processing" in row "4: " and of "Balance" in row "7: " need this set of
// zones, as a zone without ways or without a partner has nothing there to change.
TEST_F(cScopeOfZem32Test, EachBoxKeepsItsSettingFromARecall)
{
    // Zone 4 has a crossover, 7 and 8 are a pair.
    Context().mConfiguration.SetZonesConfig(8, {false, false, false, true}, {0, 0, 0, 2});
    Settle();
    TryGuardedEditsOfThisModel();
}

// Runs the rows marked for this model; the others belong to the smaller one.
TEST_F(cScopeOfZem64Test, EachBoxKeepsItsSettingFromARecall)
{
    TryGuardedEditsOfThisModel();
}

TEST_F(cPresetsTest, WhatAnotherOneHasTakenOutOfTheScopeMeanwhileStaysOut)
{
    Preset(1).store();
    mPresets->setSafesFiltersFromScene(0);
    Settle();
    cUnitSceneSafesOrRecallFilter Others;
    Others.mChannelMapper[sChannelMapperSceneSafeRecallFilter::eOutputPatch] = false;
    // Comes after the page has loaded its scope, so the page was filled from a filter that still
    // had the output patch in it.
    SendToUnit(SceneMessage(M_SCENE_SET_RECALL_FILTERS, UWORD(0), Others));
    Settle();
    Click(GridOf(*mPresets->combinedSafesFiltersBackend(), "Input Processing"), "PEQ", "1: ");
    // Only the user's own change may go out. Sending the page's whole filter would switch the
    // output patch on again.
    mPresets->applySafesFiltersToScene(0);
    Settle();

    cUnitScene Scene;
    ASSERT_TRUE(cUnitSceneStorageManager::LoadScene(0, Scene));
    // The expected scope is the other program's filter with the one click added.
    Others.mInputs[0][sInputSceneSafeRecallFilter::ePEQ] = false;
    EXPECT_EQ(Scene.mRecallFilters, Others);
    EXPECT_THAT(mDialogs, IsEmpty());
}

TEST_F(cPresetsTest, AScopeIsCopiedOverNoneThatTheUserWasNotAskedAbout)
{
    Preset(1).store();
    Preset(2).store();
    mPresets->setSafesFiltersFromScene(0);
    Settle();
    mConnectedUnit.mIsSilent = true;
    cFilter Others;
    Others.mChannelMapper[sChannelMapperSceneSafeRecallFilter::eOutputPatch] = false;
    SendToUnit(SceneMessage(M_SCENE_SET_RECALL_FILTERS, UWORD(1), Others));
    // The news waits for the event loop.
    Tick(10);
    // The backend has not yet heard of the other scope, so it sees nothing worth asking about.
    EXPECT_EQ(mPresets->shouldConfirmGridItemsChosen(0, {1}), "");
    mPresets->gridItemsChosen(0, {1});
    Settle();
    // The copy is refused with one message, because it would overwrite a scope that no question
    // had mentioned. After Settle the backend knows that scope and asks.
    EXPECT_THAT(mDialogs, SizeIs(1));
    EXPECT_NE(mPresets->shouldConfirmGridItemsChosen(0, {1}), "");
    mPresets->gridItemsChosen(0, {1});
    Settle();
    // Having been asked, the user may overwrite: preset 1 has a full scope, and now preset 2 has
    // it too.
    EXPECT_TRUE(Preset(2).hasAllFiltersSet());
}

TEST_F(cPresetsTest, ThePagesWaitUntilAllPresetsHaveTheCopiedScope)
{
    mPresets->setSafesFiltersFromScene(0);
    Settle();
    Click(GridOf(*mPresets->combinedSafesFiltersBackend(), "Input Processing"), "PEQ", "1: ");
    bool IsCopied = false;
    QObject::connect(&*mPresets, &cSceneManagerBackend::scopeCopied, [&] { IsCopied = true; });
    mPresets->gridItemsChosen(0, {0, 1, 2, 3, 4, 5});
    // The limit of 100 turns keeps a copy that does not finish from hanging the test; the check
    // after the loop then fails.
    for (int Turn = 0; Turn < 100 && !IsCopied; ++Turn) {
        // Checked before the turn, so the view must be busy as soon as the items are chosen and
        // stay so until the signal.
        EXPECT_TRUE(mMainView.IsBusy()) << Turn;
        Run();
    }
    EXPECT_TRUE(IsCopied);
    EXPECT_FALSE(mMainView.IsBusy());
}

TEST_F(cPresetsTest, TheEqualisersOfAPairAreLeftAlone)
{
    Context().mConfiguration.SetInputsStereoConfig({true});
    Settle();
    // A deque does not move its elements when it grows, so the drivers collected in Switches stay
    // valid.
    std::deque<cParamHub> Hubs;
    std::vector<cParamHubBoolDriver *> Switches;
    for (int Input = 0; Input < 3; ++Input) {
        Hubs.emplace_back("EQ " + std::to_string(Input), nParametricEQ::OF_INPUT.Name(Input),
                          nParametricEQ::OF_INPUT.mParameters);
        Switches.push_back(Hubs.back().Driver(nParametricEQ::STORED_BYPASS));
    }
    Preset(1).store();
    mPresets->setSafesFiltersFromScene(0);
    Settle();
    cSafesFilterBackend &Grid = GridOf(*mPresets->combinedSafesFiltersBackend(), "Input Processing");
    Click(Grid, "PEQ", "1: ");
    // Column 5 is PEQ and row 2 the pair. The heading of its inputs in row 1 and the heading of
    // all columns in column 0 are partly ticked, while input 3 is untouched.
    EXPECT_THAT((std::array{Grid.statusAt(5, 2), Grid.statusAt(5, 1), Grid.statusAt(0, 2), Grid.statusAt(5, 3)}),
                ElementsAre(CELL_UNCHECKED, CELL_PARTIAL, CELL_PARTIAL, CELL_CHECKED));
    // The pair takes a single row, or input 3 would be one place further down.
    EXPECT_EQ(PlaceOf(Grid.yAxisNodes(), "3: "), 3);
    mPresets->applySafesFiltersToScene(0);
    // Flipping all three against the stored value makes the recall visible: only a switch that
    // goes back was in the scope.
    const bool Stored = Switches[0]->value();
    for (auto *Switch : Switches)
        Switch->setValue(!Stored);
    Settle();
    Preset(1).recall();
    Settle();
    // One click on the pair protects both of its inputs, and the third is recalled.
    EXPECT_THAT((std::array{Switches[0]->value(), Switches[1]->value(), Switches[2]->value()}),
                ElementsAre(!Stored, !Stored, Stored));
    EXPECT_FALSE(Preset(1).hasAllFiltersSet());
    EXPECT_THAT(mDialogs, IsEmpty());
}

TEST_F(cPresetsTest, AScopeForOneRoomLeavesAloneZonesThatHaveGone)
{
    Preset(1).store();
    // Ten zones, the first with two ways, so that zone index 12 has no row while the scope is
    // edited.
    Context().mConfiguration.SetZonesConfig(10, {}, {2});
    Settle();
    mPresets->setSafesFiltersFromScene(0);
    Settle();
    Click(GridOf(*mPresets->combinedSafesFiltersBackend(), "Zone Processing"), "Delay", "2: ");
    mPresets->applySafesFiltersToScene(0);
    Settle();
    Context().mConfiguration.SetZonesConfig(16, {}, {});
    Settle();

    cUnitScene Scene;
    ASSERT_TRUE(cUnitSceneStorageManager::LoadScene(0, Scene));
    using tZone = sMixSceneSafeRecallFilter;
    const auto &Zones = Scene.mRecallFilters.mMixes;
    // Zone index 12 had no box, yet its delay has left the scope along with that of zone 2. A zone
    // without a row loses a setting as soon as a shown zone does, and only that setting: its
    // limiter stays in.
    EXPECT_THAT((std::array{Zones[1][tZone::eDelay], Zones[12][tZone::eDelay]}), Each(false));
    EXPECT_THAT((std::array{Zones[0][tZone::eDelay], Zones[12][tZone::eLimiter]}), Each(true));
    EXPECT_THAT(mDialogs, IsEmpty());
}

TEST_F(cPresetsTest, CrossoverWaysAreRecalledWhenAnyZoneIs)
{
    // Ten zones with 2 + 4 ways make sixteen mixes, so indices 10 to 15 are ways without rows of
    // their own.
    Context().mConfiguration.SetZonesConfig(10, {true}, {0, 0, 2, 4});
    Settle();
    cCombinedSafesFiltersBackend Scope(Context(), {});
    EXPECT_EQ(Scope.safesFiltersBackends()->count(), 14);
    // Everything starts ticked, so this click unticks all boxes, and the three after it tick some
    // again.
    Scope.statusAllClick();
    // A heading ticks all zones below it, here indices 8 and 9.
    Click(GridOf(Scope, "Zone Processing"), "Delay", "Zones 9-10");
    Click(GridOf(Scope, "Input Mixing"), "On 1: ", "4: ");
    Click(GridOf(Scope, "Zone Mixing"), "To 3: ", "4: ");
    const cFilter F = Scope.ApplyAllFilters();
    // Delay of mix 15 follows the ticked zones 9 and 10. Input 4 has "On" for the pair, which
    // covers index 77 as its right half and the way at 76 + 15. A crosspoint from a way, as in
    // mMixes[15][14], needs just one ticked "To" box anywhere. The last two flags stay set
    // although none of the three clicks names them.
    EXPECT_THAT((std::array{F.mMixes[15][5], F.mInputs[3][77], F.mInputs[3][76 + 15], F.mMixes[3][14 + 10],
                            F.mMixes[15][14], F.mMixes[0][238], F.mOther[4]}),
                Each(true));
    // Ways follow only their own kind of setting and row: no limiter is ticked, no "On" between
    // zones, and nothing for input 5 or zone 5.
    EXPECT_THAT((std::array{F.mMixes[0][5], F.mMixes[15][6], F.mInputs[3][78], F.mInputs[4][76 + 15],
                            F.mMixes[4][14 + 10], F.mMixes[15][78], F.mMixes[15][238], F.mANC[15]}),
                Each(false));
}

TEST_F(cPresetsTest, ClosingABranchHidesAllBelowAndOpeningRestoresIt)
{
    cCombinedSafesFiltersBackend Scope(Context(), {});
    cSafesFilterBackend &Grid = GridOf(Scope, "Input Processing");
    std::vector<int> Rows;
    // Place 1 opens the first eight inputs, 3 + 8 = 11 rows. Place 2 is an input without children,
    // and 99 is past the end, so neither changes anything. Place 0 closes down to one row, and its
    // second toggle brings back the open branch below it as well.
    for (const int Place : {1, 2, 0, 0, 99}) {
        Grid.toggleOpenY(Place);
        Rows.push_back(Grid.rowCount());
    }
    EXPECT_THAT(Rows, ElementsAre(11, 11, 1, 11, 11));
}

} // namespace
