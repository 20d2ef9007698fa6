/*
 * Keeps the polarity drivers of each kind of output and offers them as a picker with a tab per
 * kind. The constructor fills mOutputs through AddOutputs, and OutputPolarityDriver searches it.
 * The picker's items carry type and index as their two parameters, and gridItemsChanged reads such
 * pairs back to set the drivers.
 */
#include "OutputPolarityBackend.h"

#include "app/context/PageContext.h"
#include "app/context/PickerKit.h"

#include <algorithm>

using namespace nOutputPolarity;

namespace {

} // namespace

cOutputPolarityBackend::cOutputPolarityBackend(cPageContext &Context)
    : cHubBackend("SM Output Polarity", Context.Path(OBJECT.mName), OBJECT.mParameters)
{
    // The count of local outputs is the unit's own, while the other kinds have as many as there
    // are parameters.
    AddOutputs(cChannelMapperBase::eLocalOutput, "Local Outputs", LOCAL, Context.mUnit.mNumberOfLocalOutputs);
    // On other units the picker has no such tab, and a lookup of this type gives null.
    if (Context.mUnit.mType == nZemUnitType::ZEM_64_VARROW)
        AddOutputs(cChannelMapperBase::eTetherOutput, "Tether Outputs", TETHER, TETHER.mCount);
    AddOutputs(cChannelMapperBase::eIOPortOutput, "I/O Port Outputs", IO_PORT, IO_PORT.mCount);
}

void cOutputPolarityBackend::AddOutputs(cChannelMapperBase::ePatchType Type, const QString &Title,
                                        const sIndexed<sFlagParameter> &Parameters, int Count)
{
    sOutputs &Outputs = mOutputs.emplace_back(sOutputs{Type, Title, {}});
    for (int i = 0; i < Count; ++i)
        Outputs.mDrivers.append(mHub.Driver(Parameters[i]));
}

cParamHubBoolDriver *cOutputPolarityBackend::OutputPolarityDriver(int PatchType, int Index) const
{
    const auto Outputs = std::ranges::find(mOutputs, PatchType, [](const sOutputs &Kind) { return int(Kind.mType); });
    // An index out of range, such as -1, gives null here, where operator[] would not allow it.
    return Outputs == mOutputs.end() ? nullptr : Outputs->mDrivers.value(Index);
}

QObject *cOutputPolarityBackend::createOutputPolaritySelection()
{
    auto *Picker = new cGridSelectionTabsBackend({.mSelectionMode = eChangeSeveralPairs,
                                                  .mTitle = "Select which Outputs should have Polarities Inverted",
                                                  .mResultObject = this,
                                                  .mTopLevelChoiceParam1 = -1,
                                                  .mTopLevelChoiceParam2 = -1,
                                                  .mMinimumWidth = 200,
                                                  .mMinimumHeight = 100});
    for (const auto &[Type, Title, Drivers] : mOutputs) {
        QVector<sGridSelectionItem> Items;
        // Labels count from 1 and parameters from 0: the output shown as "1" carries index 0.
        for (int i = 0; i < Drivers.size(); ++i)
            Items.append({.mText = QString::number(i + 1),
                          .mParam1 = int(Type),
                          .mParam2 = i,
                          .mSelected = Drivers[i]->value()});
        Picker->AddPage(PageOfPoints(Title, Drivers.size()), Items);
    }
    return Picker;
}

void cOutputPolarityBackend::gridItemsChanged(int, const QList<int> &Params, const QList<bool> &Selected)
{
    // Params has two numbers for each entry of Selected: for entry 3, the type is at 6 and the
    // index at 7. Pairs without a driver are skipped.
    for (int i = 0; i < Selected.size(); ++i) {
        if (auto *Driver = OutputPolarityDriver(Params.value(2 * i), Params.value(2 * i + 1)))
            Driver->setValue(Selected[i]);
    }
}
