#pragma once

#include "PageContext.h"

#include "app/hub/StoreCopier.h"

/// Copies and resets settings for the user, who is told when the unit has not taken all of it.
class cSettingsCopier : public cStoreCopier {
public:
    cSettingsCopier(cPageContext &Context, std::string Name)
        : cStoreCopier(std::move(Name), [&MainView = Context.mMainView] {
              // It may come while the backends go.
              const auto Tell = [&MainView] {
                  emit MainView.ShowDialog(
                      tr("The unit has not taken all that was to be copied or reset. Check it, and do it again."),
                      false, {tr("Not everything was changed")});
              };
              QMetaObject::invokeMethod(&MainView, Tell, Qt::QueuedConnection);
          })
    {
    }
};
