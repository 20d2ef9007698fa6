#pragma once

#include <QHostAddress>
#include <QMetaType>
#include <QObject>
#include <QSet>
#include <QTimer>
#include <QUdpSocket>

#include <mutex>

/// A unit that announces itself on the network.
struct sUnit {
    QHostAddress mAddress;
    QString mUnitName;
    QString mFindName;
    /// Not part of a unit's identity; kept as first seen.
    QString mDetails;

    /// Paths carry names as Latin-1, announcements as UTF-8: both count.
    bool HasName(const std::string &Name) const
    {
        const QByteArray Bytes = QByteArray::fromStdString(Name);
        return mUnitName.toUtf8() == Bytes || mUnitName.toLatin1() == Bytes;
    }

    bool IsController() const { return mFindName != "Varrow Find"; }

    bool HasSameNameAs(const sUnit &Other) const
    {
        return mUnitName == Other.mUnitName && mFindName == Other.mFindName;
    }
    bool IsSameUnit(const sUnit &Other) const { return mAddress == Other.mAddress && HasSameNameAs(Other); }
};
Q_DECLARE_METATYPE(sUnit)

class cUnitFinder;

/// Listens for the announcements of units and keeps the list of those that are
/// there. A unit is lost between four and five seconds after its last
/// announcement.
class cMultiUnitFinder : public QObject {
    Q_OBJECT

public:
    static const QByteArray UNIT_FINDER_V2_DISCOVERY_SENTINEL;
    static constexpr quint16 ANNOUNCEMENT_PORT = 51319;

    explicit cMultiUnitFinder(QObject *Parent = nullptr);
    ~cMultiUnitFinder() override;

    /// A unit and a controller may both have the name of their room. Programs connect to the unit, units to the
    /// controller.
    bool mIsOfUnit = false;

    /// Watches units that announce themselves under this name; with requests, it
    /// asks for them every second, too.
    void StartFindingUnits(const QString &FindName, bool SendFindRequests);
    void StopFindingUnits(const QString &FindName);
    void StopFindingAllUnits();

    /// Any thread: copies, in the order of discovery.
    QList<sUnit> GetFoundUnits() const;
    QList<sUnit> GetFoundUnitsOfFindString(const QString &FindName) const;
    /// Null when there is no such unit.
    QHostAddress GetHostAddressByUnitName(const QString &FindName, const QString &UnitName) const;

    /// Where units of that name are. More than one: nobody can tell which is meant, not even when one of them is off.
    /// One that stays away has been replaced by the other.
    QList<QHostAddress> GetAddressesOf(const QString &FindName, const std::string &UnitName) const;
    /// Its name alone may lead to another unit: others have it, or it is an address that the unit has no more.
    bool IsNameAmbiguous(const sUnit &Unit) const;

    /// Paths and stored recalls carry names as Latin-1, announcements as UTF-8. Some did it the other way round.
    static QString NameOf(const QByteArray &Bytes);
    /// One field of a datagram, up to its NUL or the end; false at the end.
    static bool TakeStringFromDatagram(const QByteArray &Datagram, int &Position, QString &Result);

    /// What units send every second.
    void AnnouncementReceived(const QByteArray &Datagram, const QHostAddress &Sender);

signals:
    void UnitFound(sUnit Unit);
    void UnitLost(sUnit Unit);

public slots:
    void UnitSeen(sUnit Unit);
    void DiscoveryPortUDPRead();
    void TimerFired();

private:
    struct sWatchedUnit {
        sUnit mUnit;
        int mTicksLeft;
    };

    struct sNamesake : sUnit {
        int mTicksLeft;
    };

    void Bind();
    void ForgetOtherNamesOf(const sUnit &Unit);
    void NoteNamesakes(const sUnit &Unit, const sUnit &Other);
    void ForgetUnit(const sUnit &Unit);

    QList<cUnitFinder *> mUnitFinders;
    QUdpSocket mSocket;
    QTimer mTimer;
    QSet<QString> mFindNames;
    QList<sWatchedUnit> mWatchedUnits;

    /// Guards the found units, which other threads copy.
    mutable std::mutex mFoundUnitsMutex;
    QList<sUnit> mFoundUnits;
    /// Units, also lost ones, whose names others had at the same time.
    QList<sNamesake> mNamesakes;
};

/// The program's one listener; null before it is created.
extern cMultiUnitFinder *gMultiUnitFinder;

/// That listener, while it lives: the units and controllers that announce themselves. It never asks for them.
class cApplicationUnitFinder : public cMultiUnitFinder {
public:
    explicit cApplicationUnitFinder(bool IsOfUnit = false);
    ~cApplicationUnitFinder() override;
};
