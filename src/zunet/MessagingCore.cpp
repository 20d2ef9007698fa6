#include "MessagingCore.h"

#include "objects/RegistryRouter.h"
#include "transport/NetworkConnection.h"

#include "Trace.h"

cNetworkConnection *InitialiseSyscall(eConnectionTerminatedBehaviour Behaviour, bool CreateBuilder)
{
    constexpr UWORD BUILDER_CACHE_SIZE = 200;

    gRegistryRouter = new cRegistryRouter;
    if (CreateBuilder)
        SetSystemBuilder(new cSystemBuilder("ZuNet System Builder", BUILDER_CACHE_SIZE, Behaviour));
    return cNetworkConnection::Instance();
}

void SetSystemBuilder(cSystemBuilder *Builder)
{
    if (gSystemBuilder)
        ERR_TRACE("SystemBuilder allready set!");
    else
        gSystemBuilder = Builder;
}

void UninitialiseSyscall()
{
    delete std::exchange(gSystemBuilder, nullptr);
    delete std::exchange(gRegistryRouter, nullptr);
}
