/*
 * Stands between the window system and Qt's own handling of events. sendEvent keeps track of which
 * keys are down, marks repeats in the event itself and passes it on. Before that, Hear notes
 * presses and releases, so whoever handles the event finds TimeHeld up to date.
 */
#include "HeldKeys.h"

#include <QGuiApplication>
#include <QLibrary>
#include <qpa/qplatformnativeinterface.h>

namespace {

// The function's signature is deduced from the arguments, so their types must match exactly: hence
// the cast of nullptr to int *. Without the function or a display the result is 0.
template <class... tArguments>
int CallX(const char *Function, tArguments... Arguments)
{
    const auto Call = reinterpret_cast<int (*)(void *, tArguments...)>(QLibrary::resolve("X11", 6, Function));
    void *const Display = QGuiApplication::platformNativeInterface()->nativeResourceForIntegration("display");
    return Call && Display ? Call(Display, Arguments...) : 0;
}

} // namespace

cHeldKeys::cHeldKeys()
{
    CallX("XkbSetDetectableAutoRepeat", 1, static_cast<int *>(nullptr));
    QWindowSystemInterfacePrivate::installWindowSystemEventHandler(this);
}

bool cHeldKeys::sendEvent(QWindowSystemInterfacePrivate::WindowSystemEvent *Event)
{
    // Nobody tells what was released while another program had the keyboard.
    if (Event->type == QWindowSystemInterfacePrivate::ActivatedWindow && mKeys.any()) {
        // One bit for each key code: code 38 is bit 6 of byte 4. Keys are only cleared here, never
        // added.
        std::array<char, 32> Down{};
        CallX("XQueryKeymap", Down.data());
        for (std::size_t Code = 0; Code < mKeys.size(); ++Code)
            mKeys[Code] = mKeys[Code] && Down[Code / 8] >> Code % 8 & 1;
    }
    if (Event->type == QWindowSystemInterfacePrivate::Key) {
        auto &Key = static_cast<QWindowSystemInterfacePrivate::KeyEvent &>(*Event);
        const bool IsPress = Key.keyType == QEvent::KeyPress;
        const std::size_t Code = Key.nativeScanCode % mKeys.size();
        // Must read mKeys before the next line changes it. Repeats don't reach Hear, as they would
        // restart the time of the press.
        Key.repeat |= IsPress && mKeys[Code];
        mKeys[Code] = IsPress;
        if (!Key.repeat)
            Hear(Code, IsPress, Key.timestamp);
    } else if (Event->type == QWindowSystemInterfacePrivate::Mouse) {
        const auto &Mouse = static_cast<const QWindowSystemInterfacePrivate::MouseEvent &>(*Event);
        if (Mouse.buttonType != QEvent::MouseMove)
            Hear(POINTER, Mouse.buttonType == QEvent::MouseButtonPress, Mouse.timestamp);
    } else if (Event->type == QWindowSystemInterfacePrivate::Touch) {
        const auto &Touch = static_cast<const QWindowSystemInterfacePrivate::TouchEvent &>(*Event);
        if (Touch.touchType != QEvent::TouchUpdate)
            Hear(POINTER, Touch.touchType == QEvent::TouchBegin, Touch.timestamp);
    }
    return QWindowSystemEventHandler::sendEvent(Event);
}

void cHeldKeys::Hear(std::size_t Code, bool IsPress, ulong Time)
{
    if (IsPress)
        mPressedAt[Code] = Time;
    // Pressed at 1000 and released at 1350 gives 350.
    sTimeHeld = IsPress ? std::numeric_limits<ulong>::max() : Time - mPressedAt[Code];
}
