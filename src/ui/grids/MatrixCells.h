#pragma once

#include "MatrixGrid.h"

#include <QFont>
#include <QImage>
#include <QPointer>
#include <QQuickPaintedItem>

/// The marked cells of a matrix that are in its view, with their levels and mutes where they are to be seen. One item
/// draws them all: hundreds of items would take longer than a frame.
class cMatrixCells : public QQuickPaintedItem {
    Q_OBJECT
    Q_PROPERTY(QObject *grid READ Grid WRITE SetGrid NOTIFY changed)
    /// With the line beside and below it.
    Q_PROPERTY(QSize cellSize MEMBER mCellSize NOTIFY changed)
    /// Where in a cell its mute is.
    Q_PROPERTY(QRectF mutePlace MEMBER mMutePlace NOTIFY changed)
    Q_PROPERTY(bool showLevels MEMBER mShowLevels NOTIFY changed)
    Q_PROPERTY(QFont font MEMBER mFont NOTIFY changed)
    Q_PROPERTY(QFont muteFont MEMBER mMuteFont NOTIFY changed)
    Q_PROPERTY(QColor background MEMBER mBackground NOTIFY changed)
    Q_PROPERTY(QColor textColour MEMBER mTextColour NOTIFY changed)
    Q_PROPERTY(QColor muteColour MEMBER mMuteColour NOTIFY changed)
    Q_PROPERTY(QColor litMuteColour MEMBER mLitMuteColour NOTIFY changed)
    Q_PROPERTY(QColor litTextColour MEMBER mLitTextColour NOTIFY changed)

public:
    explicit cMatrixCells(QQuickItem *Parent = nullptr);

    void paint(QPainter *Painter) override;

signals:
    void changed();

protected:
    void updatePolish() override;

private:
    /// What cells that look the same have in common.
    struct sLook {
        QString mText;
        QRgb mColour;
        bool mHasMute;
        bool mIsMuted;

        bool operator==(const sLook &) const = default;
        friend uint qHash(const sLook &Look, uint Seed = 0)
        {
            return qHash(Look.mText, Seed) ^ Look.mColour ^ uint(2 * Look.mHasMute + Look.mIsMuted);
        }
    };

    QObject *Grid() const { return mGrid; }
    void SetGrid(QObject *Grid);
    Q_SLOT void Redraw();
    std::vector<cIOGridCellBackend *> CellsInView() const;
    sLook LookOf(const cIOGridCellBackend &Cell) const;
    QImage Draw(const sLook &Look, double Scale) const;

    QPointer<cMatrixGrid> mGrid;
    QSize mCellSize;
    QRectF mMutePlace;
    bool mShowLevels = false;
    QFont mFont;
    QFont mMuteFont;
    QColor mBackground;
    QColor mTextColour;
    QColor mMuteColour;
    QColor mLitMuteColour;
    QColor mLitTextColour;
    QHash<sLook, QImage> mLooks;
};
