#include <QApplication>
#include <QQmlApplicationEngine>
#include <QSocketNotifier>

#include <csignal>
#include <sys/eventfd.h>

static const int sStopEvent = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);

int main(int argc, char *argv[])
{
    QApplication Application(argc, argv);

    // A signal handler may do little more than write: the event loop does the rest.
    QSocketNotifier StopNotifier(sStopEvent, QSocketNotifier::Read);
    QObject::connect(&StopNotifier, &QSocketNotifier::activated, &Application, &QApplication::quit);
    for (int Signal : {SIGTERM, SIGINT}) {
        std::signal(Signal, [](int) { eventfd_write(sStopEvent, 1); });
    }

    QQmlApplicationEngine Engine(QUrl("qrc:/main.qml"));
    return Engine.rootObjects().isEmpty() ? -1 : Application.exec();
}
