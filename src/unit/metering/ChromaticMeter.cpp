#include "ChromaticMeter.h"

#include <algorithm>

using namespace nChromaticMeter;

namespace {

constexpr UBYTE VERSION_1 = 1;

constexpr GAIN NEAR_CLIPPING = GainOf(-3);
constexpr GAIN DARK = GainOf(-68);
/// The intensity changes in steps of this.
constexpr GAIN ONE_dB = GainOf(1);

} // namespace

const cChromaticMeter::sSettings cChromaticMeter::DEFAULTS = {{
    {GainOf(-6), {0xFF, 0x66, 0x00}},
    {GainOf(-15), {0xD2, 0x9F, 0x00}},
    {GainOf(-38), {0x00, 0xD2, 0x00}},
    {GainOf(-58), {0x00, 0x99, 0x63}},
    {GainOf(-68), {0x00, 0x99, 0x63}},
}};

cChromaticMeter::cChromaticMeter(cNonVolatileStorageManager &Storage)
    : cUnitObject(OBJECT.mName, OBJECT.mParameters), mBlock(Storage, 0x66B5, 0x66B7),
      mSettings(*mBlock.Take<sSettings>())
{
    if (!mBlock.HoldsValues()) {
        mSettings = DEFAULTS;
        mBlock.Keep();
    }
    SetRecallFlag(NEVER);
}

cChromaticMeter::~cChromaticMeter()
{
    Unregister();
}

void cChromaticMeter::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == LEVEL.mId) {
        if (GAIN Level = GAIN_OFF; Message.GetValues(Level))
            InformEverybody(PRESENT_COLOUR.mId, ColourOf(Level));
    } else if (const auto Threshold = THRESHOLD.IndexOf(Message.mMethod)) {
        if (const auto Level = UnpackParameter(*this, Message, FORM_GAIN)) {
            mSettings.mSteps[*Threshold].mThreshold = GAIN(*Level);
            InformOtherObjects(Message);
        }
    } else if (const auto Colour = COLOUR.IndexOf(Message.mMethod)) {
        if (Message.GetValues(mSettings.mSteps[*Colour].mColour))
            InformOtherObjects(Message);
    } else if (const auto Mode = INTENSITY_MODE.IndexOf(Message.mMethod)) {
        if (Message.GetValues(mSettings.mSteps[*Mode].mMode))
            InformOtherObjects(Message);
    } else {
        cUnitObject::EntrypointMessage(Message);
    }
}

bool cChromaticMeter::Pack(UWORD Parameter)
{
    if (const auto Threshold = THRESHOLD.IndexOf(Parameter))
        mSendMessage.SetValues(GainToUWORD(mSettings.mSteps[*Threshold].mThreshold));
    else if (const auto Colour = COLOUR.IndexOf(Parameter))
        mSendMessage.SetValues(mSettings.mSteps[*Colour].mColour);
    else if (const auto Mode = INTENSITY_MODE.IndexOf(Parameter))
        mSendMessage.SetValues(mSettings.mSteps[*Mode].mMode);
    else
        return false;
    return true;
}

void cChromaticMeter::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (Pack(SourceMethod))
        SendTo(ConnectionId, Handle, DestinationMethod);
    else if (SourceMethod != PRESENT_COLOUR.mId)
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cChromaticMeter::InformSettings()
{
    for (int Step = 0; Step < STEPS; ++Step) {
        for (const UWORD Parameter : {THRESHOLD[Step].mId, COLOUR[Step].mId, INTENSITY_MODE[Step].mId}) {
            Pack(Parameter);
            InformEverybodyOf(Parameter);
        }
    }
}

void cChromaticMeter::LoadDefaultsAndInform()
{
    mSettings = DEFAULTS;
    InformSettings();
}

void cChromaticMeter::GetStatus(cFieldWriter &Status) const
{
    Status.Field(VERSION_1, mSettings);
}

void cChromaticMeter::SetStatus(const cZuNetMessage &Status, bool)
{
    if (UnpackStatus(Status, VERSION_1, "Mismatch version numbers", mSettings))
        InformSettings();
}

const cChromaticMeter::sStep *cChromaticMeter::StepOf(int Level) const
{
    if (Level < mSettings.mSteps[STEPS - 1].mThreshold)
        return nullptr;
    return std::ranges::find_if(mSettings.mSteps, [Level](const sStep &Step) { return Step.mThreshold <= Level; });
}

cChromaticMeter::sColour cChromaticMeter::ColourOf(GAIN Level) const
{
    if (Level > NEAR_CLIPPING)
        return {0xFF, 0, 0};
    const sStep *Step = StepOf(Level);
    if (!Step)
        return {};
    const float Intensity = IntensityOf(Level / ONE_dB * ONE_dB);
    const auto Dim = [Intensity](UBYTE Full) { return UBYTE(Full * Intensity); };
    return {Dim(Step->mColour.mRed), Dim(Step->mColour.mGreen), Dim(Step->mColour.mBlue)};
}

float cChromaticMeter::IntensityOf(int Level) const
{
    const sStep *Step = StepOf(Level);
    if (!Step || Level <= DARK)
        return 0;
    switch (Step->mMode) {
    case FIXED:
        return 1;
    case ACROSS_COLOUR:
        return IntensityAcrossColour(*Step, Level);
    case ACROSS_RANGE:
        return float(Level - DARK) / -DARK;
    default:
        return 0;
    }
}

/// Rises over the neighbouring steps that share the step's colour.
float cChromaticMeter::IntensityAcrossColour(const sStep &Step, int Level) const
{
    constexpr double FAINTEST = 0.01, RISE = 0.89;

    int Upper = 0;
    std::optional<int> Lower;
    for (const sStep &Other : mSettings.mSteps) {
        if (Other.mColour == Step.mColour)
            continue;
        if (&Other < &Step)
            Upper = Other.mThreshold - 1;
        else if (!Lower)
            Lower = Other.mThreshold + 1;
    }
    const int Bottom = Lower.value_or(mSettings.mSteps[STEPS - 1].mThreshold);
    if (Upper == Bottom)
        return 0;
    return float(std::clamp(double(Level - Bottom) / (Upper - Bottom) * RISE + FAINTEST, 0.0, 1.0));
}
