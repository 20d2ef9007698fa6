#pragma once

#include "ConnectionBase.h"
#include "ConnectionEntrance.h"

#include <QSocketNotifier>

/// What the stream and the datagram path of a connection have in common: a socket that the connection's thread reads
/// and any thread sends on. Plain sockets can do that; Qt's belong to one thread.
class cConnectionBaseQt : public QObject, public cConnectionBase {
    Q_OBJECT

public:
    /// The descriptor becomes this object's own.
    cConnectionBaseQt(int Descriptor, UWORD ConnectionId, cConnectionEntrance &Entrance);
    ~cConnectionBaseQt() override;

protected:
    /// There are bytes to read, or the connection is broken.
    virtual void Receive() = 0;
    void ObjectFramesReceived(std::span<const UBYTE> Frames) override { mEntrance.Take(Frames); }

    const int mDescriptor;
    cConnectionEntrance &mEntrance;
    QSocketNotifier mReading{mDescriptor, QSocketNotifier::Read};
    /// As much as any datagram has.
    std::array<UBYTE, 0x10000> mReceived;
};
