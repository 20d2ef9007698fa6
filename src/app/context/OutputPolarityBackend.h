#pragma once

#include "app/hub/HubBackend.h"
#include "model/mixer/ChannelMapperBase.h"

class cGridSelectionTabsBackend;
class cChannelMapperManager;
struct sConnectedUnit;

/// Which outputs of the unit have their polarity inverted.
class cOutputPolarityBackend : public cHubBackend {
    Q_OBJECT

public:
    cOutputPolarityBackend(const sConnectedUnit &Unit, const cChannelMapperManager &Mapper);

    /// By the kind of patch point that feeds the output; null for one that the unit does not have.
    cParamHubBoolDriver *OutputPolarityDriver(int PatchType, int Index) const;

    /// The picker changes the outputs by itself.
    Q_INVOKABLE QObject *createOutputPolaritySelection();
    Q_INVOKABLE void gridItemsChanged(int GridType, const QList<int> &Params, const QList<bool> &Selected);

private:
    struct sOutputs {
        cChannelMapperBase::ePatchType mType;
        QString mTitle;
        QVector<cParamHubBoolDriver *> mDrivers;
    };

    std::vector<sOutputs> mOutputs;
};
