/*
 * Holds process-wide scaling factors, all 1.0 until they are set.
 */
#pragma once

#include <QGuiApplication>

/// The factors by which drawing outside QML multiplies its pixel sizes.
class cScreenScaling {
public:
    static double GetScalingFactor() { return mScreenScalingFactor; }
    static void SetScalingFactor(double Factor)
    {
        mScreenScalingFactor = Factor;
        // Needs the QGuiApplication to exist. Factor 1.5 at pixel ratio 2 gives 3.0; a later
        // change of the ratio is not seen until the next call.
        mQMLFontScalingFactor = Factor * qGuiApp->devicePixelRatio();
    }
    static double GetQMLFontScalingFactor() { return mQMLFontScalingFactor; }
    static double GetPlatformDpiFontScale() { return 1.0; }
    static void SetPixelDensity(double Density) { mPixelDensity = Density; }
    static double GetPixelDenisty() { return mPixelDensity; }

    static inline double mScreenScalingFactor = 1.0;
    static inline double mQMLFontScalingFactor = 1.0;
    static inline double mPixelDensity = 1.0;
};
