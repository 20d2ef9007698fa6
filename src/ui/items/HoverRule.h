#pragma once

#include <QPointer>
#include <QQuickItem>

/// A finger leaves no pointer behind: what it has touched is not hovered any more once it has gone. And a pointer that
/// rests chooses nothing in a list or menu that opens beneath it: Enter would take that instead of what the keys have
/// chosen. Nor does it point at the cells of a matrix that the keys scroll beneath it. The wheel brings it to another
/// row.
class cHoverRule : public QObject {
public:
    explicit cHoverRule(QObject *Application);

protected:
    bool eventFilter(QObject *Receiver, QEvent *Event) override;

private:
    void Leave(QObject &Window);

    QList<QPointer<QQuickItem>> mTouched;
    bool mWheelTurns = false;
};
