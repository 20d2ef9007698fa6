#pragma once

#include <QObject>

/// Tells whether Shift and Control are held, wherever the keyboard's focus is.
class cModifierKeys : public QObject {
    Q_OBJECT

public:
    cModifierKeys();

    bool IsShiftDown() const { return mModifiers & Qt::ShiftModifier; }
    bool IsControlDown() const { return mModifiers & Qt::ControlModifier; }

signals:
    void ShiftChanged();
    void ControlChanged();

protected:
    bool eventFilter(QObject *Receiver, QEvent *Event) override;

private:
    Qt::KeyboardModifiers mModifiers = Qt::NoModifier;
};
