#pragma once

#include "ui/QObjectCppOwned.h"

#include <QTcpSocket>

/// Tells whether something at an address takes connections like a unit does: connects, says goodbye and closes. One
/// object does one check.
class cDottedIPAddressConnectionCheck : public cQObjectCppOwned {
    Q_OBJECT

public:
    explicit cDottedIPAddressConnectionCheck(const QString &Address) : mAddress(Address) { }

    /// One of the two signals follows, after four seconds at the latest.
    void RunTest();

signals:
    void ConnectedSuccessSignal();
    void ConnectionFailureSignal();

private:
    const QString mAddress;
    QTcpSocket mSocket;
};
