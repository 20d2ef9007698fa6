#pragma once

#include "ConnectionBase.h"
#include "ConnectionEntrance.h"

#include <QObject>

#include <mutex>

/// A connection's queue of frames to send: any thread adds, the thread that
/// owns the object sends.
class cConnectionBaseQt : public QObject, public cConnectionBase {
    Q_OBJECT

public:
    cConnectionBaseQt(UWORD ConnectionId, cConnectionEntrance &Entrance);

signals:
    /// The queue was empty and is no longer.
    void Send();

protected slots:
    virtual void Transmit() = 0;

protected:
    void AddMessageToTransmitQueue(const cZuNetMessage &Message);
    void AddMessageToTransmitQueue(const UBYTE *Payload, UWORD Length);
    /// All frames that wait, one behind the other.
    std::vector<UBYTE> TakeTransmitQueue();

    void ZuNetMessageReceived(cZuNetMessage &Message) override { mEntrance.Post(Message); }

private:
    template <class... tArguments>
    void Add(const tArguments &...Arguments);

    cConnectionEntrance &mEntrance;
    std::mutex mTransmitQueueMutex;
    std::vector<UBYTE> mTransmitQueue;
};
