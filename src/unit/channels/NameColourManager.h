#pragma once

#include "model/protocol/Names.h"
#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitObject.h"

/// Names and colours of one kind of channel.
class cNameColourManager : public cUnitObject {
public:
    /// Whether recalls change a channel's name and colour.
    using fIsRecalled = std::function<bool(UBYTE Channel)>;

    /// A new channel is called by the prefix and its number, counted from 1.
    cNameColourManager(const sNamesAndColours &Parameters, const std::string &Prefix,
                       cNonVolatileStorageManager &Storage, fIsRecalled IsRecalled);
    ~cNameColourManager() override;

    std::string GetChannelName(UBYTE Channel) const;
    UBYTE GetChannelColour(UBYTE Channel) const { return mColours[Channel]; }
    /// Both inform when something changes.
    void SetChannelName(UBYTE Channel, const std::string &Name);
    void SetChannelColour(UBYTE Channel, UBYTE Colour);
    /// While changes are not tracked, the update of a scene takes the present name and colour of these channels.
    void SetSceneUpdateFilter(UBYTE Channel, bool Updated);
    void ResetUpdateFilters();
    /// The names and colours of a new unit. Nobody is told.
    void Reset() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    static constexpr std::size_t NAME_LENGTH = sNamesAndColours::NAME_LENGTH;
    static constexpr std::size_t NAME_SIZE = NAME_LENGTH + 1;
    using tName = char[NAME_SIZE];

    struct sChannel {
        bool mUpdated = false;
        bool mNameChanged = false;
        bool mColourChanged = false;
    };

    bool StoreName(UBYTE Channel, const std::string &Name);
    bool StoreColour(UBYTE Channel, UBYTE Colour);
    void InformName(UBYTE Channel);
    void InformColour(UBYTE Channel);
    bool ReadStatus(const cZuNetMessage &Status, std::vector<std::string> &Names, std::vector<UBYTE> &Colours) const;
    void UpdateCurrentStore(const cZuNetMessage &Message);

    const sNamesAndColours mParameters;
    const std::string mPrefix;
    const fIsRecalled mIsRecalled;
    const UBYTE mNumberOfChannels;
    cStoredBlock mBlock;
    tName *const mNames;
    UBYTE *const mColours;
    std::vector<sChannel> mChannels;
    /// Whether changes are counted for scene updates.
    bool mTracking = false;
};
