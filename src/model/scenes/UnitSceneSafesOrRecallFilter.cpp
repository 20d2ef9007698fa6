/*
 * Keeps one flag for each item that a scene recall may change, carries the flags through messages
 * and files, and extends them to zones or hardware that the scene did not know. Messages and files
 * share Write and Read, which take a short way for a filter with every flag set and otherwise go
 * through Fields, entry by entry. Much here treats the object as a plain row of bool bytes, so it
 * must hold nothing but bool arrays.
 */
#include "UnitSceneSafesOrRecallFilter.h"

#include "base/Trace.h"
#include "base/UnitModel.h"
#include "model/mixer/MixerConfiguration.h"
#include "model/protocol/FrontPanel.h"
#include "model/protocol/WallControllers.h"
#include "zunet/objects/ZuNetMessage.h"

#include <QIODevice>

namespace {

constexpr UBYTE SENTINEL = 186;

// Searches bytes, which works because a bool is stored as 0 or 1. Nothing is found in an empty
// span.
bool Contains(std::span<const bool> Entries, bool Flag)
{
    return std::memchr(Entries.data(), Flag, Entries.size());
}

// Nearly all filters are as new, and a backup has five hundred. Their bytes are the same in any order, which saves
// taking them one by one.

void Write(const cUnitSceneSafesOrRecallFilter &Filter, std::span<UBYTE> Bytes)
{
    // Too short a span must not get the memset, which always writes the full size.
    if (Filter.IsAsNew() && Bytes.size() >= sizeof Filter)
        std::memset(Bytes.data(), true, sizeof Filter);
    else
        WriteFields(Filter, Bytes.data(), Bytes.size());
}

bool Read(cUnitSceneSafesOrRecallFilter &Filter, std::span<const UBYTE> Bytes, UBYTE Version)
{
    static const cUnitSceneSafesOrRecallFilter NEW;
    // An older version has fewer entries, so only the current one can be compared as a block.
    // Bytes may be longer than the filter: from a file it has the sentinel at its end.
    if (Bytes.size() < sizeof NEW || Version != NEW.VERSION || std::memcmp(Bytes.data(), &NEW, sizeof NEW) != 0)
        return ReadFields(Filter, Bytes.data(), Bytes.size(), 0, Version);
    Filter = NEW;
    return true;
}

/// Flag(i) is the same item of each of several. Those from First on get it when all others have it.
void FollowOthers(int First, int End, auto Flag)
{
    // With First at 0 there are no others, and the new items are set. With First 2, End 4 and the
    // flags 1, 0 at the front, items 2 and 3 are cleared. If First is not below End, nothing
    // changes.
    bool OfAll = true;
    for (int i = 0; i < First; ++i)
        OfAll &= Flag(i);
    for (int i = First; i < End; ++i)
        Flag(i) = OfAll;
}

std::span<UBYTE> DataFrom(const cZuNetMessage &Message, int Offset)
{
    // An offset behind the end gives an empty span, where subspan alone would be undefined: length
    // 100 and offset 120 become subspan(100).
    return std::span(Message.mData.get(), Message.mLength).subspan(std::size_t(std::min<int>(Offset, Message.mLength)));
}

} // namespace

// Zone must be from 0 to 63. For zone 5 this touches all of mix 5, its noise compensation, entries
// 17, 81 and 145 of each input, and entries 19, 83 and 147 of each mix.
void cUnitSceneSafesOrRecallFilter::SetZone(int Zone, bool Flag)
{
    std::ranges::fill(mMixes[Zone].mEntries, Flag);
    mANC[Zone] = Flag;
    const auto SetSends = [&](auto &Senders) {
        for (auto &Sender : Senders) {
            for (const int First : {Sender.eZoneCrosspoints, Sender.eZoneOns, Sender.eZoneMutes})
                Sender[First + Zone] = Flag;
        }
    };
    SetSends(mInputs);
    SetSends(mMixes);
}

void cUnitSceneSafesOrRecallFilter::AddZones(int First, int End)
{
    const auto Follow = [&](auto Flag) { FollowOthers(First, End, Flag); };
    // Whole mixes come first, because the sends below also run over the new mixes. With First 2
    // and End 4, mix 3 takes its crosspoints into zones 0 and 1 from mixes 0 and 1 here, and only
    // then can its crosspoint into zone 3 follow those two.
    for (int Entry = 0; Entry < int(std::size(mMixes[0].mEntries)); ++Entry)
        Follow([&](int Zone) -> bool & { return mMixes[Zone][Entry]; });
    Follow([&](int Zone) -> bool & { return mANC[Zone]; });
    const auto FollowInSends = [&](auto &Senders) {
        for (auto &Sender : Senders) {
            for (const int Sends : {Sender.eZoneCrosspoints, Sender.eZoneOns, Sender.eZoneMutes})
                Follow([&](int Zone) -> bool & { return Sender[Sends + Zone]; });
        }
    };
    FollowInSends(mInputs);
    FollowInSends(mMixes);
}

void cUnitSceneSafesOrRecallFilter::AddWhatIsMissingOn(nZemUnitType::eZemUnitType Model)
{
    using namespace nZemUnitType;
    constexpr int INPUTS = std::extent_v<decltype(mInputs)>, PREAMPS = std::extent_v<decltype(mUnitMicPres)>,
                  TETHER = std::extent_v<decltype(mTetherMicPres)>;
    const sUnitModel Had = UnitModelOf(Model);
    // Goes entry by entry, so a new input can have its level recalled and its mute safe, if all
    // inputs of the old model agree on that.
    for (int Entry = 0; Entry < int(std::size(mInputs[0].mEntries)); ++Entry)
        FollowOthers(Had.mChannels, INPUTS, [&](int Input) -> bool & { return mInputs[Input][Entry]; });
    // Both kinds of preamp count as one run of 140: index 11 is the unit's last, 12 the first of
    // the tether. For ZEM_64_VARROW the run ends at 12, and the tether's flags stay as they are.
    FollowOthers(Had.mMicPres, Model == ZEM_64_VARROW ? PREAMPS : PREAMPS + TETHER,
                 [&](int i) -> bool & { return i < PREAMPS ? mUnitMicPres[i][0] : mTetherMicPres[i - PREAMPS][0]; });

    using tRemotes = sIPControllersSceneSafeRecallFilter;
    for (const auto &[Remote, First] : {std::pair(nWallControllers::REMO_6, tRemotes::eRemo6),
                                        {nWallControllers::REMO_8, tRemotes::eRemo8},
                                        {nWallControllers::REMO_1, tRemotes::eRemo1}}) {
        // Each kind of controller follows its own kind only. If the model had no slot for it, its
        // flags are set.
        FollowOthers(Remote.SlotsOf(Model), Remote.mTargets.mCount,
                     [&, First = First](int Slot) -> bool & { return mIPControllers[First + Slot]; });
    }

    // A front panel or an echo canceller, where there was none, follows what each unit has once.
    using tOther = sOtherSceneSafeRecallFilter;
    // Entries 0 to 3, the end being one behind ePriorityInputs. One clear flag among them makes
    // this false.
    const bool OfOthers = std::all_of(&mOther[tOther::eIOPort], &mOther[tOther::ePriorityInputs] + 1, std::identity());
    const int Keys = nFrontPanel::NumberOfKeys(Model);
    for (const int First : {tOther::eFrontPanelSwitches, tOther::eFrontPanelLEDs}) {
        // If the model had 4 keys, switch entries 20 to 23 decide entry 24 and those behind it.
        // Without keys, all_of would see an empty range and return true, hence the separate case.
        for (int Key = Keys; Key < nFrontPanel::KEYS.mKeys; ++Key)
            mOther[First + Key] =
                Keys == 0 ? OfOthers : std::all_of(&mOther[First], &mOther[First + Keys], std::identity());
    }
    if (Keys == 0)
        mOther[tOther::eFrontPanelBrightness] = OfOthers;
    // What follows concerns the echo canceller only: its 64 channels, and entries 206 to 301 of
    // each mix, which are set if both level and mute of that mix are.
    if (Model != ZEM_16_MOBBET)
        return;
    std::ranges::fill(mExpanderControl.mEntries, OfOthers);
    // What the echo canceller sends into a zone is mixing: a scope without processing recalls that, too.
    for (sMixSceneSafeRecallFilter &Mix : mMixes)
        std::fill(&Mix[Mix.eEchoCancellerSends], std::end(Mix.mEntries), Mix[Mix.eLevel] && Mix[Mix.eMute]);
}

bool cUnitSceneSafesOrRecallFilter::operator==(const cUnitSceneSafesOrRecallFilter &Other) const
{
    // Bool arrays leave no padding between them, so equal flags mean equal bytes.
    return std::memcmp(this, &Other, sizeof Other) == 0;
}

bool cUnitSceneSafesOrRecallFilter::IsAsNew() const
{
    return !Contains(Entries(), false);
}

void cUnitSceneSafesOrRecallFilter::AddSceneSafesOrRecallFilterToZuNetMessage(cZuNetMessage &Message, int &Offset) const
{
    Write(*this, DataFrom(Message, Offset));
    Offset += NUMBER_OF_ENTRIES;
}

bool cUnitSceneSafesOrRecallFilter::GetSceneSafesOrRecallFilterFromZuNetMessage(const cZuNetMessage &Message,
                                                                                int &Offset)
{
    // A message has no version byte and is read as the current version. Offset moves only on
    // success.
    if (!Read(*this, DataFrom(Message, Offset), VERSION)) {
        ERR_TRACE("Truncated SceneSafesOrRecallFilter in a message, Length: %d, Offset: %d", Message.mLength, Offset);
        return false;
    }
    Offset += NUMBER_OF_ENTRIES;
    return true;
}

bool cUnitSceneSafesOrRecallFilter::Has(bool Flag, const cMixerConfigurationBase &Configuration) const
{
    // The unit's size does not matter: it keeps the flags of all inputs.
    for (int i = 0; i < int(std::size(mInputs)); ++i) {
        // The right channel of a pair is left out, so its flags can't make a filter look partly
        // set.
        if (Configuration.IsInputStereoRight(i))
            continue;
        // The stereo image, entry 1, counts only for the left channel of a pair. Entry 0 and
        // entries 2 to 203 count for mono inputs, too.
        const std::span<const bool> Input = mInputs[i].mEntries;
        constexpr std::size_t IMAGE = sInputSceneSafeRecallFilter::eStereoImage;
        if (Contains(Input.first(IMAGE), Flag) || Contains(Input.subspan(IMAGE + 1), Flag) ||
            (Configuration.IsInputStereoLeft(i) && Input[IMAGE] == Flag))
            return true;
    }
    const int Zones = std::min(int(Configuration.GetNumberOfZones()), int(std::size(mMixes)));
    for (int i = 0; i < Zones; ++i) {
        if (!Configuration.IsZoneStereoRight(i) && Contains(mMixes[i].mEntries, Flag))
            return true;
    }
    // Inputs and mixes take 32384 bytes. The 755 flags behind them count whatever the
    // configuration is.
    return Contains(Entries().subspan(sizeof(mInputs) + sizeof(mMixes)), Flag);
}

bool operator<<(QIODevice &Device, const cUnitSceneSafesOrRecallFilter &Filter)
{
    // 33141 bytes: the version at 0, the flags from 1 to 33139, and the sentinel, already in place
    // from the fill, at 33140.
    QByteArray Bytes(cUnitSceneSafesOrRecallFilter::NUMBER_OF_ENTRIES + 2, char(SENTINEL));
    Bytes[0] = char(cUnitSceneSafesOrRecallFilter::VERSION);
    Write(Filter, {reinterpret_cast<UBYTE *>(Bytes.data()) + 1, sizeof Filter});
    return Device.write(Bytes) == Bytes.size();
}

bool operator>>(QIODevice &Device, cUnitSceneSafesOrRecallFilter &Filter)
{
    UBYTE Version = 0;
    Device.getChar(reinterpret_cast<char *>(&Version));
    if (Version < 1 || Version > cUnitSceneSafesOrRecallFilter::VERSION) {
        ERR_TRACE("Unknown scene safes version: %d", Version);
        return false;
    }
    // The version byte is already taken, so 1 is added for the sentinel alone. Version 2 lacks the
    // 17 front panel flags and has 33122; version 1 also lacks those of the echo canceller and has
    // 26914.
    const int Size = int(Version == Filter.VERSION ? sizeof Filter : FieldsSize(Filter, Version)) + 1;
    const QByteArray Bytes = Device.read(Size);
    if (Bytes.size() < Size) {
        ERR_TRACE("Truncated SceneSafesOrRecallFilter (Expected %d, got %d)", Size, Bytes.size());
        return false;
    }
    // What an older version lacks is set, except the brightness, which it leaves alone.
    constexpr int BRIGHTNESS = sOtherSceneSafeRecallFilter::eFrontPanelBrightness;
    const bool Brightness = Filter.mOther[BRIGHTNESS];
    // Must come after the length check, or a truncated file would wipe the filter.
    Filter.Reset();
    Filter.mOther[BRIGHTNESS] = Brightness;
    Read(Filter, {reinterpret_cast<const UBYTE *>(Bytes.data()), std::size_t(Size)}, Version);
    if (const auto Sentinel = UBYTE(Bytes.back()); Sentinel != SENTINEL)
        ERR_TRACE("Unexpected safes sentinel = %d", Sentinel);
    return true;
}
