#pragma once

#include "unit/mixer/MIDIReports.h"

#include <optional>

/// How a value travels as MIDI.
struct sMIDILaw {
    eMIDIValue mValue;
    /// The number under which the value travels. Values without one travel as notes or as system-exclusive messages.
    std::optional<UBYTE> mNRPN;
    /// The last kind of strip that has it.
    eStripKind mUpTo;
    /// Between a data byte and a gain or flag.
    int (*mFromByte)(UBYTE Byte);
    UBYTE (*mToByte)(int Value);
};

const sMIDILaw &LawOf(eMIDIValue Value);
/// Null for a number that stands for no value.
const sMIDILaw *LawOfNRPN(UBYTE Number);
