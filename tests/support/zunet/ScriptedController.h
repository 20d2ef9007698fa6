#pragma once

#include "zunet/transport/ConnectionBase.h"

#include <QTcpServer>
#include <QTimer>
#include <QUdpSocket>

#include <list>
#include <map>
#include <set>

/// A wall controller on the network, in the test itself: it announces itself from a loopback address of its own and
/// takes the unit's connections there. It has every object that it is asked for, and keeps what they are sent.
class cScriptedController {
public:
    using tBytes = std::vector<int>;

    /// Beside a unit that listens on this machine nobody else can: there the controller calls, whenever it is alone.
    enum eManner { eListens, eCalls };

    /// UnitType is the code that it reports; its model follows from that.
    cScriptedController(const std::string &Name, UBYTE UnitType, const QString &Address = "127.0.0.9",
                        eManner Manner = eListens);
    ~cScriptedController();

    /// A hand on a control: tells those who follow the object, and later whoever asks how it stands. Objects are named
    /// without "IP Controller ".
    void Move(const std::string &Object, const std::vector<UBYTE> &Value);
    /// What the parameter was sent last.
    tBytes Shown(const std::string &Object, UWORD Parameter = 0x1000) { return mShown[{Object, Parameter}]; }
    std::string ShownText(const std::string &Object, UWORD Parameter, std::size_t Offset = 0);
    /// As if its cable were pulled and put back.
    void DropConnections();
    /// As if its cable were cut far from the unit: the connections that it has stay, and carry nothing more.
    void FallSilent();
    int Connections() const;
    bool IsFollowed(const std::string &Object);

    // What it is.
    std::string mName;
    std::string mVersion = "V1.00";
    std::vector<UBYTE> mNetwork = {0, 127, 0, 0, 9, 255, 0, 0, 0, 0, 0, 0, 0, 1};
    /// Which it has after it was given firmware.
    std::string mVersionOfFirmware = mVersion;

    // How it misbehaves.
    std::set<std::string> mLacks;
    std::set<UWORD> mRefuses;
    /// It answers nothing more once it is asked for this object.
    std::string mFallsSilentAt;

    // What it was given.
    std::vector<UWORD> mRequests;
    tBytes mFirmwareHeader;
    QByteArray mFirmware;

private:
    class cConnection;

    void Announce();
    void Call();
    void Take(cConnection &Connection, const cZuNetMessage &Message);
    void Identify(cConnection &Connection, const cZuNetMessage &Request);
    UWORD HandleOf(const std::string &Object);

    const UBYTE mUnitType;
    QTcpServer mServer;
    QUdpSocket mAnnouncer;
    QTimer mTimer;
    std::list<cConnection> mConnections;
    /// By handle - 1.
    std::vector<std::string> mObjects;
    std::map<std::pair<std::string, UWORD>, tBytes> mShown;
    /// By object; 0 for a key that nobody has touched.
    std::map<std::string, std::vector<UBYTE>> mPositions;
};
