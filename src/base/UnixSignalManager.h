#pragma once

#include <QObject>

#include <memory>

class QSocketNotifier;

/// Turns the termination signals of the operating system into an orderly end of the event loop. Create it before
/// SetUpUnixHandler.
class cUnixSignalManager : public QObject {
    Q_OBJECT

public:
    explicit cUnixSignalManager(QObject *Parent = nullptr);
    ~cUnixSignalManager() override;

    /// 0, or 1 when it fails.
    static int SetUpUnixHandler();

private:
    static void UnixSignalHandler(int Signal);
    void HandleSigInt();

    /// Handlers write to the first, the event loop reads from the second: almost nothing else is allowed in a handler.
    static int SignalFileDescriptor[2];
    std::unique_ptr<QSocketNotifier> mNotifier;
};
