/*
 * Compares the role names that list models derive from their item classes with the names that
 * pages read, so that a property which is renamed, moved or dropped is noticed here. Model() asks
 * an empty list model of one item class for its roles, joins their names in the order of their
 * numbers and returns them beside the expected text. The test then goes through the table and
 * compares the two texts of each entry.
 */
#include "app/channels/GroupBackend.h"
#include "app/channels/SourceSelectorSourceBackend.h"
#include "app/context/TrackNameBackend.h"
#include "app/controllers/IPCStatusHub.h"
#include "app/finding/AvailableUnit.h"
#include "app/scenes/EmbeddedRecallFormBackend.h"
#include "app/scenes/SafesFilterBackend.h"
#include "app/scenes/SceneBackend.h"
#include "app/scenes/ScheduledEventBackend.h"
#include "app/services/PlayingTrack.h"
#include "app/services/UserProfileQObj.h"
#include "app/tools/RTABackend.h"
#include "ui/drivers/SwitchDrivers.h"
#include "ui/grids/GridItems.h"
#include "ui/lists/GridSelection.h"

#include <gtest/gtest.h>

namespace {

// Both texts hold role names with one space between them: mRoles those that the model has,
// mExpected those that it should have. The class name only tells in a failure which entry it was.
struct sListModel {
    std::string mItemClass;
    std::string mRoles;
    std::string mExpected;
};

/// The roles of a model from the first property of its items on, in the order of their numbers.
template <class tItem>
sListModel Model(const char *Expected)
{
    // The model needs no items for this, as the roles come from the item type.
    const QHash<int, QByteArray> Roles = QQmlObjectListModel<tItem>().roleNames();
    std::string Text;
    // The numbers must follow each other without a gap, since the loop ends at the first one that
    // the model doesn't know. For cRTABand, UserRole + 2 is value, + 3 is bottomOfMeter and + 4 is
    // topOfMeter, and the next number ends it.
    for (int Role = Qt::UserRole + 2; Roles.contains(Role); ++Role)
        Text += (Text.empty() ? "" : " ") + Roles[Role].toStdString();
    return {tItem::staticMetaObject.className(), Text, Expected};
}

/// Pages read these names. Those of inputs and zones are left to the tests of their pages.
TEST(cListModelsTest, HaveTheRolesThatPagesRead)
{
    // The order counts as well, because the texts are compared as wholes: a property added in the
    // middle of an item class has to be added at the same place here. Where a text goes on in a
    // second literal, the space between the two names must stay inside one of the quotes, as the
    // literals are joined without one.
    const sListModel MODELS[] = {
        Model<cGridSelectionBackend>("title emptyInfoString columns rows itemWidth itemHeight items elideLabels"),
        Model<cGridSelectionBackendItem>("text selected initialSelected selectable highlighted visible param1 param2 "
                                         "minimumPixelSize dimmedText hoveredInfoString hasBorderColour borderColour"),
        Model<cQtBooleanSwitchDriver>("netObjectName value"),
        Model<cQtIntegerSwitchDriver>("netObjectName integerValue value"),
        Model<cAvailableUnit>(
            "unitName unitNameAndVersion version unitTypeString requiresUpdate isLaterVersionThanMe address target"),
        Model<cGroupBackend>(
            "isInputChannel isZoneChannel isZoneInputCross isZoneZoneCross isZoneExpanderCross isGroup "
            "channelNumber isStereoLHS isStereoRHS name numberedName colourIndex colour groupNumber "
            "faderDriver muteSwitchDriver assignedInputs assignedZones"),
        Model<cUserProfileQObj>("userName comment isActive permissions isAdmin"),
        Model<cSourceSelectorSourceBackend>("name colourIndex onLevel onLevelDriver channel channelOff isInputChannel "
                                            "isGroupChannel channelName routedDriver mutedDriver totalDriver"),
        Model<cIOGridAxisItemBackend>("label name hasColour colour extraText available audioSourceType "
                                      "audioSourceChannel patchType patchChannel"),
        Model<cEmbeddedRecallInfo>("unitName sceneName delayTime"),
        Model<cSceneBackend>("sceneNumber name description locked hasData hasEmbeddedRecall hasExternalControl "
                             "hasTrackPlayback hasAllFiltersSet lacksTrack"),
        Model<cSafesFilterBackend>("label note xAxisNodes yAxisNodes xAxisNodesTotalVisible yAxisNodesTotalVisible "
                                   "cells rootCellStatus"),
        Model<cRTABand>("value bottomOfMeter topOfMeter"),
        Model<cAudioPlaybackTrack>("name uniqueIndex"),
        Model<cPlayingTrack>("name track channel playState"),
        Model<cScheduledEventBackend>(
            "eventNumber isActive isOnce sceneNumber trackNumber lacksTarget trackChannel emailLogs "
            "monday tuesday wednesday thursday friday saturday sunday hour minute second "
            "isActiveString timeString daysString eventDescription"),
        Model<cIPCStatusManagerList>("managers"),
        Model<cIPCStatusManager>("unitName unitAssigned unitState unitConnected unitError"),
    };
    // Within the loop, Model is the entry and hides the function template of that name. A mismatch
    // doesn't stop the loop, so one run shows all entries that differ.
    for (const sListModel &Model : MODELS)
        EXPECT_EQ(Model.mRoles, Model.mExpected) << Model.mItemClass;
}

} // namespace
