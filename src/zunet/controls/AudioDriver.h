#pragma once

#include "base/Trace.h"
#include "zunet/objects/NetObject.h"
#include "zunet/objects/SystemBuilder.h"

struct sLinkFlags {
    /// Ends the link instead.
    bool mRemove = false;
    /// The follower gets the present value at once.
    bool mSync = false;
    bool mBidirectional = false;
};

/// The base of everything that drives something real: a DSP block, a fader, an LED, a control on the screen. The driver
/// knows the thing; the one net object that it owns is what others link to, and calls the driver on the syscall thread
/// under the poll lock.
///
/// No message may meet a half-built or half-deleted driver. So a class makes the object at the end of its constructor
/// and calls DestroyAudioObject() first in its destructor; or the whole driver is built and deleted under a cPollLock.
class cAudioDriver {
public:
    cAudioDriver() = default;
    virtual ~cAudioDriver();
    cAudioDriver(const cAudioDriver &) = delete;
    cAudioDriver &operator=(const cAudioDriver &) = delete;

    /// Frees the name and all links. The driver stays, and may make another object.
    void DestroyAudioObject();
    bool HasAudioObject() const { return mAudioObject != nullptr; }
    /// Empty without a net object.
    std::string GetObjectName() const { return mAudioObject ? mAudioObject->GetName() : ""; }

protected:
    /// Makes the net object from its name and the further arguments of its constructor. Null when nothing was made:
    /// without a name, and for a driver that has an object already.
    template <class tObject, class... tArguments>
    tObject *CreateAudioObject(const std::string &Name, tArguments &&...Arguments)
    {
        if (Name.empty())
            return nullptr;
        if (mAudioObject) {
            ERR_TRACE("Driver already has a net object");
            return nullptr;
        }
        cPollLock Lock;
        mAudioObject = std::make_unique<tObject>(Name, std::forward<tArguments>(Arguments)...);
        return AudioObject<tObject>();
    }

    /// The net object as what it was made as, or a base of that; null without one.
    template <class tObject>
    tObject *AudioObject() const
    {
        return static_cast<tObject *>(mAudioObject.get());
    }

    /// Lets a parameter of the net object follow one of the object at Path. Without a net object nothing happens.
    void LinkParameter(UWORD OwnParameter, const std::string &Path, UWORD Parameter, sLinkFlags Flags);
    /// Lets the one at Path follow the net object's.
    void ReverseLinkParameter(UWORD OwnParameter, const std::string &Path, UWORD Parameter, sLinkFlags Flags);

private:
    std::unique_ptr<cNetObject> mAudioObject;
};
