/*
 * Turns a width and a mode into two gains per input, one for its own source and one for its
 * partner's, and keeps both inputs of a pair alike. Apply hands the settings to the driver, which
 * computes the gains in GainsOf and writes them to the processor's coefficient memory. The
 * intermediate is linked to both inputs. What pages or the left input tell it replaces its value
 * and goes on to the others; what the right input tells it is only compared.
 */
#include "StereoImage.h"

#include "unit/dsp/CoeffLookup.h"
#include "zunet/objects/SystemBuilder.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using namespace nStereoImage;

namespace {

// An entry's place is its number in eSetting. The rows of PARTIES and mValues are indexed by the
// same number, so all must keep one order.
constexpr auto SETTINGS = SettingsOf({
    {cStereoImage::eWidth, Setting(CHANNEL_WIDTH)},
    {cStereoImage::eMode, Setting(CHANNEL_MODE)},
});
constexpr sSettingsTable TABLE = {
    .mSettings = SETTINGS, .mSentinelBegin = 0x2B55, .mSentinelEnd = 0x9771, .mVersionTrace = "Invalid version %d"};

/// The intermediate's parameters for each setting, by whom it talks to.
enum eParty { ePages, eLeft, eRight, NUMBER_OF_PARTIES };
constexpr UWORD PARTIES[][NUMBER_OF_PARTIES] = {
    {WIDTH.mId, WIDTH_OF_SIDE[0].mId, WIDTH_OF_SIDE[1].mId},
    {MODE.mId, MODE_OF_SIDE[0].mId, MODE_OF_SIDE[1].mId},
};

/// The gains of an input's own source and of its partner's.
struct sGains {
    ULONG mOwn;
    ULONG mPartner;
};

ULONG Coefficient(GAIN Gain)
{
    return COEFF_LOOKUP.GetCoeffS3d24(Gain);
}

// A factor of 0 has no logarithm and becomes GAIN_OFF. Others become decibels in steps of 1/256:
// 0.5 is -6.02 dB, a GAIN of about -1541.
ULONG CoefficientOfFactor(double Factor)
{
    return Coefficient(Factor > 0 ? GAIN(256 * 20 * std::log10(Factor)) : GAIN_OFF);
}

/// From -72 dB at the first step to 0 dB at full width.
GAIN SideGain(int Width)
{
    constexpr double FAINTEST = GainOf(-72);
    return Width == 0 ? GAIN_OFF : GAIN(FAINTEST * (WIDTH.mMax - Width) / (WIDTH.mMax - 1));
}

sGains GainsOf(bool Left, int Width, eStereoImageMode Mode)
{
    // Direct and Cross are factors that add up to 1. At width 0 both are 0.5, which is mono; at
    // half width they are 0.854 and 0.146; at full width 1 and 0.
    const double Spread = std::sin(std::numbers::pi / 2 * Width / WIDTH.mMax);
    const ULONG Direct = CoefficientOfFactor((1 + Spread) / 2);
    const ULONG Cross = CoefficientOfFactor((1 - Spread) / 2);
    const ULONG Side = Coefficient(SideGain(Width));
    const ULONG Full = Coefficient(0);
    switch (Mode) {
    case LEFT_RIGHT:
        return {Direct, Cross};
    case RIGHT_LEFT:
        return {Cross, Direct};
    case LEFT_INVERTED_RIGHT:
        // Negating the unsigned coefficient gives the two's complement of the factor. The left
        // source is inverted in both inputs, being the left's own and the right's partner.
        return Left ? sGains{-Direct, Cross} : sGains{Direct, -Cross};
    case RIGHT_INVERTED_LEFT:
        return Left ? sGains{Cross, -Direct} : sGains{-Cross, Direct};
    case MONO:
        return {CoefficientOfFactor(0.5), CoefficientOfFactor(0.5)};
    case LEFT_LEFT:
        return Left ? sGains{Full, 0} : sGains{0, Full};
    case RIGHT_RIGHT:
        return Left ? sGains{0, Full} : sGains{Full, 0};
    case MID_SIDE:
        // The left input carries mid and the right one side, so the left gets mid plus side and
        // the right mid minus side. Width scales only the side part.
        return Left ? sGains{Full, Side} : sGains{-Side, Full};
    }
    ERR_TRACE("Invalid stereo image mode %d", Mode);
    return {0, 0};
}

} // namespace

cStereoImage::cStereoImage(const std::string &Name, bool Stereo, cStereoImageDriver &Driver,
                           cNonVolatileStorageManager &Storage)
    : cUnitSettings(Name, TABLE, Storage), mDriver(Driver), mStereo(Stereo)
{
    Start();
}

cStereoImage::~cStereoImage()
{
    Unregister();
}

void cStereoImage::SetStereo(bool Stereo)
{
    // mStereo changes before the defaults are loaded, since Apply chooses by it. An unchanged
    // value leaves the settings alone.
    if (std::exchange(mStereo, Stereo) != Stereo)
        LoadDefaultsAndInform();
}

void cStereoImage::Apply(int)
{
    // Both gains are worked out from width and mode together, so it does not matter which setting
    // changed. Full width with LEFT_RIGHT gives the own source factor 1 and shuts the partner's
    // off.
    if (mStereo)
        mDriver.SetStereoImage(UWORD(Value(eWidth)), eStereoImageMode(Value(eMode)));
    else
        mDriver.SetStereoImage(WIDTH.mMax, LEFT_RIGHT);
}

cStereoImageDriver::cStereoImageDriver(UBYTE Input, bool Stereo, cNonVolatileStorageManager &Storage,
                                       cFPGAAudioProc &Processor)
    : mProcessor(Processor), mInput(Input)
{
    CreateAudioObject<cStereoImage>(OF_INPUT.Name(Input), Stereo, *this, Storage);
}

void cStereoImageDriver::SetStereoImage(UWORD Width, eStereoImageMode Mode)
{
    if (Width > WIDTH.mMax)
        ERR_TRACE("Width is %d, max allowed is %d", Width, WIDTH.mMax);
    // Even inputs are the left ones: 4 is left, 5 is right. Beyond full width the sine in GainsOf
    // would fall again, so the width is capped.
    const sGains Gains = GainsOf(mInput % 2 == 0, std::min(Width, WIDTH.mMax), Mode);
    mProcessor.WriteCoefficientMemory(cFPGAInputProc::GetAddress(mInput, INPUT_STEREO_IMAGE_OWN), Gains.mOwn);
    mProcessor.WriteCoefficientMemory(cFPGAInputProc::GetAddress(mInput, INPUT_STEREO_IMAGE_PARTNER), Gains.mPartner);
}

cStereoImageIntermediate::cStereoImageIntermediate(const std::string &Name, const std::string &Left,
                                                   const std::string &Right)
    : cNetObject(Name, OF_INPUT.mParameters)
{
    for (const eParty Side : {eLeft, eRight}) {
        for (std::size_t Setting = 0; Setting < std::size(SETTINGS); ++Setting) {
            gSystemBuilder->AddLinkCommandToList({.mSourceParam = SETTINGS[Setting].mParameter,
                                                  .mDestParam = PARTIES[Setting][Side],
                                                  .mSourcePath = Side == eLeft ? Left : Right,
                                                  .mDestinationPath = GetName(),
                                                  .mSync = true},
                                                 true);
        }
    }
}

cStereoImageIntermediate::~cStereoImageIntermediate()
{
    Unregister();
}

void cStereoImageIntermediate::EntrypointMessage(cZuNetMessage &Message)
{
    for (std::size_t Setting = 0; Setting < std::size(SETTINGS); ++Setting) {
        const auto &Parameters = PARTIES[Setting];
        if (std::ranges::count(Parameters, Message.mMethod) == 0)
            continue;
        const std::optional<SLONG> Value = UnpackParameter(*this, Message, SETTINGS[Setting].mForm);
        if (!Value)
            return;
        // The right input's value is not stored. With 60 held, a report of 40 from the right is
        // answered with 60 on its own parameter; a report of 60 gets no such answer, which ends
        // the exchange.
        const bool FromRight = Message.mMethod == Parameters[eRight];
        if (!FromRight)
            mValues[Setting] = *Value;
        PackParameter(mSendMessage, SETTINGS[Setting].mForm, mValues[Setting]);
        for (const UWORD Parameter : Parameters) {
            if (FromRight ? Parameter == Message.mMethod && *Value != mValues[Setting] : Parameter != Message.mMethod)
                InformEverybodyOf(Parameter);
        }
        InformOtherObjects(Message);
        return;
    }
    cNetObject::EntrypointMessage(Message);
}

void cStereoImageIntermediate::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                               UWORD SourceMethod)
{
    if (SourceMethod == WIDTH.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, UWORD(mValues[cStereoImage::eWidth]));
    else if (SourceMethod == MODE.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, UBYTE(mValues[cStereoImage::eMode]));
    else
        ERR_TRACE("No one should sync to this parameter");
}
