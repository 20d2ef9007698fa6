#include "ui/drivers/SwitchDrivers.h"
#include "ui/lists/GridSelection.h"

#include <gtest/gtest.h>

namespace {

struct sListModel {
    std::string mItemClass;
    std::string mRoles;
    std::string mExpected;
};

/// The roles of a model from the first property of its items on, in the order of their numbers.
template <class tItem>
sListModel Model(const char *Expected)
{
    const QHash<int, QByteArray> Roles = QQmlObjectListModel<tItem>().roleNames();
    std::string Text;
    for (int Role = Qt::UserRole + 2; Roles.contains(Role); ++Role)
        Text += (Text.empty() ? "" : " ") + Roles[Role].toStdString();
    return {tItem::staticMetaObject.className(), Text, Expected};
}

/// Pages read these names. Each list that the application shows has a line here.
TEST(cListModelsTest, HaveTheRolesThatPagesRead)
{
    const sListModel MODELS[] = {
        Model<cGridSelectionBackend>("title emptyInfoString columns rows itemWidth itemHeight items elideLabels"),
        Model<cGridSelectionBackendItem>("text selected initialSelected selectable highlighted visible param1 param2 "
                                         "minimumPixelSize dimmedText hoveredInfoString hasBorderColour borderColour"),
        Model<cQtBooleanSwitchDriver>("netObjectName value"),
        Model<cQtIntegerSwitchDriver>("netObjectName integerValue value"),
    };
    for (const sListModel &Model : MODELS)
        EXPECT_EQ(Model.mRoles, Model.mExpected) << Model.mItemClass;
}

} // namespace
