/*
 * Holds what a picker shows and works out how large it has to be. The tabs object owns its pages
 * and each page its items, so all go with it. Setters signal only real changes, which lets a
 * builder set everything again on each updateGridItems. Pages have to be added before QML reads
 * width and height, which are constant to it.
 */
#include "GridSelection.h"

#include <QQmlEngine>

#include <algorithm>

namespace {

template <class tValue>
bool Changes(tValue &Value, const tValue &NewValue)
{
    // The exchange returns the old value, so the new one is stored in any case and the comparison
    // tells whether it differs.
    return std::exchange(Value, NewValue) != NewValue;
}

} // namespace

// The copy in mInitialSelected is const: it still tells how the item began after QML has changed
// selected.
cGridSelectionBackendItem::cGridSelectionBackendItem(const sGridSelectionItem &Item, QObject *Parent)
    : QObject(Parent), sGridSelectionItem(Item), mInitialSelected(Item.mSelected)
{
}

void cGridSelectionBackendItem::setText(const QString &Text)
{
    if (Changes(mText, Text))
        emit textChanged();
}

void cGridSelectionBackendItem::setDimmedText(bool Dimmed)
{
    if (Changes(mDimmedText, Dimmed))
        emit dimmedTextChanged();
}

void cGridSelectionBackendItem::setHoveredInfo(const QString &Info)
{
    if (Changes(mHoveredInfo, Info))
        emit hoveredInfoStringChanged();
}

void cGridSelectionBackendItem::setBorderColour(const QColor &Colour)
{
    if (Changes(mBorderColour, Colour))
        emit borderColourChanged();
}

cGridSelectionBackend::cGridSelectionBackend(const sGridSelectionPage &Page, const QVector<sGridSelectionItem> &Items,
                                             QObject *Parent)
    : QObject(Parent), sGridSelectionPage(Page), mItems(new QQmlObjectListModel<cGridSelectionBackendItem>(this))
{
    QList<cGridSelectionBackendItem *> Backends;
    for (const sGridSelectionItem &Item : Items)
        Backends.append(new cGridSelectionBackendItem(Item, this));
    mItems->append(Backends);
}

// Check boxes add one column and one row, both as thick as an item is high. With 8 columns of 100
// and 2 rows of 40 the grid is 800 by 80, with check boxes 840 by 120. GetRows divides by
// mColumns, which must not be 0.
QSize cGridSelectionBackend::GetSize(bool WithCheckBoxes) const
{
    const int CheckBoxes = WithCheckBoxes ? mItemHeight : 0;
    return {mColumns * mItemWidth + CheckBoxes, GetRows() * mItemHeight + CheckBoxes};
}

cGridSelectionTabsBackend::cGridSelectionTabsBackend(const sGridSelectionTabs &Settings)
    : sGridSelectionTabs(Settings), mGrids(new QQmlObjectListModel<cGridSelectionBackend>(this))
{
    if (!mResultObject)
        return;
    // QML would take over one without a parent, such as a member of a backend, as soon as it asks for it.
    QQmlEngine::setObjectOwnership(mResultObject, QQmlEngine::CppOwnership);
    // The page then finds that nobody is left to answer, and closes.
    connect(mResultObject, &QObject::destroyed, this, &cGridSelectionTabsBackend::updateGridItems,
            Qt::QueuedConnection);
}

const QQmlObjectListModel<cGridSelectionBackendItem> &
cGridSelectionTabsBackend::AddPage(const sGridSelectionPage &Page, const QVector<sGridSelectionItem> &Items)
{
    auto *Grid = new cGridSelectionBackend(Page, Items, this);
    mGrids->append(Grid);
    return Grid->Items();
}

void cGridSelectionTabsBackend::SetInitialTab(int Tab)
{
    if (Changes(mInitialTab, Tab))
        emit initialTabChanged();
}

int cGridSelectionTabsBackend::GetWidth() const
{
    constexpr int TAB_WIDTH = 120;
    constexpr int MOST_FOR_TABS = 900;
    const int Pages = mGrids->count();
    // Up to 7 tabs get 120 each; more share 900, so 9 get 100 each. The inner max avoids a
    // division by zero while there are no pages.
    int Width = std::max(mMinimumWidth, std::min(TAB_WIDTH, MOST_FOR_TABS / std::max(Pages, 1)) * Pages);
    for (int i = 0; i < Pages; ++i)
        Width = std::max(Width, mGrids->itemAt(i)->GetSize(!IsSingleSelectionMode()).width());
    return Width;
}

int cGridSelectionTabsBackend::GetHeight() const
{
    constexpr int TITLE = 80;
    constexpr int TITLE_AND_TABS = 120;
    const int Pages = mGrids->count();
    int Height = 0;
    for (int i = 0; i < Pages; ++i)
        Height = std::max(Height, mGrids->itemAt(i)->GetSize(!IsSingleSelectionMode()).height());
    // A single page shows no tabs and needs less above it: a grid 320 high gives 400 alone and 440
    // beside others, unless the minimum is greater.
    return std::max(mMinimumHeight, Height + (Pages > 1 ? TITLE_AND_TABS : TITLE));
}
