#pragma once

#include "app/context/PageContext.h"

/// The two inputs that duck what else a zone plays. Which is 0 or 1.
class cPriorityInputs : public cQObjectCppOwned {
    Q_OBJECT

public:
    cPriorityInputs(cPageContext &Context, int Zone);

    /// The input's backend; null for none.
    QObject *Input(int Which) const;
    /// Linked when it is first asked for.
    cParamHubSWORDDriver *Reduction(int Which) const;

    QObject *CreatePicker(int Which);
    Q_INVOKABLE void gridItemChosen(int Which, int Input, int /*Param2*/) { Choice(Which)->setValue(Input); }

signals:
    void Changed();

private:
    cParamHubUBYTEDriver *Choice(int Which) const;

    cPageContext &mContext;
    const int mZone;
};
