/*
 * Gives pages a single object with properties, invokable calls and signals, and hands nearly all
 * of them to four members: the main view, the modifier keys, the recent units and the unit lists.
 * Reads and calls go straight to the member concerned. Changes come back as the member's signal,
 * which the constructor connects to the matching signal here. Answers about the program itself are
 * constants.
 */
#pragma once

#include "MainView.h"
#include "ModifierKeys.h"
#include "QObjectCppOwned.h"
#include "RecentUnits.h"
#include "UnitLists.h"
#include "Version.h"

#include <QUrl>

/// All that pages see of the program, as "systemManager". It only forwards: what it offers is done by the objects
/// behind it, each of which knows its own part and not this class.
class cSystemManager : public cQObjectCppOwned {
    Q_OBJECT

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

    // The main view.
    Q_PROPERTY(bool isBusy READ isBusy WRITE setBusy NOTIFY isBusyChanged)
    Q_PROPERTY(bool shiftKeyDown READ shiftKeyDown NOTIFY shiftKeyDownChanged)
    Q_PROPERTY(bool controlKeyDown READ controlKeyDown NOTIFY controlKeyDownChanged)

    // Units to connect to.
    Q_PROPERTY(QObject *availableUnitsForConnection READ availableUnitsForConnection CONSTANT)
    Q_PROPERTY(QObject *availableRecentUnits READ availableRecentUnits CONSTANT)
    Q_PROPERTY(QObject *availableUnitsExcludingRecent READ availableUnitsExcludingRecent CONSTANT)
    Q_PROPERTY(QStringList unavailableRecentUnits READ unavailableRecentUnits NOTIFY unavailableRecentUnitsChanged)
    Q_PROPERTY(QStringList lastConnectedUnits READ lastConnectedUnits NOTIFY lastConnectedUnitsChanged)

public:
    explicit cSystemManager(const cMultiUnitFinder &UnitFinder);

    // The answer is fixed, so the setter and the reset have nothing to do; they exist because the
    // property names them.
    bool getUseANGLEActiveStatus() const { return false; }
    void setUseANGLEActiveStatus(bool) { }
    void resetUseANGLEActiveStatus() { }

    bool isBusy() const { return mMainView.IsBusy(); }
    void setBusy(bool Busy) { mMainView.SetIsBusy(Busy); }
    bool shiftKeyDown() const { return mModifierKeys.IsShiftDown(); }
    bool controlKeyDown() const { return mModifierKeys.IsControlDown(); }

    // These three lists are members, so each pointer stays the same for the life of this object,
    // as CONSTANT promises.
    QObject *availableUnitsForConnection() { return &mUnitLists.mAvailable; }
    QObject *availableRecentUnits() { return &mUnitLists.mRecent; }
    QObject *availableUnitsExcludingRecent() { return &mUnitLists.mOthers; }
    // Unlike the lists above, this hands out a copy of the names, so a page has to read it again
    // after unavailableRecentUnitsChanged.
    QStringList unavailableRecentUnits() const { return mUnitLists.mUnavailableRecent; }
    QStringList lastConnectedUnits() const { return mRecentUnits.GetNames(); }
    Q_INVOKABLE void removeRecentUnit(const QString &Name) { mRecentUnits.Remove(Name); }
    Q_INVOKABLE void clearRecentUnits() { mRecentUnits.Clear(); }

    // Gives an empty string for a URL that is not a local file.
    Q_INVOKABLE QString fileNameForQUrl(const QUrl &Url) const { return Url.toLocalFile(); }

signals:
    void useANGLEActiveStatusChanged();

    void isBusyChanged();
    void showMainDialogSignal(const QString &dialogMessage, bool jumpToUnitTab = false);
    void forceCloseAllPopups();
    void shiftKeyDownChanged();
    void controlKeyDownChanged();

    // No property here names this as its NOTIFY signal; it is for handlers that want to hear of
    // the change itself.
    void availableUnitsChanged();
    void unavailableRecentUnitsChanged();
    void lastConnectedUnitsChanged();

private:
    // MEMBER in Q_PROPERTY takes the name of a member, not a literal, hence these named constants.
    static constexpr bool YES = true;
    static constexpr bool NO = false;
    const QString NO_TEXT = "";
    const QString VERSION = VERSION_TEXT;

    cMainView mMainView;
    cModifierKeys mModifierKeys;
    // Must stay ahead of mUnitLists, whose constructor is given this object; it is then also
    // destroyed after it.
    cRecentUnits mRecentUnits;
    cUnitLists mUnitLists;
};
