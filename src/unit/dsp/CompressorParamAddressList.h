#pragma once

#include "base/Types.h"

/// Where the words of one compressor lie in its processor.
struct sCompressorParamAddressList {
    UWORD mHold;
    UWORD mPeakHoldDecay;
    UWORD mDetector1;
    UWORD mDetector2;
    UWORD mThreshold;
    UWORD mKnee1;
    UWORD mKnee2;
    UWORD mKnee3;
    UWORD mRatio;
    UWORD mGainReductionLimit;
    UWORD mLinearRelease;
    UWORD mExponentialRelease;
    UWORD mAttack;
    UWORD mMakeupGain;
    UWORD mDryGain;
    UWORD mWetGain;
    UWORD mInputGain;
};
