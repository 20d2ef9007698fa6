#pragma once

#include <QObject>
#include <QPointer>
#include <QUrl>
#include <QVariantMap>

class QFileDialog;

/// Asks for files with the desktop's dialog, or with Qt's where the desktop has none.
class cFileChooser : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;
    ~cFileChooser() override;

    /// Takes what Shell.chooseFile describes. It begins in the folder of the last choice.
    Q_INVOKABLE void open(const QVariantMap &Choice);
    /// Without an answer.
    Q_INVOKABLE void close();

signals:
    void accepted(const QVariantList &urls);
    void rejected();

private:
    QPointer<QFileDialog> mDialog;
    QString mFolder;
};
