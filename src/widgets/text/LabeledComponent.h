#pragma once

#include "TextDisplay.h"
#include "TwoItemLayout.h"

enum eLabelAlignment { LABEL_ALIGNMENT_TOP, LABEL_ALIGNMENT_BOTTOM };

/// A component with a label centred above or below it.
class cLabeledComponentLayout : public cTwoItemLayout {
    Q_OBJECT

public:
    cLabeledComponentLayout(int Spacing, eLabelAlignment Alignment, QWidget *Parent = nullptr);

    void SetLabel(QWidget *Label);
    void SetComponent(QWidget *Component) { addWidget(Component); }
    /// The item becomes the component.
    void addItem(QLayoutItem *Item) override { mSecondItem.reset(Item); }
    QSize minimumSize() const override;
    void setGeometry(const QRect &Rect) override;

private:
    QSize LabelSize() const { return mFirstItem ? mFirstItem->minimumSize() : QSize(0, 0); }
    QSize ComponentSize() const { return mSecondItem ? mSecondItem->sizeHint() : QSize(0, 0); }
    int HeightForLabel() const { return mFirstItem ? LabelSize().height() + spacing() : 0; }

    const eLabelAlignment mLabelAlignment;
};

/// A widget with its label. It becomes the parent of both.
class cLabeledComponent : public QWidget {
    Q_OBJECT

public:
    using QWidget::QWidget;
    cLabeledComponent(const QString &Text, const sFontStyle &Style, QWidget *Component, QWidget *Parent = nullptr);
    cLabeledComponent(QWidget *Label, QWidget *Component, QWidget *Parent);

    /// Once. Both return the label; a text also names this widget, and a component that has no name.
    QWidget *Init(const QString &Text, const sFontStyle &Style, QWidget *Component, int Spacing = 2,
                  eLabelAlignment Alignment = LABEL_ALIGNMENT_TOP);
    QWidget *Init(QWidget *Label, QWidget *Component, int Spacing = 2, eLabelAlignment Alignment = LABEL_ALIGNMENT_TOP);
};
