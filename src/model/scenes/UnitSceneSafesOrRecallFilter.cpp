#include "UnitSceneSafesOrRecallFilter.h"

#include "base/Trace.h"
#include "model/mixer/MixerConfiguration.h"
#include "zunet/objects/ZuNetMessage.h"

#include <QIODevice>

namespace {

constexpr UBYTE SENTINEL = 186;

bool Contains(std::span<const bool> Entries, bool Flag)
{
    return std::ranges::find(Entries, Flag) != Entries.end();
}

} // namespace

void cUnitSceneSafesOrRecallFilter::AddSceneSafesOrRecallFilterToZuNetMessage(cZuNetMessage &Message, int &Offset) const
{
    Offset = int(WriteFields(*this, Message.mData.get(), Message.mLength, std::size_t(Offset)));
}

bool cUnitSceneSafesOrRecallFilter::GetSceneSafesOrRecallFilterFromZuNetMessage(const cZuNetMessage &Message,
                                                                                int &Offset)
{
    if (!UnpackRecord(Message, *this, Offset)) {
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
        if (Configuration.IsInputStereoRight(i))
            continue;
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
    return Contains(Entries().subspan(sizeof(mInputs) + sizeof(mMixes)), Flag);
}

bool operator<<(QIODevice &Device, const cUnitSceneSafesOrRecallFilter &Filter)
{
    QByteArray Bytes(cUnitSceneSafesOrRecallFilter::NUMBER_OF_ENTRIES + 2, char(SENTINEL));
    Bytes[0] = char(cUnitSceneSafesOrRecallFilter::VERSION);
    WriteFields(Filter, Bytes.data(), std::size_t(Bytes.size()), 1);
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
    const int Size = int(FieldsSize(Filter, Version)) + 1;
    const QByteArray Bytes = Device.read(Size);
    if (Bytes.size() < Size) {
        ERR_TRACE("Truncated SceneSafesOrRecallFilter (Expected %d, got %d)", Size, Bytes.size());
        return false;
    }
    // What an older version lacks is set, except the brightness, which it leaves alone.
    constexpr int BRIGHTNESS = sOtherSceneSafeRecallFilter::eFrontPanelBrightness;
    const bool Brightness = Filter.mOther[BRIGHTNESS];
    Filter.Reset();
    Filter.mOther[BRIGHTNESS] = Brightness;
    ReadFields(Filter, Bytes.data(), std::size_t(Size), 0, Version);
    if (const auto Sentinel = UBYTE(Bytes.back()); Sentinel != SENTINEL)
        ERR_TRACE("Unexpected safes sentinel = %d", Sentinel);
    return true;
}
