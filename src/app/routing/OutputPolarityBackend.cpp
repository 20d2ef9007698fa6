#include "OutputPolarityBackend.h"

#include "app/context/PageContext.h"
#include "ui/lists/GridSelection.h"

#include <algorithm>

namespace {

constexpr UWORD LOCAL_OUTPUTS = 0x1000;
constexpr UWORD TETHER_OUTPUTS = 0x100C;
constexpr UWORD IO_PORT_OUTPUTS = 0x108C;
constexpr int OUTPUTS_OF_A_PORT = 128;
constexpr UWORD NUMBER_OF_PARAMETERS = IO_PORT_OUTPUTS + OUTPUTS_OF_A_PORT - PARAMETER_BASE;

/// The more outputs, the smaller their buttons.
sGridSelectionPage PageFor(const QString &Title, int Outputs)
{
    if (Outputs > 64)
        return {.mTitle = Title, .mColumns = 16, .mItemWidth = 37, .mItemHeight = 25, .mElideLabels = true};
    return {
        .mTitle = Title, .mColumns = Outputs > 16 ? 8 : 4, .mItemWidth = 100, .mItemHeight = 30, .mElideLabels = true};
}

} // namespace

cOutputPolarityBackend::cOutputPolarityBackend(cPageContext &Context)
    : cHubBackend("SM Output Polarity", Context.Path("Output Socket Polarity"), NUMBER_OF_PARAMETERS)
{
    AddOutputs(cChannelMapperBase::eLocalOutput, "Local Outputs", LOCAL_OUTPUTS, Context.mUnit.mNumberOfLocalOutputs);
    if (Context.mUnit.mType == nZemUnitType::ZEM_64_VARROW)
        AddOutputs(cChannelMapperBase::eTetherOutput, "Tether Outputs", TETHER_OUTPUTS, OUTPUTS_OF_A_PORT);
    AddOutputs(cChannelMapperBase::eIOPortOutput, "I/O Port Outputs", IO_PORT_OUTPUTS, OUTPUTS_OF_A_PORT);
}

void cOutputPolarityBackend::AddOutputs(cChannelMapperBase::ePatchType Type, const QString &Title, UWORD FirstParameter,
                                        int Count)
{
    sOutputs &Outputs = mOutputs.emplace_back(sOutputs{Type, Title, {}});
    for (int i = 0; i < Count; ++i)
        Outputs.mDrivers.append(mHub.BoolDriverForParam(UWORD(FirstParameter + i)));
}

cParamHubBoolDriver *cOutputPolarityBackend::OutputPolarityDriver(int PatchType, int Index) const
{
    const auto Outputs = std::ranges::find(mOutputs, PatchType, [](const sOutputs &Kind) { return int(Kind.mType); });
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
        for (int i = 0; i < Drivers.size(); ++i)
            Items.append({.mText = QString::number(i + 1),
                          .mParam1 = int(Type),
                          .mParam2 = i,
                          .mSelected = Drivers[i]->value()});
        Picker->AddPage(PageFor(Title, Drivers.size()), Items);
    }
    return Picker;
}

void cOutputPolarityBackend::gridItemsChanged(int, const QList<int> &Params, const QList<bool> &Selected)
{
    for (int i = 0; i < Selected.size(); ++i) {
        if (auto *Driver = OutputPolarityDriver(Params.value(2 * i), Params.value(2 * i + 1)))
            Driver->setValue(Selected[i]);
    }
}
