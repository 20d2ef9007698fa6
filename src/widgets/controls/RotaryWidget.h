#pragma once

#include "UserControl.h"

/// A knob made of pictures.
struct sAffinePotImages {
    QImage mNormal;
    QImage mConnected;
    /// Lies over the normal one.
    QImage mDisabled;
    /// Turns about its centre.
    QImage mPointer;
    UWORD mSteps = 0;
    UWORD mAngleOffset = 0;
    UWORD mHorizontalMargin = 0;
    UWORD mVerticalMargin = 0;
    UWORD mDegreesPerStep = 0;
};

/// A knob, drawn from a colour or from pictures. Dragging up or to the right turns it clockwise, finer with Control.
class cRotaryWidget : public cUserControl {
    Q_OBJECT

public:
    enum eRotaryStyle { NO_ARC, ARC_FROM_MINIMUM, ARC_FROM_CENTRE };
    enum eStandardRotarySizes : int { SIZE_80, SIZE_56, SIZE_40, SIZE_35, SIZE_20 };

    explicit cRotaryWidget(QFlags<cControlData::ControlFlags> Flags = {}, QWidget *Parent = nullptr);
    ~cRotaryWidget() override { SignalDeletion(); }

    /// Of the arc, or without one of the knob. Any thread.
    void SetColour(QColor Colour);
    void SetZeroPointColour(QColor Colour) { SetLook(mZeroPointColour, Colour); }
    /// Marks that position with a tick.
    void SetZeroPoint(float Position) { SetLook(mZeroPoint, std::optional(Position)); }
    void SetBackground(QColor Colour);
    /// How far the arc lies inside a knob of pictures.
    void SetRadialInset(float Inset) { SetLook(mRadialInset, Inset); }
    void SetIndicatorStyle(eRotaryStyle Style) { SetLook(mStyle, Style); }
    void MakeRigid(int Width, int Height);
    void SetStandardSize(eStandardRotarySizes Size);
    void SetAffinePotImages(const sAffinePotImages *Images, bool FixSize);

    /// Of the pointer, clockwise from straight down.
    int GetAngle() const { return AngleOf(GetPosition()); }

    QSize sizeHint() const override { return minimumSizeHint(); }
    QSize minimumSizeHint() const override { return {15, 15}; }

signals:
    void Pressed();

protected:
    void BeginGesture(QPoint Point) override;
    void UpdateGesture(QPoint Point) override;
    void EndGesture(QPoint Point) override;
    void mousePressEvent(QMouseEvent *Event) override;
    void paintEvent(QPaintEvent *Event) override;

private:
    template <class tValue>
    void SetLook(tValue &Member, const tValue &Value)
    {
        Member = Value;
        Repaint();
    }

    int Travel() const { return mSteps * mDegreesPerStep; }
    int AngleOf(float Position) const;
    QRectF KnobRect() const;
    void PaintZeroPoint(QPainter &Painter, const QRectF &Knob) const;
    void PaintColourKnob(QPainter &Painter, const QRectF &Knob, int Angle) const;
    void PaintImageKnob(QPainter &Painter, const QRectF &Knob, int Angle) const;
    void PaintArc(QPainter &Painter, const QRectF &Knob, int Angle) const;

    static inline const QColor GREY{0x46, 0x46, 0x46, 190};

    int mMinimumAngle = 45;
    int mSteps = 135;
    int mDegreesPerStep = 2;
    std::optional<sAffinePotImages> mImages;
    eRotaryStyle mStyle = NO_ARC;
    std::optional<float> mZeroPoint;
    float mRadialInset = 1.5;
    QColor mColour = GREY;
    QColor mZeroPointColour = Qt::white;
    QColor mBackground;

    QPoint mLastPoint;
    QPoint mCursorAtStart;
};
