#pragma once

#include <QQuickItem>

/// Takes double clicks or right clicks away from the items that it holds, for the page to use.
class cDoubleClickThief : public QQuickItem {
    Q_OBJECT
    Q_PROPERTY(
        bool stealDoubleClick MEMBER mStealDoubleClick RESET resetStealDoubleClick NOTIFY stealDoubleClickChanged)
    Q_PROPERTY(bool stealRightClick MEMBER mStealRightClick RESET resetStealRightClick NOTIFY stealRightClickChanged)

public:
    explicit cDoubleClickThief(QQuickItem *Parent = nullptr);

    void resetStealDoubleClick() { setProperty("stealDoubleClick", false); }
    void resetStealRightClick() { setProperty("stealRightClick", false); }

signals:
    void stealDoubleClickChanged();
    void stealRightClickChanged();
    void doubleClicked();
    void rightMouseClicked();

protected:
    bool childMouseEventFilter(QQuickItem *Child, QEvent *Event) override;

private:
    bool mStealDoubleClick = false;
    bool mStealRightClick = false;
};
