/*
 * Gives the tests of the tools a running unit with the channel and tool backends on top of it. The
 * tools refer to the channels, and both to the context, so they are built in the order unit,
 * channels, tools and taken down in reverse.
 */
#pragma once

#include "RunningUnitTest.h"

#include "app/channels/ChannelBackends.h"
#include "app/tools/ToolBackends.h"

/// The tools and the channels of a unit whose inputs 5/6 and zones 1/2 are pairs; zones 1/2 and 3 have two ways.
class cToolsTest : public cRunningUnitTest {
protected:
    cToolsTest() { Connect(); }

    // May be called again for a unit of another size. References to the old context, channels or
    // tools are invalid afterwards.
    void Connect(nZemUnitType::eZemUnitType Type = nZemUnitType::ZEM_16_MOBBET, int Channels = 16)
    {
        mTools.reset();
        mChannels.reset();
        Stop();
        Start(Type, Channels);
        mChannels.emplace(Context());
        mTools.reset(new sToolBackends{Context(), *mChannels});
        Run();
        Context().mConfiguration.SetInputsStereoConfig({false, false, true});
        SetZones(4, {true}, {2, 2, 2});
    }
    void SetZones(int Zones, const QList<bool> &Pairs, const QList<int> &Ways = {})
    {
        Context().mConfiguration.SetZonesConfig(Zones, Pairs, Ways);
        Run();
        Run();
    }

    cInputChannelBackend &Input(int Number) { return *mChannels->mInputs.itemAt(Number); }
    cZoneChannelBackend &Zone(int Number) { return *mChannels->mZones.itemAt(Number); }
    static cParamHubCCDriver &FirstGain(cPEQBandDriverInterface *Equaliser)
    {
        // The cast relies on bands() listing cPEQBandDrivers, with at least one band.
        return *static_cast<cPEQBandDrivers *>(Equaliser->bands()[0])->gainDriver;
    }

    /// All that an object of the unit holds.
    static QByteArray StoreOf(const std::string &Name)
    {
        QByteArray Store;
        cStoreCopier Reader("Reader");
        Reader.Read({Name}, [&](const cStoreCopier::tStores &Stores) { Store = Stores->front(); });
        // The answer arrives during Run and is written to the local Store, so the function must
        // not return before the reader is idle.
        while (Reader.IsBusy())
            Run();
        return Store;
    }

    std::optional<sChannelBackends> mChannels;
    // Declared after the channels, so it is destroyed before them.
    std::unique_ptr<sToolBackends> mTools;
};
