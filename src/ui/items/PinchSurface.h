#pragma once

#include <QQuickItem>

/// Where two fingers pinch, wherever they are on it: what lies inside loses a finger as soon as a second one comes.
class cPinchSurface : public QQuickItem {
    Q_OBJECT

public:
    explicit cPinchSurface(QQuickItem *Parent = nullptr);

signals:
    /// The fingers went apart by so many pixels.
    void pinched(double distance);

protected:
    bool childMouseEventFilter(QQuickItem *Child, QEvent *Event) override;
    void touchEvent(QTouchEvent *Event) override;

private:
    /// Whether it has two fingers.
    bool Follow(const QTouchEvent &Event);

    /// 0 without two fingers.
    double mDistance = 0;
};
