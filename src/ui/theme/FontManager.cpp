/*
 * Keeps one font manager for the whole program and makes scaled copies of fonts. Init has to come
 * before the first Instance, and after Cleanup the pointers that Instance gave are no longer
 * valid.
 */
#include "FontManager.h"

#include <QFontMetrics>

cFontManager *cFontManager::mInstance = nullptr;

void sScaledFont::UpdateMetrics()
{
    if (mMetricsValid)
        return;
    const QFontMetrics Metrics(mFont);
    mAscent = Metrics.ascent();
    mDescent = Metrics.descent();
    mHeight = mAscent + mDescent + 1;
    mMetricsValid = true;
}

void cFontManager::Init(float Scale)
{
    if (!mInstance)
        mInstance = new cFontManager(Scale);
}

cFontManager *cFontManager::Instance()
{
    if (!mInstance)
        qFatal("%s Cannot use fonts before Init in main e.g. globals", __FILE__);
    return mInstance;
}

void cFontManager::Cleanup()
{
    delete mInstance;
    mInstance = nullptr;
}

sScaledFont cFontManager::CreateScaledFont(const QFont &Font, float Scale)
{
    // 10 points at scale 1.5 give 17; 6 points at 0.25 give 3.5, which becomes 4.
    const float PointSize = static_cast<float>(Font.pointSize()) * Scale + 2.0f;
    return {.mFont = QFont(Font.family(), PointSize > 4.0f ? static_cast<int>(PointSize) : 4, Font.weight(),
                           Font.style() != QFont::StyleNormal)};
}
