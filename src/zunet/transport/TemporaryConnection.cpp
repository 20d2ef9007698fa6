#include "TemporaryConnection.h"

#include "NetworkConnection.h"

#include "zunet/objects/Syscall.h"

std::shared_ptr<cTemporaryConnection> cTemporaryConnection::To(const std::string &Host)
{
    if (const auto Shared = mAll.find(Host); Shared != mAll.end())
        return Shared->second.lock();
    if (DoesNetworkConnectionExist(Host))
        return nullptr;
    const auto Opened = std::make_shared<cTemporaryConnection>(Host);
    mAll[Host] = Opened;
    return Opened;
}

void cTemporaryConnection::Keep(const std::string &Host)
{
    if (const auto Shared = mAll.find(Host); Shared != mAll.end())
        Shared->second.lock()->mIsKept = true;
}

cTemporaryConnection::~cTemporaryConnection()
{
    mAll.erase(mHost);
    if (!mIsKept && DoesNetworkConnectionExist(mHost))
        cNetworkConnection::Instance()->DisconnectFromHost(mHost);
}
