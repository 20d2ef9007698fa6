#pragma once

#include "IPCContinuousControlSettingBackend.h"
#include "IPCSoftControlSettingBackend.h"

#include "app/context/SettingsCopier.h"

#include <QHostAddress>

/// What the drawing of a controller says on one control.
class cIPCItemDisplay : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString text MEMBER mText NOTIFY textChanged)
    /// For the output that has the number of a contact.
    Q_PROPERTY(QString altText MEMBER mAltText NOTIFY textChanged)

public:
    void Show(const QString &Text, const QString &AltText = {});

    QString mText;
    QString mAltText;

signals:
    void textChanged();
};

/// The settings of one slot of one kind of controller, or of the unit's own controls: it mirrors them, says what each
/// control does, and has the editors of the control that is being configured.
class cIPCUnitManager : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(int controllerType READ controllerType NOTIFY SelectedUnitChanged)
    Q_PROPERTY(int slot READ slot NOTIFY SelectedUnitChanged)
    Q_PROPERTY(int totalLayers READ totalLayers NOTIFY SelectedUnitChanged)
    Q_PROPERTY(int numberOfVisibleStrips READ numberOfVisibleStrips NOTIFY SelectedUnitChanged)
    Q_PROPERTY(int layerBeingConfigured READ layerBeingConfigured NOTIFY layerBeingConfiguredChanged)
    /// The unit has told all settings of the slot. No edit is taken before.
    Q_PROPERTY(bool settingsKnown READ settingsKnown NOTIFY settingsKnownChanged)

    // The control that is being configured, as the page has named it, and its editors; -1 and null where there is none.
    Q_PROPERTY(int selectedIndex READ selectedIndex NOTIFY editorsChanged)
    Q_PROPERTY(int selectedPosition READ selectedPosition NOTIFY editorsChanged)
    Q_PROPERTY(QObject *softControlSettingBeingConfiguredPress READ PressEditor NOTIFY editorsChanged)
    Q_PROPERTY(QObject *softControlSettingBeingConfiguredRelease READ ReleaseEditor NOTIFY editorsChanged)
    Q_PROPERTY(QObject *softControlSettingBeingConfiguredLED READ LEDEditor NOTIFY editorsChanged)
    Q_PROPERTY(QObject *continuousControlSettingBeingConfigured READ ContinuousEditor NOTIFY editorsChanged)

    // The device in the slot.
    Q_PROPERTY(QString assignedUnitName READ assignedUnitName NOTIFY unitConfigChanged)
    Q_PROPERTY(bool assignedUnitDHCPEnabled READ assignedUnitDHCPEnabled NOTIFY unitConfigChanged)
    Q_PROPERTY(QString assignedUnitIPAddress READ assignedUnitIPAddress NOTIFY unitConfigChanged)
    Q_PROPERTY(QString assignedUnitSubnet READ assignedUnitSubnet NOTIFY unitConfigChanged)
    Q_PROPERTY(QString assignedUnitGateway READ assignedUnitGateway NOTIFY unitConfigChanged)
    Q_PROPERTY(bool assignedUnitHTTPEnabled READ assignedUnitHTTPEnabled NOTIFY unitConfigChanged)
    Q_PROPERTY(bool assignedUnitAutoDim READ assignedUnitAutoDim WRITE setAssignedUnitAutoDim NOTIFY unitAutoDimChanged)

public:
    /// Begins at the first slot of the type.
    cIPCUnitManager(cPageContext &Context, const std::string &Name, sControllerModel::eType Type);

    /// From now on nothing goes to the slot before, and no control is being configured. Ignores a slot that the unit
    /// lacks.
    Q_INVOKABLE void selectedSlotChanged(int Type, int Slot);
    Q_INVOKABLE void setLayerToConfigure(int Layer);
    const sControllerModel &Model() const { return mModel; }
    int controllerType() const { return mModel.mType; }
    int slot() const { return mSlot; }
    int totalLayers() const { return mModel.mManager.mKeys.mLayers; }
    int numberOfVisibleStrips() const { return mModel.mStrips; }
    int layerBeingConfigured() const { return mLayer; }
    bool settingsKnown() const { return mUnknownSettings.empty(); }

    /// For a control that the type lacks, one that says nothing.
    Q_INVOKABLE QObject *getSwitchItemDisplay(int Index, int Position);
    Q_INVOKABLE QObject *getCCItemDisplay(int Index, int Position);

    Q_INVOKABLE void setSoftControlBeingConfigured(int Index, int Position) { Select({Index, Position}); }
    Q_INVOKABLE void setContinuousControlBeingConfigured(int Index, int Position) { Select({Index, Position, true}); }
    Q_INVOKABLE void disableControlBeingConfigured() { Select({}); }
    int selectedIndex() const { return mSelection.mIndex; }
    int selectedPosition() const { return mSelection.mPosition; }
    cIPCSoftControlSettingBackend *PressEditor() { return IfActive(mEditors[sSoftControlPlace::PRESS]); }
    cIPCSoftControlSettingBackend *ReleaseEditor() { return IfActive(mEditors[sSoftControlPlace::RELEASE]); }
    cIPCSoftControlSettingBackend *LEDEditor() { return IfActive(mEditors[sSoftControlPlace::LED]); }
    cIPCContinuousControlSettingBackend *ContinuousEditor() { return IfActive(mContinuousEditor); }

    QString assignedUnitName() const { return mDevice.mName; }
    bool assignedUnitDHCPEnabled() const { return mDevice.mNetwork.mDHCP; }
    QString assignedUnitIPAddress() const { return QHostAddress(mDevice.mNetwork.mIPAddress).toString(); }
    QString assignedUnitSubnet() const { return QHostAddress(mDevice.mNetwork.mSubnet).toString(); }
    QString assignedUnitGateway() const { return QHostAddress(mDevice.mNetwork.mGateway).toString(); }
    bool assignedUnitHTTPEnabled() const { return mDevice.mNetwork.mHTTP; }
    bool assignedUnitAutoDim() const { return mDevice.mAutoDim; }
    Q_INVOKABLE void updateUnitName(const QString &UnitName);
    /// A text that is no address is sent as 0.
    Q_INVOKABLE void updateUnitConfig(bool DHCPEnabled, const QString &IPAddress, const QString &Subnet,
                                      const QString &Gateway, bool HTTPEnabled);
    void setAssignedUnitAutoDim(bool AutoDim);

    /// The other slots of the model: those that get all settings of this one, or the one whose settings it gets.
    Q_INVOKABLE QObject *createIPSlotManagerGridSelection(bool CopyTo);
    Q_INVOKABLE void gridItemsChosen(int, const QList<int> &Slots) { Copy(mSlot, Slots); }
    Q_INVOKABLE void gridItemChosen(int, int Slot, int) { Copy(Slot, {mSlot}); }
    Q_INVOKABLE QString shouldConfirmGridItemChosen(int, int Slot, int) const;
    Q_INVOKABLE QString shouldConfirmGridItemsChosen(int, const QList<int> &Slots) const;

signals:
    void SelectedUnitChanged();
    void layerBeingConfiguredChanged();
    void settingsKnownChanged();
    void editorsChanged();
    void unitConfigChanged();
    void unitAutoDimChanged();

private:
    struct sSelection {
        int mIndex = -1;
        int mPosition = -1;
        bool mContinuous = false;
    };

    struct sDevice {
        QString mName;
        nWallControllers::sNetwork mNetwork;
        bool mAutoDim = false;
    };

    template <class tEditor>
    static tEditor *IfActive(tEditor &Editor)
    {
        return Editor.active() ? &Editor : nullptr;
    }

    void Copy(int Source, const QList<int> &Targets);

    void FollowDevice();
    void FollowSettings();
    void SettingKnown(UWORD Id);

    // Of the layer that is being configured.
    UWORD IdOf(sSoftControlPlace::eRole Role, int Key) const;
    const cSoftControlSetting &SettingOf(sSoftControlPlace::eRole Role, int Key) { return mSettings[IdOf(Role, Key)]; }
    UWORD IdOfRotary(int Rotary) const { return mModel.mManager.mContinuousSettings[mLayer][Rotary].mId; }
    void Store(sSoftControlPlace::eRole Role, int Key, const cSoftControlSetting &Setting);
    void KeyChanged(int Key);
    void RotaryChanged(int Rotary);

    void Select(sSelection Selection);
    /// The selected key and rotary; -1 while none is being configured.
    int SelectedKey() const;
    int SelectedRotary() const;
    void LoadEditors();
    void ApplySoftControlSettingBeingConfigured(sSoftControlPlace::eRole Role);
    void ApplyContinuousControlSettingBeingConfigured();

    cPageContext &mContext;
    const std::string mName;
    sControllerModel mModel;
    int mSlot = 0;
    int mLayer = 0;
    sDevice mDevice;
    // By the number of their parameter.
    std::map<UWORD, cSoftControlSetting> mSettings;
    std::map<UWORD, cIPCtlrContinuousControllerSetting> mContinuousSettings;
    std::set<UWORD> mUnknownSettings;
    // By the control's index in a layer; made when first needed.
    std::map<int, cIPCItemDisplay> mKeyDisplays;
    std::map<int, cIPCItemDisplay> mRotaryDisplays;

    sSelection mSelection;
    cIPCSoftControlSettingBackend mEditors[3] = {{mContext, sSoftControlPlace::PRESS},
                                                 {mContext, sSoftControlPlace::RELEASE},
                                                 {mContext, sSoftControlPlace::LED}};
    cIPCContinuousControlSettingBackend mContinuousEditor{mContext};
    std::optional<cUnitMirror> mMirror;
    cSettingsCopier mCopier{mContext, mName + " Copy Paste"};
};
