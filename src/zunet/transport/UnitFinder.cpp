/*
 * Searches the local networks for units by broadcasting a find request and reporting the replies.
 * The constructor builds the request and binds a socket to each usable IPv4 address; TimerFired
 * then reads what waits and broadcasts from all of them. Replies go out through UnitSeen without a
 * check for repeats, so receivers must expect the same unit again.
 */
#include "UnitFinder.h"

#include "ReadDatagrams.h"

#include <QNetworkInterface>

#include <algorithm>
#include <iterator>

namespace {

/// These models know only the bare find name.
constexpr const char *LEGACY_FIND_NAMES[] = {"Kelp Find",     "Remo 1 Find",  "Remo 6 Find", "Remo 8 Find",
                                             "Pinbox-8 Find", "Sorrel Find",  "Dyne 1 Find", "Dyne 6 Find",
                                             "Dyne 8 Find",   "Pinbox88 Find"};

} // namespace

const QByteArray cUnitFinder::UNIT_FINDER_V2FLAG = "V2";

cUnitFinder::cUnitFinder(const QString &FindName, QObject *Parent)
    : QObject(Parent), mFindName(FindName), mFindRequest(FindName.toLocal8Bit())
{
    const bool Legacy = std::any_of(std::begin(LEGACY_FIND_NAMES), std::end(LEGACY_FIND_NAMES),
                                    [&](const char *Name) { return FindName == QLatin1String(Name); });
    // Other models get four more bytes behind the name: a zero, V2 and a zero.
    if (!Legacy)
        mFindRequest += '\0' + UNIT_FINDER_V2FLAG + '\0';

    for (const QHostAddress &Address : QNetworkInterface::allAddresses()) {
        if (Address.protocol() != QAbstractSocket::IPv4Protocol || Address == QHostAddress::AnyIPv4 ||
            Address == QHostAddress::LocalHost)
            continue;
        // With a socket for each address, the request bears a sender address to which units on
        // that network can reply.
        auto *Socket = new QUdpSocket(this);
        if (!Socket->bind(Address)) {
            Socket->deleteLater();
            continue;
        }
        connect(Socket, &QUdpSocket::readyRead, this, &cUnitFinder::UDPRead);
        mSockets.append(Socket);
    }
}

void cUnitFinder::TimerFired()
{
    // Also fetches replies that an earlier call left behind, as ReadDatagrams takes at most
    // sixteen from a socket.
    UDPRead();
    for (QUdpSocket *Socket : mSockets)
        Socket->writeDatagram(mFindRequest, QHostAddress::Broadcast, FIND_REQUEST_PORT);
}

void cUnitFinder::UDPRead()
{
    for (QUdpSocket *Socket : mSockets) {
        ReadDatagrams(*Socket, [this](const QNetworkDatagram &Reply) {
            int Position = 0;
            QString UnitName;
            cMultiUnitFinder::TakeStringFromDatagram(Reply.data(), Position, UnitName);
            emit UnitSeen({Reply.senderAddress(), UnitName, mFindName, {}});
        });
    }
}
