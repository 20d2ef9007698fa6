/*
 * Holds the drivers of the outputs' polarity switches, grouped by family, and offers a picker to
 * change them. The constructor fills the groups from the mapper. Each item of the picker carries
 * its output's type and index, and gridItemsChanged finds the driver to set by these two numbers.
 */
#include "OutputPolarityBackend.h"

#include "ChannelMapperManager.h"
#include "ConnectedUnit.h"
#include "PickerKit.h"

#include <algorithm>

using namespace nOutputPolarity;

cOutputPolarityBackend::cOutputPolarityBackend(const sConnectedUnit &Unit, const cChannelMapperManager &Mapper)
    : cHubBackend("SM Output Polarity", Unit.ConnectedUnitPath(OBJECT.mName), OBJECT.mParameters)
{
    // Families and their sizes are read from the mapper once, here, so it has to be constructed
    // before. A family that is neither local nor tether takes the I/O port parameters.
    for (const auto &[Type, Title] : Mapper.OutputFamilies()) {
        const auto &Parameters = Type == cChannelMapperBase::eLocalOutput    ? LOCAL
                                 : Type == cChannelMapperBase::eTetherOutput ? TETHER
                                                                             : IO_PORT;
        sOutputs &Outputs = mOutputs.emplace_back(sOutputs{Type, Title, {}});
        for (int i = 0; i < Mapper.ShownPoints(Type); ++i)
            Outputs.mDrivers.append(mHub.Driver(Parameters[i]));
    }
}

cParamHubBoolDriver *cOutputPolarityBackend::OutputPolarityDriver(int PatchType, int Index) const
{
    const auto Outputs = std::ranges::find(mOutputs, PatchType, [](const sOutputs &Kind) { return int(Kind.mType); });
    // value() gives null for an index outside the list, so callers need to test only the pointer.
    return Outputs == mOutputs.end() ? nullptr : Outputs->mDrivers.value(Index);
}

QObject *cOutputPolarityBackend::createOutputPolaritySelection()
{
    auto *Picker = new cGridSelectionTabsBackend({.mSelectionMode = eChangeSeveralPairs,
                                                  .mTitle = tr("Select which Outputs should have Polarities Inverted"),
                                                  .mResultObject = this,
                                                  .mTopLevelChoiceParam1 = -1,
                                                  .mTopLevelChoiceParam2 = -1,
                                                  .mMinimumWidth = 200,
                                                  .mMinimumHeight = 100});
    for (const auto &[Type, Title, Drivers] : mOutputs) {
        QVector<sGridSelectionItem> Items;
        // The text counts from 1, while mParam2 keeps the index from 0 that OutputPolarityDriver
        // expects.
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
    // Params is flat, with two numbers for each output: the type and index for Selected[1] are
    // Params[2] and Params[3]. An output without a driver is passed over.
    for (int i = 0; i < Selected.size(); ++i) {
        if (auto *Driver = OutputPolarityDriver(Params.value(2 * i), Params.value(2 * i + 1)))
            Driver->setValue(Selected[i]);
    }
}
