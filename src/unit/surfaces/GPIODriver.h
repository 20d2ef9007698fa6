/*
 * Presents the board's contacts as switches and its outputs as LEDs, and sets a soft control
 * manager beside them. Contacts are read through the board driver by pin, and LED writes go back
 * to it as plain on or off. All of them share the one board driver by reference, so it has to
 * outlive them.
 */
#pragma once

#include "SoftControlManager.h"

#include "unit/board/HWGPIODriver.h"
#include "zunet/controls/LEDBaseDriver.h"
#include "zunet/controls/SwitchBaseDriver.h"

/// "GPIO Manager": what the unit's own contacts do, and what its outputs show.
class cGPIOManager : public cSoftControlManager {
public:
    explicit cGPIOManager(const sUnit &Unit);
};

/// The board's contacts and outputs as net objects, and their manager.
class cGPIODriver {
public:
    cGPIODriver(cHWGPIODriverBase &Board, const cSoftControlManager::sUnit &Unit);

private:
    class cInput : public cSwitchBaseDriver {
    public:
        cInput(cHWGPIODriverBase &Board, int Port, UBYTE Pin)
            : cSwitchBaseDriver(nGPIO::INPUT.Name(Port), true), mBoard(Board), mPin(Pin)
        {
        }

        UBYTE ReadSwitch() override { return mBoard.GetGPIState(mPin); }
        // A contact is an input, so there is nothing to write back.
        void WriteSwitch(UBYTE) override { }

    private:
        cHWGPIODriverBase &mBoard;
        const UBYTE mPin;
    };

    class cOutput : public cLEDBaseDriver {
    public:
        cOutput(cHWGPIODriverBase &Board, int Port, eHWGPIOIdents Pin)
            : cLEDBaseDriver(nGPIO::OUTPUT.Name(Port)), mBoard(Board), mPin(Pin)
        {
        }

        // An output knows no brightness or colour: 0 switches it off, while 1 and 200 both switch
        // it on.
        void WriteLed(UBYTE State) override { mBoard.SetGPOState(mPin, State != 0); }

    private:
        cHWGPIODriverBase &mBoard;
        const eHWGPIOIdents mPin;
    };

    cInput mInputs[nGPIO::KEYS.mKeys];
    cOutput mOutputs[nGPIO::KEYS.mKeys];
    // Declared last, so that the manager is built after the contacts and outputs and destroyed
    // before them.
    cGPIOManager mManager;
};
