/*
 * Gives pages the zones, crossover ways and stereo pairs that the unit has told, and sends it
 * their wishes. EntrypointMessage lets the base take a message and queues a copy of the
 * configuration to this object's thread, where Show puts it into mShown and signals what differs.
 * The getters and lookups read mShown alone. The setters change a copy of it and ask the unit, so
 * mShown stays as it is until the unit answers. Mixes are numbered with the zones first, then the
 * crossover ways, zone by zone.
 */
#include "SystemManagerMixerConfigurationDiscovery.h"

#include "ConnectedUnit.h"

#include <numeric>

namespace {

QList<bool> InputPairs(const cMixerConfigurationBase &Configuration)
{
    QList<bool> StereoPairs;
    for (int Pair = 0; Pair < Configuration.GetNumberOfInputs() / 2; ++Pair)
        StereoPairs.append(Configuration.IsInputPairStereo(Pair));
    return StereoPairs;
}

QList<bool> ZonePairs(const cMixerConfigurationBase &Configuration)
{
    QList<bool> StereoPairs;
    for (int Pair = 0; Pair < Configuration.GetNumberOfMixes() / 2; ++Pair)
        StereoPairs.append(Configuration.GetZonePairFlag(Pair));
    return StereoPairs;
}

/// The ways of a stereo pair are those of its left zone.
QList<int> Ways(const cMixerConfigurationBase &Configuration)
{
    QList<int> XOverWays;
    // Covers all mixes, not just the zones in use, so a sum over it must stop at the number of
    // zones. If zones 2 and 3 are a stereo pair, the entry of zone 3 is that of zone 2.
    for (int Zone = 0; Zone < Configuration.GetNumberOfMixes(); ++Zone)
        XOverWays.append(Configuration.GetXOverWays(Configuration.IsZoneStereoRight(Zone) ? Zone - 1 : Zone));
    return XOverWays;
}

template <class tValue>
void SetSize(QList<tValue> &List, int Size)
{
    // Cuts a list that is too long; the loop then fills a short one with false or 0.
    List = List.mid(0, Size);
    while (List.size() < Size)
        List.append(tValue());
}

} // namespace

cSystemManagerMixerConfigurationDiscovery::cSystemManagerMixerConfigurationDiscovery(const sConnectedUnit &Unit,
                                                                                     cMainView &MainView)
    : cMixerConfigurationDiscovery(UnitPartOfPath(Unit.mPathPrefix), "SM MixerConfig Hub", UBYTE(Unit.mNumberOfInputs),
                                   UBYTE(Unit.mNumberOfMixes)),
      mMainView(MainView), mShown(UBYTE(Unit.mNumberOfInputs), UBYTE(Unit.mNumberOfMixes))
{
}

void cSystemManagerMixerConfigurationDiscovery::EntrypointMessage(cZuNetMessage &Message)
{
    // The base must take the message first, because its state is copied below.
    cMixerConfigurationDiscovery::EntrypointMessage(Message);
    if (Message.mMethod != nMixerConfiguration::ZONES.mId && Message.mMethod != nMixerConfiguration::INPUT_PAIRS.mId)
        return;
    const auto Slot = Message.mMethod == nMixerConfiguration::ZONES.mId
                          ? &cSystemManagerMixerConfigurationDiscovery::ShowZones
                          : &cSystemManagerMixerConfigurationDiscovery::ShowInputs;
    // The queued call takes a copy along: the base may have changed again by the time it runs, and
    // it belongs to the other thread.
    QMetaObject::invokeMethod(
        this, [this, Slot, Told = cMixerConfiguration(*this)] { (this->*Slot)(Told); }, Qt::QueuedConnection);
}

void cSystemManagerMixerConfigurationDiscovery::Show(const cMixerConfiguration &Told)
{
    // mShown is replaced before any signal, so that slots read the new configuration. A change of
    // ways alone has no signal here; it closes the popups.
    const cMixerConfiguration Old = mShown;
    mShown = Told;
    const bool NumberOfZones = Old.GetNumberOfZones() != Told.GetNumberOfZones();
    const bool ZoneStereos = ZonePairs(Old) != ZonePairs(Told);
    const bool InputStereos = InputPairs(Old) != InputPairs(Told);
    if (NumberOfZones)
        emit NumberOfZonesChanged();
    if (ZoneStereos)
        emit ZoneStereosChanged();
    if (InputStereos)
        emit InputStereosChanged();
    // Open pickers may offer channels or ways that are no more.
    if (NumberOfZones || ZoneStereos || InputStereos || Ways(Old) != Ways(Told))
        emit mMainView.CloseAllPopups(true);
}

void cSystemManagerMixerConfigurationDiscovery::ShowZones(const cMixerConfiguration &Told)
{
    Show(Told);
    // Any answer ends the wait, also one that keeps the old zones; otherwise the pages would stay
    // blocked after a wish that changed nothing.
    mBusy.Set(false);
    emit ZonesTold();
}

void cSystemManagerMixerConfigurationDiscovery::ShowInputs(const cMixerConfiguration &Told)
{
    Show(Told);
    emit InputsTold();
}

QList<bool> cSystemManagerMixerConfigurationDiscovery::GetInputsStereoConfig() const
{
    return InputPairs(mShown);
}

QList<bool> cSystemManagerMixerConfigurationDiscovery::GetZonesStereoConfig() const
{
    return ZonePairs(mShown);
}

QList<int> cSystemManagerMixerConfigurationDiscovery::GetZonesXOverConfig() const
{
    return Ways(mShown);
}

int cSystemManagerMixerConfigurationDiscovery::GetMixNumberForXOver(int Zone, int Way) const
{
    const int Mixes = mShown.GetNumberOfMixes();
    // With 2 ways, 0 and 1 pass, and way 2 gives the number of mixes, which is no valid mix.
    if (Zone >= mShown.GetNumberOfZones() || Way < 0 || Way >= GetZoneXOvers(Zone))
        return Mixes;
    // A way that would lie beyond the last mix counts as none.
    return std::min(int(mShown.GetMixNumberForXOver(UBYTE(Zone), UBYTE(Way))), Mixes);
}

bool cSystemManagerMixerConfigurationDiscovery::isZoneXOverWay(int Mix, int *Zone, int *Way) const
{
    const int Zones = mShown.GetNumberOfZones();
    if (Mix < Zones || Mix >= mShown.GetNumberOfMixes())
        return false;
    // Takes off the ways of one zone after another until the rest falls within a zone. With 4 mono
    // zones of 2, 0, 3 and 0 ways, mix 7 leaves a rest of 3; zone 0 takes 2, zone 1 none, and the
    // rest of 1 is way 1 of zone 2.
    int Rest = Mix - Zones;
    int Owner = 0;
    for (; Owner < Zones && Rest >= GetZoneXOvers(Owner); ++Owner)
        Rest -= GetZoneXOvers(Owner);
    // All ways are passed, so the mix is a spare one. Zone and Way are left untouched.
    if (Owner == Zones)
        return false;
    if (Zone)
        *Zone = Owner;
    if (Way)
        *Way = Rest;
    return true;
}

int cSystemManagerMixerConfigurationDiscovery::NumberOfSpareChannels() const
{
    const QList<int> XOverWays = Ways(mShown);
    const int Zones = mShown.GetNumberOfZones();
    // The sum starts at the number of zones, because each zone takes a mix of its own. With 16
    // mixes and 4 zones of 2, 0, 3 and 0 ways, 16 - (4 + 5) leaves 7.
    return mShown.GetNumberOfMixes() - std::accumulate(XOverWays.begin(), XOverWays.begin() + Zones, Zones);
}

void cSystemManagerMixerConfigurationDiscovery::SetInputsStereoConfig(const QList<bool> &StereoPairs)
{
    cMixerConfiguration Wanted = mShown;
    // value() gives false beyond the end, so pairs that a short list leaves out become mono.
    for (UBYTE Pair = 0; Pair < Wanted.GetNumberOfInputs() / 2; ++Pair)
        Wanted.SetInputPairStereo(Pair, StereoPairs.value(Pair));
    // mSendMessage is the base's, which the syscall thread uses, so packing and asking happen
    // under one lock.
    const cPollLock Lock;
    Wanted.PackInputPairs(mSendMessage);
    AskFor(nMixerConfiguration::INPUT_PAIRS.mId);
}

bool cSystemManagerMixerConfigurationDiscovery::SetZonesConfig(int NumberOfZones, const QList<bool> &StereoPairs,
                                                               const QList<int> &XOverWays, bool AtOnce)
{
    cMixerConfiguration Wanted = mShown;
    Wanted.SetNumberOfZones(UBYTE(NumberOfZones));
    for (UBYTE Zone = 0; Zone < Wanted.GetNumberOfMixes(); ++Zone) {
        // The pair is set before IsZoneStereoRight is asked, so that the ways follow the wanted
        // pairs and not the present ones.
        Wanted.SetZonePairStereo(Zone / 2, StereoPairs.value(Zone / 2));
        Wanted.SetXOverWays(Zone, UBYTE(XOverWays.value(Wanted.IsZoneStereoRight(Zone) ? Zone - 1 : Zone)));
    }
    // A stereo change that leaves zones and ways alone is still sent, but does not block the
    // pages.
    const bool Rebuilds = Wanted.GetNumberOfZones() != mShown.GetNumberOfZones() || Ways(Wanted) != Ways(mShown);
    if (!Rebuilds && ZonePairs(Wanted) == ZonePairs(mShown))
        return false;
    // ShowZones releases it when the unit answers.
    if (Rebuilds && !AtOnce)
        mBusy.Set(true);
    const cPollLock Lock;
    Wanted.PackZones(mSendMessage, AtOnce);
    AskFor(nMixerConfiguration::ZONES.mId);
    return true;
}

void cSystemManagerMixerConfigurationDiscovery::SanitizeZonesConfig(int &NumberOfZones, QList<bool> &StereoPairs,
                                                                    QList<int> &XOverWays) const
{
    const int Mixes = mShown.GetNumberOfMixes();
    // Right halves get the ways of their left ones first, so that the sum below counts what the
    // pair really takes: 2 and 0 become 2 and 2.
    for (int Zone = 1; Zone < XOverWays.size(); Zone += 2) {
        if (StereoPairs.value(Zone / 2))
            XOverWays[Zone] = XOverWays[Zone - 1];
    }
    // With as many zones as mixes, no mix is left for any way.
    if (NumberOfZones > Mixes) {
        NumberOfZones = Mixes;
        XOverWays.clear();
    }
    // The last zone has no partner, and a unit must not count mixes for that one's ways.
    if (NumberOfZones % 2 == 1 && StereoPairs.value(NumberOfZones / 2))
        StereoPairs[NumberOfZones / 2] = false;
    // Entries beyond the zones in use take no mixes, and zones whose entry has been removed count
    // as having no ways.
    const auto MixChannelsUsed = [&] {
        return std::accumulate(XOverWays.begin(), XOverWays.begin() + std::min(NumberOfZones, XOverWays.size()),
                               NumberOfZones);
    };
    // With 8 mixes and 4 mono zones of 2, 2, 2 and 0 ways, 10 are used. Removing the last entry
    // changes nothing, removing the next one brings it to 8, and zones 0 and 1 keep their ways.
    while (!XOverWays.isEmpty() && MixChannelsUsed() > Mixes) {
        XOverWays.removeLast();
        // A pair loses them together.
        if (XOverWays.size() % 2 == 1 && StereoPairs.value(XOverWays.size() / 2))
            XOverWays.removeLast();
    }
    // Entries that were removed come back as 0 ways, and both lists get the length that this
    // unit's number of mixes calls for.
    SetSize(StereoPairs, Mixes / 2);
    SetSize(XOverWays, Mixes);
}
