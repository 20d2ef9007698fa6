#pragma once

#include <QHostAddress>
#include <QSemaphore>
#include <QSslConfiguration>
#include <QTcpServer>
#include <QThread>

#include <array>
#include <memory>
#include <optional>

class cSocketMIDISendReceiver;
class cUserProfileManager;
class QSslSocket;

/// Takes up to twenty MIDI controllers: anybody over plain TCP, or over TLS those who log in as one of the unit's
/// users. It never waits for a client.
class cTCPMidiServer : public QTcpServer {
    Q_OBJECT

public:
    /// When it can't listen it does nothing.
    cTCPMidiServer(bool TLS, const cUserProfileManager &Users, const QHostAddress &Address);
    ~cTCPMidiServer() override;

    /// Why it does not listen; else empty.
    QString GetRefusal() const { return mRefusal; }

protected:
    void incomingConnection(qintptr Descriptor) override;

private:
    static constexpr int SLOTS = 20;

    bool SetupSSLConfiguration();
    void BeginTLS(qintptr Descriptor);
    void SSLHandShake(QSslSocket *Socket);
    bool MayLogIn(const QByteArray &Login) const;
    void DeleteFinished();
    /// False when no slot is free.
    bool Serve(QTcpSocket *Socket);

    const cUserProfileManager &mUsers;
    QString mRefusal;
    std::optional<QSslConfiguration> mTLS;
    std::array<std::unique_ptr<cSocketMIDISendReceiver>, SLOTS> mConnections;
};

/// Runs a server for as long as it lives. Connections take the poll lock when they end: delete it without that.
class cTCPMidiServerThread : private QThread {
public:
    /// Returns when the server listens, or has failed to.
    cTCPMidiServerThread(bool TLS, const cUserProfileManager &Users, const QHostAddress &Address);
    ~cTCPMidiServerThread() override;

    QString GetRefusal() const { return mRefusal; }

private:
    void run() override;

    const bool mTLS;
    const cUserProfileManager &mUsers;
    const QHostAddress mAddress;
    QString mRefusal;
    QSemaphore mStarted;
};
