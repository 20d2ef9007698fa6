/*
 * Wraps the left channel's driver and asks a function for the right one's when there is something
 * to write. Reads and change signals come from the left driver alone, so a change on the right by
 * itself goes unnoticed here. Writes go to the left first, then to the right if the function
 * returns a driver.
 */
#pragma once

#include "app/hub/ParamHubDrivers.h"
#include "ui/drivers/AdaptingDrivers.h"

#include <functional>

/// Controls of a stereo pair whose channels each have the value for themselves: they show the left one and set both.

class cPairedCCDriver : public cAdaptingCCDriver {
public:
    /// Right returns null while there is no pair.
    using fRight = std::function<cParamHubCCDriver *()>;

    // The range is read from the left driver once, and that driver is kept by reference, so it
    // must outlive this object.
    cPairedCCDriver(cParamHubCCDriver &Left, fRight Right)
        : cAdaptingCCDriver(Left.min(), Left.max(), Left.zeroAtMin(), nullptr), mLeft(Left), mRight(std::move(Right))
    {
        connect(&Left, &cParamHubDriver::valueChanged, this, &cAdaptingCCDriver::networkValueChanged);
    }

    int networkValue() const override { return mLeft.networkValue(); }
    void setNetworkValue(int Value) override
    {
        mLeft.setNetworkValue(Value);
        // Asked anew at each write, so a pair made or split after construction needs no new
        // driver.
        if (cParamHubCCDriver *Right = mRight())
            Right->setNetworkValue(Value);
    }

private:
    cParamHubCCDriver &mLeft;
    const fRight mRight;
};

class cPairedBoolDriver : public cAdaptingBoolDriver {
public:
    using fRight = std::function<cParamHubBoolDriver *()>;

    cPairedBoolDriver(cParamHubBoolDriver &Left, fRight Right) : mLeft(Left), mRight(std::move(Right))
    {
        // The setter emits nothing itself: the signal comes when the left driver reports its
        // change.
        connect(&Left, &cParamHubDriver::valueChanged, this, &cAdaptingBoolDriver::valueChanged);
    }

    bool value() const override { return mLeft.value(); }
    void setValue(bool Value) override
    {
        mLeft.setValue(Value);
        if (cParamHubBoolDriver *Right = mRight())
            Right->setValue(Value);
    }

private:
    cParamHubBoolDriver &mLeft;
    const fRight mRight;
};
