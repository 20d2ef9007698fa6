/*
 * Provides a text label whose setters redo no more than a change calls for. They hand their member
 * to one of three helpers, which compare the old value with the new: SetLook drops the pixmap,
 * SetFrame also checks the opacity, and SetShape drops the measured size as well. The two caches
 * are filled on demand by paintEvent and sizeHint.
 */
#pragma once

#include "SquishableWidget.h"

#include "ui/theme/FontManager.h"

/// A label with a rounded border and a background. It draws into a pixmap, and again only when its look changes.
class cTextDisplay : public cSquishableWidget {
    Q_OBJECT
    Q_PROPERTY(QString Text READ GetText WRITE SetText)

public:
    explicit cTextDisplay(QWidget *Parent = nullptr);
    cTextDisplay(const QString &Text, const sFontStyle &Style, QWidget *Parent = nullptr);

    QString GetText() const { return mText; }
    void SetFontStyle(const sFontStyle &Style);
    void SetActiveColour(QColor Colour) { SetLook(mActiveColour, Colour); }
    void SetBackground(QColor Colour) { SetFrame(mBackground, Colour); }
    void SetBorderColour(QColor Colour) { SetFrame(mBorderColour, Colour); }
    void SetCornerRadius(int Radius) { SetFrame(mCornerRadius, Radius); }
    // The border lies inside the widget and is not part of sizeHint. A margin keeps the text clear
    // of a wide one.
    void SetBorderWidth(int Width) { SetLook(mBorderWidth, Width); }
    // Needs no new measurement, since the size is taken without wrapping.
    void SetTextWrapMode(Qt::TextFlag Mode) { SetLook(mTextWrapMode, Mode); }
    Qt::Alignment Alignment() const { return mAlignment; }
    // Can change the size too, because the indent is added only at the edges named here.
    void SetAlignment(Qt::Alignment Alignment) { SetShape(mAlignment, Alignment); }
    /// From the edges to which the text is aligned.
    SWORD Indent() const { return mIndent; }
    void SetIndent(SWORD Indent) { SetShape(mIndent, Indent); }
    int Margin() const { return mMargin; }
    void SetMargin(int Margin) { SetShape(mMargin, Margin); }
    void SetTextOrientation(Qt::Orientation Orientation) { SetShape(mTextOrientation, Orientation); }

    /// The room that the text takes as one line.
    QSize contentSize() const;
    // LayoutTwinTextDisplays uses it to put texts of different fonts on one baseline.
    int GetAscent() const;
    QSize sizeHint() const override;
    // Layouts that respect this hint do not squeeze the label below its full text.
    QSize minimumSizeHint() const override { return sizeHint(); }
    int heightForWidth(int) const override { return sizeHint().height(); }

public slots:
    void SetText(const QString &Text) { SetShape(mText, Text); }
    void TextChanged(const QString &Text) { SetText(Text); }
    /// An active text has the active colour.
    void SetActive(bool Active) { SetLook(mActive, Active); }
    /// Any thread.
    void ThreadSafeSetVisible(bool Visible);
    void UpdateLabel();
    void UpdatePixmap();

protected:
    // Called by paintEvent while no pixmap is cached. An override must call for UpdatePixmap
    // itself when state of its own changes the drawing.
    virtual QPixmap CreatePixmap();
    void paintEvent(QPaintEvent *Event) override;
    // The pixmap has the size of the widget, so it is of no use after a resize. The measured text
    // does not depend on it and stays.
    void resizeEvent(QResizeEvent *) override { UpdatePixmap(); }

private:
    template <class tValue>
    void SetLook(tValue &Member, const tValue &Value)
    {
        if (std::exchange(Member, Value) != Value)
            UpdatePixmap();
    }

    // For the members that decide whether the widget is opaque. The opacity is worked out even if
    // the value stays the same.
    template <class tValue>
    void SetFrame(tValue &Member, const tValue &Value)
    {
        SetLook(Member, Value);
        UpdateOpacity();
    }

    // For members that can alter the size of the text or the room around it.
    template <class tValue>
    void SetShape(tValue &Member, const tValue &Value)
    {
        if (std::exchange(Member, Value) != Value)
            UpdateLabel();
    }

    void UpdateOpacity();
    Qt::Alignment VisualAlignment() const;
    QMargins TextMargins() const;

    QString mText;
    sFontStyle mFontStyle;
    QColor mActiveColour{255, 165, 0};
    bool mActive = false;
    // With alpha 0 here and in the border colour, no frame shows until colours are set, although
    // the border is 1 wide.
    QColor mBackground{0, 0, 0, 0};
    QColor mBorderColour{0, 0, 0, 0};
    int mCornerRadius = 0;
    int mBorderWidth = 1;
    Qt::Alignment mAlignment = Qt::AlignCenter;
    // Counts only above 0, so -1 means no indent.
    SWORD mIndent = -1;
    int mMargin = 0;
    Qt::Orientation mTextOrientation = Qt::Horizontal;
    Qt::TextFlag mTextWrapMode = Qt::TextWordWrap;

    /// Null and invalid until they are needed.
    QPixmap mPixmap;
    // Mutable because sizeHint, which is const, fills it.
    mutable QSize mTextSize;
};
