#pragma once

#include "model/mixer/AudioSource.h"
#include "ui/QObjectCppOwned.h"

#include <QColor>

#include <functional>

struct sGridHeader {
    static constexpr int NO_PATCH_POINT = 9;

    /// The grid's own number for what the row or column stands for.
    int mIndex = 0;
    /// Empty for the index, counted from 1.
    QString mLabel = {};
    QString mName = {};
    /// Invalid for none.
    QColor mColour = {};
    /// Of a row: a second, smaller text.
    QString mExtraText = {};
    /// The source or the patch point that the header stands for, if any.
    sAudioSource mSource = {};
    int mPatchType = NO_PATCH_POINT;
    int mPatchChannel = -1;
    /// Whether the hardware is there; without a function it always is.
    std::function<bool()> mIsAvailable = {};
};

/// The header of a row or a column of a matrix.
class cIOGridAxisItemBackend : public cQObjectCppOwned, private sGridHeader {
    Q_OBJECT
    Q_PROPERTY(QString label READ label CONSTANT)
    Q_PROPERTY(QString name MEMBER mName CONSTANT)
    Q_PROPERTY(bool hasColour READ hasColour CONSTANT)
    Q_PROPERTY(QColor colour MEMBER mColour CONSTANT)
    Q_PROPERTY(QString extraText MEMBER mExtraText CONSTANT)
    Q_PROPERTY(bool available READ available NOTIFY availableChanged)
    Q_PROPERTY(int audioSourceType READ audioSourceType CONSTANT)
    Q_PROPERTY(int audioSourceChannel READ audioSourceChannel CONSTANT)
    Q_PROPERTY(int patchType MEMBER mPatchType CONSTANT)
    Q_PROPERTY(int patchChannel MEMBER mPatchChannel CONSTANT)

public:
    explicit cIOGridAxisItemBackend(const sGridHeader &Header) : sGridHeader(Header) { }

    const sGridHeader &Get() const { return *this; }
    QString label() const { return mLabel.isEmpty() ? QString::number(mIndex + 1) : mLabel; }
    bool hasColour() const { return mColour.isValid(); }
    bool available() const { return !mIsAvailable || mIsAvailable(); }
    int audioSourceType() const { return int(mSource.mSourceType); }
    int audioSourceChannel() const { return mSource.mSourceNumber; }

signals:
    void availableChanged();
};

struct sMatrixCell {
    int mRow = 0;
    int mColumn = 0;
    bool mActive = false;
    QString mText = {};
    QObject *mFaderDriver = nullptr;
    QObject *mMuteSwitchDriver = nullptr;

    bool operator==(const sMatrixCell &) const = default;
};

/// A mark in a matrix: light while it is active, dark while it only has a text, and else not there. It may move.
class cIOGridCellBackend : public cQObjectCppOwned, private sMatrixCell {
    Q_OBJECT
    Q_PROPERTY(bool active READ active NOTIFY changed)
    Q_PROPERTY(bool displayed READ displayed NOTIFY changed)
    Q_PROPERTY(int row READ row NOTIFY changed)
    Q_PROPERTY(int column READ column NOTIFY changed)
    Q_PROPERTY(QString text READ text NOTIFY changed)
    Q_PROPERTY(QColor colour READ colour NOTIFY changed)
    Q_PROPERTY(QObject *faderDriver READ faderDriver NOTIFY changed)
    Q_PROPERTY(QObject *muteSwitchDriver READ muteSwitchDriver NOTIFY changed)

public:
    cIOGridCellBackend(const sMatrixCell &Cell, QObject *Parent) : cQObjectCppOwned(Parent), sMatrixCell(Cell) { }

    const sMatrixCell &Get() const { return *this; }
    bool active() const { return mActive; }
    bool displayed() const { return mActive || !mText.isEmpty(); }
    int row() const { return mRow; }
    int column() const { return mColumn; }
    QString text() const { return mText; }
    QColor colour() const { return mActive ? LIGHT : DARK; }
    QObject *faderDriver() const { return mFaderDriver; }
    QObject *muteSwitchDriver() const { return mMuteSwitchDriver; }

signals:
    void changed();

private:
    friend class cMatrixGrid;
    friend class cMatrixCells;

    static constexpr QRgb LIGHT = 0xFFDDDDDD;
    static constexpr QRgb DARK = 0xFF000000;
    static QRgb TextColourOn(QRgb Colour) { return Colour == LIGHT ? DARK : LIGHT; }

    /// Whoever draws it listens to its level and mute.
    bool mIsFollowed = false;
};
