/*
 * Joins two inputs and two outputs of the board to a soft control manager, so that an input works
 * as a key and the LED state of a key goes to an output.
 */
#include "GPIODriver.h"

cGPIOManager::cGPIOManager(const sUnit &Unit)
    : cSoftControlManager(nGPIO::OBJECT, Unit, {5034, 5195},
                          {.mParameters = nGPIO::KEYS,
                           .mLabel = "GPIO Mgr",
                           .mPlainLEDs = true,
                           .mRecalledKeys = &Unit.Recalled(sOtherSceneSafeRecallFilter::eGPInputs),
                           .mRecalledLEDs = &Unit.Recalled(sOtherSceneSafeRecallFilter::eGPOutputs)})
{
    // The links go by object name and pair the input, key and output of the same port number.
    for (int Port = 0; Port < nGPIO::KEYS.mKeys; ++Port) {
        QueueLink({nGPIO::INPUT.Name(Port), PARAMETER_BASE}, {GetName(), nGPIO::KEYS.KeyStates()[Port].mId});
        QueueLink({GetName(), nGPIO::KEYS.LEDStates()[Port].mId}, {nGPIO::OUTPUT.Name(Port), PARAMETER_BASE});
    }
    Start();
}

cGPIODriver::cGPIODriver(cHWGPIODriverBase &Board, const cSoftControlManager::sUnit &Unit)
    : mInputs{{Board, 0, GPI_1}, {Board, 1, GPI_2}}, mOutputs{{Board, 0, GPO_1}, {Board, 1, GPO_2}}, mManager(Unit)
{
}
