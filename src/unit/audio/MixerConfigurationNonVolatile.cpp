/*
 * Holds the mixer configuration in stored memory and changes it on request from the network. A
 * message only alters the wanted copy and sets a flag; ActionTick later compares that copy with
 * what holds. Stereo flags it puts into force itself, while another zone count or other way counts
 * are first announced to the follower and wait until CommitNewConfiguration copies them. The
 * follower hears of a change before the network does.
 */
#include "MixerConfigurationNonVolatile.h"

#include "objects/SystemBuilder.h"

#include "Trace.h"

namespace {

/// Zone count, a way count for each mix, a stereo flag for each pair of mixes, and a flag that puts it into force at
/// once, without keeping the settings.
constexpr UWORD ZONES = 0x1000;
/// A stereo flag for each pair of inputs.
constexpr UWORD INPUT_PAIRS = 0x1001;

/// Everything but the input pairs.
void CopyZones(const cMixerConfigurationBase &From, cMixerConfigurationBase &To)
{
    To.SetNumberOfZones(From.GetNumberOfZones());
    for (int Mix = 0; Mix < From.GetNumberOfMixes(); ++Mix)
        To.SetXOverWays(UBYTE(Mix), From.GetXOverWays(Mix));
    for (int Pair = 0; Pair < From.GetNumberOfMixes() / 2; ++Pair)
        To.SetZonePairStereo(UBYTE(Pair), From.IsZonePairStereo(Pair));
}

} // namespace

cMixerConfigurationNonVolatile::cMixerConfigurationNonVolatile(cNonVolatileStorageManager &Storage,
                                                               UBYTE NumberOfInputs, UBYTE NumberOfMixes,
                                                               cMixerConfigurationFollower &Follower)
    : cNetObject("Mixer Configuration", 2, true), cMixerConfigurationBase(NumberOfInputs, NumberOfMixes),
      mFollower(Follower), mBlock(Storage, 0x7103, 0x8EFC), mWanted(NumberOfInputs, NumberOfMixes)
{
    // The order and sizes of these takes are the layout of the block, so a change to them would
    // make values kept earlier read as something else.
    UBYTE *const Zones = mBlock.Take<UBYTE>();
    bool *const InputStereoPairs = mBlock.Take<bool>(NumberOfInputs / 2u);
    bool *const ZoneStereoPairs = mBlock.Take<bool>(NumberOfMixes / 2u);
    UBYTE *const XOverWays = mBlock.Take<UBYTE>(NumberOfMixes);
    SetMemory(Zones, InputStereoPairs, ZoneStereoPairs, XOverWays);
    // A block without earlier values starts with as many zones as there are mixes; values that are
    // found stay as they are.
    if (!mBlock.HoldsValues()) {
        SetNumberOfZones(NumberOfMixes);
        mBlock.Keep();
    }
    // Both kinds of message alter only their own part of mWanted, and the tick compares all of it.
    // Without this copy the first message would bring wrong values for the other part with it.
    mWanted = *this;
}

cMixerConfigurationNonVolatile::~cMixerConfigurationNonVolatile()
{
    Unregister();
}

void cMixerConfigurationNonVolatile::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == ZONES)
        WantZones(Message);
    else if (Message.mMethod == INPUT_PAIRS)
        WantInputPairs(Message);
    else
        cNetObject::EntrypointMessage(Message);
}

void cMixerConfigurationNonVolatile::WantZones(const cZuNetMessage &Message)
{
    cFieldReader Reader(Message.mData.get(), Message.mLength);
    // Read into a copy, so that a short or invalid message leaves no half of itself in mWanted. It
    // starts from mWanted and not from what holds, which keeps input pairs that still wait for
    // their tick.
    cMixerConfiguration Wanted(mWanted);
    UBYTE Byte = 0;
    bool Flag = false;
    Reader.Field(Byte);
    Wanted.SetNumberOfZones(Byte);
    for (int Mix = 0; Mix < GetNumberOfMixes(); ++Mix) {
        Reader.Field(Byte);
        Wanted.SetXOverWays(UBYTE(Mix), Byte);
    }
    for (int Pair = 0; Pair < GetNumberOfMixes() / 2; ++Pair) {
        Reader.Field(Flag);
        Wanted.SetZonePairStereo(UBYTE(Pair), Flag);
        // The ways of a pair are those of its left zone.
        if (Flag)
            Wanted.SetXOverWays(UBYTE(2 * Pair + 1), Wanted.GetXOverWays(2 * Pair));
    }
    Reader.Field(Flag);
    if (!Reader.Complete()) {
        ERR_TRACE("Message too short: %s, Method: 0x%X, Length: %d", GetName(), Message.mMethod, Message.mLength);
        return;
    }
    const bool Valid = Wanted.IsConfigValid();
    if (!Valid)
        ERR_TRACE("Invalid mixer configuration");
    // Zones of an earlier request that still waits are dropped here too, and the next tick finds
    // no difference in them.
    if (!Valid || Wanted == *this) {
        // The sender sees what holds.
        CopyZones(*this, mWanted);
        InformParameter(ZONES);
        return;
    }
    mWanted = Wanted;
    mRequested = true;
    mAtOnce = Flag;
}

void cMixerConfigurationNonVolatile::WantInputPairs(const cZuNetMessage &Message)
{
    // One byte for each pair: 48 inputs need 24 bytes. What follows them is ignored.
    if (Message.mLength < GetNumberOfInputs() / 2) {
        ERR_TRACE("Message too short: %s, Method: 0x%X, Length: %d", GetName(), Message.mMethod, Message.mLength);
        return;
    }
    for (int Pair = 0; Pair < GetNumberOfInputs() / 2; ++Pair)
        mWanted.SetInputPairStereo(UBYTE(Pair), UBYTEToBool(Message.GetDataBufferUBYTE(Pair)));
    mRequested = true;
}

// Tells a change that has to wait for CommitNewConfiguration from one that ActionTick makes
// itself. Zone stereo flags are not compared, because alone they are of the second kind.
bool cMixerConfigurationNonVolatile::WantsOtherZones() const
{
    if (mWanted.GetNumberOfZones() != GetNumberOfZones())
        return true;
    for (int Mix = 0; Mix < GetNumberOfMixes(); ++Mix) {
        if (mWanted.GetXOverWays(Mix) != GetXOverWays(Mix))
            return true;
    }
    return false;
}

// While a zone change is under way or the system builder is busy nothing happens, but mRequested
// stays set, so a later tick takes the request up.
void cMixerConfigurationNonVolatile::ActionTick()
{
    // A link that waits could name an object that a change deletes.
    if (!mRequested || mStoring || (gSystemBuilder && gSystemBuilder->IsBusy()))
        return;

    bool InputsChanged = false;
    for (int Pair = 0; Pair < GetNumberOfInputs() / 2; ++Pair) {
        if (mWanted.IsInputPairStereo(Pair) == IsInputPairStereo(Pair))
            continue;
        // Set before the follower is told, so that it finds the new state when it asks for it.
        SetInputPairStereo(UBYTE(Pair), mWanted.IsInputPairStereo(Pair));
        mFollower.InputStereoChanged(UBYTE(Pair));
        InputsChanged = true;
    }
    // Where count or ways change as well, the zone stereo flags are left alone here, and
    // CommitNewConfiguration brings them together with the rest.
    const bool OtherZones = WantsOtherZones();
    bool ZonesChanged = false;
    for (int Pair = 0; !OtherZones && Pair < GetNumberOfMixes() / 2; ++Pair) {
        if (mWanted.IsZonePairStereo(Pair) == IsZonePairStereo(Pair))
            continue;
        SetZonePairStereo(UBYTE(Pair), mWanted.IsZonePairStereo(Pair));
        mFollower.ZoneStereoChanged(UBYTE(Pair));
        ZonesChanged = true;
    }
    if (InputsChanged || ZonesChanged)
        mFollower.StereosChanged();
    // Last, because pages link to the rebuilt objects at once.
    if (InputsChanged)
        InformParameter(INPUT_PAIRS);
    if (ZonesChanged)
        InformParameter(ZONES);

    // With a zone change mRequested stays set. The first tick after the commit then finds the
    // zones equal, and also takes up input pairs that came in meanwhile.
    if (!OtherZones) {
        mRequested = false;
        return;
    }
    // Set before the calls below, because CommitNewConfiguration does nothing without it, even
    // when it is called from within them.
    mStoring = true;
    if (mAtOnce)
        mFollower.CurrentSettingsStored(true);
    else
        mFollower.MixerConfigAboutToChange();
}

// The second half of a zone change that ActionTick has begun. It copies mWanted as it stands now,
// so a valid request that came in between is included.
void cMixerConfigurationNonVolatile::CommitNewConfiguration(bool AtOnce)
{
    if (!mStoring)
        return;
    CopyZones(mWanted, *this);
    mStoring = false;
    mAtOnce = false;
    mFollower.MixerConfigChanged(AtOnce);
    InformParameter(ZONES);
}

// Packs what holds, not what is wanted. On false the message is left untouched.
bool cMixerConfigurationNonVolatile::Pack(UWORD Parameter)
{
    if (Parameter == ZONES) {
        // The layout that WantZones reads: with 24 mixes 1 count, 24 ways, 12 flags and the
        // at-once flag, 38 bytes.
        mSendMessage.SetLength(UWORD(GetNumberOfMixes() + GetNumberOfMixes() / 2 + 2));
        cFieldWriter Writer(mSendMessage.mData.get(), mSendMessage.mLength);
        Writer.Field(GetNumberOfZones());
        for (int Mix = 0; Mix < GetNumberOfMixes(); ++Mix)
            Writer.Field(GetXOverWays(Mix));
        for (int Pair = 0; Pair < GetNumberOfMixes() / 2; ++Pair)
            Writer.Field(IsZonePairStereo(Pair));
        // The at-once flag has a meaning only in a request; here it fills its place.
        Writer.Field(false);
        return true;
    }
    if (Parameter == INPUT_PAIRS) {
        mSendMessage.SetLength(UWORD(GetNumberOfInputs() / 2));
        cFieldWriter Writer(mSendMessage.mData.get(), mSendMessage.mLength);
        for (int Pair = 0; Pair < GetNumberOfInputs() / 2; ++Pair)
            Writer.Field(IsInputPairStereo(Pair));
        return true;
    }
    return false;
}

void cMixerConfigurationNonVolatile::InformParameter(UWORD Parameter)
{
    // The result is not looked at, so pass only ZONES or INPUT_PAIRS.
    Pack(Parameter);
    InformEverybodyOf(Parameter);
}

void cMixerConfigurationNonVolatile::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                                     UWORD SourceMethod)
{
    // A newly linked object gets the present values straight away, without waiting for a change.
    if (Pack(SourceMethod))
        SendTo(ConnectionId, Handle, DestinationMethod);
    else
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
