#pragma once

#include "PageContext.h"

#include "app/hub/StoreCopier.h"

/// Copies and resets settings for the user, who is told when the unit has not taken all of it. On a slow network the
/// pages wait for it: it would overwrite, or read, what is set meanwhile.
class cSettingsCopier : public cStoreCopier {
public:
    cSettingsCopier(cPageContext &Context, std::string Name, std::chrono::milliseconds Patience = PATIENCE)
        : cStoreCopier(
              std::move(Name), [&MainView = Context.mMainView] { TellLater(MainView); }, Patience),
          mBusy(Context.mMainView)
    {
        mTakesLong.setSingleShot(true);
        mTakesLong.setInterval(LONG);
        mTakesLong.callOnTimeout([this] { mBusy.Set(true); });
    }

protected:
    void IsBusyChanged() override
    {
        mBusy.Set(false);
        if (IsBusy())
            mTakesLong.start();
        else
            mTakesLong.stop();
    }

private:
    /// Sooner nobody sets anything.
    static constexpr std::chrono::milliseconds LONG{300};
    /// A link that stands still recovers or ends before.
    static constexpr std::chrono::minutes PATIENCE{1};

    /// The backends may just be going.
    static void TellLater(cMainView &MainView)
    {
        const auto Tell = [&MainView] {
            emit MainView.ShowDialog(
                tr("The unit has not taken all that was to be copied or reset. Check it, and do it again."), false,
                {tr("Not everything was changed")});
        };
        QMetaObject::invokeMethod(&MainView, Tell, Qt::QueuedConnection);
    }

    QTimer mTakesLong;
    cBusyHolder mBusy;
};
