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

/// A level of the unit, for bars in QML. The top is 0 dB; a gain reduction of 0 dB is a full bar.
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
                                      eBallisticsSetting Setting = eNoBallistics, QObject *Parent = nullptr);
    ~cQtSignalSlotMeterDriver() override { DestroyDriver(); }

    /// Lets the meter follow a parameter of the object at Path.
    void Link(const std::string &Path, UWORD Parameter, bool Remove = false);

    float GetValue() const { return float(LimitedLevel(mLevel) - mBottom) / float(TOP - mBottom); }

    void NewMeterValueLog(SWORD Level, SWORD Peak) override;

signals:
    void valueChanged();

private:
    static constexpr SWORD TOP = 0;

    int GetBottom() const { return mBottom; }
    int GetTop() const { return TOP; }
    SWORD LimitedLevel(SWORD Level) const { return std::clamp(Level, mBottom, TOP); }

    const SWORD mBottom;
    const eBallisticsSetting mSetting;
    std::atomic<SWORD> mLevel = GAIN_OFF;
};
