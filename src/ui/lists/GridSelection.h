#pragma once

#include "QQmlObjectListModel.h"

#include <QColor>
#include <QPointer>
#include <QSize>

/// A picker: a popup of tabs, each a grid of buttons, in which the user chooses channels, sources, scenes and the like.
/// A backend builds one for every opening, without a parent, and returns it to QML, which then owns it:
///
///     auto *Picker = new cGridSelectionTabsBackend({.mGridType = SOURCES, .mTitle = tr("Select Source"),
///                                                   .mResultObject = this});
///     Picker->AddPage({.mTitle = tr("Inputs"), .mColumns = 8}, {{.mText = "1", .mParam1 = 0}, ...});
///     return Picker;
///
/// The answer goes to invokable functions of the result object, by name:
///
///     gridItemChosen(int GridType, int Param1, int Param2)                     eChooseOne
///     gridItemsChosen(int GridType, QList<int> Params)                         eChooseSeveral...
///     gridItemsChanged(int GridType, QList<int> Params, QList<bool> Selected)  eChangeSeveral...
///     updateGridItem(QObject *Item, int GridType)    for each place of the grid, on every updateGridItems()
///
/// One that returns false has done nothing: somebody else was faster while the picker was open, and the user is told.
///
/// and before it to those that the picker's settings promise, with the same arguments. They return a text, which is
/// empty when there is nothing to say: validateGridItemsChosen, validateGridItemsChanged (the text keeps the picker
/// open); shouldConfirmGridItemChosen, shouldConfirmGridItemsChosen, shouldConfirmGridItemsChanged (the text is asked).

/// The last four end with OK, and the user may select any number of items. Pairs report both parameters of each item,
/// the others only the first.
enum eGridSelectionMode {
    eChooseOne = 0,
    eChooseSeveral = 1,
    eChooseSeveralPairs = 2,
    eChangeSeveral = 3,
    eChangeSeveralPairs = 4,
};

struct sGridSelectionItem {
    QString mText = {};
    int mParam1 = 0;
    int mParam2 = 0;
    bool mSelected = false;
    bool mSelectable = true;
    /// The present value, where one is chosen.
    bool mHighlighted = false;
    bool mVisible = true;
    /// The smallest font to which the text may shrink.
    int mMinimumPixelSize = 10;
    bool mDimmedText = false;
    /// Shown while the pointer is over the item.
    QString mHoveredInfo = {};
    /// Of the frame; an invalid colour is the theme's.
    QColor mBorderColour = {};
};

struct sGridSelectionPage {
    QString mTitle = {};
    int mColumns = 1;
    int mItemWidth = 0;
    int mItemHeight = 0;
    /// Shown when there are no items.
    QString mEmptyInfo = {};
    bool mElideLabels = false;
};

struct sGridSelectionTabs {
    /// The builder's own number for this picker: it comes back with every answer.
    int mGridType = 0;
    eGridSelectionMode mSelectionMode = eChooseOne;
    QString mTitle = {};
    QPointer<QObject> mResultObject = {};
    int mInitialTab = 0;
    /// A choice beside the tabs; none when empty.
    QString mTopLevelChoice = {};
    bool mTopLevelChoiceActive = false;
    int mTopLevelChoiceParam1 = 0;
    int mTopLevelChoiceParam2 = 0;
    int mMinimumWidth = 0;
    int mMinimumHeight = 0;
    /// The result object has the functions whose names begin with shouldConfirm, or validate.
    bool mMayNeedConfirm = false;
    bool mHasValidation = false;
};

class cGridSelectionBackendItem : public QObject, private sGridSelectionItem {
    Q_OBJECT
    Q_PROPERTY(QString text READ GetText NOTIFY textChanged)
    Q_PROPERTY(bool selected MEMBER mSelected NOTIFY selectedChanged)
    Q_PROPERTY(bool initialSelected MEMBER mInitialSelected CONSTANT)
    Q_PROPERTY(bool selectable MEMBER mSelectable CONSTANT)
    Q_PROPERTY(bool highlighted MEMBER mHighlighted CONSTANT)
    Q_PROPERTY(bool visible MEMBER mVisible CONSTANT)
    Q_PROPERTY(int param1 MEMBER mParam1 CONSTANT)
    Q_PROPERTY(int param2 MEMBER mParam2 CONSTANT)
    Q_PROPERTY(int minimumPixelSize MEMBER mMinimumPixelSize CONSTANT)
    Q_PROPERTY(bool dimmedText READ IsDimmed NOTIFY dimmedTextChanged)
    Q_PROPERTY(QString hoveredInfoString READ GetHoveredInfo NOTIFY hoveredInfoStringChanged)
    Q_PROPERTY(bool hasBorderColour READ HasBorderColour NOTIFY borderColourChanged)
    Q_PROPERTY(QColor borderColour READ GetBorderColour NOTIFY borderColourChanged)

public:
    cGridSelectionBackendItem(const sGridSelectionItem &Item, QObject *Parent);

    /// What the builder gave and what has changed since.
    const sGridSelectionItem &Get() const { return *this; }

    void setText(const QString &Text);
    void setDimmedText(bool Dimmed);
    void setHoveredInfo(const QString &Info);
    void setBorderColour(const QColor &Colour);

signals:
    void textChanged();
    void selectedChanged();
    void dimmedTextChanged();
    void hoveredInfoStringChanged();
    void borderColourChanged();

private:
    QString GetText() const { return mText; }
    bool IsDimmed() const { return mDimmedText; }
    QString GetHoveredInfo() const { return mHoveredInfo; }
    bool HasBorderColour() const { return mBorderColour.isValid(); }
    QColor GetBorderColour() const { return mBorderColour; }

    const bool mInitialSelected;
};

class cGridSelectionBackend : public QObject, private sGridSelectionPage {
    Q_OBJECT
    Q_PROPERTY(QString title MEMBER mTitle CONSTANT)
    Q_PROPERTY(QString emptyInfoString MEMBER mEmptyInfo CONSTANT)
    Q_PROPERTY(int columns MEMBER mColumns CONSTANT)
    Q_PROPERTY(int rows READ GetRows CONSTANT)
    Q_PROPERTY(int itemWidth MEMBER mItemWidth CONSTANT)
    Q_PROPERTY(int itemHeight MEMBER mItemHeight CONSTANT)
    Q_PROPERTY(QQmlObjectListModel<cGridSelectionBackendItem> *items MEMBER mItems CONSTANT)
    Q_PROPERTY(bool elideLabels MEMBER mElideLabels CONSTANT)

public:
    /// The items fill the rows from left to right.
    cGridSelectionBackend(const sGridSelectionPage &Page, const QVector<sGridSelectionItem> &Items, QObject *Parent);

    const QQmlObjectListModel<cGridSelectionBackendItem> &Items() const { return *mItems; }
    /// Of the whole grid, with the check boxes of rows and page where several items can be chosen.
    QSize GetSize(bool WithCheckBoxes) const;

private:
    int GetRows() const { return (mItems->count() + mColumns - 1) / mColumns; }

    QQmlObjectListModel<cGridSelectionBackendItem> *const mItems;
};

class cGridSelectionTabsBackend : public QObject, private sGridSelectionTabs {
    Q_OBJECT
    Q_PROPERTY(int gridType MEMBER mGridType CONSTANT)
    Q_PROPERTY(QString title MEMBER mTitle CONSTANT)
    Q_PROPERTY(QQmlObjectListModel<cGridSelectionBackend> *grids MEMBER mGrids CONSTANT)
    Q_PROPERTY(int initialTab READ GetInitialTab NOTIFY initialTabChanged)
    Q_PROPERTY(int width READ GetWidth CONSTANT)
    Q_PROPERTY(int height READ GetHeight CONSTANT)
    Q_PROPERTY(bool isSingleSelectionMode READ IsSingleSelectionMode CONSTANT)
    Q_PROPERTY(bool isChangedOnlyMode READ IsChangedOnlyMode CONSTANT)
    Q_PROPERTY(bool isSingleParamMode READ IsSingleParamMode CONSTANT)
    Q_PROPERTY(bool hasTopLevelChoice READ HasTopLevelChoice CONSTANT)
    Q_PROPERTY(QString topLevelChoice MEMBER mTopLevelChoice CONSTANT)
    Q_PROPERTY(bool topLevelChoiceActive MEMBER mTopLevelChoiceActive CONSTANT)
    Q_PROPERTY(int topLevelChoiceParam1 MEMBER mTopLevelChoiceParam1 CONSTANT)
    Q_PROPERTY(int topLevelChoiceParam2 MEMBER mTopLevelChoiceParam2 CONSTANT)
    Q_PROPERTY(bool mayNeedConfirm MEMBER mMayNeedConfirm CONSTANT)
    Q_PROPERTY(bool hasValidation MEMBER mHasValidation CONSTANT)
    /// The page clears it before it answers, so that the unit's reaction does not change a closing picker.
    Q_PROPERTY(bool itemUpdatesActive MEMBER mItemUpdatesActive NOTIFY itemUpdatesActiveChanged)

public:
    explicit cGridSelectionTabsBackend(const sGridSelectionTabs &Settings);

    /// Returns the buttons of the items, in their order.
    const QQmlObjectListModel<cGridSelectionBackendItem> &AddPage(const sGridSelectionPage &Page,
                                                                  const QVector<sGridSelectionItem> &Items);
    void SetInitialTab(int Tab);

    Q_INVOKABLE QObject *resultObject() const { return mResultObject; }

signals:
    /// Builders connect to it what tells that items may have to look different.
    void updateGridItems();
    void initialTabChanged();
    void itemUpdatesActiveChanged();

private:
    int GetInitialTab() const { return mInitialTab; }
    int GetWidth() const;
    int GetHeight() const;
    bool IsSingleSelectionMode() const { return mSelectionMode == eChooseOne; }
    bool IsChangedOnlyMode() const { return mSelectionMode >= eChangeSeveral; }
    bool IsSingleParamMode() const { return mSelectionMode == eChooseSeveral || mSelectionMode == eChangeSeveral; }
    bool HasTopLevelChoice() const { return !mTopLevelChoice.isEmpty(); }

    QQmlObjectListModel<cGridSelectionBackend> *const mGrids;
    bool mItemUpdatesActive = true;
};
