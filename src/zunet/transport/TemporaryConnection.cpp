/*
 * Shares one object per host among the errands to it, and leaves the host when the last one lets
 * go.
 */
#include "TemporaryConnection.h"

#include "zunet/objects/Syscall.h"

std::shared_ptr<cTemporaryConnection> cTemporaryConnection::To(const std::string &Host)
{
    if (const auto Shared = mAll.find(Host); Shared != mAll.end())
        return Shared->second.lock();
    if (DoesNetworkConnectionExist(Host))
        return nullptr;
    const auto Opened = std::make_shared<cTemporaryConnection>(Host);
    // The map holds a weak pointer, so it doesn't prolong the connection.
    mAll[Host] = Opened;
    return Opened;
}

cTemporaryConnection::~cTemporaryConnection()
{
    mAll.erase(mHost);
    NetworkLeaveHost(mHost);
}
