/*
 * Draws a rounded rectangle in one colour, cut off at a clip height, as a single triangle strip in
 * the Qt Quick scene graph. Changes of shape, colour or size set mGeometryDirty and ask for an
 * update; updatePaintNode() then has the vertices built anew and copied into its node. The strip
 * runs down the shape in rows of a left and a right vertex, and for rounded shapes a narrow fringe
 * around the outline follows in the same strip.
 */
#include "MeterClipItem.h"

#include "base/Trace.h"

#include <QSGGeometryNode>
#include <QSGVertexColorMaterial>
#include <QVector2D>

#include <numbers>

namespace {

using tVertex = QSGGeometry::ColoredPoint2D;

/// In pixels: how far a chord may lie from its arc, and how wide the edge fades.
constexpr float TOLERANCE = 0.2F;
constexpr float FRINGE = 0.75F;

/// The transparent vertex outside a corner of the outline. Where there is no corner it lies on the outline.
tVertex GetAntialiasPoint(const tVertex &Previous, tVertex Vertex, const tVertex &Next)
{
    const auto From = [&Vertex](const tVertex &Other) {
        return QVector2D(Vertex.x - Other.x, Vertex.y - Other.y).normalized();
    };
    // On a straight stretch the two unit vectors cancel out, and normalized() leaves a null vector
    // null, so the vertex stays put. At a top right corner they are (1, 0) and (0, -1), which
    // moves it by about (0.53, -0.53).
    const QVector2D Outward = (From(Previous) + From(Next)).normalized() * FRINGE;
    Vertex.x += Outward.x();
    Vertex.y += Outward.y();
    Vertex.a = 0;
    return Vertex;
}

/// Continues the strip of an area, whose vertices are pairs of left and right, once around its outline.
void AddFringe(std::vector<tVertex> &Strip)
{
    // Right vertices from top to bottom, then left ones from bottom to top, so that neighbours in
    // the list are neighbours on the outline.
    std::vector<tVertex> Outline;
    for (int i = 1; i < std::ssize(Strip); i += 2)
        Outline.push_back(Strip[i]);
    for (int i = int(Strip.size()) - 2; i >= 0; i -= 2)
        Outline.push_back(Strip[i]);

    // Triangles without area lead back to the top right.
    const tVertex Last = Strip.back();
    Strip.insert(Strip.end(), {Last, Last, Outline[0], Outline[0]});
    const auto At = [&Outline](std::size_t Index) { return Outline[Index % Outline.size()]; };
    // Goes one index past the end to close the band at its first pair. Adding the size keeps the
    // unsigned index of the previous vertex from wrapping below zero.
    for (std::size_t i = 0; i <= Outline.size(); ++i)
        Strip.insert(Strip.end(), {At(i), GetAntialiasPoint(At(i + Outline.size() - 1), At(i), At(i + 1))});
}

} // namespace

cMeterClipItem::cMeterClipItem(QQuickItem *Parent) : QQuickItem(Parent)
{
    // What shapes or colours the vertices must lead to SetGeometryDirty(), since update() alone
    // would leave the old ones in the node.
    for (const auto Signal : std::initializer_list<void (cMeterClipItem::*)()>{
             &cMeterClipItem::radiusChanged, &cMeterClipItem::invertYChanged, &cMeterClipItem::clipHeightChanged,
             &cMeterClipItem::colorChanged})
        connect(this, Signal, this, &cMeterClipItem::SetGeometryDirty);
    connect(this, &QQuickItem::widthChanged, this, &cMeterClipItem::SetGeometryDirty);
    connect(this, &QQuickItem::heightChanged, this, &cMeterClipItem::SetGeometryDirty);
    // Without this flag Qt does not call updatePaintNode().
    setFlag(ItemHasContents);
}

void cMeterClipItem::setRadius(float Radius)
{
    Radius = std::max(0.0F, Radius);
    if (std::exchange(mRadius, Radius) != Radius)
        emit radiusChanged();
}

void cMeterClipItem::SetGeometryDirty()
{
    mGeometryDirty = true;
    update();
}

std::vector<tVertex> cMeterClipItem::Vertices() const
{
    const auto Width = float(width()), Height = float(height());
    if (Width <= 0 || Height <= 0)
        return {};
    std::vector<tVertex> Strip;
    const auto AddRow = [&](float Inset, float Y) {
        for (const float X : {Inset, Width - Inset})
            Strip.push_back(
                {X, Y, uchar(mColor.red()), uchar(mColor.green()), uchar(mColor.blue()), uchar(mColor.alpha())});
    };

    const float Radius = std::min({mRadius, Width / 2, Height / 2});
    // Below 0.1 pixels the corners count as square, and two rows without a fringe will do. The
    // limit also keeps the argument of acos below from falling under -1.
    if (Radius < TOLERANCE / 2) {
        AddRow(0, mInvertY ? Height - mClipHeight : 0);
        AddRow(0, mInvertY ? Height : mClipHeight);
        return Strip;
    }

    constexpr float PI = std::numbers::pi_v<float>;
    // A chord over an angle A lies up to Radius * (1 - cos(A / 2)) from its arc; this is the least
    // number of chords per quarter circle that stays within TOLERANCE. A radius of 10 gives 3.92,
    // so 4.
    const int Steps = int(std::ceil(PI / (4 * std::acos(1 - TOLERANCE / Radius))));
    const auto AddCorners = [&](int Step, bool Top) {
        const float Angle = float(Step) * PI / float(2 * Steps);
        const float FromEdge = Radius - Radius * std::cos(Angle);
        const float Y = Top ? FromEdge : Height - FromEdge;
        // Rows beyond the clip line are moved onto it. The strip has no height between them, and
        // the number of vertices does not depend on the clip.
        AddRow(Radius - Radius * std::sin(Angle),
               mInvertY ? std::max(Y, Height - mClipHeight) : std::min(Y, mClipHeight));
    };
    for (int Step = 0; Step <= Steps; ++Step)
        AddCorners(Step, true);
    // Counts down, so that the rows go on from top to bottom as the strip needs.
    for (int Step = Steps; Step >= 0; --Step)
        AddCorners(Step, false);
    AddFringe(Strip);
    return Strip;
}

void cMeterClipItem::RecalculateGeometry(QSGGeometry *Geometry) const
{
    const std::vector<tVertex> Strip = Vertices();
    // Has to come before the vertex pointer is fetched, because it replaces the buffer.
    Geometry->allocate(int(Strip.size()));
    std::ranges::copy(Strip, Geometry->vertexDataAsColoredPoint2D());
}

QSGNode *cMeterClipItem::updatePaintNode(QSGNode *OldNode, UpdatePaintNodeData *)
{
    if (OldNode && OldNode->type() != QSGNode::GeometryNodeType) {
        ERR_TRACE("Could not get geometry node");
        return OldNode;
    }
    auto *Node = static_cast<QSGGeometryNode *>(OldNode);
    if (!Node) {
        Node = new QSGGeometryNode;
        Node->setGeometry(new QSGGeometry(QSGGeometry::defaultAttributes_ColoredPoint2D(), 0));
        Node->setMaterial(new QSGVertexColorMaterial);
        Node->setFlags(QSGNode::OwnsGeometry | QSGNode::OwnsMaterial);
        // A new node has no vertices yet and must be filled even if no property has changed.
        mGeometryDirty = true;
    }
    // Qt calls this while the GUI thread is blocked, so the flag that SetGeometryDirty() sets
    // there needs no lock.
    if (std::exchange(mGeometryDirty, false)) {
        RecalculateGeometry(Node->geometry());
        Node->markDirty(QSGNode::DirtyGeometry);
    }
    return Node;
}
