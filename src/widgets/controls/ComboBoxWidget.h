#pragma once

#include <QComboBox>

/// A combo box that an external controller can turn while its list is open.
class cComboBoxWidget : public QComboBox {
    Q_OBJECT

public:
    using QComboBox::QComboBox;

    bool IsControlConnected() const { return mConnected; }

    void showPopup() override
    {
        QComboBox::showPopup();
        // An empty list does not open, and so would never close.
        if (count() > 0)
            emit UserControl(true);
    }

    void hidePopup() override
    {
        QComboBox::hidePopup();
        emit UserControl(false);
    }

public slots:
    void ConnectedToExternalControl() { SetConnected(true); }
    void DisconnectedFromExternalControl() { SetConnected(false); }

signals:
    /// The list has opened or closed.
    void UserControl(bool Open);

private:
    void SetConnected(bool Connected)
    {
        mConnected = Connected;
        update();
    }

    bool mConnected = false;
};
