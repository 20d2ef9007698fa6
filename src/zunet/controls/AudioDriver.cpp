/*
 * Owns a driver's net object and turns link requests into commands for the system builder. Both
 * link methods put the net object at one end and do nothing without one; they differ only in which
 * end is the source. The object is freed under the poll lock, so no message can be inside the
 * driver at that moment.
 */
#include "AudioDriver.h"

cAudioDriver::~cAudioDriver()
{
    if (!mAudioObject)
        return;
    // The derived parts of the driver are destroyed by now, so a message that came in before the
    // lock is taken would meet only half a driver.
    ERR_TRACE("ERROR - The audio object should have been destroyed by now");
    DestroyAudioObject();
}

void cAudioDriver::DestroyAudioObject()
{
    if (!mAudioObject)
        return;
    cPollLock Lock;
    mAudioObject.reset();
}

void cAudioDriver::LinkParameter(UWORD OwnParameter, const std::string &Path, UWORD Parameter, sLinkFlags Flags)
{
    if (mAudioObject)
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Parameter,
                                              .mDestParam = OwnParameter,
                                              .mSourcePath = Path,
                                              .mDestinationPath = GetObjectName(),
                                              .mSync = Flags.mSync,
                                              .mRemove = Flags.mRemove},
                                             Flags.mBidirectional);
}

void cAudioDriver::ReverseLinkParameter(UWORD OwnParameter, const std::string &Path, UWORD Parameter, sLinkFlags Flags)
{
    if (mAudioObject)
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = OwnParameter,
                                              .mDestParam = Parameter,
                                              .mSourcePath = GetObjectName(),
                                              .mDestinationPath = Path,
                                              .mSync = Flags.mSync,
                                              .mRemove = Flags.mRemove},
                                             Flags.mBidirectional);
}
