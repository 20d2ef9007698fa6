#pragma once

#include "CheckBoxGridAxis.h"

#include "model/scenes/UnitSceneSafesOrRecallFilter.h"

class cPageContext;
struct sConnectedUnit;

/// One grid of the recall scope.
struct sRecallCategory {
    Q_DECLARE_TR_FUNCTIONS(sRecallCategory)

public:
    /// The flag that the indexes of two leaves stand for.
    using fFlag = bool &(*)(cUnitSceneSafesOrRecallFilter &Filter, int Column, int Row);

    /// Those that the connected unit has, in the order in which they are shown.
    static std::vector<sRecallCategory> AllOf(cPageContext &Context);

    QString mLabel;
    cCheckBoxGridAxisNode mColumns;
    cCheckBoxGridAxisNode mRows;
    fFlag mFlag;
    bool mIsPresent = true;
    /// What its boxes do not tell.
    QString mNote = {};
};

/// The mixes behind the zones carry crossover ways and have no boxes: what is recalled of any zone is recalled of them.
void DeriveFlagsOfCrossovers(cUnitSceneSafesOrRecallFilter &Filter, const sConnectedUnit &Unit, int Zones);
