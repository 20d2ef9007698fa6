#pragma once

#include <QColor>
#include <QFont>

/// A font with the two heights that drawing code asks for again and again.
struct sScaledFont {
    QFont mFont;
    bool mMetricsValid = false;
    int mAscent = 0;
    int mDescent = 0;
    int mHeight = 0;

    /// Measures the font unless that has been done.
    void UpdateMetrics();
};

struct sFontStyle {
    sScaledFont *mFont;
    const QColor *mColour;
};

/// The fonts of what is drawn outside QML: each size as it is, and scaled for the screen.
class cFontManager {
public:
    /// Does nothing when there is a manager already.
    static void Init(float Scale);
    /// Ends the program when there is no manager yet.
    static cFontManager *Instance();
    static void Cleanup();

    /// Two points larger than the scale alone would make it, and never below 4 points.
    static sScaledFont CreateScaledFont(const QFont &Font, float Scale);

private:
    explicit cFontManager(float Scale) : mScale(Scale) { }

    static QFont Font(int PointSize, int Weight = -1) { return QFont("Arial", PointSize, Weight); }
    sScaledFont Scaled(const QFont &Font) const { return CreateScaledFont(Font, mScale); }

    static cFontManager *mInstance;
    float mScale;

public:
    QFont mFont6 = Font(6), mFont6Bold = Font(6, QFont::Bold);
    QFont mFont7 = Font(7), mFont7Bold = Font(7, QFont::Bold);
    QFont mFont8 = Font(8), mFont8Bold = Font(8, QFont::Bold), mFont8DemiBold = Font(8, QFont::DemiBold),
          mFont8BoldAlt = Font(8, QFont::Bold);
    QFont mFont9 = Font(9), mFont9Bold = Font(9, QFont::Bold);
    QFont mFont10 = Font(10), mFont10Bold = Font(10, QFont::Bold), mFont10BoldAlt = Font(10, QFont::Bold),
          mFont10Black = Font(10, QFont::Black);
    QFont mFont11 = Font(11);
    QFont mFont12 = Font(12), mFont12Bold = Font(12, QFont::Bold), mFont12Black = Font(12, QFont::Black);
    QFont mFont13 = Font(13);
    QFont mFont14 = Font(14), mFont14Bold = Font(14, QFont::Bold);
    QFont mFont15 = Font(15);
    QFont mFont16 = Font(16), mFont16Bold = Font(16, QFont::Bold);
    QFont mFont18 = Font(18);
    QFont mFont20 = Font(20), mFont20Bold = Font(20, QFont::Bold);
    QFont mFont24Bold = Font(24, QFont::Bold), mFont24 = Font(24);

    sScaledFont mScaledFont6 = Scaled(mFont6), mScaledFont6Bold = Scaled(mFont6Bold);
    sScaledFont mScaledFont7 = Scaled(mFont7), mScaledFont7Bold = Scaled(mFont7Bold);
    sScaledFont mScaledFont8 = Scaled(mFont8), mScaledFont8Bold = Scaled(mFont8Bold),
                mScaledFont8DemiBold = Scaled(mFont8DemiBold), mScaledFont8BoldAlt = Scaled(mFont8BoldAlt);
    sScaledFont mScaledFont9 = Scaled(mFont9), mScaledFont9Bold = Scaled(mFont9Bold);
    sScaledFont mScaledFont10 = Scaled(mFont10), mScaledFont10Bold = Scaled(mFont10Bold),
                mScaledFont10BoldAlt = Scaled(mFont10BoldAlt), mScaledFont10Black = Scaled(mFont10Black);
    sScaledFont mScaledFont11 = Scaled(mFont11);
    sScaledFont mScaledFont12 = Scaled(mFont12), mScaledFont12Bold = Scaled(mFont12Bold),
                mScaledFont12Black = Scaled(mFont12Black);
    sScaledFont mScaledFont13 = Scaled(mFont13);
    sScaledFont mScaledFont14 = Scaled(mFont14), mScaledFont14Bold = Scaled(mFont14Bold);
    sScaledFont mScaledFont15 = Scaled(mFont15);
    sScaledFont mScaledFont16 = Scaled(mFont16), mScaledFont16Bold = Scaled(mFont16Bold);
    sScaledFont mScaledFont18 = Scaled(mFont18);
    sScaledFont mScaledFont20 = Scaled(mFont20), mScaledFont20Bold = Scaled(mFont20Bold);
    sScaledFont mScaledFont24Bold = Scaled(mFont24Bold), mScaledFont24 = Scaled(mFont24);

    static inline const QColor WHITE = "#FFFFFF", GREY = "#828282", BLACK = "#000000";
    sFontStyle mWhiteTextStyle{&mScaledFont12, &WHITE};
    sFontStyle mGreyTextStyle{&mScaledFont12, &GREY};
    sFontStyle mBlackTextStyle{&mScaledFont12, &BLACK};
};
