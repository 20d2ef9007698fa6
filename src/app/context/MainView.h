#pragma once

#include <QObject>

/// What the program's parts ask of the main view.
class cMainView : public QObject {
    Q_OBJECT

public:
    /// While busy, the pages take no input.
    bool IsBusy() const { return mIsBusy; }
    void SetIsBusy(bool Busy)
    {
        if (std::exchange(mIsBusy, Busy) != Busy)
            emit IsBusyChanged();
    }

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
    void ShowDialog(const QString &Message, bool JumpToUnitTab);
    void CloseAllPopups();

private:
    bool mIsBusy = false;
    QString mDIPSwitchWarning;
};
