#pragma once

#include "ParamHub.h"

#include "ui/QObjectCppOwned.h"

/// One row in the table of a page backend: a parameter of the unit as a property, for QML and for C++.
///
///     HUB_DRIVER(mHub, CC, attackDriver, 0x1003, 8801, 32633)
///
/// makes attackDriver out of mHub.CCDriverForParam(0x1003, 8801, 32633). The hub is a member of a base class or stands
/// above the rows. They are linked in their order.
#define HUB_DRIVER(Hub, Kind, Name, ...)                                                 \
    Q_PROPERTY(QObject *Name MEMBER Name CONSTANT)                                       \
public:                                                                                  \
    decltype(std::declval<cParamHub &>().Kind##DriverForParam(__VA_ARGS__)) const Name = \
        (Hub).Kind##DriverForParam(__VA_ARGS__);                                         \
                                                                                         \
private:

/// A page backend that shows one object of the unit. It is that object's name, a table and the rules of the page:
///
///     class cGateBackend : public cHubBackend {
///         Q_OBJECT
///         HUB_DRIVER(mHub, Bool, bypassDriver, 0x1000)
///         HUB_DRIVER(mHub, CC, thresholdDriver, 0x1001, 0x5200, 0x9200)
///
///     public:
///         cGateBackend(const std::string &TargetPath) : cHubBackend("SM Gate", TargetPath, 2) { }
///     };
class cHubBackend : public cQObjectCppOwned {
protected:
    cHubBackend(const std::string &HubName, const std::string &TargetPath, UWORD NumberOfParameters,
                QObject *Parent = nullptr)
        : cQObjectCppOwned(Parent), mHub(HubName, TargetPath, NumberOfParameters)
    {
    }

    cParamHub mHub;
};
