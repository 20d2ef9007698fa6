/*
 * Builds the tabbed grids of buttons that pages open as pickers. NewPicker makes one without
 * pages, PageOfPoints chooses a layout for a number of patch points, and AddChannelPage adds a
 * page of channels and keeps its buttons in step with them. The picker comes first, since
 * AddChannelPage adds to one that exists.
 */
#include "PickerKit.h"

cGridSelectionTabsBackend *NewPicker(sGridSelectionTabs Settings)
{
    constexpr QSize USUAL(200, 100);
    if (Settings.mMinimumWidth == 0)
        Settings.mMinimumWidth = USUAL.width();
    if (Settings.mMinimumHeight == 0)
        Settings.mMinimumHeight = USUAL.height();
    return new cGridSelectionTabsBackend(Settings);
}

sGridSelectionPage PageOfPoints(const QString &Title, int Points)
{
    // 65 points or more get 16 narrow columns, 17 to 64 get 8 wide ones, and 16 or fewer get 4.
    if (Points > 64)
        return {.mTitle = Title, .mColumns = 16, .mItemWidth = 37, .mItemHeight = 25, .mElideLabels = true};
    return {
        .mTitle = Title, .mColumns = Points > 16 ? 8 : 4, .mItemWidth = 100, .mItemHeight = 30, .mElideLabels = true};
}

void AddChannelPage(cGridSelectionTabsBackend &Picker, cKnownChannels &Channels, const sChannelPage &Page,
                    const std::function<void(const cKnownChannel &, sGridSelectionItem &)> &Adjust)
{
    const auto TextOf = [Numbers = Page.mOnlyNumbers, Halves = Page.mBothHalves](const cKnownChannel &Channel) {
        return Numbers ? Channel.Numbers() : Channel.NumberedName() + (Halves ? Channel.Half() : "");
    };
    QVector<sGridSelectionItem> Items;
    std::vector<const cKnownChannel *> Shown;
    for (const cKnownChannel &Channel : Channels) {
        if (!Channel.Exists())
            continue;
        // Gaps are entered too, so that row i of the page and Shown[i] are the same channel when
        // the buttons are connected below.
        Shown.push_back(&Channel);
        if (Channel.IsRight() && !Page.mBothHalves) {
            // The right half keeps its place as an invisible item, so that the channels after it
            // stay in their columns.
            Items.append({.mParam1 = Channel.Number(), .mSelectable = false, .mVisible = false});
            continue;
        }
        Items.append({.mText = TextOf(Channel),
                      .mParam1 = Channel.Number(),
                      .mBorderColour = Page.mBorders ? Channel.Colour() : QColor()});
        // Comes after the defaults, so Adjust can replace them. A later change of the channel's
        // name or colour sets the text or border anew.
        if (Adjust)
            Adjust(Channel, Items.last());
    }
    const auto &Buttons = Picker.AddPage({.mTitle = Page.mTitle,
                                          .mColumns = Page.mColumns,
                                          .mItemWidth = Page.mItemWidth,
                                          .mItemHeight = Page.mItemHeight,
                                          .mElideLabels = true},
                                         Items);
    for (int i = 0; i < Buttons.rowCount(); ++i) {
        cGridSelectionBackendItem *Button = Buttons.itemAt(i);
        // The button is the context, so the connection ends with it.
        QObject::connect(Shown[i], &cKnownChannel::NameChanged, Button,
                         [Button, TextOf, &Channel = *Shown[i]] { Button->setText(TextOf(Channel)); });
        if (Page.mBorders)
            QObject::connect(Shown[i], &cKnownChannel::ColourChanged, Button,
                             [Button, &Channel = *Shown[i]] { Button->setBorderColour(Channel.Colour()); });
    }
}
