#pragma once

#include "MessagingCoreTest.h"

#include "app/context/PageContext.h"
#include "base/FileLocations.h"
#include "unit/assembly/VelBox.h"

#include <QCoreApplication>
#include <QTemporaryDir>

/// A whole unit in the test's own process.
class cRunningUnitTest : public cMessagingCoreTest {
protected:
    ~cRunningUnitTest() override { Stop(); }

    void Start(nZemUnitType::eZemUnitType Type = nZemUnitType::ZEM_16_MOBBET, int Channels = 16, int LocalOutputs = 0)
    {
        cFileLocations::SetRoot(mFolder.path());
        cFileLocations::ConfigureForUnitType(Type);
        const cPollLock Lock;
        mUnit = std::make_unique<cVelBox>(Type, mHardware);
        mUnit->Initialise("Hall");
        mConnectedUnit = {.mType = Type,
                          .mNumberOfInputs = Channels,
                          .mNumberOfMixes = Channels,
                          .mNumberOfLocalOutputs = LocalOutputs};
    }

    void Stop()
    {
        if (mUnit)
            mUnit->DestroyEmailNotificationManagerThread();
        const cPollLock Lock;
        mContext.reset();
        mUnit.reset();
    }

    /// What backends get. From the first call on it follows the unit.
    cPageContext &Context()
    {
        if (!mContext) {
            const cPollLock Lock;
            mContext.emplace(mConnectedUnit, mMainView);
        }
        return *mContext;
    }

    /// Until all links are made, edits are out and values are in.
    static void Run(int Ticks = 2)
    {
        do {
            do {
                Tick();
            } while (gSystemBuilder->IsBusy());
            Tick(Ticks);
            QCoreApplication::processEvents();
        } while (gSystemBuilder->IsBusy());
    }

    QTemporaryDir mFolder;
    /// For the next Start.
    sUnitHardware mHardware;
    std::unique_ptr<cVelBox> mUnit;
    sConnectedUnit mConnectedUnit;
    cMainView mMainView;

private:
    std::optional<cPageContext> mContext;
};
