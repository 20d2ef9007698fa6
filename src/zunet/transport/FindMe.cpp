/*
 * Makes a unit known on the network in two ways. A timer broadcasts mAnnouncement on the IPv4
 * networks of the machine, and, if listening was asked for, a request that equals the find name
 * gets mReply. SetUnitName builds both datagrams, so a new name takes effect with the next one
 * sent.
 */
#include "FindMe.h"

#include "ReadDatagrams.h"
#include "UnitFinder.h"

#include <QNetworkInterface>

namespace {

constexpr int ANNOUNCEMENT_MILLISECONDS = 1000;

} // namespace

cFindMe::cFindMe(const QString &FindName, const QString &UnitName, const QString &Details, QObject *Parent, bool Listen)
    : QObject(Parent), mFindName(FindName), mDetails(Details)
{
    // Before the socket and the timer are set up, so that neither can send an empty datagram.
    SetUnitName(UnitName);
    if (Listen) {
        connect(&mListeningSocket, &QUdpSocket::readyRead, this, &cFindMe::UDPRead);
        mListeningSocket.bind(QHostAddress(QHostAddress::Any), cUnitFinder::FIND_REQUEST_PORT);
    }
    connect(&mTimer, &QTimer::timeout, this, &cFindMe::TimerFired);
    mTimer.start(ANNOUNCEMENT_MILLISECONDS);
}

void cFindMe::SetUnitName(const QString &UnitName)
{
    mReply = UnitName.toLatin1() + '\0';
    // Four fields, each closed by a NUL: sentinel, find name, unit name, details. The last NUL
    // lets the receiver read empty details as a field that is there.
    mAnnouncement = cMultiUnitFinder::UNIT_FINDER_V2_DISCOVERY_SENTINEL + '\0';
    for (const QString &Field : {mFindName, UnitName, mDetails})
        mAnnouncement += Field.toUtf8() + '\0';
}

void cFindMe::UDPRead()
{
    ReadDatagrams(mListeningSocket, [this](const QNetworkDatagram &Request) {
        // Not as a reply from the address that was asked: no datagram may come from that of a broadcast.
        if (Request.data() == mFindName.toUtf8())
            mListeningSocket.writeDatagram(mReply, Request.senderAddress(), quint16(Request.senderPort()));
    });
}

void cFindMe::TimerFired()
{
    for (const QNetworkInterface &Interface : QNetworkInterface::allInterfaces()) {
        for (const QNetworkAddressEntry &Entry : Interface.addressEntries()) {
            const bool Announce =
                Entry.ip().protocol() == QAbstractSocket::IPv4Protocol && Entry.ip() != QHostAddress::LocalHost;
            if (Announce && !Entry.broadcast().isNull())
                mAnnouncingSocket.writeDatagram(mAnnouncement, Entry.broadcast(), cMultiUnitFinder::ANNOUNCEMENT_PORT);
        }
    }
}
