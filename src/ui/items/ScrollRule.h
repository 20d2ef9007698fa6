#pragma once

#include <QElapsedTimer>
#include <QPointer>
#include <QQuickItem>

/// Two fingers may scroll a page together. It follows one of them and takes the button below the other along, which
/// would be clicked when that lifts: a button in a page that a finger is dragging is let go.
///
/// What the wheel moves does not glide on: a click would only stop it, and whoever has chosen a row, typed a level or
/// pressed a button there would have meant another one. At a list's end the page goes on, but not within one quick
/// turn: a click would hit another zone.
class cScrollRule : public QObject {
public:
    explicit cScrollRule(QObject *Application);

protected:
    bool eventFilter(QObject *Receiver, QEvent *Event) override;

private:
    QList<QPointer<QQuickItem>> mTouched;
    QPointer<QObject> mTurned;
    QElapsedTimer mLastTurn;
};
