#pragma once

#include <QPointer>
#include <QQuickItem>

/// Two fingers may scroll a page together. It follows one of them and takes the button below the other along, which
/// would be clicked when that lifts: a button in a page that a finger is dragging is let go.
///
/// A list glides on after the wheel, and a click would only stop it: the row before would stay the chosen one. A button
/// in a row still needs a list at rest, or it would play the track beside the one that was meant.
class cScrollRule : public QObject {
public:
    explicit cScrollRule(QObject *Application);

protected:
    bool eventFilter(QObject *Receiver, QEvent *Event) override;

private:
    QList<QPointer<QQuickItem>> mTouched;
    QPointer<QQuickItem> mRolled;
};
