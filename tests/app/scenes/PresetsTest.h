#pragma once

#include "RunningUnitTest.h"

#include "app/scenes/SceneManagerBackend.h"
#include "model/protocol/Mixer.h"

/// The backend of presets on a unit of this process.
class cPresetsTest : public cRunningUnitTest {
protected:
    explicit cPresetsTest(nZemUnitType::eZemUnitType Type = nZemUnitType::ZEM_16_MOBBET, int Channels = 16,
                          const sUnitHardware &Hardware = {.mIsInRack = true})
    {
        mHardware = Hardware;
        Start(Type, Channels);
        mPresets.emplace(Context());
        QObject::connect(&mMainView, &cMainView::ShowDialog, [this](const QString &Text) { mDialogs.append(Text); });
        Settle();
    }

    /// Each request takes a turn of the event loop.
    static void Settle()
    {
        for (int Turn = 0; Turn < 12; ++Turn)
            Run();
    }

    cSceneBackend &Preset(int Number) { return *mPresets->Scene(Number - 1); }

    /// As another program does.
    void SendToUnit(const cZuNetMessage &Message, const char *Object = "Unit Scene Manager")
    {
        Context().mCommands.Send(Object, Message);
    }

    QStringList mDialogs;
    std::optional<cSceneManagerBackend> mPresets;
};
