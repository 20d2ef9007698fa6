/*
 * Makes sets of switch images and caches them by size and style. When cSwitchImageFactory finds
 * none, it asks gProjectSwitchImageFactory for a new set, stores it and hands out a plain pointer.
 * The basic factory fills a set by composing names for the graphics factory.
 * gProjectSwitchImageFactory is used without a check, so it must be set before the first request.
 */
#include "SwitchImageFactory.h"

#include "GraphicsFactory.h"

#include "base/Trace.h"

#include <mutex>

namespace {

std::mutex gInstanceMutex;
std::unique_ptr<cSwitchImageFactory> gInstance;

} // namespace

cSwitchImageFactoryInterface *gProjectSwitchImageFactory = nullptr;

UBYTE cBasicSwitchImageFactory::GetDefaultNumberOfSwitchStates(QString Style) const
{
    // Drawing a single pixel tests whether the style is known. An unknown one is only traced and
    // still gets 2 states.
    if (cGraphicsFactory::RenderImage(Style + " *OFF*", {1, 1}).isNull())
        ERR_TRACE("Unhandled Style: %s", qPrintable(Style));
    return 2;
}

cSwitchImages *cBasicSwitchImageFactory::GetSwitchImages(QSize Size, QString Style)
{
    const UBYTE NumberOfStates = GetDefaultNumberOfSwitchStates(Style);
    auto *Images = new cSwitchImages(NumberOfStates);
    for (UBYTE State = 0; State < NumberOfStates; ++State) {
        // The names must match the graphics factory's letter by letter: state 1, pressed, ends in
        // " *State:1*DOWN*".
        const QString Name = Style + (State == 0 ? QString(" *OFF*") : QString(" *State:%1*").arg(State));
        Images->SetPixmap(State, cSwitchImages::DISPLAY_STATE_UP, cGraphicsFactory::RenderImage(Name, Size));
        Images->SetPixmap(State, cSwitchImages::DISPLAY_STATE_DOWN,
                          cGraphicsFactory::RenderImage(Name + "DOWN*", Size));
        Images->SetPixmap(State, cSwitchImages::DISPLAY_STATE_DISABLED,
                          cGraphicsFactory::RenderImage(Name + "DISABLED*", Size));
    }
    return Images;
}

cSwitchImageFactory *cSwitchImageFactory::Instance()
{
    // The lock covers making and deleting the instance, not the use of the pointer afterwards.
    const std::scoped_lock Lock(gInstanceMutex);
    if (!gInstance)
        gInstance = std::make_unique<cSwitchImageFactory>();
    return gInstance.get();
}

void cSwitchImageFactory::DeleteInstance()
{
    const std::scoped_lock Lock(gInstanceMutex);
    gInstance.reset();
}

UBYTE cSwitchImageFactory::GetDefaultNumberOfSwitchStates(const QString &Style) const
{
    return gProjectSwitchImageFactory->GetDefaultNumberOfSwitchStates(Style);
}

const cSwitchImages *cSwitchImageFactory::GetSwitchImages(QSize Size, const QString &Style)
{
    // A null set is stored too but reads as a miss, so the next request tries again.
    if (!GetSwitchImagesByKey(Size, Style))
        SetSwitchImagesByKey(Size, Style,
                             std::unique_ptr<cSwitchImages>(gProjectSwitchImageFactory->GetSwitchImages(Size, Style)));
    return GetSwitchImagesByKey(Size, Style);
}

const cSwitchImages *cSwitchImageFactory::GetSwitchImagesByKey(QSize Size, const QString &Style) const
{
    const auto Found = mCache.find({Size.width(), Size.height(), Style});
    return Found == mCache.end() ? nullptr : Found->second;
}

void cSwitchImageFactory::SetSwitchImagesByKey(QSize Size, const QString &Style, std::unique_ptr<cSwitchImages> Images)
{
    // The pointer is taken before the move, which empties Images.
    mCache[{Size.width(), Size.height(), Style}] = Images.get();
    if (Images)
        mOwned.push_back(std::move(Images));
}
