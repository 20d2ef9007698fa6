#pragma once

#include "UnitSettings.h"

/// Stands between the pages and one block of a channel or of a stereo pair: it mirrors the left block in both
/// directions and lets the right one follow, so that pages link to the same object for both.
class cLinkedIntermediate : public cNetObject {
public:
    /// Right is empty for a mono channel. The table is that of the blocks. A right block takes the
    /// values of the left one at once. OnlyLeft are parameters beside the table that a right block keeps for itself.
    /// ExtraParameters: those behind them, which a derived class handles itself.
    cLinkedIntermediate(const std::string &Name, const std::string &Left, const std::string &Right,
                        const sSettingsTable &Table, std::span<const sUnitSetting> OnlyLeft = {},
                        UWORD ExtraParameters = 0);
    ~cLinkedIntermediate() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    /// A parameter and its data as they came last.
    struct sMirrored {
        UWORD mParameter;
        std::vector<UBYTE> mData;
    };

    void Mirror(const sUnitSetting &Setting, const std::string &Left);
    sMirrored *Find(UWORD Parameter);

    std::vector<sMirrored> mMirrored;
};
