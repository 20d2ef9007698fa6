#pragma once

#include "StripKind.h"

#include "model/mixer/AudioSource.h"

#include <compare>

class cSourceSelectorController;

/// What MIDI sets and follows of a strip. All are gains or flags.
enum class eMIDIValue : UBYTE { eMute, eLevel, eTrim, ePreampGain, ePad, ePhantomPower, eSendMute, eSendLevel };

/// One such value of one strip.
struct sMIDITarget {
    eStripKind mKind;
    int mStrip;
    eMIDIValue mValue;
    /// Where a send goes.
    int mZone = 0;

    auto operator<=>(const sMIDITarget &) const = default;
};

/// How the audio objects tell MIDI controllers that a setting has changed, whoever has changed it: the value is read
/// when it is sent. They are built before it, and report nothing until they are given it.
class cMIDIReports {
public:
    virtual void Report(const sMIDITarget &Target) = 0;
    /// For every input that the socket feeds.
    virtual void ReportPreamp(const sAudioSource &Socket, eMIDIValue Which) = 0;
    virtual void ReportSource(const cSourceSelectorController &Selector) = 0;

protected:
    ~cMIDIReports() = default;
};
