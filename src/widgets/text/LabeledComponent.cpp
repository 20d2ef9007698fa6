/*
 * Stacks a label and a component, each centred across the width, and lets the component grow into
 * spare room. The layout keeps the label in its first place and the component in its second, and
 * copes with either being absent. cLabeledComponent puts such a layout on itself in Init, which
 * gives the names before it hands over the widgets.
 */
#include "LabeledComponent.h"

cLabeledComponentLayout::cLabeledComponentLayout(int Spacing, eLabelAlignment Alignment, QWidget *Parent)
    : cTwoItemLayout(Parent), mLabelAlignment(Alignment)
{
    setSpacing(Spacing);
}

void cLabeledComponentLayout::SetLabel(QWidget *Label)
{
    // Gives the label its parent widget. addWidget would also call addItem, which fills the place
    // of the component.
    addChildWidget(Label);
    mFirstItem = std::make_unique<QWidgetItem>(Label);
    invalidate();
}

QSize cLabeledComponentLayout::minimumSize() const
{
    // A label of 40 x 12 and a component of 30 x 50 with spacing 2 and no margins give 40 x 64.
    const QSize Component = ComponentSize();
    return QSize(std::max(Component.width(), LabelSize().width()), Component.height() + HeightForLabel())
        .grownBy(contentsMargins());
}

void cLabeledComponentLayout::setGeometry(const QRect &Rect)
{
    QLayout::setGeometry(Rect);
    const QRect Room = Rect - contentsMargins();
    const bool LabelOnTop = mLabelAlignment == LABEL_ALIGNMENT_TOP;
    // Top counts from the upper edge of the room. An item wider than the room starts at its left
    // edge instead of outside it.
    const auto Place = [&Room](QLayoutItem &Item, QSize Size, int Top) {
        Item.setGeometry({Room.topLeft() + QPoint(std::max(Room.width() - Size.width(), 0) / 2, Top), Size});
    };
    if (mFirstItem)
        Place(*mFirstItem, LabelSize(), LabelOnTop ? 0 : Room.height() - LabelSize().height());
    if (!mSecondItem)
        return;
    const Qt::Orientations Expands = mSecondItem->expandingDirections();
    // Room is offered only in directions in which the component expands. A 0 leaves the hint as it
    // is, since expandedTo takes the larger of the two.
    const QSize Offered(Expands.testFlag(Qt::Horizontal) ? Room.width() : 0,
                        Expands.testFlag(Qt::Vertical) ? Room.height() - HeightForLabel() : 0);
    Place(*mSecondItem, ComponentSize().expandedTo(Offered), LabelOnTop ? HeightForLabel() : 0);
}

cLabeledComponent::cLabeledComponent(const QString &Text, const sFontStyle &Style, QWidget *Component, QWidget *Parent)
    : QWidget(Parent)
{
    Init(Text, Style, Component);
}

cLabeledComponent::cLabeledComponent(QWidget *Label, QWidget *Component, QWidget *Parent) : QWidget(Parent)
{
    Init(Label, Component);
}

QWidget *cLabeledComponent::Init(const QString &Text, const sFontStyle &Style, QWidget *Component, int Spacing,
                                 eLabelAlignment Alignment)
{
    // "Low Cut" gives the name "LowCut".
    setObjectName(QString(Text).remove('\n').remove(' '));
    if (Component->objectName().isEmpty())
        Component->setObjectName(objectName());
    return Init(new cTextDisplay(Text, Style, this), Component, Spacing, Alignment);
}

QWidget *cLabeledComponent::Init(QWidget *Label, QWidget *Component, int Spacing, eLabelAlignment Alignment)
{
    // Builds on this widget's own name, so that must be set first: "LowCut" leads to
    // "LowCutLabel".
    Label->setObjectName(objectName() + "Label");
    auto *Layout = new cLabeledComponentLayout(Spacing, Alignment, this);
    Layout->SetLabel(Label);
    Layout->SetComponent(Component);
    return Label;
}
