#include "IPCSimulatorBackend.h"

namespace {

/// The rows of a controller's keys.
enum ePosition { UPPER_KEYS, LOWER_KEYS, LAYER_KEYS, VIEW_KEY };

} // namespace

// Controls are numbered through, first the main ones and then the second functions. With 6
// screens, control 6 is the second function of screen 0 and so chooses instead of setting a level.
cSimulatedControl::cSimulatedControl(cUnitMirror &Mirror, const sWallControllerManager &Model, int Control)
    : mMirror(Mirror), mId(Model.mValues[Control].mId), mChooses(Control >= Model.mScreens)
{
    const auto TakeRange = [this](sLevelRange Range) {
        mRange = Range;
        emit rangeChanged();
    };
    Mirror.Follow(Model.mRanges[Control], TakeRange, cUnitMirror::eFromUnit);
    Mirror.Follow(mId, [this](UWORD Value) {
        mValue = Value;
        emit networkValueChanged();
    });
}

void cSimulatedControl::setNetworkValue(int Value)
{
    // With a range of 100 to 900, 50 becomes 100 and 950 becomes 900. If the minimum stands for
    // minus infinity, 100 and anything below it become 0, which lies outside the range on purpose.
    mValue = UWORD(Value <= min() && zeroAtMin() ? 0 : std::min(std::max(Value, min()), max()));
    mMirror.Edit(mId, mValue);
    emit networkValueChanged();
}

int cSimulatedControl::step() const
{
    using namespace nWallControllers;
    // The range of sources ends just before the next one, so it is odd.
    if (mChooses)
        return max() % 2 == 1 ? STEP_OF_SOURCES : STEP_OF_SCENES;
    return max() <= TOP_OF_TAPER ? 2 : GainOf(0.5);
}

cSimulatedShift::cSimulatedShift(cUnitMirror &Mirror, const sWallControllerManager &Model, int Screen)
    : mMirror(Mirror), mId(Model.mShifts[Screen].mId)
{
    Mirror.Follow(mId, [this](bool Shifted) {
        mShifted = Shifted;
        emit valueChanged();
    });
    // Whether there is a second function is the unit's to say, so this is only followed and never
    // sent.
    const auto TakeLatch = [this](bool Latches) {
        mAvailable = Latches;
        emit availableChanged();
    };
    Mirror.Follow(Model.mLatches[Screen], TakeLatch, cUnitMirror::eFromUnit);
}

void cSimulatedShift::setValue(bool Shifted)
{
    mShifted = Shifted;
    mMirror.Send(mId, Shifted);
}

// The strips hold plain pointers to the screens, controls and shifts. These live in deques that
// grow only at the end, so the pointers stay valid as more are added.
cSimulatedController::cSimulatedController(cPageContext &Context, const std::string &Name,
                                           const sControllerModel &Model, int Slot)
    : mModel(Model), mSlot(Slot), mPanel(Name, Context.Path(Model.ObjectName(Slot)), Model.mManager.mOfSlot.mParameters)
{
    const sWallControllerManager &Manager = Model.mManager;
    for (int Index = 0; Index < Model.mStrips; ++Index) {
        cIPCSimulatorStripBackend &Strip = mStrips.emplace_back();
        mShownStrips << &Strip;
        std::tie(Strip.mUpperKey, Strip.mUpperLED) = AddKeyWithLED(Index, UPPER_KEYS);
        // Models without screens have just the upper row of keys, and the rest of the strip stays
        // null.
        if (!Model.HasScreens())
            continue;
        std::tie(Strip.mLowerKey, Strip.mLowerLED) = AddKeyWithLED(Index, LOWER_KEYS);
        Strip.mScreen = &mScreens.emplace_back(Name + sBlock{" LCD Screen "}.Name(Index),
                                               Context.Path(Manager.ScreenName(Slot, Index)));
        // The controls keep a reference to the panel's mirror, so mPanel must stay declared before
        // them to be destroyed after them.
        Strip.mMain = &mControls.emplace_back(mPanel.mMirror, Manager, Index);
        if (Index < Manager.mShifts.mCount) {
            // The second functions are numbered after all the main controls, which is what the
            // constructor of cSimulatedControl relies on.
            Strip.mSecond = &mControls.emplace_back(mPanel.mMirror, Manager, Manager.mScreens + Index);
            Strip.mShift = &mShifts.emplace_back(mPanel.mMirror, Manager, Index);
        }
    }
    // Leaves the view key null, by which UtilityStrip() knows that there is no such strip.
    if (Manager.mKeys.mLayers == 1)
        return;
    std::tie(mUtilityStrip.mViewKey, mUtilityStrip.mViewLED) = AddKeyWithLED(0, VIEW_KEY);
    for (int Layer = 0; Layer < Manager.mKeys.mLayers; ++Layer) {
        const auto [Key, LED] = AddKeyWithLED(Layer, LAYER_KEYS);
        mUtilityStrip.mLayerKeys << Key;
        mUtilityStrip.mLayerLEDs << LED;
    }
}

std::pair<QObject *, QObject *> cSimulatedController::AddKeyWithLED(int Index, int Position)
{
    // The position is an ePosition, whose values pick the row's first key in TrueSwitchIndex; both
    // must keep the same order.
    const int Key = mModel.TrueSwitchIndex(Index, Position);
    if (Key < 0)
        return {};
    const sSoftControlParameters &Keys = mModel.mManager.mKeys;
    return {mPanel.AddKey(Keys.KeyStates()[Key]), mPanel.AddLED(Keys.LEDStates()[Key])};
}

cIPCSimulatorBackend::cIPCSimulatorBackend(cIPCPopoutManager &Manager, const sControllerModel &Model, int Slot)
    : mManager(Manager), mController(Manager.MakeController(Model, Slot))
{
}

void cIPCSimulatorBackend::selectedSlotChanged(int Type, int Slot)
{
    const auto Model = mManager.ModelOf(Type, Slot);
    // Find also meets this simulator itself, so choosing the slot it already has changes nothing.
    if (!Model || mManager.Find(Type, Slot))
        return;
    // The old strips live until the window has let go of them.
    const auto Old = std::exchange(mController, mManager.MakeController(*Model, Slot));
    emit stripsChanged();
    emit utilityStripChanged();
    // Old still has the former type here, as it lives to the end of the method.
    if (Old->Model().mType != Type)
        emit unitTypeChanged();
}

cIPCPopoutManager::cIPCPopoutManager(cPageContext &Context) : mContext(Context)
{
    Context.mShown.ipcPopoutManager = this;
}

QObject *cIPCPopoutManager::addIPSimulator(int Slot, int Type)
{
    // A second request for the same slot gets the simulator that is already open.
    if (cIPCSimulatorBackend *const Open = Find(Type, Slot))
        return Open;
    const auto Model = ModelOf(Type, Slot);
    return Model ? &mSimulators.emplace_back(*this, *Model, Slot) : nullptr;
}

void cIPCPopoutManager::removeIpSimulator(QObject *Simulator)
{
    // Compares addresses only, so null or a pointer that isn't in the list removes nothing. The
    // other simulators stay where they are, as this is a list.
    mSimulators.remove_if([=](const cIPCSimulatorBackend &Open) { return &Open == Simulator; });
}

std::optional<sControllerModel> cIPCPopoutManager::ModelOf(int Type, int Slot) const
{
    const auto Model = sControllerModel::Of(Type, mContext.mUnit.mType);
    // Types after the internal GPIO have no simulator. With 4 slots, 0 to 3 pass and 4 doesn't.
    if (!Model || Type > nSystemManagerControllers::INTERNAL_GPIO_TYPE || Slot < 0 || Slot >= Model->mSlots)
        return {};
    return Model;
}

cIPCSimulatorBackend *cIPCPopoutManager::Find(int Type, int Slot)
{
    // Asks each simulator for its present type and slot, because both can change while it is open.
    for (cIPCSimulatorBackend &Simulator : mSimulators) {
        if (Simulator.unitType() == Type && Simulator.Slot() == Slot)
            return &Simulator;
    }
    return nullptr;
}

std::unique_ptr<cSimulatedController> cIPCPopoutManager::MakeController(const sControllerModel &Model, int Slot)
{
    // Each controller gets a new number, since the old and the new one exist side by side during a
    // change of slot.
    return std::make_unique<cSimulatedController>(mContext, "Sim " + std::to_string(mNextId++), Model, Slot);
}
