#pragma once

#include "PageContext.h"

#include "app/hub/StoreCopier.h"

/// Copies and resets settings for the user, who is told when the unit has not taken all of it.
class cSettingsCopier : public cStoreCopier {
public:
    cSettingsCopier(cPageContext &Context, std::string Name)
        : cStoreCopier(
              std::move(Name), [&MainView = Context.mMainView] { TellLater(MainView); }, PATIENCE)
    {
    }

private:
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
};
