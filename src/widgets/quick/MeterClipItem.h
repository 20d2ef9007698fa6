#pragma once

#include <QColor>
#include <QQuickItem>
#include <QSGGeometry>

/// Covers a rounded bar meter from its top, or its bottom, as far as the clip height, with a smooth edge.
class cMeterClipItem : public QQuickItem {
    Q_OBJECT
    Q_PROPERTY(float radius MEMBER mRadius WRITE setRadius NOTIFY radiusChanged)
    Q_PROPERTY(bool invertY MEMBER mInvertY NOTIFY invertYChanged)
    Q_PROPERTY(float clipHeight MEMBER mClipHeight NOTIFY clipHeightChanged)
    Q_PROPERTY(QColor color MEMBER mColor NOTIFY colorChanged)

public:
    explicit cMeterClipItem(QQuickItem *Parent = nullptr);

    void setRadius(float Radius);
    /// One strip of triangles.
    void RecalculateGeometry(QSGGeometry *Geometry) const;

public slots:
    void SetGeometryDirty();

signals:
    void radiusChanged();
    void invertYChanged();
    void clipHeightChanged();
    void colorChanged();

protected:
    QSGNode *updatePaintNode(QSGNode *OldNode, UpdatePaintNodeData *) override;

private:
    std::vector<QSGGeometry::ColoredPoint2D> Vertices() const;

    float mRadius = 0;
    bool mInvertY = false;
    float mClipHeight = 0;
    QColor mColor = Qt::white;
    bool mGeometryDirty = true;
};
