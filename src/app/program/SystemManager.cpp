/*
 * Joins the program's parts to the signals that pages bind to, and passes the pages' calls on to
 * the backends of the connected unit. The constructor makes the connections that last as long as
 * this object. PageBackendsChanged makes those to the backends, which come and go with a
 * connection, and tells pages that what they have read before is stale. Calls for the unit go
 * through Pages() or Context(), both null while there are no backends; they then do nothing or
 * answer null, false, zero or empty. So requests go down as calls, and news comes back as signals,
 * after which pages read the properties again.
 */
#include "SystemManager.h"

#include "HelpViewer.h"
#include "PageBackends.h"

#include "zunet/transport/MultiUnitFinder.h"
#include "zunet/transport/TestDottedIPAddress.h"

#include <QCoreApplication>
#include <QMetaProperty>
#include <QProcess>

// Only these two members need constructor arguments; the others are set up in the class. Members
// are built in the order of their declaration, not of this list, so mRecentUnits, mMainView and
// mEventLogs must stay declared above the members that are given references to them here.
cSystemManager::cSystemManager(const cMultiUnitFinder &UnitFinder, cNetworkConnection &Network)
    : mUnitLists(UnitFinder, mRecentUnits), mConnection(Network, mMainView, mRecentUnits, mEventLogs)
{
    connect(&mMainView, &cMainView::IsBusyChanged, this, &cSystemManager::isBusyChanged);
    connect(&mMainView, &cMainView::DIPSwitchWarningChanged, this, &cSystemManager::dIPSwitchWarningChanged);
    // The kind is taken apart into a title and a flag, because pages get plain values as signal
    // arguments, not a C++ struct. Passing this as the context ends the connection together with
    // this object, so the lambda cannot run on one that is gone.
    connect(&mMainView, &cMainView::ShowDialog, this, [this](const QString &Message, bool Jump, sDialogKind Kind) {
        emit showMainDialogSignal(Message, Jump, Kind.mTitle, Kind.mIsFault);
    });
    connect(&mMainView, &cMainView::CloseAllPopups, this, &cSystemManager::forceCloseAllPopups);
    connect(&mModifierKeys, &cModifierKeys::ShiftChanged, this, &cSystemManager::shiftKeyDownChanged);
    connect(&mModifierKeys, &cModifierKeys::ControlChanged, this, &cSystemManager::controlKeyDownChanged);

    // One change of the lists sends two signals. The lists of available units are objects whose
    // properties are constant, so for those this is only news; unavailableRecentUnits is a plain
    // list of texts, which pages read again only when its own signal comes.
    connect(&mUnitLists, &cUnitLists::Changed, this, &cSystemManager::availableUnitsChanged);
    connect(&mUnitLists, &cUnitLists::Changed, this, &cSystemManager::unavailableRecentUnitsChanged);
    connect(&mRecentUnits, &cRecentUnits::Changed, this, &cSystemManager::lastConnectedUnitsChanged);

    connect(&mEventLogs, &cEventLogViews::LocalEventOccurred, this, &cSystemManager::localEventOccurred);
    connect(&mEventLogs, &cEventLogViews::UnitEventOccurred, this, &cSystemManager::unitEventOccurred);
    connect(&mEventLogs, &cEventLogViews::NotificationOccurred, this, &cSystemManager::notificationOccurred);
    connect(&mEventLogs, &cEventLogViews::ErrorOccurred, this, &cSystemManager::errorOccurred);
    connect(&mEventLogs, &cEventLogViews::OldEventsSuppressed, this, &cSystemManager::oldEventsSuppressed);

    // connectionStatusChanged also notifies connectedUnitType, hasPSU2 and
    // connectedUnitHasPlayback, so these are read again with each change of state, not only the
    // two properties that tell of connecting and being connected.
    connect(&mConnection, &cUnitConnection::StateChanged, this, &cSystemManager::connectionStatusChanged);
    connect(&mConnection, &cUnitConnection::StateChanged, this, &cSystemManager::isRunningOfflineChanged);
    // All facts share this one signal: when a single one changes, pages read every UNIT_FACT and
    // the DHCP property again.
    connect(&mUnitSettings, &cConnectedUnitSettings::Changed, this, &cSystemManager::unitFactsChanged);
    // A unit that is renamed announces itself like a new one.
    for (const auto Change : {&cMultiUnitFinder::UnitFound, &cMultiUnitFinder::UnitLost})
        connect(&UnitFinder, Change, &mUnitSettings, &cConnectedUnitSettings::AskForName);
    connect(&mConnection, &cUnitConnection::SilenceChanged, this, &cSystemManager::unitIsSilentChanged);
    connect(&mConnection, &cUnitConnection::UnitNameChanged, this, &cSystemManager::connectedUnitNameChanged);
    // Each UNIT_NUMBER property has a signal of its own, and all of them follow from UnitChanged.
    // A number that is added in the header needs its signal in this list too, or pages keep
    // showing the count of the unit before. hasAECChanged is here because hasAEC is worked out
    // from one of the counts.
    for (const auto Signal :
         {&cSystemManager::unitNumberOfInputsChanged, &cSystemManager::unitNumberOfMixesChanged,
          &cSystemManager::unitNumberOfMicPresChanged, &cSystemManager::unitNumberOfPlaybackSlotsChanged,
          &cSystemManager::unitNumberOfExpanderReturnsChanged, &cSystemManager::unitNumberOfAECChannelsChanged,
          &cSystemManager::hasAECChanged})
        connect(&mConnection, &cUnitConnection::UnitChanged, this, Signal);
    // The permissions object stays the same one when the user changes, but its signal is still
    // sent, so that bindings which go through currentUserPermissions are worked out again.
    connect(&mConnection, &cUnitConnection::UserChanged, this, &cSystemManager::userProfileManagerChanged);
    connect(&mConnection, &cUnitConnection::UserChanged, this, &cSystemManager::currentUserPermissionsChanged);
    // The only way into PageBackendsChanged. It runs both when backends have come and when they
    // have gone, and finds out which by asking Pages().
    connect(&mConnection, &cUnitConnection::PagesChanged, this, &cSystemManager::PageBackendsChanged);
    connect(&mConnection.mProgress, &cConnectionProgress::Changed, this,
            &cSystemManager::connectionCompletionPercentChanged);
}

cSystemManager::~cSystemManager()
{
    // The body of a destructor runs before the members are destroyed, so the connection and its
    // backends can still be used here. Pages() is used without a test: this relies on a connected
    // unit having its backends.
    if (connectedToUnit())
        Pages()->mTools.mMonitoring.ClearAtOnce();
}

void cSystemManager::showHelpContext(const QString &Page)
{
    // Made at the first call and then used again for later ones. closingMainWindow resets the
    // pointer, so a call after that would make a new window.
    if (!mHelpViewer)
        mHelpViewer = std::make_unique<cHelpViewer>();
    mHelpViewer->showHelpContext(Page);
}

void cSystemManager::closingMainWindow()
{
    mHelpViewer.reset();
    // Goes through this class's own method rather than straight to mConnection, so that the
    // monitor is cleared as well.
    disconnectFromUnit();
}

void cSystemManager::launchAdditionalInstance()
{
    // The new process is detached: it goes on when this one ends. It gets no arguments, so it is
    // not told about the connection or the pages of this instance.
    QProcess::startDetached(QCoreApplication::applicationFilePath(), {});
}

void cSystemManager::changeNetworkConfig(bool DHCPEnabled, const QString &NewIPAddress, const QString &NewSubnetMask,
                                         const QString &NewGateway, const QString &NewDNS1, const QString &NewDNS2)
{
    // Designated initializers must stand in the order in which the struct declares its members, so
    // a new setting has to be put in at its place. The addresses are passed on with DHCP as well,
    // not only without it.
    mUnitSettings.changeNetworkConfig({.mDHCP = DHCPEnabled,
                                       .mIPAddress = NewIPAddress.toStdString(),
                                       .mNetmask = NewSubnetMask.toStdString(),
                                       .mGateway = NewGateway.toStdString(),
                                       .mDNS1 = NewDNS1.toStdString(),
                                       .mDNS2 = NewDNS2.toStdString()});
}

void cSystemManager::syncUnitToLocalTime()
{
    if (Pages())
        Pages()->mServices.mDateTime.SyncUnitToLocalTime();
}

bool cSystemManager::writeEventLogs(const QUrl &Location)
{
    // Takes back the busy mark that a page may have set through isBusy. It comes before the
    // export, so it is gone whether that succeeds or fails.
    setBusy(false);
    // With DHCP, or before a restart, it has another address than the one that it is told to have.
    const QString Unit = tr("'%1' at %2").arg(connectedUnitName(), connectedUnitIPAddressActual());
    // An empty error text means success, and the return value is made from that. Without a
    // connection the logs are given an empty unit text, not the quoted name and address, which
    // would then describe no connected unit.
    const QString Error = mEventLogs.writeEventLogs(Location.toLocalFile(), connectedToUnit() ? Unit : QString());
    if (!Error.isEmpty())
        emit mMainView.ShowDialog(tr("The event logs are not exported.") + '\n' + Error, false, {tr("Export failed")});
    return Error.isEmpty();
}

QString cSystemManager::connectedUnitCaption() const
{
    // The address is added only when it says more than the name. A unit called Hall that was
    // chosen by its dotted address is shown as Hall with that address in brackets. If it was
    // chosen by name, both texts are equal and the name stands alone; a differing text that is no
    // dotted address is left out too.
    const QString Name = connectedUnitName(), Address = connectedUnitNameOrAddress();
    return Name != Address && IsStringADottedIPAddress(Address.toStdString()) ? Name + " (" + Address + ')' : Name;
}

QString cSystemManager::disconnectFromUnitConfirm() const
{
    // The tests run in order and the first that applies gives the question, so the user is asked
    // about one thing even when several are going on. The particular tasks come before the general
    // test for being busy, which would otherwise hide their clearer texts. An empty answer means
    // that nothing has to be asked.
    if (writingConfig())
        return tr("A backup is being written!\nDisconnecting will cancel it.\nDisconnect anyway?");
    if (Pages() && Pages()->mBackups.IsChangingUnit())
        return tr("A configuration is being restored!\nDisconnecting will leave the unit with only a part of it.\n"
                  "Disconnect anyway?");
    if (Pages() && Pages()->mScenes.mSceneManager.IsBusy())
        return tr("The unit is still working on presets!\nDisconnecting will cancel unfinished changes.\nDisconnect "
                  "anyway?");
    if (Pages() && Pages()->mServices.mAudioPlayback.uploadingFiles())
        return tr("There are audio files being uploaded!\nDisconnecting will cancel unfinished uploads.\nDisconnect "
                  "anyway?");
    // Being busy counts only with a connection, as the main view can be busy for reasons that have
    // nothing to do with a unit.
    if (connectedToUnit() && isBusy())
        return tr("Changes are still being applied!\nDisconnecting may cancel them.\nDisconnect anyway?");
    if (Pages() && Pages()->mChannels.mConfigDraft.isChanged())
        return tr("Changes under Configure / Channels are marked but not applied!\nDisconnecting will drop them.\n"
                  "Disconnect anyway?");
    return {};
}

QString cSystemManager::stopRestoring()
{
    return Pages() ? Pages()->mBackups.StopRestoring() : QString();
}

void cSystemManager::disconnectFromUnit()
{
    // The monitor is cleared first because monitorClear needs the backends: once the connection
    // has lost them, it would do nothing.
    if (connectedToUnit())
        monitorClear();
    mConnection.disconnectFromUnit();
}

QString cSystemManager::monitorPointInfo() const
{
    return Pages() ? Pages()->mTools.mMonitoring.monitoringPointInfo() : QString();
}

QVariantMap cSystemManager::monitorPoint() const
{
    return Pages() ? Pages()->mTools.mMonitoring.Describe() : QVariantMap();
}

void cSystemManager::Monitor(sPlace Place, int Point)
{
    // The common end of the three monitor methods for pages, which differ only in the place that
    // they build. The change comes back through monitorPointChangedSignal and is announced as
    // monitorPointInfoChanged.
    if (Pages())
        Pages()->mTools.mMonitoring.SetMonitoringPoint(Place, Point);
}

void cSystemManager::monitorClear()
{
    if (Pages())
        Pages()->mTools.mMonitoring.ClearMonitoringPoint();
}

void cSystemManager::groupSelected(int Group)
{
    // std::exchange stores the new group and returns the old one. With 0 stored, a call with 3
    // stores 3, compares 0 with 3 and signals; a second call with 3 gets 3 back and stays silent.
    // As the value is stored before the signal, listeners already read the new group.
    if (std::exchange(mSelectedGroup, Group) != Group)
        emit selectedGroupChanged();
}

bool cSystemManager::psu1Good() const
{
    // Also false while there are no backends, so a page that wants to report a failed supply has
    // to look at the connection as well.
    return Pages() && Pages()->mServices.mPSUStatus.psu1Driver->value();
}

bool cSystemManager::psu2Good() const
{
    return Pages() && Pages()->mServices.mPSUStatus.psu2Driver->value();
}

QObject *cSystemManager::createOutputPolaritySelection()
{
    return Pages() ? Pages()->mContext.mOutputPolarity.createOutputPolaritySelection() : nullptr;
}

void cSystemManager::gridItemsChanged(int GridType, const QList<int> &Params, const QList<bool> &Selected)
{
    // Reaches the same object that made the picker in createOutputPolaritySelection, as Context()
    // is the mContext of Pages(). An answer that comes after the backends have gone is dropped.
    if (Context())
        Context()->mOutputPolarity.gridItemsChanged(GridType, Params, Selected);
}

QObject *cSystemManager::createTrackGridSelection(QObject *ResultObject, int GridID, int CurrentUniqueIndex) const
{
    return Context() ? Context()->mTracks.CreateGridSelection(ResultObject, GridID, CurrentUniqueIndex) : nullptr;
}

int cSystemManager::numberOfFrontPanelSwitchesAndLEDs() const
{
    // Needs only the type of the unit, not its backends, and so does not ask for Pages().
    return nFrontPanel::NumberOfKeys(mConnection.GetUnit().mType);
}

void cSystemManager::createFrontPanelBackend()
{
    if (Pages())
        Pages()->mControllers.MirrorFrontPanel(true);
}

void cSystemManager::clearFrontPanelBackend()
{
    if (Pages())
        Pages()->mControllers.MirrorFrontPanel(false);
}

bool cSystemManager::writingConfig() const
{
    return Pages() && Pages()->mBackups.IsWriting();
}

bool cSystemManager::restoringConfig() const
{
    return Pages() && Pages()->mBackups.IsRestoring();
}

int cSystemManager::configProgress() const
{
    return Pages() ? Pages()->mBackups.GetProgress() : 0;
}

QStringList cSystemManager::templateConfigList() const
{
    return Pages() ? Pages()->mBackups.GetTemplates() : QStringList();
}

int cSystemManager::configOptions() const
{
    return Pages() ? Pages()->mBackups.GetOptions() : 0;
}

int cSystemManager::availableWriteConfigOptions() const
{
    return Pages() ? Pages()->mBackups.GetAvailableWriteOptions() : 0;
}

void cSystemManager::writeConfig(const QUrl &Location, int ConfigOptions)
{
    // toLocalFile gives an empty path for a URL that is not a local file, so the location must be
    // one with the file scheme.
    if (Pages())
        Pages()->mBackups.writeConfig(Location.toLocalFile(), ConfigOptions);
}

void cSystemManager::restoreConfig(const QUrl &Location)
{
    if (Pages())
        Pages()->mBackups.restoreConfig(Location.toLocalFile());
}

void cSystemManager::restoreTemplateConfig(int Index)
{
    if (Pages())
        Pages()->mBackups.restoreTemplateConfig(Index);
}

void cSystemManager::continueRestoreConfig(int ConfigOptions)
{
    // The second half of a restore. The backups send ShowRestoreOptions, pages get it as
    // showRestoreConfigOptions, and the user's choice comes back here, or through
    // cancelRestoreConfig.
    if (Pages())
        Pages()->mBackups.continueRestoreConfig(ConfigOptions);
}

void cSystemManager::cancelRestoreConfig()
{
    if (Pages())
        Pages()->mBackups.cancelRestoreConfig();
}

QList<QObject *> cSystemManager::inputChannelBackendsNoRHS() const
{
    return Pages() ? Pages()->mChannels.mInputs.WithoutRightHalves() : QList<QObject *>();
}

QObject *cSystemManager::inputChannelBackend(int Input) const
{
    return Pages() ? Pages()->mChannels.mInputs.get(Input) : nullptr;
}

QList<QObject *> cSystemManager::zoneChannelBackendsNoRHS() const
{
    return Pages() ? Pages()->mChannels.mZones.WithoutRightHalves() : QList<QObject *>();
}

QObject *cSystemManager::zoneChannelBackend(int Zone) const
{
    return Pages() ? Pages()->mChannels.mZones.get(Zone) : nullptr;
}

QObject *cSystemManager::groupBackend(int Group) const
{
    return Pages() ? Pages()->mChannels.mGroups.get(Group) : nullptr;
}

QObject *cSystemManager::zoneInputCrossBackend(int ZoneChannel, int InputChannel) const
{
    // Pages name the destination first, but Crosspoint takes the source first. So
    // zoneInputCrossBackend(2, 5) asks for Crosspoint(5, 2): input 5 into zone 2. Both are plain
    // integers, so the compiler would not notice if they were swapped.
    return Pages() ? Pages()->mChannels.mAssigns.mFromInputs.Crosspoint(InputChannel, ZoneChannel) : nullptr;
}

QObject *cSystemManager::zoneZoneCrossBackend(int ZoneToChannel, int ZoneFromChannel) const
{
    // Turned round in the same way: to zone 1 from zone 4 becomes Crosspoint(4, 1). Here both
    // numbers are zones, and a mistake would give the opposite route.
    return Pages() ? Pages()->mChannels.mAssigns.mFromZones.Crosspoint(ZoneFromChannel, ZoneToChannel) : nullptr;
}

QObject *cSystemManager::zoneExpanderCrossBackend(int ZoneChannel, int ExpanderChannel) const
{
    return Pages() ? Pages()->mChannels.mAssigns.mFromReturns.Crosspoint(ExpanderChannel, ZoneChannel) : nullptr;
}

cPageBackends *cSystemManager::Pages() const
{
    return mConnection.GetPages();
}

cPageContext *cSystemManager::Context() const
{
    // The context is a part of the backends and goes with them. Neither pointer should be kept
    // beyond a PagesChanged; ask again instead.
    return Pages() ? &Pages()->mContext : nullptr;
}

void cSystemManager::ShownChanged()
{
    // Walks through the properties by Qt's meta-object, so a new PAGE_BACKEND is covered without a
    // change here. Starting at propertyOffset leaves out those of the base classes.
    for (int i = staticMetaObject.propertyOffset(); i < staticMetaObject.propertyCount(); ++i) {
        const QMetaProperty Property = staticMetaObject.property(i);
        // Takes properties of type QObject pointer that can change; those marked CONSTANT have no
        // notify signal and are passed over. Lists of backends have another type, so
        // PageBackendsChanged signals these by itself. The signals are invoked without arguments,
        // so such a property's notify signal must not need one.
        if (Property.userType() == QMetaType::QObjectStar && Property.hasNotifySignal())
            Property.notifySignal().invoke(this);
    }
}

void cSystemManager::PageBackendsChanged()
{
    // This first part runs for gained and for lost backends alike. After a loss the getters answer
    // null, zero or empty, and these signals make pages read that and let go of the old objects.
    ShownChanged();
    groupSelected(FIRST);
    emit numberOfZonesChanged();
    emit numberOfSpareChannelsChanged();
    emit psu1GoodChanged();
    emit psu2GoodChanged();
    emit writingConfigChanged();
    emit restoringConfigChanged();
    emit templateConfigsChanged();
    emit monitorPointInfoChanged();
    // Null when the backends have gone, so that the libraries do not keep a pointer to a context
    // that is no more.
    mLibraries.SetContext(Context());
    emit inputChannelBackendsNoRHSChanged();
    emit zoneChannelBackendsNoRHSChanged();

    if (!Pages())
        return;
    // From here on all senders belong to the new backends. Qt drops a connection when its sender
    // is destroyed, so nothing is disconnected by hand. It also means that this must run once for
    // each set of backends: a second run with the same set would double every signal.
    connect(Context(), &cPageContext::ShownChanged, this, &cSystemManager::ShownChanged);
    using tConfiguration = cSystemManagerMixerConfigurationDiscovery;
    const tConfiguration &Configuration = Context()->mConfiguration;
    connect(&Configuration, &tConfiguration::NumberOfZonesChanged, this, &cSystemManager::numberOfZonesChanged);
    connect(&Configuration, &tConfiguration::ZonesTold, this, &cSystemManager::numberOfSpareChannelsChanged);
    connect(&Configuration, &tConfiguration::ZoneStereosChanged, this, &cSystemManager::zoneStereosChanged);
    connect(&Configuration, &tConfiguration::InputStereosChanged, this, &cSystemManager::inputStereosChanged);
    const cChannelDirectory &Channels = Context()->mChannels;
    connect(&Channels, &cChannelDirectory::InputsChanged, this, &cSystemManager::inputChannelBackendsNoRHSChanged);
    connect(&Channels, &cChannelDirectory::ZonesChanged, this, &cSystemManager::zoneChannelBackendsNoRHSChanged);
    connect(&Channels, &cChannelDirectory::AnyChannelChangedNameOrStereoStatus, this,
            &cSystemManager::anyChannelChangedNameOrStereoStatus);
    connect(&Pages()->mTools.mMonitoring, &cMonitoringNetObject::monitorPointChangedSignal, this,
            &cSystemManager::monitorPointInfoChanged);
    using tBackups = cConfigurationBackups;
    const tBackups &Backups = Pages()->mBackups;
    // One signal stands for both states, so writing and restoring are announced together and pages
    // read the two again.
    connect(&Backups, &tBackups::Changed, this, &cSystemManager::writingConfigChanged);
    connect(&Backups, &tBackups::Changed, this, &cSystemManager::restoringConfigChanged);
    connect(&Backups, &tBackups::ProgressChanged, this, &cSystemManager::configProgressChanged);
    connect(&Backups, &tBackups::ShowRestoreOptions, this, &cSystemManager::showRestoreConfigOptions);
    connect(&Backups, &tBackups::Restored, this, &cSystemManager::completedRestoringConfig);
    connect(&Backups, &tBackups::Written, this, &cSystemManager::completedWritingConfig);
    const cMixerConfigDraft &Draft = Pages()->mChannels.mConfigDraft;
    // What was marked in the draft belongs to the configuration before the restore, so it is
    // dropped. Qt calls receivers in the order in which they were connected: with direct
    // connections, pages hear completedRestoringConfig before the draft is reverted.
    connect(&Backups, &tBackups::Restored, &Draft, &cMixerConfigDraft::revert);
    connect(&Pages()->mServices.mDateTime, &cDateTimeUIManager::SyncNeeded, this,
            &cSystemManager::unitTimeSyncNeededSignal);
    const cPSUStatusBackend &PSUs = Pages()->mServices.mPSUStatus;
    connect(PSUs.psu1Driver, &cParamHubDriver::valueChanged, this, &cSystemManager::psu1GoodChanged);
    connect(PSUs.psu2Driver, &cParamHubDriver::valueChanged, this, &cSystemManager::psu2GoodChanged);
}
