#pragma once

#include "NetObjectHolder.h"

#include "zunet/controls/ContinuousControllerWithDelta.h"
#include "zunet/objects/CrossingEdits.h"

/// A 16-bit parameter of the unit, for faders, dials and value fields in QML. What the user sets goes out with the next
/// tick. Without a net object it just holds a value.
class cQtSignalSlotContinuousControllerDriver
    : public cNetObjectHolder<cContinuousControllerWithDeltaDriver, cEditedObject<cContinuousControllerWithDelta>> {
    Q_OBJECT
    /// The position within the range, 0 to 1.
    Q_PROPERTY(float value READ GetValue WRITE SetValue NOTIFY ValuePropertyChanged)
    /// The raw value; 0 is off where zeroAtMin is set.
    Q_PROPERTY(int networkValue READ GetNetworkValue WRITE SetNetworkValue NOTIFY ValuePropertyChanged)
    Q_PROPERTY(int min READ GetMinimum NOTIFY rangeChanged)
    Q_PROPERTY(int max READ GetMaximum NOTIFY rangeChanged)
    Q_PROPERTY(bool zeroAtMin READ IsLevelType NOTIFY rangeChanged)

public:
    /// Starts at the minimum.
    explicit cQtSignalSlotContinuousControllerDriver(const QString &Name = {}, const sControllerRange &Range = {},
                                                     QObject *Parent = nullptr);
    ~cQtSignalSlotContinuousControllerDriver() override { DestroyDriver(); }

    float GetValue() const { return Range().GetFloatForUWORD(mRawValue); }
    int GetNetworkValue() const { return mRawValue; }

    bool ReadControllerTouched() override { return false; }
    UWORD ReadControllerValue() override { return mRawValue; }
    /// Takes any value: it may come ahead of its range.
    void WriteControllerValue(UWORD Value) override;
    void WriteControllerRange(UWORD Minimum, UWORD Maximum, bool LevelType) override;
    SWORD ReadControllerDelta() override { return 0; }
    void WriteControllerDelta(SWORD) override { }

public slots:
    void SetValue(float Position);
    void SetNetworkValue(int Value);
    void setRange(UWORD Minimum, UWORD Maximum, bool LevelType) { WriteControllerRange(Minimum, Maximum, LevelType); }

signals:
    void ValueChanged(int Value);
    void ValueChanged(float Position);
    void ValuePropertyChanged();
    void rangeChanged();

private:
    int GetMinimum() const { return Range().mMinimum; }
    int GetMaximum() const { return Range().mMaximum; }
    bool IsLevelType() const { return Range().mLevelType; }

    void Edit(UWORD Value);
    void AnnounceValue();

    std::atomic<UWORD> mRawValue;
};
