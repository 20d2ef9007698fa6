#pragma once

#include "NetObjectHolder.h"

#include "zunet/controls/MeterNet.h"

#include <atomic>

/// Who lets the meter fall slowly.
enum eBallisticsSetting {
    /// The meter itself. Gain reductions come so.
    eMeterBallistics = 0,
    /// The sender. Metering repeaters do.
    eNoBallistics = 1,
};

/// What most meters have alike.
struct sMeterOptions {
    SWORD mTop = 0;
    sMeterBallistics mBallistics = {.mDecayStep = -3 * 256};
    /// Before its first reading it shows 0 dB instead of silence.
    bool mStartsAtZero = false;
};

/// A level of the unit, for bars in QML. A gain reduction of 0 dB is a full bar.
class cQtSignalSlotMeterDriver : public cNetObjectHolder<cMeterDisplayDriverBase, cMeterNet> {
    Q_OBJECT
    /// The part of the bar that is lit, 0 to 1.
    Q_PROPERTY(float value READ GetValue NOTIFY valueChanged)
    /// In 1/256 dB.
    Q_PROPERTY(int bottomOfMeter READ GetBottom CONSTANT)
    Q_PROPERTY(int topOfMeter READ GetTop CONSTANT)

public:
    static constexpr SWORD LEVEL_BOTTOM = -48 * 256;
    static constexpr SWORD GAIN_REDUCTION_BOTTOM = -25 * 256;

    explicit cQtSignalSlotMeterDriver(const QString &Name = {}, SWORD Bottom = LEVEL_BOTTOM,
                                      eBallisticsSetting Setting = eNoBallistics, QObject *Parent = nullptr,
                                      const sMeterOptions &Options = {});
    ~cQtSignalSlotMeterDriver() override { DestroyDriver(); }

    /// Lets the meter follow a parameter of the object at Path.
    void Link(const std::string &Path, UWORD Parameter, bool Remove = false);

    float GetValue() const
    {
        return mTop > mBottom ? float(LimitedLevel(mLevel) - mBottom) / float(mTop - mBottom) : 0;
    }

    void NewMeterValueLog(SWORD Level, SWORD Peak) override;

signals:
    void valueChanged();

private:
    int GetBottom() const { return mBottom; }
    int GetTop() const { return mTop; }
    SWORD LimitedLevel(SWORD Level) const { return std::max(std::min(Level, mTop), mBottom); }

    const SWORD mBottom;
    const SWORD mTop;
    const eBallisticsSetting mSetting;
    std::atomic<SWORD> mLevel;
};
