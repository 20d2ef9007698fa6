#pragma once

#include "ParamHub.h"

#include "ui/QObjectCppOwned.h"

/// One row in the table of a page backend: a parameter of the unit as a property, for QML and for C++.
///
///     HUB_PARAMETER(mHub, attackDriver, nGate::ATTACK)
///     HUB_PARAMETER(mHub, bypassDriver, nGate::ENABLE.Inverted())
///     HUB_PARAMETER(mMixer, faderDriver, nMixer::INPUT_FADER[mInput])
///
/// The kind of the parameter chooses the driver. The hub, and an index, are members of a base class or stand above the
/// rows. Rows are linked in their order.
#define HUB_PARAMETER(Hub, Name, Parameter)                                                       \
    Q_PROPERTY(QObject *Name MEMBER Name CONSTANT)                                                \
public:                                                                                           \
    decltype(std::declval<cParamHub &>().Driver(Parameter)) const Name = (Hub).Driver(Parameter); \
                                                                                                  \
private:

/// The same for a meter, as a function: it is made when it is first asked for, so that only meters cost time that have
/// been shown.
#define HUB_METER(Hub, Name, Parameter)          \
    Q_PROPERTY(QObject *Name READ Name CONSTANT) \
public:                                          \
    cParamHubMeterDriver *Name() const           \
    {                                            \
        return (Hub).Driver(Parameter);          \
    }                                            \
                                                 \
private:

/// A page backend that shows one object of the unit. It is that object's name, a table and the rules of the page;
/// cPSUStatusBackend is the smallest.
class cHubBackend : public cQObjectCppOwned {
protected:
    cHubBackend(const std::string &HubName, const std::string &TargetPath, UWORD NumberOfParameters,
                QObject *Parent = nullptr)
        : cQObjectCppOwned(Parent), mHub(HubName, TargetPath, NumberOfParameters)
    {
    }

    cParamHub mHub;
};
