#pragma once

#include "HubBackend.h"

/// HUB_PARAMETER as a function, for what only one page shows: it is linked when it is first asked for.
#define HUB_ON_DEMAND(Hub, Name, Parameter)                              \
    Q_PROPERTY(QObject *Name READ Name CONSTANT)                         \
public:                                                                  \
    decltype(std::declval<cParamHub &>().Driver(Parameter)) Name() const \
    {                                                                    \
        return (Hub).Driver(Parameter);                                  \
    }                                                                    \
                                                                         \
private:
