#pragma once

#include <bitset>

#include <qpa/qwindowsysteminterface_p.h>

/// Marks the repeats of a held key on X, for all windows of the program.
///
/// X tells a release and a press with every repeat, and Qt takes them for the hand's when the second comes a moment
/// later. Asked to, X leaves out those releases: then whatever presses a key that is down is a repeat.
class cHeldKeys : public QWindowSystemEventHandler {
public:
    cHeldKeys();

    bool sendEvent(QWindowSystemInterfacePrivate::WindowSystemEvent *Event) override;

private:
    /// By their codes.
    std::bitset<256> mKeys;
};
