/*
 * Opens the chooser with a map of options and then works the visible QFileDialog from outside, as
 * a user would. OpenDialog looks that dialog up among the top-level widgets, and the tests ask for
 * it again after opening or accepting, as the dialog may be another one by then. Folders are
 * temporary, and removing one plays a share or a stick that is gone. Where a dialog ends can
 * decide where the next one begins, so the order of opening and rejecting matters.
 */
#include "ui/items/FileChooser.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QFile>
#include <QFileDialog>
#include <QLineEdit>
#include <QListView>
#include <QMessageBox>
#include <QTemporaryDir>
#include <QTimer>

namespace {

QFileDialog *OpenDialog()
{
    for (QWidget *Window : QApplication::topLevelWidgets()) {
        if (auto *Dialog = qobject_cast<QFileDialog *>(Window); Dialog && Dialog->isVisible())
            return Dialog;
    }
    return nullptr;
}

/// The unit goes, and the chooser closes, while a message of the dialog waits in an event loop of its own.
void CloseOverMessage(cFileChooser &Chooser, const std::function<void(QFileDialog &)> &Ask)
{
    QFileDialog *Dialog = OpenDialog();
    ASSERT_TRUE(Dialog);
    bool HasAsked = false;
    // The message blocks inside Ask, and its event loop is what gives this timer its turn. Ask has
    // to open a message that waits, because the locals captured here live only until this function
    // returns.
    QTimer::singleShot(0, &Chooser, [&] {
        HasAsked = Dialog->findChild<QMessageBox *>();
        Chooser.close();
    });
    Ask(*Dialog);
    EXPECT_TRUE(HasAsked);
    EXPECT_FALSE(Dialog->isVisible());
}

TEST(FileChooser, ClosesOverItsOwnMessagesAndAnswersNone)
{
    const QTemporaryDir Folder;
    const QString Backup = Folder.filePath("hall.cfg");
    ASSERT_TRUE(QFile(Backup).open(QFile::WriteOnly));
    cFileChooser Chooser;
    Chooser.open({});
    CloseOverMessage(Chooser, [&](QFileDialog &Dialog) {
        Dialog.selectFile(Folder.filePath("missing.cfg"));
        // QFileDialog makes accept protected, but it is still a slot and can be called by name.
        QMetaObject::invokeMethod(&Dialog, "accept");
    });
    Chooser.open({});
    CloseOverMessage(Chooser, [&](QFileDialog &Dialog) {
        Dialog.setDirectory(Folder.path());
        Dialog.selectFile(Backup);
        QMetaObject::invokeMethod(&Dialog, "_q_deleteCurrent");
    });
    // The question whether to delete the file was closed without an answer, which has to count as
    // no.
    EXPECT_TRUE(QFile::exists(Backup));
}

TEST(FileChooser, TakesNoFileFromAFolderThatDoesNotAnswer)
{
    const QTemporaryDir Folder;
    const QString Share = Folder.filePath("Share");
    ASSERT_TRUE(QDir().mkdir(Share));
    cFileChooser Chooser;
    Chooser.open({{"save", true}, {"suffix", "cfg"}});
    ASSERT_TRUE(OpenDialog());
    OpenDialog()->setDirectory(Share);
    OpenDialog()->selectFile("Hall");
    // The folder goes while the dialog shows it, so the chooser has to notice on accept and keep
    // the dialog open under a message.
    QDir().rmdir(Share);
    QMetaObject::invokeMethod(OpenDialog(), "accept");
    ASSERT_TRUE(OpenDialog());
    const auto *Message = OpenDialog()->findChild<QMessageBox *>();
    ASSERT_TRUE(Message);
    EXPECT_EQ(Message->text(), Share + " does not answer.");
}

TEST(FileChooser, ProposesNoNameThatAFileHas)
{
    const QTemporaryDir Folder;
    cFileChooser Chooser;
    Chooser.open({});
    // The next one begins where this one ends.
    ASSERT_TRUE(OpenDialog());
    OpenDialog()->setDirectory(Folder.path());
    OpenDialog()->reject();
    for (const char *Name : {"Hall 1.2.cfg", "Hall 1.2 (2).cfg", "Hall 1.2 (3).cfg"}) {
        // The folder is empty at first, so the plain name comes. The file made at the end of each
        // round pushes the next proposal to (2) and then (3). The dot in "Hall 1.2" belongs to the
        // name: .cfg goes after it and does not replace .2.
        Chooser.open({{"save", true}, {"name", "Hall 1.2"}, {"suffix", "cfg"}});
        ASSERT_TRUE(OpenDialog());
        EXPECT_EQ(OpenDialog()->selectedFiles(), QStringList(Folder.filePath(Name)));
        ASSERT_TRUE(QFile(Folder.filePath(Name)).open(QFile::WriteOnly));
    }
}

TEST(FileChooser, LeavesQtAtHomeWhereverADialogEnds)
{
    const QTemporaryDir Server;
    cFileChooser Chooser;
    Chooser.open({});
    ASSERT_TRUE(OpenDialog());
    OpenDialog()->setDirectoryUrl(QUrl::fromLocalFile(Server.path()));
    OpenDialog()->reject();
    // The test runs no event loop, so what was left to deleteLater goes now, and the check below
    // also covers what a dialog does as it is destroyed.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    // The next one looks there first, and a server may be out of reach by then.
    EXPECT_EQ(QFileDialog().directory().path(), QDir::homePath());
}

TEST(FileChooser, BeginsWhereTheLastFileIsAlsoWhenItsStickWasMissing)
{
    const QTemporaryDir Folder;
    const QString Stick = Folder.filePath("Stick");
    ASSERT_TRUE(QDir().mkdir(Stick));
    cFileChooser Chooser;
    Chooser.open({{"save", true}, {"suffix", "cfg"}});
    ASSERT_TRUE(OpenDialog());
    OpenDialog()->findChild<QLineEdit *>()->setText(Stick + "/Hall");
    QMetaObject::invokeMethod(OpenDialog(), "accept");

    // rmdir takes only an empty folder, which this one is as long as the chooser picks a name and
    // writes no file.
    QDir().rmdir(Stick);
    Chooser.open({});
    ASSERT_TRUE(OpenDialog());
    EXPECT_EQ(OpenDialog()->directory().path(), QDir::homePath());
    // Rejecting the dialog in the home folder, where it began for want of the stick, must not
    // replace the remembered folder.
    OpenDialog()->reject();
    QDir().mkdir(Stick);
    Chooser.open({});
    ASSERT_TRUE(OpenDialog());
    EXPECT_EQ(OpenDialog()->directory().path(), Stick);
}

TEST(FileChooser, ProposesNamesThatEveryDiskTakes)
{
    cFileChooser Chooser;
    Chooser.open({{"save", true}, {"name", R"(A/B: "Bar"? <1|2*\>)"}, {"suffix", "cfg"}});
    ASSERT_TRUE(OpenDialog());
    // Each forbidden character becomes a dash of its own, so the last three give "---". A slash
    // left in would split the name into a folder and a file.
    EXPECT_EQ(QFileInfo(OpenDialog()->selectedFiles().value(0)).fileName(), "A-B- -Bar-- -1-2---.cfg");
}

TEST(FileChooser, MovesNoFileForAFingerThatScrolls)
{
    cFileChooser Chooser;
    Chooser.open({});
    int Lists = 0;
    for (QWidget *Widget : QApplication::allWidgets()) {
        if (auto *List = qobject_cast<QAbstractItemView *>(Widget); List && List->isVisible()) {
            ++Lists;
            EXPECT_FALSE(List->dragEnabled()) << List->objectName().toStdString();
        }
    }
    // Without a visible list the loop would have checked nothing.
    EXPECT_GT(Lists, 0);
}

} // namespace
