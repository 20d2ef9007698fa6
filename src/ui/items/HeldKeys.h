#pragma once

#include <array>
#include <bitset>

#include <qpa/qwindowsysteminterface_p.h>

/// What the hand does to keys on X, for all windows of the program. Marks the repeats of a held one.
///
/// X tells a release and a press with every repeat, and Qt takes them for the hand's when the second comes a moment
/// later. Asked to, X leaves out those releases: then whatever presses a key that is down is a repeat.
class cHeldKeys : public QWindowSystemEventHandler {
public:
    cHeldKeys();

    /// For how long the hand has held the key, button or finger that it let go last, in ms, however late the program
    /// has heard of that. While one is down, for ever.
    static ulong TimeHeld() { return sTimeHeld; }

    bool sendEvent(QWindowSystemInterfacePrivate::WindowSystemEvent *Event) override;

private:
    void Hear(std::size_t Code, bool IsPress, ulong Time);

    inline static ulong sTimeHeld = 0;

    // By their codes. No key has that of the pointer and of fingers.
    static constexpr std::size_t POINTER = 0;
    std::bitset<256> mKeys;
    std::array<ulong, 256> mPressedAt{};
};
