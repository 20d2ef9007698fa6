#pragma once

#include "BlockBackend.h"

#include "ui/items/MeterWatch.h"
#include "ui/items/PainterPathWrapper.h"

/// A meter of a block that keeps its last readings, one for each frame, and draws them as an area that hangs from the
/// top. When nobody watches it any more it forgets what it has heard.
class cHistoryMeterDriver : public cQObjectCppOwned, public cWatchedMeter {
    Q_OBJECT
    /// The meter's bar, 0 to 1.
    Q_PROPERTY(double value READ value NOTIFY valueChanged)
    Q_PROPERTY(int bottomOfMeter MEMBER mBottom CONSTANT)
    Q_PROPERTY(QPainterPathWrapper *path READ path CONSTANT)
    Q_PROPERTY(double width READ width WRITE setWidth NOTIFY sizeChanged)
    Q_PROPERTY(double height READ height WRITE setHeight NOTIFY sizeChanged)

public:
    static constexpr int READINGS = 500;

    cHistoryMeterDriver(cPageContext &Context, const cBlockHub &Block, const nMetering::tMeters &Meters,
                        bool OfRightHalf = false);

    /// Null while the block has no such meter.
    cHistoryMeterDriver *IfThere() { return mBlock.FindMeter(mMeters, mOfRightHalf) ? this : nullptr; }

    double value() const;
    QPainterPathWrapper *path() { return &mPath; }
    double width() const { return mSize.width(); }
    double height() const { return mSize.height(); }
    void setWidth(double Width) { Resize({Width, height()}); }
    void setHeight(double Height) { Resize({width(), Height}); }

signals:
    void valueChanged();
    void sizeChanged();

private:
    void WatchedChanged() override { Listen(); }
    void Listen();
    void Take(GAIN Reading);
    void Resize(QSizeF Size);
    void Draw();

    cPageContext &mContext;
    const cBlockHub &mBlock;
    const nMetering::tMeters mMeters;
    const bool mOfRightHalf;
    const int mBottom;
    /// The newest last.
    std::vector<GAIN> mReadings;
    QSizeF mSize{0, 0};
    QPainterPathWrapper mPath;
    std::unique_ptr<cUnitMirror> mMirror;
};
