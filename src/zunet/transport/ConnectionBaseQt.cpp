#include "ConnectionBaseQt.h"

#include <utility>

cConnectionBaseQt::cConnectionBaseQt(UWORD ConnectionId, cConnectionEntrance &Entrance)
    : cConnectionBase(ConnectionId), mEntrance(Entrance)
{
    connect(this, &cConnectionBaseQt::Send, this, &cConnectionBaseQt::Transmit, Qt::QueuedConnection);
}

template <class... tArguments>
void cConnectionBaseQt::Add(const tArguments &...Arguments)
{
    bool WasEmpty;
    {
        std::lock_guard Lock(mTransmitQueueMutex);
        WasEmpty = mTransmitQueue.empty();
        PackageMessage(Arguments..., mTransmitQueue);
    }
    if (WasEmpty)
        emit Send();
}

void cConnectionBaseQt::AddMessageToTransmitQueue(const cZuNetMessage &Message)
{
    Add(Message);
}

void cConnectionBaseQt::AddMessageToTransmitQueue(const UBYTE *Payload, UWORD Length)
{
    Add(Payload, Length);
}

std::vector<UBYTE> cConnectionBaseQt::TakeTransmitQueue()
{
    std::lock_guard Lock(mTransmitQueueMutex);
    return std::exchange(mTransmitQueue, {});
}
