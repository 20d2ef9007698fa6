#pragma once

#include "app/context/PageContext.h"
#include "app/hub/HubBackend.h"
#include "model/protocol/DirectOutput.h"

/// Where the direct outputs of all inputs take their signal, and what they follow.
class cDirectOutFormBackend : public cHubBackend {
    Q_OBJECT
    HUB_PARAMETER(mHub, followAllSwitch, nGlobalDirectOutputs::FOLLOW_ALL)
    HUB_PARAMETER(mHub, followChFader, nGlobalDirectOutputs::FOLLOW_FADER)
    HUB_PARAMETER(mHub, followChMute, nGlobalDirectOutputs::FOLLOW_MUTE)
    Q_PROPERTY(QStringList sourcePoints READ sourcePoints CONSTANT)
    /// A place among them; -1 for a point that is not offered.
    Q_PROPERTY(int sourceIndex READ sourceIndex WRITE setSourceIndex NOTIFY sourceIndexChanged)

public:
    explicit cDirectOutFormBackend(cPageContext &Context);

    static QStringList sourcePoints();
    int sourceIndex() const;
    void setSourceIndex(int Index);

signals:
    void sourceIndexChanged();

private:
    cParamHubUBYTEDriver *const mSource = mHub.Driver(nGlobalDirectOutputs::SOURCE_POINT);
};
