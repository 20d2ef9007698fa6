/*
 * Mirrors the unit's front panel and paints its screen into a Qt Quick item. The picture arrives
 * in parts that are gathered in mWork; the last part copies it to mScreen and announces it, so a
 * half-finished picture is never shown. The item repaints on that signal and draws nothing without
 * a backend.
 */
#include "FrontPanelBackend.h"

#include <QPainter>

using namespace nFrontPanel;

cFrontPanelBackend::cFrontPanelBackend(cPageContext &Context) : mContext(Context)
{
    mWork.fill(Qt::black);
    mScreen = mWork;
    // This reference must survive the AddPanel calls in the loop below, which it does because
    // mPanels is a deque that grows only at its end.
    cKeyPanel &Panel = AddPanel(OBJECT.mName, OBJECT.mParameters);
    for (int Key = 0; Key < NumberOfKeys(Context.mUnit.mType); ++Key) {
        mSwitches.append(Panel.AddKey(KEYS.KeyStates()[Key]));
        mLEDs.append(AddPanel(LED.Name(Key)).AddLED(STATE));
    }
    const auto Paint = [this](const cZuNetMessage &Part) { PaintPart(Part); };
    Panel.mMirror.Follow(FIRST_PART, Paint, cUnitMirror::eNotice);
    Panel.mMirror.Follow(LAST_PART, Paint, cUnitMirror::eFromUnit);
}

// Also runs from the member initialisers of the screen keys, before the constructor's body, so
// mPanels has to stay declared ahead of them.
cKeyPanel &cFrontPanelBackend::AddPanel(const std::string &Object, UWORD NumberOfParameters)
{
    return mPanels.emplace_back("SM " + Object, mContext.Path(Object), NumberOfParameters);
}

void cFrontPanelBackend::PaintPart(const cZuNetMessage &Message)
{
    cFieldReader Reader(Message.mData.get(), Message.mLength);
    sPart Part;
    Reader.Field(Part);
    for (int i = 0; i < Part.mWidth * Part.mHeight; ++i) {
        UBYTE Red = 0, Green = 0, Blue = 0;
        Reader.Field(Red, Green, Blue);
        // Pixels come column by column: with a height of 4, number 6 lies 1 to the right and 2
        // down. A height of 0 never gets here, as the loop doesn't run.
        const QPoint Pixel(Part.mX + i / Part.mHeight, Part.mY + i % Part.mHeight);
        // Pixels that the message is too short for, or that lie outside the picture, are left as
        // they were.
        if (Reader.Complete() && mWork.valid(Pixel))
            mWork.setPixel(Pixel, qRgb(Red, Green, Blue));
    }
    if (Message.mMethod != LAST_PART.mId)
        return;
    // The two images share their data until the next setPixel on mWork, which detaches it and
    // leaves the shown picture alone.
    mScreen = mWork;
    emit screenChanged();
}

void cFrontPanelScreen::setBackend(cFrontPanelBackend *Backend)
{
    // Without this the former backend would go on repainting the item.
    if (mBackend)
        mBackend->disconnect(this);
    mBackend = Backend;
    if (Backend)
        connect(Backend, &cFrontPanelBackend::screenChanged, this, [this] { update(); });
    emit backendChanged();
    update();
}

void cFrontPanelScreen::paint(QPainter *Painter)
{
    // Keeps the pixels hard-edged if the item is drawn at another size than the picture.
    Painter->setRenderHint(QPainter::SmoothPixmapTransform, false);
    if (mBackend)
        Painter->drawImage(boundingRect(), mBackend->screen());
}

cFrontPanelBrightnessBackend::cFrontPanelBrightnessBackend(cPageContext &Context)
    : cHubBackend("Front Panel Brightness Hub",
                  NumberOfKeys(Context.mUnit.mType) > 0 ? Context.Path(nFrontPanelBrightness::OBJECT.mName) : "",
                  nFrontPanelBrightness::OBJECT.mParameters)
{
    Context.mShown.ipcHub = this;
}
