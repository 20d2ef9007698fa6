#pragma once

#include <QObject>

/// Nothing in the program takes more than two fingers. Three are a hand that rests on the screen: until it has gone it
/// presses and moves nothing, and what its first fingers were about to press is let go.
class cRestingHand : public QObject {
public:
    explicit cRestingHand(QObject *Application);

protected:
    bool eventFilter(QObject *Receiver, QEvent *Event) override;

private:
    bool mRests = false;
};
