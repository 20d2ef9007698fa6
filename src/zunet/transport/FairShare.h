#pragma once

#include <QHostAddress>
#include <QList>

/// Places for peers, and who has each; null for one that is free or becomes free. No address needs more than half.
inline bool HasSurplus(const QList<QHostAddress> &Places, const QHostAddress &Peer)
{
    return !Peer.isNull() && 2 * Places.count(Peer) > Places.size();
}

/// The place that an address with a surplus gives up for a newcomer; -1 when there is none.
inline int FindSurplusPlace(const QList<QHostAddress> &Places, const QHostAddress &Newcomer)
{
    for (int Place = Places.size() - 1; Place >= 0; --Place) {
        if (Places[Place] != Newcomer && HasSurplus(Places, Places[Place]))
            return Place;
    }
    return -1;
}
