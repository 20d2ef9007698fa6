/*
 * Groups theme colours into small value types. Q_GADGET gives each struct properties without
 * making it a QObject, so QML gets a copy of a whole record and then picks a field from it. The
 * fields are public and there are no constructors, which lets cThemeColours fill the records with
 * braces. A new record needs the macro, a Q_DECLARE_METATYPE line at the end, and a registration
 * under its name in the cThemeColours constructor.
 */
#pragma once

#include <QColor>
#include <QMetaType>

// Colours that belong together, as values that QML reads field by field.

struct cGRGraphColours {
    // The macro ends in a private section, so the public: before the fields is needed: with
    // private fields the braces in cThemeColours would not compile.
    Q_GADGET
    Q_PROPERTY(QColor mainLineColour MEMBER mMainLineColour CONSTANT)
    Q_PROPERTY(double mainLineWidth MEMBER mMainLineWidth CONSTANT)
    Q_PROPERTY(QColor fillColourTop MEMBER mFillColourTop CONSTANT)
    Q_PROPERTY(QColor fillColourBottom MEMBER mFillColourBottom CONSTANT)

public:
    QColor mMainLineColour;
    // A double has no start value of its own, unlike QColor, which starts out invalid.
    double mMainLineWidth = 0;
    QColor mFillColourTop;
    QColor mFillColourBottom;
};

// Eight fields of one type, filled by position: swapping two of them still compiles, but gives the
// bands each other's colours.
struct cPEQGraphColours {
    Q_GADGET
    Q_PROPERTY(QColor overviewColour MEMBER mOverviewColour CONSTANT)
    Q_PROPERTY(QColor hpfBandColour MEMBER mHPFBandColour CONSTANT)
    Q_PROPERTY(QColor lpfBandColour MEMBER mLPFBandColour CONSTANT)
    Q_PROPERTY(QColor sideChainLPFBandColour MEMBER mSideChainLPFBandColour CONSTANT)
    Q_PROPERTY(QColor lfBandColour MEMBER mLFBandColour CONSTANT)
    Q_PROPERTY(QColor lmBandColour MEMBER mLMBandColour CONSTANT)
    Q_PROPERTY(QColor hmBandColour MEMBER mHMBandColour CONSTANT)
    Q_PROPERTY(QColor hfBandColour MEMBER mHFBandColour CONSTANT)

public:
    QColor mOverviewColour;
    QColor mHPFBandColour;
    QColor mLPFBandColour;
    QColor mSideChainLPFBandColour;
    QColor mLFBandColour;
    QColor mLMBandColour;
    QColor mHMBandColour;
    QColor mHFBandColour;
};

// Filled by field name, so a changed order here has to be followed in the initialiser.
struct cGraphLineColours {
    Q_GADGET
    Q_PROPERTY(QColor scaleMajor MEMBER mScaleMajor CONSTANT)
    Q_PROPERTY(QColor scaleMinor MEMBER mScaleMinor CONSTANT)

public:
    QColor mScaleMajor;
    QColor mScaleMinor;
};

struct cRotaryColours {
    Q_GADGET
    Q_PROPERTY(QColor tickColour MEMBER mTickColour CONSTANT)
    Q_PROPERTY(QColor arcColour MEMBER mArcColour CONSTANT)

public:
    QColor mTickColour;
    QColor mArcColour;
};

// Filled by field name; a field left out there would be an invalid QColor.
struct cLEDColours {
    Q_GADGET
    Q_PROPERTY(QColor off MEMBER mOff CONSTANT)
    Q_PROPERTY(QColor red MEMBER mRed CONSTANT)
    Q_PROPERTY(QColor green MEMBER mGreen CONSTANT)
    Q_PROPERTY(QColor yellow MEMBER mYellow CONSTANT)
    Q_PROPERTY(QColor blue MEMBER mBlue CONSTANT)
    Q_PROPERTY(QColor magenta MEMBER mMagenta CONSTANT)
    Q_PROPERTY(QColor cyan MEMBER mCyan CONSTANT)
    Q_PROPERTY(QColor white MEMBER mWhite CONSTANT)

public:
    QColor mOff;
    QColor mRed;
    QColor mGreen;
    QColor mYellow;
    QColor mBlue;
    QColor mMagenta;
    QColor mCyan;
    QColor mWhite;
};

// The order of the thirteen fields is also that of the named initialisers in cThemeColours, so a
// new one goes in at the same place in both.
struct cListItemColours {
    Q_GADGET
    Q_PROPERTY(QColor defaultBorderColour MEMBER mDefaultBorderColour CONSTANT)
    Q_PROPERTY(QColor selectedBorderColour MEMBER mSelectedBorderColour CONSTANT)
    Q_PROPERTY(QColor selectedSpecialNextColour MEMBER mSelectedSpecialNextColour CONSTANT)
    Q_PROPERTY(QColor selectedSpecialColour MEMBER mSelectedSpecialColour CONSTANT)
    Q_PROPERTY(QColor selectedNextColour MEMBER mSelectedNextColour CONSTANT)
    Q_PROPERTY(QColor selectedColour MEMBER mSelectedColour CONSTANT)
    Q_PROPERTY(QColor nextColour MEMBER mNextColour CONSTANT)
    Q_PROPERTY(QColor holdColour MEMBER mHoldColour CONSTANT)
    Q_PROPERTY(QColor inactiveColour MEMBER mInactiveColour CONSTANT)
    Q_PROPERTY(QColor overwriteColour MEMBER mOverwriteColour CONSTANT)
    Q_PROPERTY(QColor unselectedColour MEMBER mUnselectedColour CONSTANT)
    Q_PROPERTY(QColor inactiveBorderColour MEMBER mInactiveBorderColour CONSTANT)
    Q_PROPERTY(QColor recallProgressColour MEMBER mRecallProgressColour CONSTANT)

public:
    QColor mDefaultBorderColour;
    QColor mSelectedBorderColour;
    QColor mSelectedSpecialNextColour;
    QColor mSelectedSpecialColour;
    QColor mSelectedNextColour;
    QColor mSelectedColour;
    QColor mNextColour;
    QColor mHoldColour;
    QColor mInactiveColour;
    QColor mOverwriteColour;
    QColor mUnselectedColour;
    QColor mInactiveBorderColour;
    QColor mRecallProgressColour;
};

// A field isn't visible to QML by itself: it needs a Q_PROPERTY line whose MEMBER names it.
struct cBankViewColours {
    Q_GADGET
    Q_PROPERTY(QColor masterSectionBackground MEMBER mMasterSectionBackground CONSTANT)
    Q_PROPERTY(QColor stripBackground MEMBER mStripBackground CONSTANT)
    Q_PROPERTY(QColor selectedStripBackground MEMBER mSelectedStripBackground CONSTANT)
    Q_PROPERTY(QColor stripBorder MEMBER mStripBorder CONSTANT)
    Q_PROPERTY(QColor geqFaderFlip MEMBER mGEQFaderFlip CONSTANT)

public:
    QColor mMasterSectionBackground;
    QColor mStripBackground;
    QColor mSelectedStripBackground;
    QColor mStripBorder;
    QColor mGEQFaderFlip;
};

// Filled by position, so the first value in the braces is amm1. A fifth colour would need its own
// field and property, since QML reaches them by name and not by index.
struct cAMMColours {
    Q_GADGET
    Q_PROPERTY(QColor amm1 MEMBER mAMM1 CONSTANT)
    Q_PROPERTY(QColor amm2 MEMBER mAMM2 CONSTANT)
    Q_PROPERTY(QColor amm3 MEMBER mAMM3 CONSTANT)
    Q_PROPERTY(QColor amm4 MEMBER mAMM4 CONSTANT)

public:
    QColor mAMM1;
    QColor mAMM2;
    QColor mAMM3;
    QColor mAMM4;
};

// These lines need the complete types, so they follow the structs. They let a QVariant carry a
// record.
Q_DECLARE_METATYPE(cGRGraphColours)
Q_DECLARE_METATYPE(cPEQGraphColours)
Q_DECLARE_METATYPE(cGraphLineColours)
Q_DECLARE_METATYPE(cRotaryColours)
Q_DECLARE_METATYPE(cLEDColours)
Q_DECLARE_METATYPE(cListItemColours)
Q_DECLARE_METATYPE(cBankViewColours)
Q_DECLARE_METATYPE(cAMMColours)
