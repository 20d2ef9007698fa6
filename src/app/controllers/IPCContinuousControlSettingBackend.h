/*
 * Offers one rotary or fader setting to a page as single properties. A caller loads a setting, the
 * page edits the values, and ToSetting builds a new setting from them. What the page may show
 * follows from the function's record: the limits are in use only for a level without the audio
 * taper.
 */
#pragma once

#include "SettingEditor.h"

/// The editor of what a rotary or a fader of a wall controller sets.
class cIPCContinuousControlSettingBackend : public cSettingEditor {
    Q_OBJECT

    static constexpr int LOWEST_LEVEL = GainWordOf(-59);

    EDITED_VALUE(bool, audioTaper, mAudioTaper)
    EDITED_VALUE(bool, showValuesOnDisplay, mShowValues)
    EDITED_VALUE(int, audioRangeMin, mLevelMin)
    EDITED_VALUE(int, audioRangeMax, mLevelMax)
    EDITED_DRIVER(audioRangeMinDriver, mLevelMin, LOWEST_LEVEL, HIGHEST_LEVEL)
    EDITED_DRIVER(audioRangeMaxDriver, mLevelMax, LOWEST_LEVEL, HIGHEST_LEVEL)

    EDITOR_FACT(int, ccIndex, mIndex)
    EDITOR_FACT(int, ccLocation, mLocation)
    EDITOR_FACT(bool, usesAudioLevels, Has(LEVEL))
    EDITOR_FACT(bool, usesAudioRange, Has(LEVEL) && !audioTaper())
    EDITOR_FACT(bool, usesMinusInfMin, usesAudioRange())

public:
    explicit cIPCContinuousControlSettingBackend(cPageContext &Context) : cSettingEditor(Context) { }

    // Takes the setting by value, because loading runs through ExchangeAll, which writes to it.
    void setFromContinuousControlSetting(int Index, int Location, cIPCtlrContinuousControllerSetting Setting);
    // Not const, as ExchangeAll needs writable values in both directions.
    cIPCtlrContinuousControllerSetting ToSetting();

    QString functionLabelForFunctionType(int Code) const override { return sControlFunction::OfRotary(Code).mLabel; }

private:
    // Looked up on each call, so it follows a change of mFunction at once.
    const sControlFunction &Function() const override { return sControlFunction::OfRotary(mValues.mFunction); }
    void TakeDefaults(const sValues &Before) override;
    // A template through its auto parameter, with its body in the source file, so it can be called
    // only there.
    void ExchangeAll(auto Exchange, cIPCtlrContinuousControllerSetting &Setting);
};
