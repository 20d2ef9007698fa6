#pragma once

#include "ControllerTypes.h"
#include "KeyPanel.h"
#include "QtSignalSlotLCDScreenDriver.h"

#include "app/context/PageContext.h"
#include "model/controllers/SoftControlSetting.h"

#include <list>

/// A rotary or fader on the screen that moves one of the unit, within the range that its function gives it.
class cSimulatedControl : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(int networkValue READ networkValue WRITE setNetworkValue NOTIFY networkValueChanged)
    Q_PROPERTY(int min READ min NOTIFY rangeChanged)
    Q_PROPERTY(int max READ max NOTIFY rangeChanged)
    Q_PROPERTY(bool zeroAtMin READ zeroAtMin NOTIFY rangeChanged)
    /// What one notch is worth.
    Q_PROPERTY(int step READ step NOTIFY rangeChanged)

public:
    cSimulatedControl(cUnitMirror &Mirror, const sWallControllerManager &Model, int Control);

    int networkValue() const { return mValue; }
    void setNetworkValue(int Value);
    int min() const { return mRange.mMinimum; }
    int max() const { return mRange.mMaximum; }
    bool zeroAtMin() const { return mRange.mMinusInfinityAtMinimum; }
    int step() const;

signals:
    void networkValueChanged();
    void rangeChanged();

private:
    cUnitMirror &mMirror;
    const UWORD mId;
    const bool mChooses;
    UWORD mValue = 0;
    sLevelRange mRange = {GainWordOf(-59), GainWordOf(10), false};
};

/// Gives a rotary its second function, and ends that. Ending it confirms the choice, so a window that closes leaves it
/// to the unit, which cancels.
class cSimulatedShift : public cAdaptingBoolDriver {
    Q_OBJECT
    /// The rotary has a second function.
    Q_PROPERTY(bool available MEMBER mAvailable NOTIFY availableChanged)

public:
    cSimulatedShift(cUnitMirror &Mirror, const sWallControllerManager &Model, int Screen);

    bool value() const override { return mShifted; }
    void setValue(bool Shifted) override;

signals:
    void availableChanged();

private:
    cUnitMirror &mMirror;
    const UWORD mId;
    bool mShifted = false;
    bool mAvailable = false;
};

/// One column of a controller. What its model lacks is null.
class cIPCSimulatorStripBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QObject *upperSwitchDriver MEMBER mUpperKey CONSTANT)
    Q_PROPERTY(QObject *lowerSwitchDriver MEMBER mLowerKey CONSTANT)
    Q_PROPERTY(QObject *upperLEDDriver MEMBER mUpperLED CONSTANT)
    Q_PROPERTY(QObject *lowerLEDDriver MEMBER mLowerLED CONSTANT)
    Q_PROPERTY(QObject *screenDriver MEMBER mScreen CONSTANT)
    Q_PROPERTY(QObject *mainContinuousControllerDriver MEMBER mMain CONSTANT)
    Q_PROPERTY(QObject *shiftContinuousControllerDriver MEMBER mSecond CONSTANT)
    Q_PROPERTY(QObject *shiftControlDriver MEMBER mShift CONSTANT)

public:
    QObject *mUpperKey = nullptr;
    QObject *mLowerKey = nullptr;
    QObject *mUpperLED = nullptr;
    QObject *mLowerLED = nullptr;
    QObject *mScreen = nullptr;
    QObject *mMain = nullptr;
    QObject *mSecond = nullptr;
    QObject *mShift = nullptr;
};

/// The view key and the keys of the layers.
class cIPCtlrSimUtilityStripBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QObject *viewSwitchDriver MEMBER mViewKey CONSTANT)
    Q_PROPERTY(QObject *viewLEDDriver MEMBER mViewLED CONSTANT)
    Q_PROPERTY(QList<QObject *> layerSwitchDrivers MEMBER mLayerKeys CONSTANT)
    Q_PROPERTY(QList<QObject *> layerLEDDrivers MEMBER mLayerLEDs CONSTANT)

public:
    QObject *mViewKey = nullptr;
    QObject *mViewLED = nullptr;
    QList<QObject *> mLayerKeys;
    QList<QObject *> mLayerLEDs;
};

/// The keys, LEDs, screens and rotaries of a controller, linked with one slot of the unit.
class cSimulatedController {
public:
    cSimulatedController(cPageContext &Context, const std::string &Name, const sControllerModel &Model, int Slot);

    const sControllerModel &Model() const { return mModel; }
    int Slot() const { return mSlot; }
    QList<QObject *> Strips() const { return mShownStrips; }
    QObject *UtilityStrip() { return mUtilityStrip.mViewKey ? &mUtilityStrip : nullptr; }

private:
    /// The drivers of a key and its LED, both null when the model lacks the key.
    std::pair<QObject *, QObject *> AddKeyWithLED(int Index, int Position);

    const sControllerModel mModel;
    const int mSlot;
    cKeyPanel mPanel;
    std::deque<cQtSignalSlotLCDScreenDriver> mScreens;
    std::deque<cSimulatedControl> mControls;
    std::deque<cSimulatedShift> mShifts;
    std::deque<cIPCSimulatorStripBackend> mStrips;
    QList<QObject *> mShownStrips;
    cIPCtlrSimUtilityStripBackend mUtilityStrip;
};

class cIPCPopoutManager;

/// Stands in for the controller of one slot: what is pressed and turned here works that slot of the unit.
class cIPCSimulatorBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(int unitType READ unitType NOTIFY unitTypeChanged)
    Q_PROPERTY(QList<QObject *> strips READ strips NOTIFY stripsChanged)
    /// Null for the models without layers.
    Q_PROPERTY(QObject *utilityStrip READ utilityStrip NOTIFY utilityStripChanged)

public:
    cIPCSimulatorBackend(cIPCPopoutManager &Manager, const sControllerModel &Model, int Slot);

    int unitType() const { return mController->Model().mType; }
    int Slot() const { return mController->Slot(); }
    QList<QObject *> strips() const { return mController->Strips(); }
    QObject *utilityStrip() const { return mController->UtilityStrip(); }

    /// Works another slot from now on, with new strips; held keys are released. Nothing happens for a slot that has a
    /// simulator already, or can't have one.
    Q_INVOKABLE void selectedSlotChanged(int Type, int Slot);

signals:
    void unitTypeChanged();
    void stripsChanged();
    void utilityStripChanged();

private:
    cIPCPopoutManager &mManager;
    std::unique_ptr<cSimulatedController> mController;
};

/// The simulators of one connection: at most one for each slot.
class cIPCPopoutManager : public cQObjectCppOwned {
    Q_OBJECT

public:
    explicit cIPCPopoutManager(cPageContext &Context);

    /// Null for a slot that the unit lacks, and for the types that have no simulator.
    Q_INVOKABLE QObject *addIPSimulator(int Slot, int Type);
    /// Releases the simulator's keys first.
    Q_INVOKABLE void removeIpSimulator(QObject *Simulator);

private:
    friend cIPCSimulatorBackend;

    /// No model for a slot that can't have a simulator.
    std::optional<sControllerModel> ModelOf(int Type, int Slot) const;
    cIPCSimulatorBackend *Find(int Type, int Slot);
    std::unique_ptr<cSimulatedController> MakeController(const sControllerModel &Model, int Slot);

    cPageContext &mContext;
    std::list<cIPCSimulatorBackend> mSimulators;
    int mNextId = 0;
};
