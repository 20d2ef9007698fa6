/*
 * Mirrors one slot's settings, shows them as texts on a drawing of the controller, and feeds the
 * editors of the selected key or rotary. selectedSlotChanged() clears what is known and follows
 * each setting of the new slot, and the answers fill the maps and refresh the displays. Editors
 * stay disabled until the last setting has arrived. An edit goes the other way: the Edited signal
 * leads to an Apply method, which updates the map, sends the change through mMirror and redraws.
 * Maps are keyed by the setting's id, and IdOf() finds that id for the layer on show.
 */
#include "IPCUnitManager.h"

#include "app/context/PickerKit.h"

using enum sSoftControlPlace::eRole;

namespace {

/// What a key, or a contact, says on the drawing; and the output of that number.
std::pair<QString, QString> GetSwitchDisplayText(const sControllerModel &Model, const cSoftControlSetting &Press,
                                                 const cSoftControlSetting &Release, const cSoftControlSetting &LED)
{
    const bool IsGPIO = Model.IsGPIO();
    const QString OfPress = SettingDisplayText(Press, {.mOfGPIO = IsGPIO});
    // Paging takes over the release and the LED as well, so neither is listed. A contact's output
    // is labelled as paging, too.
    if (Press.mFunction == cSoftControlSetting::ePaging)
        return {OfPress + "\n" + PagingZonesLabel(Press.mPaging.mZones), IsGPIO ? QObject::tr("Paging") : ""};
    QString Text = OfPress;
    if (const QString OfRelease = SettingDisplayText(Release, {.mOfGPIO = IsGPIO}); !OfRelease.isEmpty())
        Text += QObject::tr("\nRls: ") + OfRelease;
    QString OfLED;
    // The LED is left out where it merely repeats the press. The output of a contact is always
    // described, as it is a thing of its own.
    if (IsGPIO || !Press.MatchesLED(LED))
        OfLED = SettingDisplayText(LED, {.mOfLED = true, .mOfGPIO = IsGPIO, .mPlaceholder = !IsGPIO});
    // Without screens the key and its LED have separate texts. With screens all is put into one
    // text, which serves for both.
    if (!Model.HasScreens())
        return {Text, OfLED};
    if (!OfLED.isEmpty() && OfLED != OfPress)
        Text += QObject::tr("\nLED: ") + OfLED;
    return {Text, Text};
}

} // namespace

// One signal covers both texts, and it is sent only after both have been set.
void cIPCItemDisplay::Show(const QString &Text, const QString &AltText)
{
    if (Text == mText && AltText == mAltText)
        return;
    mText = Text;
    mAltText = AltText;
    emit textChanged();
}

cIPCUnitManager::cIPCUnitManager(cPageContext &Context, const std::string &Name, sControllerModel::eType Type)
    : mContext(Context), mName(Name)
{
    // Each editor's signal carries its role along, so that one method can serve them all.
    for (const auto Role : sSoftControlPlace::ROLES)
        connect(&mEditors[Role], &cSettingEditor::Edited, this,
                [this, Role] { ApplySoftControlSettingBeingConfigured(Role); });
    connect(&mContinuousEditor, &cSettingEditor::Edited, this,
            &cIPCUnitManager::ApplyContinuousControlSettingBeingConfigured);
    selectedSlotChanged(Type, 0);
}

void cIPCUnitManager::selectedSlotChanged(int Type, int Slot)
{
    const auto Model = sControllerModel::Of(Type, mContext.mUnit.mType);
    if (!Model) {
        ERR_TRACE("Unknown Manager Type");
        return;
    }
    // An unknown slot changes nothing: the former one stays selected, with its settings.
    if (Slot < 0 || Slot >= Model->mSlots)
        return;
    disableControlBeingConfigured();
    mModel = *Model;
    mSlot = Slot;
    mDevice = {};
    // Emptied before the new slot is followed. Otherwise settings of the former slot would show
    // until the new ones arrive, and might be taken for known.
    mSettings.clear();
    mContinuousSettings.clear();
    mUnknownSettings.clear();
    // Replaces the mirror of the former slot, as the path and the parameters belong to this one.
    // Everything followed below is bound to the new mirror.
    mMirror.emplace(mName, mContext.Path(mModel.ObjectName(Slot)), mModel.mManager.mOfSlot.mParameters);
    if (mModel.IsExternal())
        FollowDevice();
    FollowSettings();
    // Redraws all displays. Settings that haven't arrived yet are drawn with their default values.
    setLayerToConfigure(0);
    emit SelectedUnitChanged();
    emit settingsKnownChanged();
    emit unitConfigChanged();
    emit unitAutoDimChanged();
}

void cIPCUnitManager::FollowDevice()
{
    mMirror->Follow(nWallControllers::NAME, [this](const cZuNetMessage &Name) {
        mDevice.mName = TextOfUnit(Name.GetDataBufferString(0));
        emit unitConfigChanged();
    });
    mMirror->Follow(nWallControllers::NETWORK, [this](nWallControllers::sNetwork Network) {
        mDevice.mNetwork = Network;
        emit unitConfigChanged();
    });
    if (!mModel.HasScreens())
        return;
    mMirror->Follow(nWallControllers::AUTO_DIM, [this](bool AutoDim) {
        mDevice.mAutoDim = AutoDim;
        emit unitAutoDimChanged();
    });
}

// Follows the settings of every layer, not just of the one on show, so changing the layer needs no
// new request.
void cIPCUnitManager::FollowSettings()
{
    const auto Follow = [this]<class tSetting>(UWORD Id, std::map<UWORD, tSetting> &Settings, int Layer, int Control,
                                               void (cIPCUnitManager::*Changed)(int)) {
        // Noted as unknown before it is followed, so that an answer that comes at once can already
        // cross it off.
        mUnknownSettings.insert(Id);
        mMirror->Follow(Id, [=, this, &Settings](tSetting Setting) {
            // The map is updated first, as the redraw reads from it. A setting equal to the
            // default isn't new and needs no redraw, because the display was drawn from the
            // default already.
            const bool IsNew = std::exchange(Settings[Id], Setting) != Setting;
            SettingKnown(Id);
            // The layer on show is read when the answer arrives. Changes on other layers are kept
            // and appear when that layer is chosen.
            if (IsNew && Layer == mLayer)
                (this->*Changed)(Control);
        });
    };
    const sWallControllerManager &Manager = mModel.mManager;
    for (int Layer = 0; Layer < totalLayers(); ++Layer) {
        for (int Key = 0; Key < mModel.mKeys; ++Key) {
            for (const auto Role : sSoftControlPlace::ROLES)
                Follow(Manager.mKeys.Setting({Role, Key, Layer}).mId, mSettings, Layer, Key,
                       &cIPCUnitManager::KeyChanged);
        }
        for (int Rotary = 0; Rotary < Manager.mContinuousSettings.mColumns; ++Rotary)
            Follow(Manager.mContinuousSettings[Layer][Rotary].mId, mContinuousSettings, Layer, Rotary,
                   &cIPCUnitManager::RotaryChanged);
    }
}

// Repeated answers for a known id end at the first test. The signal and the loading of the editors
// thus come once for each selected slot, with its last outstanding setting.
void cIPCUnitManager::SettingKnown(UWORD Id)
{
    if (mUnknownSettings.erase(Id) == 0 || !settingsKnown())
        return;
    emit settingsKnownChanged();
    LoadEditors();
}

// Layers out of range are ignored. Redrawing the selected control also reloads the editors, so
// they move to the same key on the new layer.
void cIPCUnitManager::setLayerToConfigure(int Layer)
{
    if (Layer < 0 || Layer >= totalLayers())
        return;
    mLayer = Layer;
    emit layerBeingConfiguredChanged();
    for (int Key = 0; Key < mModel.mKeys; ++Key)
        KeyChanged(Key);
    for (int Rotary = 0; Rotary < mModel.mManager.mContinuousSettings.mColumns; ++Rotary)
        RotaryChanged(Rotary);
}

QObject *cIPCUnitManager::getSwitchItemDisplay(int Index, int Position)
{
    return &mKeyDisplays[mModel.TrueSwitchIndex(Index, Position)];
}

QObject *cIPCUnitManager::getCCItemDisplay(int Index, int Position)
{
    return &mRotaryDisplays[mModel.TrueCCIndex(Index, Position)];
}

// Depends on the current layer, so an id must not be kept across a change of layer.
UWORD cIPCUnitManager::IdOf(sSoftControlPlace::eRole Role, int Key) const
{
    return mModel.mManager.mKeys.Setting({Role, Key, mLayer}).mId;
}

void cIPCUnitManager::KeyChanged(int Key)
{
    // All three roles are read whichever of them changed, as the text depends on how they compare.
    const auto [Text, AltText] =
        GetSwitchDisplayText(mModel, SettingOf(PRESS, Key), SettingOf(RELEASE, Key), SettingOf(LED, Key));
    mKeyDisplays[Key].Show(Text, AltText);
    if (Key == SelectedKey())
        LoadEditors();
}

void cIPCUnitManager::RotaryChanged(int Rotary)
{
    mRotaryDisplays[Rotary].Show(CCDisplayText(mContinuousSettings[IdOfRotary(Rotary)]));
    if (Rotary == SelectedRotary())
        LoadEditors();
}

void cIPCUnitManager::Select(sSelection Selection)
{
    // Has to be set before the test, since SelectedKey() and SelectedRotary() read it. It is taken
    // back if neither finds a control there.
    mSelection = Selection;
    if (SelectedKey() < 0 && SelectedRotary() < 0)
        mSelection = {};
    LoadEditors();
}

// Is -1 when a rotary is selected or the position has no key. SelectedRotary() mirrors this, so at
// most one of them gives a valid index.
int cIPCUnitManager::SelectedKey() const
{
    return mSelection.mContinuous ? -1 : mModel.TrueSwitchIndex(mSelection.mIndex, mSelection.mPosition);
}

int cIPCUnitManager::SelectedRotary() const
{
    return mSelection.mContinuous ? mModel.TrueCCIndex(mSelection.mIndex, mSelection.mPosition) : -1;
}

// Loads the editors that apply to the selection and disables the others, so none keeps an earlier
// key.
void cIPCUnitManager::LoadEditors()
{
    const int Key = settingsKnown() ? SelectedKey() : -1;
    const auto IsWanted = [&](sSoftControlPlace::eRole Role) {
        // A key is edited with all its roles at once. For contacts, position 0 is the input with
        // press and release, and other positions are the output with the LED role. That output
        // can't be edited while the contact pages, because paging sets it.
        if (Key < 0 || !mModel.IsGPIO())
            return Key >= 0;
        if (mSelection.mPosition == 0)
            return Role != LED;
        return Role == LED && SettingOf(PRESS, Key).mFunction != cSoftControlSetting::ePaging;
    };
    for (const auto Role : sSoftControlPlace::ROLES) {
        if (IsWanted(Role))
            mEditors[Role].setFromSoftControlSetting(mModel, mSelection.mIndex, mSelection.mPosition,
                                                     SettingOf(Role, Key),
                                                     SettingOf(PRESS, Key).MatchesLED(SettingOf(LED, Key)));
        else
            mEditors[Role].disable();
    }
    if (const int Rotary = SelectedRotary(); Rotary >= 0 && settingsKnown())
        mContinuousEditor.setFromContinuousControlSetting(Rotary, mSelection.mPosition,
                                                          mContinuousSettings[IdOfRotary(Rotary)]);
    else
        mContinuousEditor.disable();
    emit editorsChanged();
}

// An unchanged setting is not sent. The map is updated before sending, so the display can be
// redrawn without waiting for the unit.
void cIPCUnitManager::Store(sSoftControlPlace::eRole Role, int Key, const cSoftControlSetting &Setting)
{
    if (std::exchange(mSettings[IdOf(Role, Key)], Setting) == Setting)
        return;
    cZuNetMessage Message;
    Setting.SetLengthAndPackMessage(Message);
    mMirror->Edit(IdOf(Role, Key), Message);
}

void cIPCUnitManager::ApplySoftControlSettingBeingConfigured(sSoftControlPlace::eRole Role)
{
    const int Key = SelectedKey();
    const cSoftControlSetting Setting = mEditors[Role].ToSetting();
    // Has to be read before Store() overwrites the setting.
    const bool HasPaged = SettingOf(Role, Key).mFunction == cSoftControlSetting::ePaging;
    Store(Role, Key, Setting);
    // Paging works a key by press and release, and lights it.
    if (Role == PRESS && Setting.mFunction == cSoftControlSetting::ePaging) {
        // An empty setting clears the release, so that it can't interfere with the paging.
        Store(RELEASE, Key, {});
        Store(LED, Key, Setting);
    } else if (mEditors[Role].pressSetsLED()) {
        // If the press has a function that an LED can't show, the LED is cleared and doesn't keep
        // its former meaning.
        Store(LED, Key, Setting.ValidForLED() ? Setting : cSoftControlSetting());
    } else if (Role == PRESS && HasPaged && mModel.IsGPIO()) {
        // When a contact stops paging, the output would still hold the paging setting that was
        // copied to it.
        Store(LED, Key, {});
    }
    // Also reloads the editors, as the key is the selected one. That is how the release and LED
    // editors learn what was stored for them here.
    KeyChanged(Key);
}

void cIPCUnitManager::ApplyContinuousControlSettingBeingConfigured()
{
    const int Rotary = SelectedRotary();
    const cIPCtlrContinuousControllerSetting Setting = mContinuousEditor.ToSetting();
    // Stored and sent only if it differs, as with keys. The redraw follows in either case.
    if (std::exchange(mContinuousSettings[IdOfRotary(Rotary)], Setting) != Setting)
        mMirror->Edit(IdOfRotary(Rotary), Setting);
    RotaryChanged(Rotary);
}

// Only what cTexts::UNIT_NAME keeps of the name is stored and sent, with a closing zero. The
// signal is sent even without a change, so that a field with rejected letters returns to the valid
// name.
void cIPCUnitManager::updateUnitName(const QString &UnitName)
{
    const QString Name = cTexts::UNIT_NAME.kept(UnitName);
    if (mModel.IsExternal() && std::exchange(mDevice.mName, Name) != Name) {
        const std::string Letters = cTexts::UNIT_NAME.Bytes(Name);
        mMirror->Send(nWallControllers::NAME, std::span(Letters.c_str(), Letters.size() + 1));
    }
    emit unitConfigChanged();
}

void cIPCUnitManager::updateUnitConfig(bool DHCPEnabled, const QString &IPAddress, const QString &Subnet,
                                       const QString &Gateway, bool HTTPEnabled)
{
    // Text that is not an address becomes 0, without an error.
    const auto Number = [](const QString &Address) { return QHostAddress(Address).toIPv4Address(); };
    const nWallControllers::sNetwork Network = {DHCPEnabled, Number(IPAddress), Number(Subnet), Number(Gateway),
                                                HTTPEnabled};
    // The five values are compared and sent as a whole, so one changed value sends them all.
    if (mModel.IsExternal() && std::exchange(mDevice.mNetwork, Network) != Network)
        mMirror->Send(nWallControllers::NETWORK, Network);
    emit unitConfigChanged();
}

void cIPCUnitManager::setAssignedUnitAutoDim(bool AutoDim)
{
    if (!mModel.HasScreens())
        return;
    mDevice.mAutoDim = AutoDim;
    mMirror->Send(nWallControllers::AUTO_DIM, AutoDim);
    emit unitAutoDimChanged();
}

// Serves both directions: many targets can be chosen when copying from this slot, but just one
// source when copying to it. Slots are numbered from 1 on screen and from 0 in the parameters, and
// the current slot can't be chosen.
QObject *cIPCUnitManager::createIPSlotManagerGridSelection(bool CopyTo)
{
    auto *Picker = NewPicker(
        {.mSelectionMode = CopyTo ? eChooseSeveral : eChooseOne,
         .mTitle = CopyTo ? tr("Copy Settings To Unit Manager Slots") : tr("Copy Settings From Unit Manager Slot"),
         .mResultObject = this,
         .mMinimumWidth = 200,
         .mMinimumHeight = 100,
         .mMayNeedConfirm = true});
    QVector<sGridSelectionItem> Items;
    for (int Slot = 0; Slot < mModel.mSlots; ++Slot)
        Items.append({.mText = QString::number(Slot + 1), .mParam1 = Slot, .mSelectable = Slot != mSlot});
    Picker->AddPage({.mColumns = 5, .mItemWidth = 150, .mItemHeight = 30, .mElideLabels = true}, Items);
    return Picker;
}

// A single choice names the source, so it is the current slot whose settings are replaced.
QString cIPCUnitManager::shouldConfirmGridItemChosen(int, int Slot, int) const
{
    return tr("Replace all settings of slot %1 by those of slot %2?").arg(mSlot + 1).arg(Slot + 1);
}

// Here the chosen slots are the ones replaced. With slots 1 and 3 chosen while slot 0 is current,
// the question is about slots 2, 4 and their replacement by slot 1. An empty choice gives an empty
// question.
QString cIPCUnitManager::shouldConfirmGridItemsChosen(int, const QList<int> &Slots) const
{
    QStringList Numbers;
    for (const int Slot : Slots)
        Numbers.append(QString::number(Slot + 1));
    if (Numbers.isEmpty())
        return "";
    const QString Question = Numbers.size() == 1 ? tr("Replace all settings of slot %1 by those of slot %2?")
                                                 : tr("Replace all settings of slots %1 by those of slot %2?");
    return Question.arg(Numbers.join(", ")).arg(mSlot + 1);
}

// Works only for external controllers. Targets that the model lacks are skipped, and without a
// valid source nothing is copied.
void cIPCUnitManager::Copy(int Source, const QList<int> &Targets)
{
    if (!mModel.IsExternal())
        return ERR_TRACE("Copy Not Availble for Manager type %d", mModel.mType);
    const auto Exists = [this](int Slot) { return Slot >= 0 && Slot < mModel.mSlots; };
    std::vector<std::string> Paths;
    for (const int Target : Targets) {
        if (Exists(Target))
            Paths.insert(Paths.begin(), mContext.Path(mModel.ObjectName(Target)));
    }
    if (Exists(Source))
        mCopier.Copy(mContext.Path(mModel.ObjectName(Source)), Paths);
}
