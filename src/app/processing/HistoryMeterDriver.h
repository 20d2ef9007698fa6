#pragma once

#include "BlockBackend.h"

#include "ui/items/PainterPathWrapper.h"

#include <QPointer>

/// A meter of a block that keeps its last readings, one for each frame, and draws them as an area that hangs from the
/// top. It listens only while a cMeterWatch stands on it, and forgets what it has heard when the last one goes.
class cHistoryMeterDriver : public cQObjectCppOwned {
    Q_OBJECT
    /// Its bar, 0 to 1.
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
    /// So many more watch it.
    void AddWatches(int Watches);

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
    void Listen();
    void Take(GAIN Reading);
    void Resize(QSizeF Size);
    void Draw();

    cPageContext &mContext;
    const cBlockHub &mBlock;
    const nMetering::tMeters mMeters;
    const bool mOfRightHalf;
    const int mBottom;
    int mWatches = 0;
    /// The newest last.
    std::vector<GAIN> mReadings;
    QSizeF mSize{0, 0};
    QPainterPathWrapper mPath;
    std::unique_ptr<cUnitMirror> mMirror;
};

/// A page's word that it shows a history meter.
class cMeterWatch : public QObject {
    Q_OBJECT
    Q_PROPERTY(QObject *meter READ meter WRITE setMeter)

public:
    using QObject::QObject;
    ~cMeterWatch() override { setMeter(nullptr); }

    QObject *meter() const { return mMeter; }
    /// Other meters need no watch.
    void setMeter(QObject *Meter);

private:
    QPointer<cHistoryMeterDriver> mMeter;
};
