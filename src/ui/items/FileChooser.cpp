#include "FileChooser.h"

#include <QFileDialog>
#include <QGuiApplication>
#include <QStandardPaths>
#include <QWindow>

void cFileChooser::open(const QVariantMap &Choice)
{
    close();
    const bool Saves = Choice["save"].toBool();
    if (mFolder.isEmpty())
        mFolder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);

    // A new one each time: a dialog that is only hidden may still show its list of completions, and take the keyboard.
    mDialog = new QFileDialog(nullptr, Choice.value("title", Saves ? tr("Save") : tr("Open")).toString(),
                              QDir(mFolder).exists() ? mFolder : QDir::homePath(), Choice["filter"].toString());
    mDialog->setAcceptMode(Saves ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
    mDialog->setFileMode(Saves                        ? QFileDialog::AnyFile
                         : Choice["several"].toBool() ? QFileDialog::ExistingFiles
                                                      : QFileDialog::ExistingFile);
    mDialog->setDefaultSuffix(Choice["suffix"].toString());
    if (Choice.contains("name"))
        mDialog->selectFile(Choice["name"].toString().replace('/', '-') + '.' + mDialog->defaultSuffix());
    // The application's font is made for large controls.
    mDialog->setStyleSheet("* { font-size: 13px; }");
    mDialog->resize(720, 460);

    connect(mDialog, &QDialog::finished, this, [this](int Result) {
        QVariantList Files;
        for (const QUrl &File : mDialog->selectedUrls())
            Files.append(File);
        mFolder = mDialog->directory().path();
        std::exchange(mDialog, nullptr)->deleteLater();
        if (Result == QDialog::Accepted)
            emit accepted(Files);
        else
            emit rejected();
    });
    QWindow *Owner = QGuiApplication::focusWindow();
    mDialog->setModal(true);
    mDialog->winId();
    mDialog->windowHandle()->setTransientParent(Owner);
    mDialog->show();
}

void cFileChooser::close()
{
    delete mDialog;
}
