#pragma once

#include "TrackedSettings.h"

#include <functional>

/// The one setting of a pair of digital sockets: for inputs the bypass of their converter, for outputs their rate.
class cDigitalSocket : public cTrackedSettings {
public:
    static const sSettingsTable INPUT;
    static const sSettingsTable OUTPUT;

    /// Push gets the value at once, and at each change.
    cDigitalSocket(const std::string &Name, const sSettingsTable &Table, cNonVolatileStorageManager &Storage,
                   std::function<void(UBYTE)> Push);
    ~cDigitalSocket() override { Unregister(); }

private:
    void Apply(int Setting) override;

    const std::function<void(UBYTE)> mPush;
};
