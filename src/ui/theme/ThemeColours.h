/*
 * Holds the look of the user interface as one object with start values, which QML reads through
 * properties and widget windows get through WidgetColours. The properties are tied straight to the
 * private fields by MEMBER, so a field and its property line have to be renamed together. All
 * properties except scaleFactor are CONSTANT: QML bindings to them don't follow later changes.
 * Several are records from ThemeRecords.h, and their initialisers below rely on the order of the
 * fields there.
 */
#pragma once

#include "ThemeRecords.h"

#include <QObject>
#include <QPalette>

class QJSEngine;
class QQmlEngine;

/// The colours, line widths and spacings of everything that is drawn. QML reads them as the singleton "Theme"; pages
/// take theirs from Style.qml, which gives them the names of their use.
class cThemeColours : public QObject {
    Q_OBJECT
    Q_PROPERTY(cGRGraphColours grGraphActive MEMBER mGRGraphActive CONSTANT)
    Q_PROPERTY(cGRGraphColours grGraphBypassed MEMBER mGRGraphBypassed CONSTANT)
    Q_PROPERTY(cPEQGraphColours peqGraphActive MEMBER mPEQGraphActive CONSTANT)
    Q_PROPERTY(cPEQGraphColours peqGraphBypassed MEMBER mPEQGraphBypassed CONSTANT)
    Q_PROPERTY(cGraphLineColours graphLine MEMBER mGraphLine CONSTANT)
    Q_PROPERTY(cRotaryColours rotaryColours MEMBER mRotaryColours CONSTANT)
    Q_PROPERTY(QColor mainThemeColour MEMBER mMainThemeColour CONSTANT)
    Q_PROPERTY(QColor peqZeroLineColour MEMBER mPEQZeroLineColour CONSTANT)
    Q_PROPERTY(QColor tftActiveColour MEMBER mTFTActiveColour CONSTANT)
    Q_PROPERTY(QColor blockingLayerColour MEMBER mBlockingLayerColour CONSTANT)
    Q_PROPERTY(QColor virtualSoundCheckColour MEMBER mVirtualSoundCheckColour CONSTANT)
    Q_PROPERTY(QColor panIndicatorColour MEMBER mPanIndicatorColour CONSTANT)
    Q_PROPERTY(QColor routingPostColour MEMBER mRoutingPostColour CONSTANT)
    Q_PROPERTY(QColor routingPreColour MEMBER mRoutingPreColour CONSTANT)
    Q_PROPERTY(cLEDColours ledColours MEMBER mLEDColours CONSTANT)
    Q_PROPERTY(double scaleFactor MEMBER mScaleFactor NOTIFY scaleFactorChanged)
    Q_PROPERTY(QString productName MEMBER mProductName CONSTANT)
    Q_PROPERTY(double majorSpacing MEMBER mMajorSpacing CONSTANT)
    Q_PROPERTY(double minorSpacing MEMBER mMinorSpacing CONSTANT)
    Q_PROPERTY(double panelGap MEMBER mPanelGap CONSTANT)
    Q_PROPERTY(double maxRoutingBarWidth MEMBER mMaxRoutingBarWidth CONSTANT)
    Q_PROPERTY(cListItemColours listItem MEMBER mListItem CONSTANT)
    Q_PROPERTY(QColor copyColour MEMBER mCopyColour CONSTANT)
    Q_PROPERTY(QColor pasteColour MEMBER mPasteColour CONSTANT)
    Q_PROPERTY(QColor resetColour MEMBER mResetColour CONSTANT)
    Q_PROPERTY(QColor listenColour MEMBER mListenColour CONSTANT)
    Q_PROPERTY(cBankViewColours bankViewColours MEMBER mBankViewColours CONSTANT)
    Q_PROPERTY(QColor formBackgroundColour MEMBER mFormBackgroundColour CONSTANT)
    Q_PROPERTY(int ioCellSize MEMBER mIOCellSize CONSTANT)
    Q_PROPERTY(cAMMColours ammColours MEMBER mAMMColours CONSTANT)
    Q_PROPERTY(double editorScaleFactor MEMBER mEditorScaleFactor CONSTANT)

public:
    cThemeColours();

    /// Null, with a trace, before start-up has made the theme and after shutdown.
    static cThemeColours *Instance();
    // Has the form that Qt calls for a registered singleton. Both arguments are unused, and the
    // object stays owned by C++, so the engine won't delete it.
    static QObject *SingletonProvider(QQmlEngine *, QJSEngine *);

    /// For windows that are made of widgets: file dialogs and the help.
    QPalette WidgetColours() const;

signals:
    // Sent by the code that moc makes for the property when QML writes a different value; C++ that
    // sets mScaleFactor directly has to emit it itself.
    void scaleFactorChanged();

private:
    // By position: line colour, line width, then the fill from white at the top to black at the
    // bottom.
    cGRGraphColours mGRGraphActive{"#FFFFFF", 2.0, "#FFFFFF", "#000000"};
    // Top and bottom alike make the fill flat. The width stays 2.0, so only colours differ from
    // the active graph.
    cGRGraphColours mGRGraphBypassed{"#E1E1E1", 2.0, "#E1E1E1", "#E1E1E1"};
    // By position, in the order overview, HPF, LPF, side chain LPF, LF, LM, HM, HF. The LPF shares
    // yellow with the overview, and HF shares red with the side chain LPF.
    cPEQGraphColours mPEQGraphActive{"#FFFF00", "#00FF00", "#FFFF00", "#FF0000",
                                     "#FF00FF", "#00FFFF", "#0000FF", "#FF0000"};
    // One grey for all eight, so bypassed bands can't be told apart by colour.
    cPEQGraphColours mPEQGraphBypassed{"#7F7F7F", "#7F7F7F", "#7F7F7F", "#7F7F7F",
                                       "#7F7F7F", "#7F7F7F", "#7F7F7F", "#7F7F7F"};
    // Named initialisers must keep the order of the struct. mScaleMinor is also the window
    // background in WidgetColours.
    cGraphLineColours mGraphLine{.mScaleMajor = "#3F3F3F", .mScaleMinor = "#1F1F1F"};
    cRotaryColours mRotaryColours{.mTickColour = "#000000", .mArcColour = "#FF0000"};
    // Its darker form also marks disabled text in widget windows.
    QColor mMainThemeColour = "#E1E1E1";
    QColor mPEQZeroLineColour = "#FFFFFF";
    QColor mTFTActiveColour = "#F7AD34";
    // Alpha comes first in this notation: 0x80 is 128 of 255, so black at about half strength.
    QColor mBlockingLayerColour = "#80000000";
    QColor mVirtualSoundCheckColour = "#FF5A00";
    QColor mPanIndicatorColour = "#FF0000";
    QColor mRoutingPostColour = "#B411CC";
    QColor mRoutingPreColour = "#1EF01E";
    cLEDColours mLEDColours{.mOff = "#000000",
                            .mRed = "#FF0000",
                            .mGreen = "#00FF00",
                            .mYellow = "#FFFF00",
                            .mBlue = "#0000FF",
                            .mMagenta = "#FF00FF",
                            .mCyan = "#00FFFF",
                            .mWhite = "#FFFFFF"};
    double mScaleFactor = 1.0;
    QString mProductName = "";
    double mMajorSpacing = 25.0;
    double mMinorSpacing = 8.0;
    double mPanelGap = 12.0;
    double mMaxRoutingBarWidth = 16.0;
    // mInactiveColour, mSelectedColour and mUnselectedColour also reach widget windows, as button,
    // highlight and highlighted text. mOverwriteColour is red with its 255 divided by 1.3, about
    // 196.
    cListItemColours mListItem{.mDefaultBorderColour = "#B9DFF9",
                               .mSelectedBorderColour = "#39B54A",
                               .mSelectedSpecialNextColour = "#F19429",
                               .mSelectedSpecialColour = "#F19429",
                               .mSelectedNextColour = "#F9ED32",
                               .mSelectedColour = "#00AEEF",
                               .mNextColour = "#39B54A",
                               .mHoldColour = "#0A5A78",
                               .mInactiveColour = "#3C3C3C",
                               .mOverwriteColour = QColor(Qt::red).darker(130),
                               .mUnselectedColour = "#000000",
                               .mInactiveBorderColour = "#58595B",
                               .mRecallProgressColour = "#00FF00"};
    QColor mCopyColour = "#00FF00";
    QColor mPasteColour = "#0000FF";
    QColor mResetColour = "#FF0000";
    QColor mListenColour = "#FFFF00";
    cBankViewColours mBankViewColours{.mMasterSectionBackground = "#7F7F7F",
                                      .mStripBackground = "#000000",
                                      .mSelectedStripBackground = "#00FF00",
                                      .mStripBorder = "#7F7F7F",
                                      .mGEQFaderFlip = "#FF0000"};
    QColor mFormBackgroundColour = "#828282";
    int mIOCellSize = 28;
    // By position, mAMM1 to mAMM4; all four start alike.
    cAMMColours mAMMColours{"#7F7F7F", "#7F7F7F", "#7F7F7F", "#7F7F7F"};
    // CONSTANT, unlike scaleFactor, so bindings to it aren't updated.
    double mEditorScaleFactor = 1.0;
};

/// Null before start-up has made the theme, and after the pages have gone.
extern cThemeColours *gThemeColours;
