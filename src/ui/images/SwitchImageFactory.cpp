#include "SwitchImageFactory.h"

#include "GraphicsFactory.h"

#include "base/Trace.h"

cSwitchImageFactoryInterface *gProjectSwitchImageFactory = nullptr;

UBYTE cBasicSwitchImageFactory::GetDefaultNumberOfSwitchStates(QString Style) const
{
    if (cGraphicsFactory::RenderImage(Style + " *OFF*", {1, 1}).isNull())
        ERR_TRACE("Unhandled Style: %s", qPrintable(Style));
    return 2;
}

cSwitchImages *cBasicSwitchImageFactory::GetSwitchImages(QSize Size, QString Style)
{
    const UBYTE NumberOfStates = GetDefaultNumberOfSwitchStates(Style);
    auto *Images = new cSwitchImages(NumberOfStates);
    for (UBYTE State = 0; State < NumberOfStates; ++State) {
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
    static cSwitchImageFactory Factory;
    return &Factory;
}

UBYTE cSwitchImageFactory::GetDefaultNumberOfSwitchStates(const QString &Style) const
{
    return gProjectSwitchImageFactory->GetDefaultNumberOfSwitchStates(Style);
}

const cSwitchImages *cSwitchImageFactory::GetSwitchImages(QSize Size, const QString &Style)
{
    std::unique_ptr<cSwitchImages> &Images = mCache[{Size.width(), Size.height(), Style}];
    if (!Images)
        Images.reset(gProjectSwitchImageFactory->GetSwitchImages(Size, Style));
    return Images.get();
}
