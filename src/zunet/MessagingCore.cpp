/*
 * Creates and deletes the registry router and the system builder, which the messaging code reaches
 * through globals.
 */
#include "MessagingCore.h"

#include "base/Trace.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/transport/NetworkConnection.h"

cNetworkConnection *InitialiseSyscall(eConnectionTerminatedBehaviour Behaviour, bool CreateBuilder)
{
    gRegistryRouter = new cRegistryRouter;
    if (CreateBuilder)
        SetSystemBuilder(new cSystemBuilder("ZuNet System Builder", Behaviour));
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
    // The global is null before the destructor runs, so code reached from there finds no builder.
    delete std::exchange(gSystemBuilder, nullptr);
    delete std::exchange(gRegistryRouter, nullptr);
}
