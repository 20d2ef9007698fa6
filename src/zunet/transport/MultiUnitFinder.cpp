/*
 * Keeps the list of units that announce themselves on the network. Datagrams, and the replies that
 * cUnitFinder objects collect, end up in UnitSeen, which adds a unit or renews its ticks;
 * TimerFired counts the ticks down and forgets units that have gone silent. mWatchedUnits holds
 * the ticks, while mFoundUnits repeats the units for readers on other threads. That list and
 * mNamesakes, which remembers different units of the same name, are guarded by mFoundUnitsMutex.
 * Signals are emitted outside that mutex.
 */
#include "MultiUnitFinder.h"

#include "ReadDatagrams.h"
#include "TestDottedIPAddress.h"
#include "UnitFinder.h"

#include "base/FormatText.h"

#include <algorithm>

namespace {

constexpr int TICK_MILLISECONDS = 1000;
// Units announce themselves once a second, so four announcements in a row may get lost without
// harm: the count goes 4, 3, 2, 1, and the fifth silent tick brings it to 0.
constexpr int TICKS_UNTIL_LOST = 5;
/// Longer than an update of the firmware takes.
constexpr int TICKS_UNTIL_REPLACED = 600;
constexpr int MAX_UNITS = 256;
/// A unit that is given other names is known by the old ones, too, until they are lost.
constexpr int MAX_NAMES_OF_AN_ADDRESS = 8;

} // namespace

// Set while a cApplicationUnitFinder exists and null before and after, so users have to check it.
cMultiUnitFinder *gMultiUnitFinder = nullptr;

const QByteArray cMultiUnitFinder::UNIT_FINDER_V2_DISCOVERY_SENTINEL = "ZU_UFV2";

cMultiUnitFinder::cMultiUnitFinder(QObject *Parent) : QObject(Parent)
{
    connect(&mSocket, &QUdpSocket::readyRead, this, &cMultiUnitFinder::DiscoveryPortUDPRead);
    Bind();
    connect(&mTimer, &QTimer::timeout, this, &cMultiUnitFinder::TimerFired);
    mTimer.start(TICK_MILLISECONDS);
}

cMultiUnitFinder::~cMultiUnitFinder() = default;

/// Several programs on one machine listen at the same time.
void cMultiUnitFinder::Bind()
{
    mSocket.bind(QHostAddress(QHostAddress::Any), ANNOUNCEMENT_PORT,
                 QUdpSocket::ShareAddress | QUdpSocket::ReuseAddressHint);
}

void cMultiUnitFinder::StartFindingUnits(const QString &FindName, bool SendFindRequests)
{
    // A name that is already sought stays as it was started: a second call with SendFindRequests
    // set adds no cUnitFinder.
    if (mFindNames.contains(FindName))
        return;
    mFindNames.insert(FindName);
    if (!SendFindRequests)
        return;
    auto *Finder = new cUnitFinder(FindName, this);
    connect(Finder, &cUnitFinder::UnitSeen, this, &cMultiUnitFinder::UnitSeen);
    mUnitFinders.append(Finder);
}

void cMultiUnitFinder::StopFindingUnits(const QString &FindName)
{
    const auto Finder = std::find_if(mUnitFinders.begin(), mUnitFinders.end(),
                                     [&](const cUnitFinder *Entry) { return Entry->GetFindString() == FindName; });
    if (Finder != mUnitFinders.end()) {
        delete *Finder;
        mUnitFinders.erase(Finder);
    }
    mFindNames.remove(FindName);
    mWatchedUnits.erase(
        std::remove_if(mWatchedUnits.begin(), mWatchedUnits.end(),
                       [&](const sWatchedUnit &Watched) { return Watched.mUnit.mFindName == FindName; }),
        mWatchedUnits.end());
    // Loops over a copy, because ForgetUnit erases from mFoundUnits. Listeners get UnitLost for
    // each of these units, just as if it had gone silent.
    for (const sUnit &Unit : GetFoundUnitsOfFindString(FindName))
        ForgetUnit(Unit);
}

void cMultiUnitFinder::StopFindingAllUnits()
{
    // The copy is needed: StopFindingUnits removes the name from mFindNames and goes on using its
    // argument, which would otherwise refer to the removed entry.
    while (!mFindNames.isEmpty())
        StopFindingUnits(QString(*mFindNames.begin()));
}

void cMultiUnitFinder::ForgetUnit(const sUnit &Unit)
{
    {
        std::lock_guard Lock(mFoundUnitsMutex);
        const auto Found = std::find_if(mFoundUnits.begin(), mFoundUnits.end(),
                                        [&](const sUnit &Entry) { return Entry.IsSameUnit(Unit); });
        if (Found != mFoundUnits.end())
            mFoundUnits.erase(Found);
    }
    // Outside the lock, since a directly connected slot may call GetFoundUnits, which takes the
    // same mutex.
    emit UnitLost(Unit);
}

QList<sUnit> cMultiUnitFinder::GetFoundUnits() const
{
    std::lock_guard Lock(mFoundUnitsMutex);
    return mFoundUnits;
}

QList<sUnit> cMultiUnitFinder::GetFoundUnitsOfFindString(const QString &FindName) const
{
    QList<sUnit> Units = GetFoundUnits();
    Units.erase(
        std::remove_if(Units.begin(), Units.end(), [&](const sUnit &Unit) { return Unit.mFindName != FindName; }),
        Units.end());
    return Units;
}

QHostAddress cMultiUnitFinder::GetHostAddressByUnitName(const QString &FindName, const QString &UnitName) const
{
    for (const sUnit &Unit : GetFoundUnitsOfFindString(FindName)) {
        if (Unit.mUnitName == UnitName)
            return Unit.mAddress;
    }
    return {};
}

QList<QHostAddress> cMultiUnitFinder::GetAddressesOf(const QString &FindName, const std::string &UnitName) const
{
    QList<QHostAddress> Addresses;
    // One lock for both lists, so that they fit together. Through mNamesakes an address still
    // counts for a while after its unit has gone silent.
    std::lock_guard Lock(mFoundUnitsMutex);
    const auto Add = [&](const sUnit &Unit) {
        if (Unit.mFindName == FindName && Unit.HasName(UnitName) && !Addresses.contains(Unit.mAddress))
            Addresses.append(Unit.mAddress);
    };
    std::ranges::for_each(mFoundUnits, Add);
    std::ranges::for_each(mNamesakes, Add);
    return Addresses;
}

bool cMultiUnitFinder::IsNameAmbiguous(const sUnit &Unit) const
{
    const std::string Name = Unit.mUnitName.toStdString();
    return GetAddressesOf(Unit.mFindName, Name).size() > 1 ||
           (IsStringADottedIPAddress(Name) && QHostAddress(Unit.mUnitName) != Unit.mAddress);
}

QString cMultiUnitFinder::NameOf(const QByteArray &Bytes)
{
    return QString::fromStdString(AsUTF8(Bytes.toStdString()));
}

bool cMultiUnitFinder::TakeStringFromDatagram(const QByteArray &Datagram, int &Position, QString &Result)
{
    // From "AB\0C" the calls give "AB" with Position 3, then "C" with Position 4, then false. A
    // last field without a NUL is taken up to the end, and a NUL right at Position gives an empty
    // field, which still counts.
    if (Position >= Datagram.size())
        return false;
    const int Nul = Datagram.indexOf('\0', Position);
    const int End = Nul < 0 ? Datagram.size() : Nul;
    Result = NameOf(Datagram.mid(Position, End - Position));
    Position = End + (Nul < 0 ? 0 : 1);
    return true;
}

void cMultiUnitFinder::DiscoveryPortUDPRead()
{
    ReadDatagrams(mSocket, [this](const QNetworkDatagram &Datagram) {
        AnnouncementReceived(Datagram.data(), Datagram.senderAddress());
    });
}

void cMultiUnitFinder::AnnouncementReceived(const QByteArray &Datagram, const QHostAddress &Sender)
{
    // A socket for both kinds of address tells those of IPv4 as "::ffff:10.0.0.1", which nobody types or connects to.
    bool IsIPv4 = false;
    const QHostAddress Address(Sender.toIPv4Address(&IsIPv4));

    int Position = 0;
    QString Sentinel;
    sUnit Unit = {IsIPv4 ? Address : Sender, {}, {}, {}};
    // The order of the conditions is the order of the fields, as each call moves Position on. A
    // datagram that lacks a field or has a find name nobody asked for is ignored.
    if (TakeStringFromDatagram(Datagram, Position, Sentinel) && Sentinel == UNIT_FINDER_V2_DISCOVERY_SENTINEL &&
        TakeStringFromDatagram(Datagram, Position, Unit.mFindName) && mFindNames.contains(Unit.mFindName) &&
        TakeStringFromDatagram(Datagram, Position, Unit.mUnitName) &&
        TakeStringFromDatagram(Datagram, Position, Unit.mDetails))
        UnitSeen(Unit);
}

void cMultiUnitFinder::UnitSeen(sUnit Unit)
{
    // At every sighting, not only the first: the old name of a renamed unit is watched until its
    // ticks run out, and may be noted as a namesake again in the meantime.
    ForgetOtherNamesOf(Unit);
    const auto Known = std::find_if(mWatchedUnits.begin(), mWatchedUnits.end(),
                                    [&](const sWatchedUnit &Watched) { return Watched.mUnit.IsSameUnit(Unit); });
    if (Known != mWatchedUnits.end()) {
        Known->mTicksLeft = TICKS_UNTIL_LOST;
        // Those behind it came later. As it still announces itself, none of them is the same unit with a new address.
        for (auto Later = std::next(Known); Later != mWatchedUnits.end(); ++Later)
            NoteNamesakes(Known->mUnit, Later->mUnit);
        return;
    }
    const auto NamesOfAddress = std::ranges::count(mWatchedUnits, Unit.mAddress,
                                                   [](const sWatchedUnit &Watched) { return Watched.mUnit.mAddress; });
    // Keeps the list bounded, whatever is announced. A unit that is turned away is tried afresh
    // with its next announcement and gets in once there is room.
    if (mWatchedUnits.size() >= MAX_UNITS || NamesOfAddress >= MAX_NAMES_OF_AN_ADDRESS)
        return;
    mWatchedUnits.append({Unit, TICKS_UNTIL_LOST});
    {
        std::lock_guard Lock(mFoundUnitsMutex);
        mFoundUnits.append(Unit);
    }
    emit UnitFound(Unit);
}

/// It may have been renamed.
void cMultiUnitFinder::ForgetOtherNamesOf(const sUnit &Unit)
{
    std::lock_guard Lock(mFoundUnitsMutex);
    const auto IsOtherName = [&](const sUnit &Noted) {
        return Noted.mAddress == Unit.mAddress && Noted.mFindName == Unit.mFindName &&
               Noted.mUnitName != Unit.mUnitName;
    };
    const auto Renamed = std::remove_if(mNamesakes.begin(), mNamesakes.end(), IsOtherName);
    if (Renamed == mNamesakes.end())
        return;
    mNamesakes.erase(Renamed, mNamesakes.end());
    // Whoever is left alone with a name may move to another address with it.
    const QList<sNamesake> Left = mNamesakes;
    // Counts in the copy, because remove_if moves the entries of mNamesakes about while it runs. A
    // count of 1 is the entry itself.
    const auto IsAlone = [&](const sUnit &Noted) {
        return std::ranges::count_if(Left, [&](const sUnit &Other) { return Other.HasSameNameAs(Noted); }) == 1;
    };
    mNamesakes.erase(std::remove_if(mNamesakes.begin(), mNamesakes.end(), IsAlone), mNamesakes.end());
}

void cMultiUnitFinder::NoteNamesakes(const sUnit &Unit, const sUnit &Other)
{
    if (!Unit.HasSameNameAs(Other))
        return;
    std::lock_guard Lock(mFoundUnitsMutex);
    // Both get the full time again, so the pair is remembered for about ten minutes after it was
    // last seen together, even if one of them is silent meanwhile.
    for (const sUnit &Namesake : {Unit, Other}) {
        const auto Noted = std::find_if(mNamesakes.begin(), mNamesakes.end(),
                                        [&](const sUnit &Entry) { return Entry.IsSameUnit(Namesake); });
        if (Noted == mNamesakes.end())
            mNamesakes.append({Namesake, TICKS_UNTIL_REPLACED});
        else
            Noted->mTicksLeft = TICKS_UNTIL_REPLACED;
    }
}

void cMultiUnitFinder::TimerFired()
{
    // Binding may have failed at the start; it is tried again on each tick until it succeeds.
    if (mSocket.state() != QAbstractSocket::BoundState) {
        qDebug("cMultiUnitFinder - TimerFired, not bound. attempting to bind "
               "socket...");
        Bind();
    }
    for (cUnitFinder *Finder : mUnitFinders)
        Finder->TimerFired();

    // Collected first and forgotten after the loop: a slot of UnitLost may call StopFindingUnits,
    // which erases from mWatchedUnits and would invalidate the iterator.
    QList<sUnit> Lost;
    for (auto Watched = mWatchedUnits.begin(); Watched != mWatchedUnits.end();) {
        if (--Watched->mTicksLeft > 0) {
            ++Watched;
            continue;
        }
        Lost.append(Watched->mUnit);
        Watched = mWatchedUnits.erase(Watched);
    }
    for (const sUnit &Unit : Lost)
        ForgetUnit(Unit);
    // Taken only now, as ForgetUnit locks the same mutex. The countdown can sit in the predicate
    // because remove_if applies it exactly once to each entry.
    std::lock_guard Lock(mFoundUnitsMutex);
    mNamesakes.erase(
        std::remove_if(mNamesakes.begin(), mNamesakes.end(), [](sNamesake &Noted) { return --Noted.mTicksLeft <= 0; }),
        mNamesakes.end());
}

cApplicationUnitFinder::cApplicationUnitFinder(bool IsOfUnit)
{
    mIsOfUnit = IsOfUnit;
    gMultiUnitFinder = this;
    // With false, no find requests go out for these names; their units are found by their
    // announcements alone.
    for (const char *FindName : {"Varrow Find", "Remo 1 Find", "Remo 6 Find", "Remo 8 Find", "Pinbox-8 Find"})
        StartFindingUnits(FindName, false);
}

cApplicationUnitFinder::~cApplicationUnitFinder()
{
    gMultiUnitFinder = nullptr;
}
