/*
 * Lets a test work a unit as a person and another program would: it writes parameters by object
 * name and number, lets the messages arrive, and reads values back as a new subscriber. The test
 * shares the board and the player with the hardware given to the unit, so it can set inputs and
 * see outputs while the unit runs.
 */
#pragma once

#include "ScriptedBoard.h"
#include "ScriptedPlayer.h"
#include "VelBoxTest.h"

using tBytes = std::vector<UBYTE>;

/// A Zem-32 with a scripted board. Settings are written out as they travel.
class cSurfacesTest : public cVelBoxTest {
protected:
    /// A parameter of an object.
    struct sValue {
        const char *mObject;
        UWORD mParameter;
    };

    cSurfacesTest()
    {
        // Start() hands mHardware to the unit, so the scripted parts have to be in it before.
        mHardware.mGPIODriver = mBoard;
        mHardware.mAudioPlayer = mPlayer;
        Start(nZemUnitType::ZEM_32_TINDLE);
    }

    /// From -60 dB, below which it is off, to +10 dB.
    static tBytes Level(UBYTE Function, UBYTE A, UBYTE B = 0) { return {Function, 1, A, B, 0x44, 0, 0x8A, 0, 1}; }

    static tBytes Paging(UBYTE Input, std::initializer_list<int> Zones)
    {
        // Three bytes of header, then one for each of 64 zones: zones 0 and 5 set bytes 3 and 8.
        tBytes Setting = {21, 1, Input};
        Setting.resize(3 + 64);
        for (int Zone : Zones)
            Setting[3 + Zone] = 1;
        return Setting;
    }

    void Set(sValue Value, const tBytes &Data)
    {
        Send(Value.mObject, Value.mParameter, std::span(Data));
        Deliver();
    }

    /// What a new subscriber is told last.
    std::vector<int> Bytes(sValue Value)
    {
        cRecordingObject Asker("Asker");
        Link({Value.mParameter, 0x1000, Value.mObject, "Asker", false, true});
        const auto Answers = Asker.Received(0x1000);
        return Answers.empty() ? std::vector<int>() : Answers.back();
    }

    int Number(sValue Value)
    {
        int Number = 0;
        // High byte first: 1 and 2 give 258. No answer gives 0.
        for (int Byte : Bytes(Value))
            Number = Number << 8 | Byte;
        return Number;
    }

    void Tap(sValue Key)
    {
        Set(Key, {1});
        Set(Key, {0});
    }

    cMixerConfiguration Configuration() { return cMixerConfiguration(mUnit->GetAudioCore().GetMixerConfiguration()); }

    const std::shared_ptr<cScriptedBoard> mBoard = std::make_shared<cScriptedBoard>();
    const std::shared_ptr<cScriptedPlayer> mPlayer = std::make_shared<cScriptedPlayer>();
};
