#pragma once

#include "model/identity/DiscoveryObjectBase.h"
#include "ui/QObjectCppOwned.h"

/// The program's enquiry of the unit that it connects to, and later its commands to it. Built and deleted under the
/// poll lock.
class cDiscoveryObject : public cQObjectCppOwned, public cDiscoveryObjectBase {
    Q_OBJECT

public:
    /// Without a unit name it asks the unit of this process.
    explicit cDiscoveryObject(const std::string &UnitName)
        : cDiscoveryObjectBase("SM Discovery Object", UnitName, nIdentity::OBJECT.mName, 0, MAX_NUMBER_OF_ATTEMPTS)
    {
    }
    ~cDiscoveryObject() override { Unregister(); }

signals:
    /// Comes from the syscall thread.
    void InitialEnquiryCompleteSignal();

protected:
    void InitialEnquiryComplete() override { emit InitialEnquiryCompleteSignal(); }

private:
    static constexpr UBYTE MAX_NUMBER_OF_ATTEMPTS = 12;
};
