#pragma once

#include "MultiUnitFinder.h"

/// Asks every second, by broadcast, which units of one find name are there.
class cUnitFinder : public QObject {
    Q_OBJECT

public:
    static const QByteArray UNIT_FINDER_V2FLAG;
    static constexpr quint16 FIND_REQUEST_PORT = 51320;

    explicit cUnitFinder(const QString &FindName, QObject *Parent = nullptr);

    const QString &GetFindString() const { return mFindName; }
    void TimerFired();

signals:
    void UnitSeen(sUnit Unit, bool isV2 = false);

private:
    void UDPRead();

    const QString mFindName;
    QByteArray mFindRequest;
    /// One for each IPv4 address of this machine.
    QList<QUdpSocket *> mSockets;
};
