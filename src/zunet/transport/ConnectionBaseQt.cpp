/*
 * Reads a connection's socket whenever its notifier reports bytes, and stops that notifier before
 * closing the descriptor it watches.
 */
#include "ConnectionBaseQt.h"

#include <unistd.h>

cConnectionBaseQt::cConnectionBaseQt(int Descriptor, UWORD ConnectionId, cConnectionEntrance &Entrance)
    : cConnectionBase(ConnectionId), mDescriptor(Descriptor), mEntrance(Entrance)
{
    connect(&mReading, &QSocketNotifier::activated, this, &cConnectionBaseQt::Receive);
}

cConnectionBaseQt::~cConnectionBaseQt()
{
    mReading.setEnabled(false);
    close(mDescriptor);
}
