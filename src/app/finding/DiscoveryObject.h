#pragma once

#include "model/identity/DiscoveryObjectBase.h"
#include "ui/QObjectCppOwned.h"

/// The program's enquiry of the unit that it connects to, and later its commands to it. Built and deleted under the
/// poll lock.
class cDiscoveryObject : public cQObjectCppOwned, public cDiscoveryObjectBase {
    Q_OBJECT

public:
    static constexpr UBYTE USUAL_ATTEMPTS = 12;

    /// Without a unit name it asks the unit of this process.
    explicit cDiscoveryObject(const std::string &UnitName, UBYTE Attempts = USUAL_ATTEMPTS,
                              const std::string &Name = "SM Discovery Object")
        : cDiscoveryObjectBase(Name, UnitName, nIdentity::OBJECT.mName, 0, Attempts)
    {
    }
    ~cDiscoveryObject() override { Unregister(); }

    /// For the user when a unit with another name was found, once the enquiry is complete; else empty.
    QString WrongUnitText() const;

    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override
    {
        cDiscoveryObjectBase::ConnectionTerminated(ConnectionId, LostComms);
        if (IsIdentityFound() && ConnectionId == GetIdentityConnection())
            emit ConnectionEnded();
    }

signals:
    // These signals come from the syscall thread.
    void InitialEnquiryCompleteSignal();
    /// The connection to the unit that was found has ended.
    void ConnectionEnded();

protected:
    void InitialEnquiryComplete() override { emit InitialEnquiryCompleteSignal(); }
};
