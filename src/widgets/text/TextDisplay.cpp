/*
 * Measures a text and draws it with its frame into a cached pixmap. UpdateLabel drops the measured
 * size and the pixmap, UpdatePixmap the pixmap alone; sizeHint and paintEvent fill them again when
 * they find them empty.
 */
#include "TextDisplay.h"

#include "UIUtility.h"

#include "ui/images/DrawingUtility.h"

#include <QPainter>
#include <QStyle>

cTextDisplay::cTextDisplay(QWidget *Parent) : cTextDisplay({}, cFontManager::Instance()->mBlackTextStyle, Parent)
{
}

cTextDisplay::cTextDisplay(const QString &Text, const sFontStyle &Style, QWidget *Parent)
    : cSquishableWidget(Parent), mText(Text), mFontStyle(Style)
{
    setSizePolicy({QSizePolicy::Preferred, QSizePolicy::Preferred, QSizePolicy::Label});
}

void cTextDisplay::SetFontStyle(const sFontStyle &Style)
{
    // A new colour needs only a new drawing, while a new font also changes the size of the text.
    SetLook(mFontStyle.mColour, Style.mColour);
    SetShape(mFontStyle.mFont, Style.mFont);
}

void cTextDisplay::ThreadSafeSetVisible(bool Visible)
{
    // Queued, so the call returns at once and setVisible runs later in the widget's thread. If the
    // widget is destroyed first, the call is dropped.
    QMetaObject::invokeMethod(
        this, [this, Visible] { setVisible(Visible); }, Qt::QueuedConnection);
}

void cTextDisplay::UpdateLabel()
{
    // An invalid size makes sizeHint measure again. It is dropped before updateGeometry, so that a
    // layout that asks gets the new size.
    mTextSize = {};
    updateGeometry();
    UpdatePixmap();
}

void cTextDisplay::UpdatePixmap()
{
    mPixmap = {};
    cDrawingUtility::Update(this);
}

void cTextDisplay::UpdateOpacity()
{
    if (mBackground.alpha() == 255 && mBorderColour == Qt::blue && mCornerRadius == 0)
        cUIUtility::SetOpaque(this);
    else
        setAttribute(Qt::WA_OpaquePaintEvent, false);
}

QSize cTextDisplay::contentSize() const
{
    const QFontMetrics Metrics(mFontStyle.mFont->mFont, this);
    return {Metrics.horizontalAdvance(mText), Metrics.height()};
}

int cTextDisplay::GetAscent() const
{
    mFontStyle.mFont->UpdateMetrics();
    return mFontStyle.mFont->mAscent;
}

Qt::Alignment cTextDisplay::VisualAlignment() const
{
    // Swaps left and right in a right-to-left layout, unless the alignment is absolute.
    return QStyle::visualAlignment(layoutDirection(), mAlignment);
}

QMargins cTextDisplay::TextMargins() const
{
    // With margin 2 and indent 5, a text aligned to the left only has 7 on its left and 2 on the
    // other sides. A centred text gets no indent, as it is aligned to no edge.
    const auto At = [this](Qt::AlignmentFlag Edge) {
        return mMargin + (mIndent > 0 && VisualAlignment().testFlag(Edge) ? mIndent : 0);
    };
    return contentsMargins() + QMargins(At(Qt::AlignLeft), At(Qt::AlignTop), At(Qt::AlignRight), At(Qt::AlignBottom));
}

QSize cTextDisplay::sizeHint() const
{
    // The text is measured without wrapping, so its size is the same for every width.
    if (!mTextSize.isValid())
        mTextSize = QFontMetrics(mFontStyle.mFont->mFont, this).size(Qt::TextExpandTabs, mText);
    return mTextSize.grownBy(TextMargins()).expandedTo(minimumSize());
}

QPixmap cTextDisplay::CreatePixmap()
{
    if (size().isEmpty())
        return {};
    // Counted in device pixels, while the painter keeps to widget coordinates: at a ratio of 2, a
    // label of 100 x 20 gets 200 x 40 pixels.
    QPixmap Pixmap(size() * devicePixelRatioF());
    Pixmap.setDevicePixelRatio(devicePixelRatioF());
    Pixmap.fill(Qt::transparent);
    QPainter Painter(&Pixmap);
    cDrawingUtility::SetHighQuality(Painter);
    Painter.setPen(Qt::NoPen);
    // The border is a full shape, not a line. The background is blended over all but its rim, so
    // the border colour shows through a translucent background.
    Painter.setBrush(mBorderColour);
    Painter.drawRoundedRect(rect(), mCornerRadius, mCornerRadius);
    Painter.setBrush(mBackground);
    // The smaller radius keeps both curves parallel: radius 6 and width 2 give 4 inside. At 0 or
    // below, Qt draws plain corners.
    Painter.drawRoundedRect(rect() - (QMargins() + mBorderWidth), mCornerRadius - mBorderWidth,
                            mCornerRadius - mBorderWidth);

    QFont Font = mFontStyle.mFont->mFont;
    QRect Document = rect() - TextMargins();
    if (mTextOrientation == Qt::Vertical) {
        // With the origin at the top right corner and a quarter turn clockwise, the text runs
        // downwards. Width and height change places for this, so 20 x 100 becomes 100 x 20.
        Painter.translate(width(), 0);
        Painter.rotate(90);
        Document = QRect(QPoint(), Document.size().transposed());
        Font.setLetterSpacing(QFont::AbsoluteSpacing, 1);
    }
    Painter.setFont(Font);
    Painter.setPen(mActive ? mActiveColour : *mFontStyle.mColour);
    Painter.drawText(Document, int(VisualAlignment()) | Qt::TextExpandTabs | mTextWrapMode, mText);
    // The painter would otherwise still be active on the pixmap when it is returned.
    Painter.end();
    return Pixmap;
}

void cTextDisplay::paintEvent(QPaintEvent *)
{
    if (mPixmap.isNull())
        mPixmap = CreatePixmap();
    QPainter(this).drawPixmap(0, 0, mPixmap);
}
