#pragma once

#include "Peer.h"
#include "VelBoxTest.h"

#include "zunet/transport/NetworkConnection.h"

#include <QCryptographicHash>
#include <QDeadlineTimer>
#include <QFile>
#include <QTcpServer>

inline QByteArray Keccak(const QByteArray &Bytes)
{
    return QCryptographicHash::hash(Bytes, QCryptographicHash::Keccak_512);
}

inline QByteArray Word(int Value)
{
    return QByteArray(1, char(Value >> 8)) + char(Value);
}

inline QByteArray Text(const QByteArray &Letters)
{
    return Letters + '\0';
}

/// A configuration with a layout for everybody, filled up to that size.
inline QByteArray ConfigOfSize(int Size, char Filler = 'x')
{
    const QByteArray Head = "<C>\n<Layouts>\n<Layout allUsers='1' allScenes='1' desktop='1'/>\n</Layouts>\n<!--";
    const QByteArray Tail = "-->\n</C>";
    return Head + QByteArray(Size - Head.size() - Tail.size(), Filler) + Tail;
}

/// Delivers the messages of this process until the condition holds. Ticks come no faster than in a program, so that
/// nothing times out on a busy machine.
inline bool DeliverUntil(const std::function<bool()> &Condition, bool Ticking = true)
{
    QDeadlineTimer NextTick(0);
    return WaitUntil([&] {
        cZuNetMessage Tick;
        Tick.mConnectionId = LOCAL_CONNECTION;
        Tick.mDestination = ROUTER_HANDLE;
        Tick.mMethod = M_REG_TICK;
        if (Ticking && NextTick.hasExpired()) {
            SyscallSendMessage(Tick);
            NextTick.setRemainingTime(20);
        }
        gRegistryRouter->SyscallPoll();
        return Condition();
    });
}

/// An editor or runner of custom controllers at the other end of a socket. A message is its method, as a word, and its
/// data.
class cLayoutsPeer : public cPeer {
public:
    static inline const QByteArray OK = Word(2);
    static inline const QByteArray FAIL = Word(3);

    /// Where this process has a syscall thread, tests wait with WaitUntil.
    using tWait = std::function<bool(const std::function<bool()> &)>;
    explicit cLayoutsPeer(quint16 Port, tWait Wait = {}) : cLayoutsPeer(new QTcpSocket, Port, Wait) { }

    UWORD HandleOf(const std::string &Name)
    {
        Find(Name);
        const QByteArray Answer = Next();
        return UWORD(UBYTE(Answer[2]) << 8 | UBYTE(Answer[3]));
    }

    void Tell(UWORD Method, const QByteArray &Data = {})
    {
        Send(mManager, Method, std::span(Data.constData(), std::size_t(Data.size())));
    }

    /// The unit's time stands still, unless it is to be ticking.
    QByteArray Next(bool Ticking = false)
    {
        const auto HasCome = [this] { return !mMessages.empty(); };
        if (!(mWait ? mWait(HasCome) : DeliverUntil(HasCome, Ticking)))
            return "no answer";
        QByteArray Message = Word(mMessages[0][0]);
        std::ranges::copy(mMessages[0].begin() + 1, mMessages[0].end(), std::back_inserter(Message));
        mMessages.erase(mMessages.begin());
        return Message;
    }

    QByteArray Ask(UWORD Method, const QByteArray &Data = {})
    {
        Tell(Method, Data);
        return Next();
    }

    /// All that the manager's own thread has sent by now has been taken.
    bool HasHeardNothing() { return Ask(260, "?") == FAIL; }

    QByteArray ProofsForNewChallenge(const QByteArray &User, const QString &Password)
    {
        const QByteArray Challenge = QByteArray::fromBase64(Ask(260).mid(2));
        EXPECT_EQ(Challenge.size(), 64);
        const auto Proof = [&](const QByteArray &Secret) {
            QByteArray Digest = Keccak(Secret);
            std::ranges::transform(Digest, Challenge, Digest.begin(), std::bit_xor<char>());
            return Text(Keccak(Digest).toBase64());
        };
        return Proof(User) + Proof(QByteArray::number(cEncryption::EncryptPassword(Password)));
    }

    bool LogIn(const QByteArray &User = "Admin", const QString &Password = "")
    {
        return Ask(263, ProofsForNewChallenge(User, Password)) == OK;
    }

    /// The status that ends it.
    int Upload(const QByteArray &File)
    {
        const int Last = (File.size() - 1) / 32000;
        for (int Part = 0; Part <= Last; ++Part) {
            const QByteArray Answer = Ask(258, Word(Part) + Word(Last) + File.mid(Part * 32000, 32000));
            if (Answer != Word(261) + Word(Part) + Word(Last))
                return StatusIn(Answer);
        }
        return StatusIn(Next(true));
    }

    QByteArray Download(UWORD Method = 257, const QByteArray &Request = {})
    {
        Tell(Method, Request);
        QByteArray File;
        for (int Part = 0;; ++Part) {
            const QByteArray Envelope = Next();
            if (!Envelope.startsWith(OK + Word(Part)))
                return "failed";
            File += Envelope.mid(6);
            if (Envelope.mid(4, 2) == Word(Part))
                return File;
            EXPECT_EQ(Envelope.size(), 6 + 32000);
        }
    }

    QTcpSocket &mSocket;

private:
    cLayoutsPeer(QTcpSocket *Socket, quint16 Port, tWait Wait) : cPeer(Socket), mSocket(*Socket), mWait(Wait)
    {
        Socket->connectToHost(QHostAddress(QHostAddress::LocalHost), Port);
        EXPECT_TRUE(Socket->waitForConnected());
        mManager = HandleOf("Custom Controller Config Manager");
    }

    static int StatusIn(const QByteArray &Message) { return Message.startsWith(Word(256)) ? Message[3] : -1; }

    const tWait mWait;
    UWORD mManager = INVALID_HANDLE;
};

/// A unit of a site, in this process, that takes connections on a port of its own.
class cConfigManagerTest : public cVelBoxTest {
protected:
    cConfigManagerTest()
    {
        mHardware.mIsInRack = true;
        Start(nZemUnitType::ZEM_16_MOBBET);
        EXPECT_TRUE(mServer.listen(QHostAddress::AnyIPv4));
    }

    quint16 Port() const { return mServer.serverPort(); }

    void AddUser(int Number, const QString &Name, const QString &Password, bool Active = true, bool Configures = true)
    {
        cZuNetMessage Message;
        cUserProfile::PackZuNetMessage({Name, "", cEncryption::EncryptPassword(Password), {Configures}, Active},
                                       Message);
        Send("User Profile Manager", UWORD(0x1000 + Number), Message);
    }

    /// Waits until the unit has that many connections.
    static bool HasConnections(int Count)
    {
        return DeliverUntil([&] { return cNetworkConnection::Instance()->GetNumberOfConnections() == Count; });
    }

    static void PutConfig(const QByteArray &Bytes)
    {
        QFile File(cFileLocations::CustomControllerConfigPath());
        ASSERT_TRUE(File.open(QFile::WriteOnly));
        File.write(Bytes);
    }

private:
    struct sServer : QTcpServer {
        void incomingConnection(qintptr Socket) override
        {
            cNetworkConnection::Instance()->IncomingRemoteConnection(Socket);
        }
    };

    sServer mServer;
};
