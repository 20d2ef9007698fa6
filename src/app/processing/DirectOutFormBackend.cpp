/*
 * Offers the source point of the direct outputs as a place in a fixed list, and translates between
 * that place and the value the unit keeps. Reads search the table and writes index it; mSource
 * holds the only state, so its valueChanged also announces a new index.
 */
#include "DirectOutFormBackend.h"

#include <algorithm>

namespace {

struct sSourcePoint {
    const char *mName;
    int mPoint;
};
// The row is the index that sourceIndex and setSourceIndex use, and sourcePoints lists the names
// in the same order.
constexpr sSourcePoint SOURCE_POINTS[] = {
    {QT_TRANSLATE_NOOP("cDirectOutFormBackend", "Post Preamp"), SOURCE_POST_PREAMP},
    {QT_TRANSLATE_NOOP("cDirectOutFormBackend", "Post Gate"), SOURCE_POST_GATE},
    {QT_TRANSLATE_NOOP("cDirectOutFormBackend", "Post Ins A Ret"), SOURCE_POST_INSERT_A},
    {QT_TRANSLATE_NOOP("cDirectOutFormBackend", "Post PEQ"), SOURCE_POST_PEQ},
    {QT_TRANSLATE_NOOP("cDirectOutFormBackend", "Post Comp"), SOURCE_POST_COMPRESSOR},
    {QT_TRANSLATE_NOOP("cDirectOutFormBackend", "Post Ins B Ret"), SOURCE_POST_INSERT_B},
    {QT_TRANSLATE_NOOP("cDirectOutFormBackend", "Post Delay"), SOURCE_POST_DELAY},
};

} // namespace

cDirectOutFormBackend::cDirectOutFormBackend(cPageContext &Context)
    : cHubBackend("SM Global Direct Outputs", Context.Path(nGlobalDirectOutputs::OBJECT.mName),
                  nGlobalDirectOutputs::OBJECT.mParameters)
{
    connect(mSource, &cParamHubDriver::valueChanged, this, &cDirectOutFormBackend::sourceIndexChanged);
    Context.mShown.directOutFormBackend = this;
}

QStringList cDirectOutFormBackend::sourcePoints()
{
    QStringList Names;
    for (const sSourcePoint &Point : SOURCE_POINTS)
        Names.append(tr(Point.mName));
    return Names;
}

int cDirectOutFormBackend::sourceIndex() const
{
    const auto Point = std::ranges::find(SOURCE_POINTS, mSource->value(), &sSourcePoint::mPoint);
    return Point == std::end(SOURCE_POINTS) ? -1 : int(Point - SOURCE_POINTS);
}

// Index 3 writes SOURCE_POST_PEQ. The -1 that sourceIndex gives for an unlisted point is ignored
// here, so handing it back leaves the unit's value alone.
void cDirectOutFormBackend::setSourceIndex(int Index)
{
    if (Index >= 0 && Index < std::ssize(SOURCE_POINTS))
        mSource->setValue(SOURCE_POINTS[Index].mPoint);
}
