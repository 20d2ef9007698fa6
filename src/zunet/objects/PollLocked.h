#pragma once

#include "Syscall.h"

#include <optional>

/// A net object, or an owner of some, that is made and deleted under the poll lock.
template <class tObject>
class cPollLocked {
public:
    template <class... tArguments>
    explicit cPollLocked(tArguments &&...Arguments)
    {
        const cPollLock Lock;
        mObject.emplace(std::forward<tArguments>(Arguments)...);
    }
    ~cPollLocked()
    {
        const cPollLock Lock;
        mObject.reset();
    }
    cPollLocked(const cPollLocked &) = delete;
    cPollLocked &operator=(const cPollLocked &) = delete;

    tObject &operator*() { return *mObject; }
    const tObject &operator*() const { return *mObject; }
    tObject *operator->() { return &*mObject; }
    const tObject *operator->() const { return &*mObject; }

private:
    std::optional<tObject> mObject;
};
