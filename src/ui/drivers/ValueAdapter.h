#pragma once

#include "AdaptingDrivers.h"

#include "model/protocol/Parameter.h"

#include <algorithm>
#include <functional>

/// A control for a value that its owner reads and writes, within the range of a parameter. The owner emits
/// networkValueChanged when the value changes by itself.
class cValueAdapter : public cAdaptingCCDriver {
public:
    cValueAdapter(const sWordParameter &Range, std::function<int()> Read, std::function<void(int)> Write)
        : cAdaptingCCDriver(Range.mMin, Range.mMax, Range.mZeroAtMin, nullptr), mRange(Range), mRead(std::move(Read)),
          mWrite(std::move(Write))
    {
    }

    int networkValue() const override { return mRead(); }
    void setNetworkValue(int Value) override
    {
        mWrite(Value <= mRange.mMin && mRange.mZeroAtMin ? 0 : std::clamp<int>(Value, mRange.mMin, mRange.mMax));
    }

private:
    const sWordParameter mRange;
    const std::function<int()> mRead;
    const std::function<void(int)> mWrite;
};
