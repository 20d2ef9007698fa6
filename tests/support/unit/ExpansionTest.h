/*
 * Test fixture that drives an expansion over a scripted bus instead of real hardware. A test calls
 * Start first, because it fills the optionals that Run dereferences; calling it again rebuilds
 * both objects on reopened storage. Run then moves the bus, the expansion and the rest of the
 * system forward in step, while Send and Value act as a client and a new subscriber.
 */
#pragma once

#include "ScriptedBus.h"
#include "UnitTest.h"

#include "base/FormatText.h"
#include "unit/expansion/Expansion.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using tBytes = std::vector<UBYTE>;

/// The two ports of a Zem-64 on a scripted bus, and its patch bay.
class cExpansionTest : public cUnitTest {
protected:
    struct sSwitch : cEthernetSwitchSetup {
        void SetPortEnabledState(bool Enabled) override { mStates.push_back(Enabled); }
        std::vector<bool> mStates;
    };

    /// Again: after a power cycle.
    void Start()
    {
        // The expansion goes first because it was built on the mapper, and both go before their
        // storage is reopened.
        mExpansion.reset();
        mMapper.reset();
        ReopenStorage();
        mMapper.emplace(*mStorage, mConfiguration, 12, mRecall, nullptr);
        mExpansion.emplace(nZemUnitType::ZEM_64_VARROW, mHardware, *mStorage, *mMapper, mRecall);
        while (gSystemBuilder->IsBusy())
            Tick();
    }

    void Run(int Ticks)
    {
        for (int i = 0; i < Ticks; ++i) {
            mBus->Wait(std::chrono::milliseconds(20));
            mExpansion->TickEvent();
            Tick();
        }
    }
    // 51 ticks of 20 ms make 1020 ms, so a timeout of whole seconds has passed: 2 gives 102 ticks,
    // 2040 ms.
    void RunSeconds(int Seconds) { Run(51 * Seconds); }

    void Send(const std::string &Name, UWORD Method, tBytes Data = {})
    {
        cZuNetMessage Message;
        Message.SetValues(std::span(Data));
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = mClient.Find(Name);
        Message.mSource = mClient.GetHandle();
        Message.mMethod = Method;
        SyscallSendMessage(Message);
        Deliver();
    }

    /// What a new subscriber is told.
    static std::vector<int> Value(const std::string &Name, UWORD Parameter)
    {
        cRecordingObject Asker("Asker");
        Link({Parameter, 0x1000, Name, "Asker", false, true});
        return Asker.Received(0x1000).at(0);
    }

    const std::shared_ptr<sSwitch> mSwitch = std::make_shared<sSwitch>();
    // Order matters here: the switch must exist before this line, and the bus is fitted to this
    // hardware.
    sUnitHardware mHardware{.mEthernetSwitch = mSwitch};
    const std::shared_ptr<cScriptedBus> mBus = cScriptedBus::FitTo(mHardware);
    cRecordingObject mClient{"Client", 400};
    cMixerConfiguration mConfiguration{64, 64};
    sRecall mRecall;
    std::optional<cChannelMapper> mMapper;
    std::optional<cExpansion> mExpansion;
};
