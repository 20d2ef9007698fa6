#include "FileChooser.h"

#include "base/ReplaceFile.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QFileDialog>
#include <QLineEdit>
#include <QListView>
#include <QMessageBox>
#include <QPushButton>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QWindow>

#include <future>
#include <thread>

namespace {

/// A folder on a server that is out of reach, as when the cable now goes to the rack, may answer after minutes.
bool IsAtHand(const QString &Folder)
{
    std::promise<bool> Answer;
    std::future<bool> Exists = Answer.get_future();
    std::thread([Folder, Answer = std::move(Answer)]() mutable { Answer.set_value(QDir(Folder).exists()); }).detach();
    return Exists.wait_for(std::chrono::seconds(2)) == std::future_status::ready && Exists.get();
}

/// Looks for a file to replace under the name that will be written. Qt takes the 2 of "Hall 1.2" for a suffix.
class cDialog : public QFileDialog {
public:
    cDialog(const QString &Title, const QString &Folder, const QString &Filter, QString Suffix)
        : QFileDialog(nullptr, Title, Folder, Filter), mSuffix(std::move(Suffix))
    {
        setOption(DontConfirmOverwrite);
        // In these lists a finger that wanted to scroll would move a file into the folder where it lets go.
        for (auto *List : findChildren<QAbstractItemView *>())
            List->setDragDropMode(QAbstractItemView::NoDragDrop);
        // Qt also selects each folder that a typed path names on its way. Left selected, it takes the place of a file.
        if (auto *Name = findChild<QLineEdit *>())
            connect(Name, &QLineEdit::textEdited, findChild<QListView *>("listView"), &QListView::clearSelection);
    }

    /// Qt opens each dialog in the folder where the last one ended, and only then in ours.
    ~cDialog() override
    {
        // history() adds the folder where this one ends.
        setHistory(history());
        setDirectoryUrl(QUrl::fromLocalFile(QDir::homePath()));
    }

    void accept() override
    {
        if (const QString Folder = directory().path(); !IsAtHand(Folder)) {
            Show(tr("%1 does not answer.").arg(Folder), QMessageBox::Ok);
            return;
        }
        const QFileInfo Chosen(selectedFiles().value(0));
        const QFileInfo File(CompleteFileName(Chosen.filePath(), mSuffix));
        if (acceptMode() == AcceptOpen || Chosen.isDir() || !File.exists())
            QFileDialog::accept();
        else
            AskToReplace(File.fileName());
    }

private:
    /// Waits in no event loop of its own: the unit may go meanwhile, and both dialogs with it.
    QMessageBox *Show(const QString &Text, QMessageBox::StandardButtons Buttons)
    {
        auto *Message = new QMessageBox(QMessageBox::Warning, windowTitle(), Text, Buttons, this);
        Message->setTextFormat(Qt::PlainText);
        Message->setAttribute(Qt::WA_DeleteOnClose);
        // Unlike open() it keeps the keyboard when somebody clicks beside it.
        Message->setModal(true);
        Message->show();
        return Message;
    }

    void AskToReplace(const QString &Name)
    {
        QMessageBox *Question =
            Show(tr("%1 already exists.\nDo you want to replace it?").arg(Name), QMessageBox::Yes | QMessageBox::No);
        Question->setDefaultButton(QMessageBox::No);
        // The dialog closes before the question does: that would give it the keyboard, which is then nobody's.
        connect(Question, &QMessageBox::buttonClicked, this, [=, this](QAbstractButton *Button) {
            if (Question->standardButton(Button) == QMessageBox::Yes)
                QFileDialog::accept();
        });
        connect(Question, &QDialog::finished, this, [this](int Answer) {
            // The desktop's own dialog has closed by now.
            if (Answer != QMessageBox::Yes)
                show();
        });
    }

    const QString mSuffix;
};

/// "Hall 2026-03-01 (2).cfg" beside one that is there already: the second backup of a day doesn't offer to replace the
/// first.
QString FreeName(const QDir &Folder, const QString &Name, const QString &Suffix)
{
    QString Free = Name + '.' + Suffix;
    for (int Number = 2; Folder.exists(Free); ++Number)
        Free = QString("%1 (%2).%3").arg(Name, QString::number(Number), Suffix);
    return Free;
}

} // namespace

cFileChooser::~cFileChooser()
{
    delete mDialog;
}

void cFileChooser::open(const QVariantMap &Choice)
{
    close();
    delete mDialog;
    const bool Saves = Choice["save"].toBool();
    if (mFolder.isEmpty())
        mFolder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);

    const QString Begin = IsAtHand(mFolder) ? mFolder : QDir::homePath();
    // A new one each time: a dialog that is only hidden may still show its list of completions, and take the keyboard.
    const QString Suffix = Choice["suffix"].toString();
    mDialog = new cDialog(Choice.value("title", Saves ? tr("Save") : tr("Open")).toString(), Begin,
                          Choice["filter"].toString(), Suffix);
    mDialog->setAcceptMode(Saves ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
    mDialog->setFileMode(Saves                        ? QFileDialog::AnyFile
                         : Choice["several"].toBool() ? QFileDialog::ExistingFiles
                                                      : QFileDialog::ExistingFile);
    // Memory sticks refuse these letters, and Qt's dialog takes what is quoted for the whole name.
    const QRegularExpression Refused(R"([/\\<>:"|?*])");
    if (Choice.contains("name"))
        mDialog->selectFile(FreeName(mDialog->directory(), Choice["name"].toString().replace(Refused, "-"), Suffix));
    // The application's font is made for large controls.
    mDialog->setStyleSheet("* { font-size: 13px; }");
    // Room for the dates beside the names: which backup is the newest?
    mDialog->resize(960, 460);

    connect(mDialog, &QDialog::finished, this, [=, this](int Result) {
        // While the program is busy, a second Esc or click may wait for it, too. That comes before it is deleted.
        mDialog->disconnect(this);
        mDialog->setEnabled(false);
        QVariantList Files;
        for (const QUrl &File : mDialog->selectedUrls())
            Files.append(Saves && File.isLocalFile() ? QUrl::fromLocalFile(CompleteFileName(File.toLocalFile(), Suffix))
                                                     : File);
        // Who types a whole path never sees its folder.
        const QString End = Result == QDialog::Accepted ? QFileInfo(mDialog->selectedFiles().value(0)).path()
                                                        : mDialog->directory().path();
        // A memory stick that was missing is put in, and the next dialog finds it.
        if (Result == QDialog::Accepted || End != Begin)
            mFolder = End;
        std::exchange(mDialog, nullptr)->deleteLater();
        if (Result == QDialog::Accepted)
            emit accepted(Files);
        else
            emit rejected();
    });
    QWindow *Owner = QApplication::focusWindow();
    mDialog->setModal(true);
    mDialog->winId();
    mDialog->windowHandle()->setTransientParent(Owner);
    mDialog->show();
}

void cFileChooser::close()
{
    if (!mDialog)
        return;
    // The dialog's menus and messages wait in event loops of their own, and need it when these end. So it is deleted
    // only for the next one.
    mDialog->disconnect(this);
    while (QWidget *Menu = QApplication::activePopupWidget())
        Menu->hide();
    // The dialog closes before its messages do, as above.
    mDialog->hide();
    for (auto *Message : mDialog->findChildren<QMessageBox *>()) {
        Message->disconnect(mDialog);
        // Closing it answers "No". Without an answer, Qt deletes the file that it asks for.
        Message->close();
    }
}
