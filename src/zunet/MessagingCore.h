#pragma once

#include "zunet/objects/SystemBuilder.h"

class cNetworkConnection;

/// Builds the messaging core of the process, in order: registry router, system
/// builder if asked for, connection table. Main thread. Returns the connection
/// table.
cNetworkConnection *InitialiseSyscall(eConnectionTerminatedBehaviour Behaviour = eDropLinksToTerminatedUnit,
                                      bool CreateBuilder = true);
/// After the syscall thread, every net object and the connection table have
/// gone.
void UninitialiseSyscall();

/// The one builder of the process; a second one is refused.
void SetSystemBuilder(cSystemBuilder *Builder);
