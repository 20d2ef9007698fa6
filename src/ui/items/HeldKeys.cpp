#include "HeldKeys.h"

#include <QGuiApplication>
#include <QLibrary>
#include <qpa/qplatformnativeinterface.h>

namespace {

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
        std::array<char, 32> Down{};
        CallX("XQueryKeymap", Down.data());
        for (std::size_t Code = 0; Code < mKeys.size(); ++Code)
            mKeys[Code] = mKeys[Code] && Down[Code / 8] >> Code % 8 & 1;
    }
    if (Event->type == QWindowSystemInterfacePrivate::Key) {
        auto &Key = static_cast<QWindowSystemInterfacePrivate::KeyEvent &>(*Event);
        const bool IsPress = Key.keyType == QEvent::KeyPress;
        auto IsDown = mKeys[Key.nativeScanCode % mKeys.size()];
        Key.repeat |= IsPress && IsDown;
        IsDown = IsPress;
    }
    return QWindowSystemEventHandler::sendEvent(Event);
}
