#pragma once

#include <QPushButton>
#include <QTextBrowser>

/// The window that shows the pages of the help folder. Closing only hides it: page, history and zoom stay.
class cHelpViewer : public QWidget {
    Q_OBJECT

public:
    cHelpViewer();

    void showHelp();
    /// Shows a page, such as "presets.htm#schedule". Without one the window shows what it showed last.
    void showHelpContext(const QString &Page);

private:
    bool eventFilter(QObject *Viewport, QEvent *Event) override;
    void Zoom(int Points);

    QTextBrowser mBrowser;
    bool mFingerHasScrolled = false;
    QPushButton mContents{tr("Contents")};
    QPushButton mBack{tr("Back")};
    QPushButton mForward{tr("Forward")};
    QPushButton mZoomIn{tr("Zoom In")};
    QPushButton mZoomOut{tr("Zoom Out")};
};
