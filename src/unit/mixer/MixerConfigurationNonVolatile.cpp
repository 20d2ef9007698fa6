/*
 * Keeps two sets of values: the configuration in force, which lies in a stored block, and the
 * wanted one, which messages edit. ActionTick compares them and puts changed stereo pairs into
 * force itself, telling the follower of each. Another number of zones or other crossover ways go
 * through the follower first and take effect in CommitNewConfiguration. Subscribers hear of a
 * change only after the links that wait are made.
 */
#include "MixerConfigurationNonVolatile.h"

#include "base/Trace.h"
#include "zunet/objects/SystemBuilder.h"

using namespace nMixerConfiguration;

namespace {

/// Copies everything but the pairs of inputs.
void CopyZones(const cMixerConfigurationBase &From, cMixerConfigurationBase &To)
{
    To.SetNumberOfZones(From.GetNumberOfZones());
    // Covers all mixes, also those beyond the number of zones, as WantsOtherZones compares them
    // all.
    for (int Mix = 0; Mix < From.GetNumberOfMixes(); ++Mix)
        To.SetXOverWays(UBYTE(Mix), From.GetXOverWays(Mix));
    for (int Pair = 0; Pair < From.GetNumberOfMixes() / 2; ++Pair)
        To.SetZonePairStereo(UBYTE(Pair), From.GetZonePairFlag(Pair));
}

} // namespace

cMixerConfigurationNonVolatile::cMixerConfigurationNonVolatile(cNonVolatileStorageManager &Storage,
                                                               UBYTE NumberOfInputs, UBYTE NumberOfMixes,
                                                               cMixerConfigurationFollower &Follower)
    : cNetObject(OBJECT.mName, OBJECT.mParameters, true), cMixerConfigurationBase(NumberOfInputs, NumberOfMixes),
      mFollower(Follower), mBlock(Storage, 0x7103, 0x8EFC), mWanted(NumberOfInputs, NumberOfMixes)
{
    UBYTE *const Zones = mBlock.Take<UBYTE>();
    bool *const InputStereoPairs = mBlock.Take<bool>(NumberOfInputs / 2u);
    bool *const ZoneStereoPairs = mBlock.Take<bool>(NumberOfMixes / 2u);
    UBYTE *const XOverWays = mBlock.Take<UBYTE>(NumberOfMixes);
    SetMemory(Zones, InputStereoPairs, ZoneStereoPairs, XOverWays);
    // Without usable stored values, a fresh configuration with every mix as a zone is put in place
    // and kept.
    if (!mBlock.HoldsValues() || !IsConfigValid()) {
        cMixerConfigurationBase::operator=(cMixerConfiguration(NumberOfInputs, NumberOfMixes));
        SetNumberOfZones(NumberOfMixes);
        mBlock.Keep();
    }
    mWanted = *this;
}

cMixerConfigurationNonVolatile::~cMixerConfigurationNonVolatile()
{
    Unregister();
}

void cMixerConfigurationNonVolatile::EntrypointMessage(cZuNetMessage &Message)
{
    // A request for input pairs is or-ed into mRequested, so a message that asks for nothing new
    // can't cancel one that still waits for its tick.
    if (Message.mMethod == ZONES.mId)
        WantZones(Message);
    else if (Message.mMethod == INPUT_PAIRS.mId)
        mRequested |= mWanted.UnpackInputPairs(Message);
    else
        cNetObject::EntrypointMessage(Message);
}

void cMixerConfigurationNonVolatile::WantZones(const cZuNetMessage &Message)
{
    // Unpacks into a copy, so a bad message leaves mWanted as it was. The copy starts from mWanted
    // to retain input pairs that are asked for but not yet in force.
    cMixerConfiguration Wanted(mWanted);
    bool AtOnce = false;
    const bool Valid = Wanted.UnpackZones(Message, &AtOnce) && Wanted.IsConfigValid();
    // The ways of a pair are those of its left zone.
    for (int Pair = 0; Pair < GetNumberOfMixes() / 2; ++Pair) {
        // For pair 1, zone 3 takes the ways of zone 2.
        if (Wanted.GetZonePairFlag(Pair))
            Wanted.SetXOverWays(UBYTE(2 * Pair + 1), Wanted.GetXOverWays(2 * Pair));
    }
    if (!Valid)
        ERR_TRACE("Invalid mixer configuration");
    // Both cases also drop a zone change that still waits. mRequested stays, as input pairs may
    // wait too.
    if (!Valid || Wanted == *this) {
        // The sender sees what holds.
        CopyZones(*this, mWanted);
        InformParameter(ZONES.mId);
        return;
    }
    mWanted = Wanted;
    mRequested = true;
    mAtOnce = AtOnce;
}

bool cMixerConfigurationNonVolatile::WantsOtherZones() const
{
    // Flags of zone pairs don't count here: ActionTick can change them without having settings
    // stored.
    if (mWanted.GetNumberOfZones() != GetNumberOfZones())
        return true;
    for (int Mix = 0; Mix < GetNumberOfMixes(); ++Mix) {
        if (mWanted.GetXOverWays(Mix) != GetXOverWays(Mix))
            return true;
    }
    return false;
}

void cMixerConfigurationNonVolatile::ActionTick()
{
    // A link that waits could name an object that a change deletes.
    if (!mRequested || mStoring || (gSystemBuilder && gSystemBuilder->IsBusy()))
        return;

    bool InputsChanged = false;
    for (int Pair = 0; Pair < GetNumberOfInputs() / 2; ++Pair) {
        if (mWanted.IsInputPairStereo(Pair) == IsInputPairStereo(Pair))
            continue;
        SetInputPairStereo(UBYTE(Pair), mWanted.IsInputPairStereo(Pair));
        mFollower.InputStereoChanged(UBYTE(Pair));
        InputsChanged = true;
    }
    const bool OtherZones = WantsOtherZones();
    bool ZonesChanged = false;
    // When other zones are wanted, the pair flags wait as well and come into force with the
    // commit.
    for (int Pair = 0; !OtherZones && Pair < GetNumberOfMixes() / 2; ++Pair) {
        if (mWanted.GetZonePairFlag(Pair) == GetZonePairFlag(Pair))
            continue;
        SetZonePairStereo(UBYTE(Pair), mWanted.GetZonePairFlag(Pair));
        // Only a pair with both zones in use is reported: with 5 zones, pair 1 (3 < 5) is, pair 2
        // (5 < 5) is not.
        if (2 * Pair + 1 < GetNumberOfZones())
            mFollower.ZoneStereoChanged(UBYTE(Pair));
        ZonesChanged = true;
    }
    if (InputsChanged || ZonesChanged)
        mFollower.StereosChanged();
    if (InputsChanged)
        InformOfChange(INPUT_PAIRS.mId);
    if (ZonesChanged)
        InformOfChange(ZONES.mId);

    // Otherwise mRequested stays set, so the tick after the commit looks again for differences and
    // clears it.
    if (!OtherZones) {
        mRequested = false;
        return;
    }
    // Set before the follower is called, as CommitNewConfiguration does nothing without it.
    mStoring = true;
    if (mAtOnce)
        mFollower.CurrentSettingsStored(true);
    else
        mFollower.MixerConfigAboutToChange();
}

void cMixerConfigurationNonVolatile::CommitNewConfiguration(bool AtOnce)
{
    if (!mStoring)
        return;
    // Takes mWanted as it is now, including zone changes accepted while the settings were being
    // stored.
    CopyZones(mWanted, *this);
    mStoring = false;
    mAtOnce = false;
    mFollower.MixerConfigChanged(AtOnce);
    InformOfChange(ZONES.mId);
}

bool cMixerConfigurationNonVolatile::Pack(UWORD Parameter)
{
    if (Parameter == ZONES.mId)
        PackZones(mSendMessage);
    else if (Parameter == INPUT_PAIRS.mId)
        PackInputPairs(mSendMessage);
    return Parameter == ZONES.mId || Parameter == INPUT_PAIRS.mId;
}

/// Pages link to rebuilt objects and edit them as soon as they hear of a change, so the unit's own links come first.
void cMixerConfigurationNonVolatile::InformOfChange(UWORD Parameter)
{
    // Until the callback erases it, InformParameter and UpdateNewObject stay silent about this
    // parameter.
    mUntold.insert(Parameter);
    gSystemBuilder->AfterWaitingLinks(GetName(), [this, Parameter] {
        mUntold.erase(Parameter);
        InformParameter(Parameter);
    });
}

void cMixerConfigurationNonVolatile::InformParameter(UWORD Parameter)
{
    if (mUntold.contains(Parameter))
        return;
    Pack(Parameter);
    InformEverybodyOf(Parameter);
}

void cMixerConfigurationNonVolatile::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                                     UWORD SourceMethod)
{
    // No answer yet: the new subscriber gets the value when everybody is informed.
    if (mUntold.contains(SourceMethod))
        return;
    if (Pack(SourceMethod))
        SendTo(ConnectionId, Handle, DestinationMethod);
    else
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
