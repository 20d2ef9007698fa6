#pragma once

#include <QObject>
#include <QStringList>

/// What a dialog's title and sign tell at a glance.
struct sDialogKind {
    QString mTitle = QObject::tr("Error");
    bool mIsFault = true;
};

/// The names as a list for a dialog; of many only the first ones.
inline QString NamesText(const QStringList &Names)
{
    constexpr int MOST_NAMES = 10;
    return Names.size() > MOST_NAMES ? Names.mid(0, MOST_NAMES).join(", ") + ", ..." : Names.join(", ");
}

/// What the program's parts ask of the main view.
class cMainView : public QObject {
    Q_OBJECT

public:
    /// While a cBusyHolder holds it, the pages take no input.
    bool IsBusy() const { return mBusyHolders > 0; }

    /// Stays in view until the user takes it away; empty for none.
    const QString &GetDIPSwitchWarning() const { return mDIPSwitchWarning; }
    void SetDIPSwitchWarning(const QString &Warning)
    {
        mDIPSwitchWarning = Warning;
        emit DIPSwitchWarningChanged();
    }

signals:
    void IsBusyChanged();
    void DIPSwitchWarningChanged();
    /// Shows a text until the user has taken note of it.
    void ShowDialog(const QString &Message, bool JumpToUnitTab, sDialogKind Kind = {});
    /// ForOtherChannels: channels have come, gone or been paired. A dialog that shows none stays open then.
    void CloseAllPopups(bool ForOtherChannels = false);

private:
    friend class cBusyHolder;

    int mBusyHolders = 0;
    QString mDIPSwitchWarning;
};

/// Keeps the main view busy for one reason, and no longer than it lives. Busy ends with the last holder.
class cBusyHolder {
public:
    explicit cBusyHolder(cMainView &MainView) : mMainView(MainView) { }
    ~cBusyHolder() { Set(false); }
    cBusyHolder(const cBusyHolder &) = delete;
    cBusyHolder &operator=(const cBusyHolder &) = delete;

    void Set(bool Busy)
    {
        const bool WasBusy = mMainView.IsBusy();
        mMainView.mBusyHolders += int(Busy) - int(std::exchange(mHolds, Busy));
        if (mMainView.IsBusy() != WasBusy)
            emit mMainView.IsBusyChanged();
    }

private:
    cMainView &mMainView;
    bool mHolds = false;
};
