#pragma once

#include "model/protocol/SideChain.h"
#include "unit/dsp/FPGAAudioProc.h"
#include "unit/mixer/ChannelMapper.h"
#include "unit/objects/UnitDriver.h"
#include "unit/objects/UnitSettings.h"

class cSideChainSelectDriver;

/// Where a dynamics processor is, for what its detector listens to.
struct sSideChainPlace {
    eAudioChannelType mType;
    UBYTE mChannel;
    /// An input's compressor, or a zone's; the first side chain is that of an input's gate.
    bool mSecond;
    /// Bits of the channel's flag word.
    UBYTE mStereoFlag;
    UBYTE mSelfKeyedFlag;
};

/// Lets the detector of a dynamics processor listen to its own channel or to another one.
class cSideChainSelect : public cUnitSettings {
public:
    static const sSettingsTable TABLE;

    cSideChainSelect(const std::string &Name, cSideChainSelectDriver &Driver, cChannelMapper &ChannelMapper,
                     const sSideChainPlace &Place, bool Stereo, cNonVolatileStorageManager &Storage, bool LoadDefaults);
    ~cSideChainSelect() override;

    /// Whether the channel is one of a stereo pair, whose members listen to the left one.
    void SetStereo(bool Stereo);
    /// Goes back to the own channel when the source exists no more.
    void RefreshSource();

protected:
    void Apply(int Setting) override;
    std::optional<SLONG> Accept(int Setting, SLONG Source) const override;
    SLONG DefaultOf(int Setting) const override;
    void GetStatus(cFieldWriter &Status) const override;

private:
    static constexpr SLONG SourceOf(eAudioChannelType Type, int Channel) { return Type << 8 | Channel; }
    bool IsSelfKeyed(SLONG Source) const;

    cSideChainSelectDriver &mDriver;
    cChannelMapper &mChannelMapper;
    const sSideChainPlace mPlace;
    bool mStereo;
};

class cSideChainSelectDriver : public cUnitDriver<cSideChainSelect> {
public:
    cSideChainSelectDriver(const std::string &Name, cChannelMapper &ChannelMapper, const sSideChainPlace &Place,
                           bool Stereo, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                           bool LoadDefaults = false);

    void SetSource(const sSideChainPlace &Place, bool Stereo, bool SelfKeyed);

private:
    cFPGAAudioProc &mProcessor;
};
