#pragma once

#include <QLayout>

#include <memory>

/// The base of layouts with two places. Indexes count the places that are taken, as Qt expects when it removes a
/// widget.
class cTwoItemLayout : public QLayout {
public:
    explicit cTwoItemLayout(QWidget *Parent) : QLayout(Parent) { setContentsMargins({}); }

    int count() const override { return (mFirstItem ? 1 : 0) + (mSecondItem ? 1 : 0); }
    QLayoutItem *itemAt(int Index) const override
    {
        if (Index < 0 || Index >= count())
            return nullptr;
        return Index == 0 && mFirstItem ? mFirstItem.get() : mSecondItem.get();
    }
    QLayoutItem *takeAt(int Index) override
    {
        const QLayoutItem *Item = itemAt(Index);
        return Item ? (Item == mFirstItem.get() ? mFirstItem : mSecondItem).release() : nullptr;
    }
    Qt::Orientations expandingDirections() const override { return {}; }
    QSize sizeHint() const override { return minimumSize(); }

protected:
    std::unique_ptr<QLayoutItem> mFirstItem;
    std::unique_ptr<QLayoutItem> mSecondItem;
};
