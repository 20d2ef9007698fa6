#pragma once

#include <QPointer>
#include <QQuickItem>

/// A finger leaves no pointer behind: what it has touched is not hovered any more once it has gone.
class cTouchHoverRule : public QObject {
public:
    explicit cTouchHoverRule(QObject *Application);

protected:
    bool eventFilter(QObject *Receiver, QEvent *Event) override;

private:
    void Leave(QObject &Window);

    QList<QPointer<QQuickItem>> mTouched;
};
