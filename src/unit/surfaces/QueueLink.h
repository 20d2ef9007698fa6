#pragma once

#include "zunet/objects/SystemBuilder.h"

struct sLinkEnd {
    std::string mPath;
    UWORD mParameter = 0;
};

struct sLinkManner {
    /// The source sends its present value at once.
    bool mSync = false;
    bool mBothWays = false;
    /// Ends the link instead.
    bool mRemove = false;
};

/// Asks for a link that nobody waits for: when one of its objects is missing, it is skipped.
inline void QueueLink(const sLinkEnd &From, const sLinkEnd &To, sLinkManner Manner = {},
                      cSystemBuilder &Builder = *gSystemBuilder)
{
    Builder.AddLinkCommandToList({.mSourceParam = From.mParameter,
                                  .mDestParam = To.mParameter,
                                  .mSourcePath = From.mPath,
                                  .mDestinationPath = To.mPath,
                                  .mSync = Manner.mSync,
                                  .mRemove = Manner.mRemove,
                                  .mLinkFailedCallback = [](const sParameterLinkingCommand &) {}},
                                 Manner.mBothWays);
}
