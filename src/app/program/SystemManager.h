/*
 * Offers pages one object with properties, signals and methods, most of them thin passages to the
 * member objects at the end of the class. Three macros write the properties that follow a pattern:
 * backends, texts told by the unit, and its counts. Apart from the selected group and fixed
 * values, getters read from the source at each call and keep no copy, so a page stays up to date
 * only if the NOTIFY signal is sent whenever the source changes. The source file makes these
 * connections. Members are declared so that each comes after those that it is given.
 */
#pragma once

#include "ConnectedUnitSettings.h"
#include "ModifierKeys.h"
#include "UnitConnection.h"

#include "app/context/ChannelColours.h"
#include "app/context/GridSelections.h"
#include "app/context/MainView.h"
#include "app/context/MessageTexts.h"
#include "app/context/PageContext.h"
#include "app/finding/RecentUnits.h"
#include "app/finding/UnitLists.h"
#include "app/services/EventLogViews.h"
#include "app/services/UpdaterBackend.h"
#include "app/tools/LibraryManager.h"
#include "base/Version.h"
#include "ui/QObjectCppOwned.h"

#include <QUrl>

// Declared only, as the class holds no more than a pointer to it. Code that makes or deletes the
// viewer must be in the source file, which includes the full class.
class cHelpViewer;

/// The backend that has this name in sShownBackends; null while there is none.
#define PAGE_BACKEND(Name)                                   \
    Q_PROPERTY(QObject *Name READ Name NOTIFY Name##Changed) \
    QObject *Name() const                                    \
    {                                                        \
        return Shown().Name;                                 \
    }                                                        \
    Q_SIGNAL void Name##Changed();

/// A fact that the connected unit has told; empty while there is none.
#define UNIT_FACT(Name, Fact)                                    \
    Q_PROPERTY(QString Name READ Name NOTIFY unitFactsChanged)   \
    QString Name() const                                         \
    {                                                            \
        return QString::fromStdString(mUnitSettings.Get().Fact); \
    }

/// How many of something the connected unit has, or the last one had.
#define UNIT_NUMBER(Name, Number)                       \
    Q_PROPERTY(int Name READ Name NOTIFY Name##Changed) \
    int Name() const                                    \
    {                                                   \
        return mConnection.GetUnit().Number;            \
    }                                                   \
    Q_SIGNAL void Name##Changed();

/// All that pages see of the program, as "systemManager". It only forwards: what it offers is done by the objects
/// behind it, each of which knows its own part and not this class. What needs a backend's class is forwarded in
/// the source file, so that this header knows none of them.
class cSystemManager : public cQObjectCppOwned {
    Q_OBJECT

public:
    cSystemManager(const cMultiUnitFinder &UnitFinder, cNetworkConnection &Network);
    // Defined in the source file for the sake of mHelpViewer: a unique_ptr needs the complete
    // class to delete its object, and here cHelpViewer is only declared.
    ~cSystemManager() override;

    // What this version of the program can do.
    Q_PROPERTY(QString version MEMBER VERSION CONSTANT)
    Q_PROPERTY(QString betaShowInfo MEMBER NO_TEXT CONSTANT)
    Q_PROPERTY(bool isDebugApp MEMBER NO CONSTANT)
    Q_PROPERTY(bool allowFirmwareSelection MEMBER NO CONSTANT)
    Q_PROPERTY(bool allowAECDirectRouting MEMBER NO CONSTANT)
    Q_PROPERTY(bool allowOfflineZem32 MEMBER YES CONSTANT)
    Q_PROPERTY(bool allowOfflineZem16 MEMBER YES CONSTANT)
    Q_PROPERTY(bool showSplashScreen MEMBER YES CONSTANT)
    Q_PROPERTY(bool runningOnWindows MEMBER NO CONSTANT)
    Q_PROPERTY(bool isMac MEMBER YES CONSTANT)
    /// Fixed: setting it changes nothing.
    Q_PROPERTY(bool useANGLEActiveStatus READ getUseANGLEActiveStatus WRITE setUseANGLEActiveStatus RESET
                   resetUseANGLEActiveStatus NOTIFY useANGLEActiveStatusChanged)
    bool getUseANGLEActiveStatus() const { return false; }
    // Does nothing, but has to exist: assigning to a property without a setter is an error in QML.
    void setUseANGLEActiveStatus(bool) { }
    void resetUseANGLEActiveStatus() { }
    Q_SIGNAL void useANGLEActiveStatusChanged();
    Q_INVOKABLE void launchAdditionalInstance();

    // The main view.
    Q_PROPERTY(bool isBusy READ isBusy WRITE setBusy NOTIFY isBusyChanged)
    Q_PROPERTY(QString dIPSwitchWarning READ dIPSwitchWarning WRITE setDIPSwitchWarning NOTIFY dIPSwitchWarningChanged)
    Q_PROPERTY(bool shiftKeyDown READ shiftKeyDown NOTIFY shiftKeyDownChanged)
    Q_PROPERTY(bool controlKeyDown READ controlKeyDown NOTIFY controlKeyDownChanged)
    bool isBusy() const { return mMainView.IsBusy(); }
    // Writes go to the holder mBusy, while isBusy reads the main view. A page should therefore
    // read the property to learn the state, and not rely on the value that it has set itself.
    void setBusy(bool Busy) { mBusy.Set(Busy); }
    QString dIPSwitchWarning() const { return mMainView.GetDIPSwitchWarning(); }
    void setDIPSwitchWarning(const QString &Warning) { mMainView.SetDIPSwitchWarning(Warning); }
    bool shiftKeyDown() const { return mModifierKeys.IsShiftDown(); }
    bool controlKeyDown() const { return mModifierKeys.IsControlDown(); }
    // Empty for a URL that is not a local file.
    Q_INVOKABLE QString fileNameForQUrl(const QUrl &Url) const { return Url.toLocalFile(); }
    Q_SIGNAL void isBusyChanged();
    Q_SIGNAL void dIPSwitchWarningChanged();
    Q_SIGNAL void shiftKeyDownChanged();
    Q_SIGNAL void controlKeyDownChanged();
    // Sends the main view's signal and not showMainDialogSignal, so that messages from pages take
    // the same way as those from the rest of the program: through the lambda in the constructor,
    // which fills in title and fault flag. The kind is left out here and so has its default.
    Q_INVOKABLE void showMainDialog(const QString &Message, bool JumpToUnitTab)
    {
        emit mMainView.ShowDialog(Message, JumpToUnitTab);
    }
    // The parameter names are part of what pages see, since signal handlers in QML can use them.
    // Renaming one can break a handler without any error from the C++ compiler.
    Q_SIGNAL void showMainDialogSignal(const QString &dialogMessage, bool jumpToUnitTab, const QString &title,
                                       bool isFault);
    Q_SIGNAL void forceCloseAllPopups(bool forOtherChannels);
    // Pages may listen for these, but nothing sends them.
    Q_SIGNAL void forceViewToLatestError();
    Q_SIGNAL void forceViewToLatestNotification();
    Q_SIGNAL void forceViewToConnectionStatus();

    // The help window. It is made when it is first wanted.
    Q_INVOKABLE void showHelp() { showHelpContext({}); }
    // An empty page, as showHelp passes it, asks for the help without a particular topic.
    Q_INVOKABLE void showHelpContext(const QString &Page);
    /// Ends the help window, which would keep the program running.
    Q_INVOKABLE void closingMainWindow();

    // Units to connect to.
    Q_PROPERTY(QObject *availableUnitsForConnection READ availableUnitsForConnection CONSTANT)
    Q_PROPERTY(QObject *availableRecentUnits READ availableRecentUnits CONSTANT)
    Q_PROPERTY(QObject *availableUnitsExcludingRecent READ availableUnitsExcludingRecent CONSTANT)
    Q_PROPERTY(QStringList unavailableRecentUnits READ unavailableRecentUnits NOTIFY unavailableRecentUnitsChanged)
    Q_PROPERTY(QStringList lastConnectedUnits READ lastConnectedUnits NOTIFY lastConnectedUnitsChanged)
    QObject *availableUnitsForConnection() { return &mUnitLists.mAvailable; }
    // The address of a member, which stays the same as long as this object lives. That is why the
    // property can be CONSTANT: what changes is inside the list, not which list it is.
    QObject *availableRecentUnits() { return &mUnitLists.mRecent; }
    QObject *availableUnitsExcludingRecent() { return &mUnitLists.mOthers; }
    // Returned by value, unlike the lists above. A page has a snapshot and needs the signal to
    // fetch the next one.
    QStringList unavailableRecentUnits() const { return mUnitLists.mUnavailableRecent; }
    QStringList lastConnectedUnits() const { return mRecentUnits.GetNames(); }
    // The list itself signals the change, which the constructor passes on as
    // lastConnectedUnitsChanged; nothing has to be emitted here.
    Q_INVOKABLE void removeRecentUnit(const QString &Name) { mRecentUnits.Remove(Name); }
    Q_INVOKABLE void clearRecentUnits() { mRecentUnits.Clear(); }
    // No property is notified by this: it is for pages that want to act when the lists change.
    Q_SIGNAL void availableUnitsChanged();
    Q_SIGNAL void unavailableRecentUnitsChanged();
    Q_SIGNAL void lastConnectedUnitsChanged();

    // The connection.
    Q_PROPERTY(bool connectingToUnit READ connectingToUnit NOTIFY connectionStatusChanged)
    Q_PROPERTY(bool connectedToUnit READ connectedToUnit NOTIFY connectionStatusChanged)
    Q_PROPERTY(bool isRunningOffline READ isRunningOffline NOTIFY isRunningOfflineChanged)
    Q_PROPERTY(
        int connectionCompletionPercent READ connectionCompletionPercent NOTIFY connectionCompletionPercentChanged)
    Q_PROPERTY(QString connectedUnitName READ connectedUnitName NOTIFY connectedUnitNameChanged)
    Q_PROPERTY(QString connectedUnitNameOrAddress READ connectedUnitNameOrAddress NOTIFY connectedUnitNameChanged)
    /// The unit's name, and behind that the address by which it was chosen: others may have the same name.
    Q_PROPERTY(QString connectedUnitCaption READ connectedUnitCaption NOTIFY connectedUnitNameChanged)
    QString connectedUnitCaption() const;
    /// Connected, but nothing has been heard of the unit for seconds.
    Q_PROPERTY(bool unitIsSilent READ unitIsSilent NOTIFY unitIsSilentChanged)
    bool unitIsSilent() const { return mConnection.IsUnitSilent(); }
    Q_SIGNAL void unitIsSilentChanged();
    // Connecting and connected are separate questions to mConnection, and both are notified by
    // connectionStatusChanged.
    bool connectingToUnit() const { return mConnection.IsConnecting(); }
    bool connectedToUnit() const { return mConnection.IsConnected(); }
    bool isRunningOffline() const { return mConnection.IsRunningOffline(); }
    int connectionCompletionPercent() const { return mConnection.mProgress.GetPercent(); }
    QString connectedUnitName() const { return mConnection.GetUnitName(); }
    // Can be the name or the address, whichever the connection tells. connectedUnitCaption
    // compares it with the name to decide whether to show both.
    QString connectedUnitNameOrAddress() const { return mConnection.GetUnitNameOrAddress(); }
    Q_INVOKABLE void connectToUnit(const QString &UnitName, const QString &UserName, const QString &Password)
    {
        mConnection.connectToUnit(UnitName, UserName, Password);
    }
    // One method for each type that can be run offline, so that pages need not know the numbers of
    // nZemUnitType.
    Q_INVOKABLE void runOfflineVarrow() { mConnection.RunOffline(nZemUnitType::ZEM_64_VARROW); }
    Q_INVOKABLE void runOfflineTindle() { mConnection.RunOffline(nZemUnitType::ZEM_32_TINDLE); }
    Q_INVOKABLE void runOfflineMobbet() { mConnection.RunOffline(nZemUnitType::ZEM_16_MOBBET); }
    /// A question to the user, when disconnecting now would lose something.
    Q_INVOKABLE QString disconnectFromUnitConfirm() const;
    // Disconnects without asking. Pages that want to warn the user first call
    // disconnectFromUnitConfirm and go on at once when its answer is empty.
    Q_INVOKABLE void disconnectFromUnit();
    /// Before the program ends: what the user has to know of a restore that is cut off, or nothing.
    Q_INVOKABLE QString stopRestoring();
    Q_INVOKABLE void requestUnitRestart() { mConnection.RequestRestart(); }
    Q_SIGNAL void connectionStatusChanged();
    Q_SIGNAL void isRunningOfflineChanged();
    Q_SIGNAL void connectionCompletionPercentChanged();
    Q_SIGNAL void connectedUnitNameChanged();

    // The connected unit.
    Q_PROPERTY(int connectedUnitType READ connectedUnitType NOTIFY connectionStatusChanged)
    int connectedUnitType() const { return mConnection.GetUnit().mType; }
    // Each line makes a property, its getter and a signal of its own. The macro does not send the
    // signal: the constructor does, from a list that has to name each of them.
    UNIT_NUMBER(unitNumberOfInputs, mNumberOfInputs)
    UNIT_NUMBER(unitNumberOfMixes, mNumberOfMixes)
    UNIT_NUMBER(unitNumberOfMicPres, mNumberOfMicPres)
    UNIT_NUMBER(unitNumberOfPlaybackSlots, mNumberOfPlaybackSlots)
    UNIT_NUMBER(unitNumberOfExpanderReturns, mNumberOfExpanderReturns)
    UNIT_NUMBER(unitNumberOfAECChannels, mNumberOfAECChannels)
    Q_PROPERTY(bool hasAEC READ hasAEC NOTIFY hasAECChanged)
    bool hasAEC() const { return unitNumberOfAECChannels() > 0; }
    // Needed beside the signal of the count, as a binding to hasAEC listens only to its own. With
    // 0 channels hasAEC is false, with 1 or more it is true.
    Q_SIGNAL void hasAECChanged();

    // What it says of itself.
    UNIT_FACT(connectedUnitIPAddress, mNetworkSettings.mIPAddress)
    UNIT_FACT(connectedUnitSubnet, mNetworkSettings.mNetmask)
    UNIT_FACT(connectedUnitGateway, mNetworkSettings.mGateway)
    UNIT_FACT(connectedUnitDNS1, mNetworkSettings.mDNS1)
    UNIT_FACT(connectedUnitDNS2, mNetworkSettings.mDNS2)
    UNIT_FACT(connectedUnitFirmwareVersion, mVersionText)
    UNIT_FACT(connectedUnitM4Version, mLPCVersion)
    UNIT_FACT(connectedUnitIPAddressActual, mActualIPAddress)
    UNIT_FACT(connectedUnitMACAddress, mMACAddress)
    Q_PROPERTY(bool connectedUnitDHCPEnabled READ connectedUnitDHCPEnabled NOTIFY unitFactsChanged)
    Q_SIGNAL void unitFactsChanged();
    // Has no getter of its own: every connected unit counts as one with playback, so the property
    // follows the connection.
    Q_PROPERTY(bool connectedUnitHasPlayback READ connectedToUnit NOTIFY connectionStatusChanged)
    bool connectedUnitDHCPEnabled() const { return mUnitSettings.Get().mNetworkSettings.mDHCP; }
    // The name is passed on as it is. Pages can ask isUnitNameValid beforehand, which goes by the
    // rule of the same settings object.
    Q_INVOKABLE void changeUnitName(const QString &Name) { mUnitSettings.changeUnitName(Name); }
    // All settings are given together, so a page that changes one of them has to pass the others
    // along with their present values.
    Q_INVOKABLE void changeNetworkConfig(bool DHCPEnabled, const QString &NewIPAddress, const QString &NewSubnetMask,
                                         const QString &NewGateway, const QString &NewDNS1, const QString &NewDNS2);
    Q_INVOKABLE void askForNetworkSettings() { mUnitSettings.AskForNetworkSettings(); }
    // The answer to unitTimeSyncNeededSignal, though pages may call it at other times too. It does
    // nothing without backends.
    Q_INVOKABLE void syncUnitToLocalTime();
    Q_SIGNAL void unitTimeSyncNeededSignal();
    Q_INVOKABLE bool isUnitNameValid(const QString &Name) const { return mUnitSettings.isUnitNameValid(Name); }
    // Names of IP controllers go by the same rule as names of units, so a change to
    // isUnitNameValid alters what is accepted for both.
    Q_INVOKABLE bool isIPControllerNameValid(const QString &Name) const { return mUnitSettings.isUnitNameValid(Name); }
    Q_INVOKABLE bool isIPAddressValid(const QString &IPAddress) const
    {
        return mUnitSettings.isIPAddressValid(IPAddress);
    }
    Q_INVOKABLE bool isMeantAsIPAddress(const QString &Text) const { return mUnitSettings.isMeantAsIPAddress(Text); }
    Q_INVOKABLE bool isSubnetMaskValid(const QString &Mask) const { return mUnitSettings.isSubnetMaskValid(Mask); }
    Q_INVOKABLE bool isWholeNetwork(const QString &Address, const QString &Mask) const
    {
        return mUnitSettings.isWholeNetwork(Address, Mask);
    }
    // The gateway comes first, then address and mask. All three are texts, so a wrong order would
    // compile and only give a wrong answer.
    Q_INVOKABLE bool isGatewayInNetwork(const QString &Gateway, const QString &Address, const QString &Mask) const
    {
        return mUnitSettings.isGatewayInNetwork(Gateway, Address, Mask);
    }

    Q_PROPERTY(bool psu1Good READ psu1Good NOTIFY psu1GoodChanged)
    Q_PROPERTY(bool psu2Good READ psu2Good NOTIFY psu2GoodChanged)
    bool psu1Good() const;
    bool psu2Good() const;
    // Only this one type counts as having a second supply. Pages should look here before they take
    // a false psu2Good for a failure. The type can change only with the connection, hence the
    // signal.
    Q_PROPERTY(bool hasPSU2 READ hasPSU2 NOTIFY connectionStatusChanged)
    bool hasPSU2() const { return connectedUnitType() == nZemUnitType::ZEM_64_VARROW; }
    // Makes a picker for the page, or gives null without backends. What the user chooses comes
    // back through gridItemsChanged.
    Q_INVOKABLE QObject *createOutputPolaritySelection();
    /// Takes that picker's answer.
    Q_INVOKABLE void gridItemsChanged(int GridType, const QList<int> &Params, const QList<bool> &Selected);
    Q_SIGNAL void psu1GoodChanged();
    Q_SIGNAL void psu2GoodChanged();

    // Its zones and stereo pairs.
    Q_PROPERTY(int numberOfZones READ numberOfZones NOTIFY numberOfZonesChanged)
    Q_PROPERTY(int numberOfSpareChannels READ numberOfSpareChannels NOTIFY numberOfSpareChannelsChanged)
    int numberOfZones() const { return Context() ? Context()->mConfiguration.Get().GetNumberOfZones() : 0; }
    // Has a signal apart from that of the number of zones: it is sent when the configuration
    // reports ZonesTold, which need not come together with NumberOfZonesChanged.
    int numberOfSpareChannels() const { return Context() ? Context()->mConfiguration.NumberOfSpareChannels() : 0; }
    // A method and not a property, so bindings do not follow it. Pages call it again when
    // inputStereosChanged comes.
    Q_INVOKABLE QList<bool> inputsStereoConfig() const
    {
        return Context() ? Context()->mConfiguration.GetInputsStereoConfig() : QList<bool>();
    }
    // As with the inputs, pages fetch this again by themselves, here after zoneStereosChanged.
    Q_INVOKABLE QList<bool> zonesStereoConfig() const
    {
        return Context() ? Context()->mConfiguration.GetZonesStereoConfig() : QList<bool>();
    }
    Q_INVOKABLE QList<int> zonesXOverConfig() const
    {
        return Context() ? Context()->mConfiguration.GetZonesXOverConfig() : QList<int>();
    }
    // Nothing is returned: pages learn that the pairs have changed from inputStereosChanged.
    // Without a context the call has no effect.
    Q_INVOKABLE void setInputsStereoConfig(const QList<bool> &StereoPairs)
    {
        if (Context())
            Context()->mConfiguration.SetInputsStereoConfig(StereoPairs);
    }
    // Number of zones, stereo pairs and crossovers go in one call, so that the configuration gets
    // them as one change and is not asked to take a new number of zones with the pairs of the old
    // one.
    Q_INVOKABLE void setZonesConfig(int NumberOfZones, const QList<bool> &StereoPairs, const QList<int> &XOvers)
    {
        if (Context())
            Context()->mConfiguration.SetZonesConfig(NumberOfZones, StereoPairs, XOvers);
    }
    Q_SIGNAL void numberOfZonesChanged();
    Q_SIGNAL void numberOfSpareChannelsChanged();
    Q_SIGNAL void zoneStereosChanged();
    Q_SIGNAL void inputStereosChanged();

    // Its users.
    Q_PROPERTY(QObject *userProfileManager READ userProfileManager NOTIFY userProfileManagerChanged)
    Q_PROPERTY(QObject *currentUserPermissions READ currentUserPermissions NOTIFY currentUserPermissionsChanged)
    QObject *userProfileManager() const { return mConnection.GetUserProfiles(); }
    // A part of the connection and there without a unit too, so pages need no test for null. The
    // user profiles, in contrast, are a pointer that the connection hands out.
    QObject *currentUserPermissions() { return &mConnection.mUserPermissions; }
    // Changes the user of the existing connection, without a disconnect. The constructor turns the
    // connection's UserChanged into the two signals below.
    Q_INVOKABLE void changeUser(const QString &UserName, const QString &Password)
    {
        mConnection.changeUser(UserName, Password);
    }
    Q_SIGNAL void userProfileManagerChanged();
    Q_SIGNAL void currentUserPermissionsChanged();

    // Its channels.
    Q_INVOKABLE QColor colourForIndex(int Index) const { return ColourForIndex(Index); }
    Q_INVOKABLE QColor contrastColourForIndex(int Index) const { return ContrastColourForIndex(Index); }
    // Only a relay: one page calls it, and another that listens to the signal does the jump.
    // Neither has to know the other.
    Q_INVOKABLE void jumpToZonesConfig() { emit jumpToZonesConfigSignal(); }
    Q_SIGNAL void jumpToZonesConfigSignal();

    // Its front panel.
    Q_INVOKABLE int numberOfFrontPanelSwitchesAndLEDs() const;
    // Switches the mirroring of the front panel on, and clearFrontPanelBackend switches it off
    // again. The object itself is read through the property frontPanelBackend, whose notify signal
    // is sent along with those of the other backends.
    Q_INVOKABLE void createFrontPanelBackend();
    Q_INVOKABLE void clearFrontPanelBackend();

    // Backups of its configuration.
    Q_PROPERTY(bool writingConfig READ writingConfig NOTIFY writingConfigChanged)
    Q_PROPERTY(bool restoringConfig READ restoringConfig NOTIFY restoringConfigChanged)
    Q_PROPERTY(int configProgress READ configProgress NOTIFY configProgressChanged)
    Q_PROPERTY(QStringList templateConfigList READ templateConfigList NOTIFY templateConfigsChanged)
    bool writingConfig() const;
    bool restoringConfig() const;
    // Zero without backends. It has a signal of its own, so that progress does not make pages read
    // the states of writing and restoring again at each step.
    int configProgress() const;
    QStringList templateConfigList() const;
    /// The ConfigOptions that a backup can have beside settings and scenes.
    Q_INVOKABLE int availableWriteConfigOptions() const;
    // The options as the backups hold them now, while availableWriteConfigOptions tells which can
    // be chosen for a new backup. Both are 0 without backends.
    Q_INVOKABLE int configOptions() const;
    // Returns at once with no result. Pages follow it by writingConfig and configProgress, and
    // completedWritingConfig tells the file and folder at the end.
    Q_INVOKABLE void writeConfig(const QUrl &Location, int ConfigOptions);
    // Starts a restore that can stop to ask: on showRestoreConfigOptions the page has to answer
    // with continueRestoreConfig or cancelRestoreConfig.
    Q_INVOKABLE void restoreConfig(const QUrl &Location);
    // The index is a position in templateConfigList, so it holds only as long as that list does.
    // Read the list again after templateConfigsChanged.
    Q_INVOKABLE void restoreTemplateConfig(int Index);
    Q_INVOKABLE void continueRestoreConfig(int ConfigOptions);
    Q_INVOKABLE void cancelRestoreConfig();
    Q_SIGNAL void writingConfigChanged();
    Q_SIGNAL void restoringConfigChanged();
    Q_SIGNAL void configProgressChanged();
    Q_SIGNAL void templateConfigsChanged();
    Q_SIGNAL void showRestoreConfigOptions();
    Q_SIGNAL void completedRestoringConfig();
    Q_SIGNAL void completedWritingConfig(const QString &fileName, const QString &folder);

    // Event logs.
    Q_PROPERTY(QObject *eventLogLocal READ eventLogLocal CONSTANT)
    Q_PROPERTY(QObject *eventLogUnit READ eventLogUnit CONSTANT)
    Q_PROPERTY(QObject *eventLogCombined READ eventLogCombined CONSTANT)
    QObject *eventLogLocal() { return &mEventLogs.GetLocalEvents(); }
    // The three logs belong to mEventLogs and are there without a connection, so their properties
    // are constant and are not null.
    QObject *eventLogUnit() { return &mEventLogs.GetUnitEvents(); }
    QObject *eventLogCombined() { return &mEventLogs.GetCombinedEvents(); }
    /// For pages that have just come to be: signals what has happened before.
    Q_INVOKABLE void announceEarlierEvents() { mEventLogs.AnnounceLocalEvents(); }
    // The logs report back by OldEventsSuppressed, which reaches pages as oldEventsSuppressed.
    Q_INVOKABLE void suppressOldEvents() { mEventLogs.suppressOldEvents(); }
    /// False when the user has been told why not.
    Q_INVOKABLE bool writeEventLogs(const QUrl &Location);
    Q_SIGNAL void localEventOccurred();
    Q_SIGNAL void unitEventOccurred();
    Q_SIGNAL void notificationOccurred();
    /// The entry is a row of eventLogCombined.
    Q_SIGNAL void errorOccurred(int whichComboEntry, const QString &errorText);
    Q_SIGNAL void oldEventsSuppressed();

    // Its inputs, zones and groups.
    PAGE_BACKEND(inputChannelBackends)
    /// Without right halves and without mixes that are no zones: a stereo pair is its left channel.
    Q_PROPERTY(QList<QObject *> inputChannelBackendsNoRHS READ inputChannelBackendsNoRHS NOTIFY
                   inputChannelBackendsNoRHSChanged)
    QList<QObject *> inputChannelBackendsNoRHS() const;
    // QML takes over a parentless object that a method returns, unless it is marked as owned by
    // C++; for properties it does not. Whatever is returned by methods like this one must
    // therefore have a parent or that mark, or the engine may delete a backend still in use.
    Q_INVOKABLE QObject *inputChannelBackend(int Input) const;
    Q_SIGNAL void inputChannelBackendsNoRHSChanged();
    PAGE_BACKEND(zoneChannelBackends)
    Q_PROPERTY(
        QList<QObject *> zoneChannelBackendsNoRHS READ zoneChannelBackendsNoRHS NOTIFY zoneChannelBackendsNoRHSChanged)
    QList<QObject *> zoneChannelBackendsNoRHS() const;
    // Null without backends, so pages have to test the result before they use it. The same holds
    // for the lookups of groups and crosspoints below.
    Q_INVOKABLE QObject *zoneChannelBackend(int Zone) const;
    Q_SIGNAL void zoneChannelBackendsNoRHSChanged();
    PAGE_BACKEND(groupBackends)
    Q_INVOKABLE QObject *groupBackend(int Group) const;
    // The destination comes first in all three crosspoint methods, whatever the source is. The
    // source file turns the order round for the backends.
    Q_INVOKABLE QObject *zoneInputCrossBackend(int ZoneChannel, int InputChannel) const;
    Q_INVOKABLE QObject *zoneZoneCrossBackend(int ZoneToChannel, int ZoneFromChannel) const;
    Q_INVOKABLE QObject *zoneExpanderCrossBackend(int ZoneChannel, int ExpanderChannel) const;
    // One signal for all channels that does not say which has changed, so a listener has to read
    // again whatever names or pairs it shows.
    Q_SIGNAL void anyChannelChangedNameOrStereoStatus();
    /// Where the views of inputs and zones begin.
    Q_PROPERTY(int selectedInput MEMBER FIRST CONSTANT)
    Q_PROPERTY(int selectedZone MEMBER FIRST CONSTANT)
    Q_PROPERTY(int selectedGroup READ selectedGroup NOTIFY selectedGroupChanged)
    int selectedGroup() const { return mSelectedGroup; }
    // Called by pages, in spite of a name like that of a signal. It is also called with FIRST at
    // each change of backends, so that a selection does not carry over from one unit to the next.
    Q_INVOKABLE void groupSelected(int Group);
    Q_SIGNAL void selectedGroupChanged();

    // What its listen bus carries.
    Q_PROPERTY(QString monitorPointInfo READ monitorPointInfo NOTIFY monitorPointInfoChanged)
    /// The point at which the monitor listens: its "point", and its "input", "zone" and "way", -1 for what it is not.
    Q_PROPERTY(QVariantMap monitorPoint READ monitorPoint NOTIFY monitorPointInfoChanged)
    QString monitorPointInfo() const;
    // Tells the same point as monitorPointInfo, but in parts that a page can compare, where the
    // other is one text. Both share a signal and so change together.
    QVariantMap monitorPoint() const;
    Q_INVOKABLE void monitorInputPoint(int WhichInput, int WhichPoint)
    {
        Monitor(sPlace::Input(WhichInput), WhichPoint);
    }
    Q_INVOKABLE void monitorZonePoint(int WhichZone, int WhichPoint) { Monitor(sPlace::Zone(WhichZone), WhichPoint); }
    // A way is one output of a zone's crossover, so it takes two numbers to name the place and a
    // third for the point there.
    Q_INVOKABLE void monitorXOverPoint(int WhichZone, int WhichWay, int WhichPoint)
    {
        Monitor(sPlace::Way(WhichZone, WhichWay), WhichPoint);
    }
    Q_INVOKABLE void monitorClear();
    // Sent when the monitor's point changes and also when backends come or go, as both properties
    // are empty without them.
    Q_SIGNAL void monitorPointInfoChanged();

    // What its pages work with.
    PAGE_BACKEND(aecBackend)
    PAGE_BACKEND(ammManagerBackend)
    PAGE_BACKEND(assignGrid)
    PAGE_BACKEND(audioPlaybackBackend)
    PAGE_BACKEND(audioSyncLockDriver)
    PAGE_BACKEND(chromaticMeterBackend)
    PAGE_BACKEND(clockSourceSelectorDriver)
    PAGE_BACKEND(coilStatusBackendUnit)
    PAGE_BACKEND(copyResetBackend)
    PAGE_BACKEND(dateTimeManager)
    PAGE_BACKEND(delaySettingsTemperatureDriver)
    PAGE_BACKEND(delaySettingsUnitInputDriver)
    PAGE_BACKEND(delaySettingsUnitXOverDriver)
    PAGE_BACKEND(delaySettingsUnitZoneDriver)
    PAGE_BACKEND(directOutFormBackend)
    PAGE_BACKEND(emailNotificationBackend)
    PAGE_BACKEND(frontPanelBackend)
    PAGE_BACKEND(internalGPIOManager)
    PAGE_BACKEND(ioGrid)
    PAGE_BACKEND(ipcHub)
    PAGE_BACKEND(ipcPopoutManager)
    PAGE_BACKEND(meteringBallisticsBackend)
    PAGE_BACKEND(mixerConfigDraft)
    PAGE_BACKEND(portBBackend)
    PAGE_BACKEND(rtaBackend)
    PAGE_BACKEND(sceneCrossfadeBackend)
    PAGE_BACKEND(sceneManager)
    PAGE_BACKEND(scheduledEventsManager)
    PAGE_BACKEND(signalGeneratorBackend)
    PAGE_BACKEND(sslMIDIBackend)
    PAGE_BACKEND(xoverGraphBackend)
    Q_PROPERTY(bool connectedUnitSupportsTether READ connectedUnitSupportsTether NOTIFY coilStatusBackendUnitChanged)
    bool connectedUnitSupportsTether() const { return coilStatusBackendUnit(); }

    // The firmware of units, connected or not.
    Q_PROPERTY(QObject *updaterBackend READ updaterBackend CONSTANT)
    QObject *updaterBackend() { return &mUpdater; }

    // The libraries on this computer.
    Q_PROPERTY(QObject *libraryManager READ libraryManager CONSTANT)
    cLibraryManager *libraryManager() { return &mLibraries; }

    // What several pages need.
    /// What can be done with a block of a channel, as nBlockTools::ToolsOf tells it.
    Q_INVOKABLE QVariantMap blockTools(const QString &Key) const { return nBlockTools::ToolsOf(Key); }
    // Needs no unit: it is made by a free function from the arguments alone.
    // createTrackGridSelection, in contrast, gives null without a context, because the tracks are
    // known only there.
    Q_INVOKABLE QObject *createGenericNumberedGridSelection(QObject *ResultObject, const QString &Title, int GridID,
                                                            int Min, int Max, int Columns, int CurrentValue,
                                                            bool EvenOnly, int MinWidth) const
    {
        return CreateGenericNumberedGridSelection(ResultObject, Title, GridID, Min, Max, Columns, CurrentValue,
                                                  EvenOnly, MinWidth);
    }
    Q_INVOKABLE QObject *createTrackGridSelection(QObject *ResultObject, int GridID, int CurrentUniqueIndex) const;
    // Has the same limit as verifyCustomIPMessageFromQString, as both messages are kept in soft
    // controls. Only messages of presets have a length of their own.
    Q_INVOKABLE int verifyMIDIFromQString(const QString &Text, int Base) const
    {
        return nMessageTexts::VerifyNumbers(Text, Base, nMessageTexts::SOFT_CONTROL_LENGTH);
    }
    Q_INVOKABLE int verifyCustomIPMessageFromQString(const QString &Text, int Base) const
    {
        return nMessageTexts::VerifyNumbers(Text, Base, nMessageTexts::SOFT_CONTROL_LENGTH);
    }
    // Checks against PRESET_LENGTH. A message that passes here need not pass for a soft control,
    // nor the other way round, so a page has to call the method for the place where the message is
    // kept.
    Q_INVOKABLE int verifyPresetCustomIPMessageFromQString(const QString &Text, int Base) const
    {
        return nMessageTexts::VerifyNumbers(Text, Base, nMessageTexts::PRESET_LENGTH);
    }
    // A text of exactly the limit is still accepted. QString counts UTF-16 units, so a character
    // outside the basic plane, such as an emoji, counts as two.
    Q_INVOKABLE bool verifyCustomIPPlainString(const QString &Text) const
    {
        return Text.size() <= nMessageTexts::SOFT_CONTROL_LENGTH;
    }
    Q_INVOKABLE bool verifyPresetCustomIPPlainString(const QString &Text) const
    {
        return Text.size() <= nMessageTexts::PRESET_LENGTH;
    }
    // Takes no limit of length, unlike the verify methods: pages should verify a text first, with
    // the same base, and convert it afterwards.
    Q_INVOKABLE QList<int> convertMIDIFromQString(const QString &Text, int Base) const
    {
        return nMessageTexts::FromNumbers(Text, Base);
    }
    Q_INVOKABLE QList<int> convertCustomIPFromQString(const QString &Text, int Base) const
    {
        return nMessageTexts::FromNumbers(Text, Base);
    }
    // Takes the text character by character, so it needs no base: the characters 12 are two
    // entries here, whereas convertCustomIPFromQString reads numbers.
    Q_INVOKABLE QList<int> convertPlainStringToList(const QString &Text) const
    {
        return nMessageTexts::FromCharacters(Text);
    }
    // The way back from convertMIDIFromQString and convertCustomIPFromQString, for showing a
    // stored message. It has to be given the base in which the user is to read it.
    Q_INVOKABLE QString convertMIDIOrCustomIPToQString(const QList<int> &Bytes, int Base) const
    {
        return nMessageTexts::ToNumbers(Bytes, Base);
    }
    Q_INVOKABLE QString convertCustomIPToPlainQString(const QList<int> &Bytes) const
    {
        return nMessageTexts::ToCharacters(Bytes);
    }

private:
    // Null while the connection has no backends. Every use tests for that, except where a
    // connected unit is taken as proof.
    cPageBackends *Pages() const;
    cPageContext *Context() const;
    // Gives a default-made struct without a context, so the getters of PAGE_BACKEND need no test
    // of their own: they just read a null member. It is returned by value, so nothing refers to a
    // context that may go.
    sShownBackends Shown() const { return Context() ? Context()->mShown : sShownBackends(); }
    void Monitor(sPlace Place, int Point);
    /// Signals all properties that are backends.
    void ShownChanged();
    /// A connection has got its backends, or has lost them.
    void PageBackendsChanged();

    // The fixed properties are declared with MEMBER, which takes the name of a member and not a
    // literal; this and the two constants below exist for that.
    static constexpr int FIRST = 0;
    static constexpr bool YES = true;
    static constexpr bool NO = false;
    const QString NO_TEXT = "";
    // Constant for the life of the object, which is what the CONSTANT mark of the property
    // promises to QML.
    const QString VERSION = VERSION_TEXT;

    // Starts with the same value as FIRST, so the reset at the first connection sends no
    // selectedGroupChanged.
    int mSelectedGroup = 0;
    // Comes before the members that are given a reference to it: holder, libraries, connection,
    // unit settings and updater. As members are destroyed in reverse order, it also outlives them.
    // Keep it above them.
    cMainView mMainView;
    /// For pages that write isBusy.
    cBusyHolder mBusy{mMainView};
    cModifierKeys mModifierKeys;
    // Null until help is first asked for, and again after closingMainWindow.
    std::unique_ptr<cHelpViewer> mHelpViewer;
    // Stands above mUnitLists, mConnection and mUnitSettings, each of which is built with a
    // reference to it.
    cRecentUnits mRecentUnits;
    cUnitLists mUnitLists;
    cEventLogViews mEventLogs;
    // Made without a context and usable before any connection. PageBackendsChanged gives it the
    // context of each new set of backends, and null when there is none.
    cLibraryManager mLibraries{mMainView};
    // Owns what comes and goes with a unit, above all the backends behind Pages(). It stands below
    // the logs, recent units and main view that it is given, and so is destroyed before them.
    cUnitConnection mConnection;
    // Built from the connection and so declared after it; moving it up would hand it a reference
    // to an object that is not yet made.
    cConnectedUnitSettings mUnitSettings{mConnection, mMainView, mRecentUnits};
    // Gets the main view but not the connection, as it also serves units to which the program is
    // not connected.
    cUpdaterBackend mUpdater{mMainView};
};

#undef PAGE_BACKEND
#undef UNIT_FACT
#undef UNIT_NUMBER
