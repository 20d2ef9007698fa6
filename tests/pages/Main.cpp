// Tries the pages with the whole program behind them.

#include "../support/unit/UnpackingRunner.h"
#include "ScriptedController.h"

#include "app/hub/ParamHub.h"
#include "app/program/Program.h"
#include "app/program/RegisterMetaTypes.h"
#include "app/services/UpdaterBackend.h"
#include "base/FileLocations.h"
#include "base/Trace.h"

#include <private/qguiapplication_p.h>
#include <QAccessible>
#include <QApplication>
#include <QDir>
#include <QFileDialog>
#include <QFileInfo>
#include <QKeyEvent>
#include <qpa/qplatformaccessibility.h>
#include <qpa/qplatformintegration.h>
#include <qpa/qwindowsysteminterface.h>
#include <QProcess>
#include <QQmlContext>
#include <QQmlIncubationController>
#include <QStyleHints>
#include <QTextBrowser>
#include <QtQuickTest>
#include <QWindow>

#include <csignal>
#include <mutex>

/// Other units, as the program hears of them.
class cRack : public QObject {
    Q_OBJECT

public:
    Q_INVOKABLE void announce(const QString &Name, const QString &Version, const QString &Model,
                              const QString &Address = "10.20.30.2")
    {
        const QString Details = QString(R"({"V":["%1","%2","%3"], "N":"", "REV":" - Rev. 75914", "T":"%4-Unit"})")
                                    .arg(Version[0], Version[1], Version[2], Model);
        gMultiUnitFinder->UnitSeen({QHostAddress(Address), Name, "Varrow Find", Details});
    }
    /// A wall controller that another unit works with.
    Q_INVOKABLE void announceController(const QString &Name)
    {
        gMultiUnitFinder->UnitSeen({QHostAddress("10.20.30.2"), Name, "Remo 8 Find", {}});
    }

    /// A wall controller on the network; for the type 0, none any more.
    Q_INVOKABLE void hangUpController(const QString &Name, int UnitType)
    {
        mController.reset();
        if (UnitType == 0)
            return;
        mController.emplace(Name.toStdString(), UBYTE(UnitType), "127.0.0.9", cScriptedController::eCalls);
        // A new one: it has its address from the network, and none of its own.
        mController->mNetwork = {1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1};
    }

    /// A unit in a process of its own, at the address of this computer.
    Q_INVOKABLE bool switchOn(const QString &Channels) { return Start("unit_host", {Channels}); }
    /// A Zem-64 with expanders, and with the card of that id in its I/O port.
    Q_INVOKABLE bool switchOnWithCard(int Id) { return Start("ScriptedUnit", {QString::number(Id)}); }
    /// A Zem-32 that plays tracks, and whose clock is slow and can be set.
    Q_INVOKABLE bool switchOnWithPlayer() { return Start("ScriptedUnit", {"player"}); }
    /// A Zem-64 that unpacks firmware, as it comes from the factory.
    Q_INVOKABLE bool switchOnUpdatable() { return Start("UpdatableUnit", {"64", mFolder.emplace().path()}); }
    Q_INVOKABLE void passSeconds(QObject *Updater, int Seconds)
    {
        while (Seconds-- > 0)
            qobject_cast<cUpdaterBackend *>(Updater)->ProgressTick();
    }
    /// One of the words that the scripted unit knows, and its answer.
    Q_INVOKABLE QString ask(const QString &Word)
    {
        mUnit.write(Word.toUtf8() + '\n');
        return WaitFor("answer:").value_or("No answer");
    }
    /// It stands still, as if its cable were out, or goes on.
    Q_INVOKABLE void freeze(bool Frozen) { kill(pid_t(mUnit.processId()), Frozen ? SIGSTOP : SIGCONT); }
    Q_INVOKABLE void switchOff()
    {
        if (mUnit.state() == QProcess::NotRunning)
            return;
        freeze(false);
        mUnit.terminate();
        mUnit.waitForFinished();
    }

private:
    bool Start(const QString &Program, const QStringList &Arguments)
    {
        mUnit.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        mUnit.start(QCoreApplication::applicationDirPath() + "/" + Program, Arguments);
        return WaitFor("ready").has_value();
    }
    /// The rest of the line that begins so.
    std::optional<QString> WaitFor(const QByteArray &Beginning)
    {
        while (mUnit.canReadLine() || mUnit.waitForReadyRead(120000)) {
            const QString Line = mUnit.canReadLine() ? mUnit.readLine() : "";
            if (Line.startsWith(Beginning))
                return Line.mid(Beginning.size()).chopped(1);
        }
        return {};
    }

    std::optional<QTemporaryDir> mFolder;
    QProcess mUnit;
    std::optional<cScriptedController> mController;
};

/// The desktop around the program.
class cDesktop : public QObject {
    Q_OBJECT

public:
    Q_INVOKABLE bool asksForFile() const { return FileDialog(); }
    /// Of the files that can be chosen.
    Q_INVOKABLE QString folder() const { return QDir::tempPath(); }
    /// In that folder. It holds only zeros.
    Q_INVOKABLE QUrl makeFile(const QString &Name, double Megabytes)
    {
        QFile File(QDir::temp().filePath(Name));
        File.open(QFile::WriteOnly);
        File.resize(qint64(Megabytes * 1024 * 1024));
        return QUrl::fromLocalFile(File.fileName());
    }
    Q_INVOKABLE void makeFirmware(const QString &Name, const QString &Version, const QString &ControllerVersion)
    {
        WriteFirmwarePackage(QDir::temp().filePath(Name), {{"VarrowUnitVersion", Version.toUtf8()},
                                                           {"VarrowM4Version", ControllerVersion.toUtf8()}});
    }
    Q_INVOKABLE QString fileDialogTitle() const { return FileDialog()->windowTitle(); }
    Q_INVOKABLE QString proposedFile() const { return QFileInfo(FileDialog()->selectedFiles().value(0)).fileName(); }
    Q_INVOKABLE void chooseFile(const QString &Name)
    {
        // A dialog keeps what stands in a field that has the keyboard.
        FileDialog()->setFocus();
        FileDialog()->selectFile(QDir::temp().filePath(Name));
        QMetaObject::invokeMethod(FileDialog(), "accept");
    }
    /// Both keys have waited for the program.
    Q_INVOKABLE void cancelFileTwice()
    {
        QFileDialog *const Dialog = FileDialog();
        for (int Time = 0; Time < 2; ++Time) {
            QKeyEvent Event(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
            QCoreApplication::sendEvent(Dialog, &Event);
        }
    }
    /// Letters that were pressed 100 ms after each other, however late they come.
    Q_INVOKABLE void write(const QString &Text)
    {
        for (const QChar Letter : Text) {
            mTime += 100;
            for (const auto Type : {QEvent::KeyPress, QEvent::KeyRelease}) {
                QKeyEvent Event(Type, Letter.toUpper().unicode(), Qt::NoModifier, Letter);
                Event.setTimestamp(mTime);
                QCoreApplication::sendEvent(QGuiApplication::focusWindow(), &Event);
            }
        }
    }
    /// As the system reports them: a tenth of a second after each other.
    Q_INVOKABLE void doubleClick(const QPointF &Place)
    {
        using cSystem = QWindowSystemInterface;
        QWindow *const Window = QGuiApplication::focusWindow();
        mTime += 1000;
        for (int Time = 0; Time < 2; ++Time) {
            for (const bool IsPress : {true, false}) {
                mTime += 50;
                cSystem::handleMouseEvent<cSystem::SynchronousDelivery>(
                    Window, mTime, Place, Window->position() + Place, IsPress ? Qt::LeftButton : Qt::NoButton,
                    Qt::LeftButton, IsPress ? QEvent::MouseButtonPress : QEvent::MouseButtonRelease);
            }
            QCoreApplication::processEvents();
        }
    }
    /// How far apart two clicks may be that are one double click.
    Q_INVOKABLE void setDoubleClickInterval(int Milliseconds) { QApplication::setDoubleClickInterval(Milliseconds); }
    /// The page and the anchor that the help window shows; empty without such a window, page or anchor.
    Q_INVOKABLE QString helpPlace() const
    {
        for (const QWidget *Window : QApplication::topLevelWidgets()) {
            const auto *Browser = Window->findChild<QTextBrowser *>();
            if (!Browser || !Browser->isVisible())
                continue;
            const QUrl Place = Browser->source();
            const auto IsAnchor = [&](const QTextFormat &Format) {
                return Format.toCharFormat().anchorNames().contains(Place.fragment());
            };
            if (!Place.hasFragment() || std::ranges::any_of(Browser->document()->allFormats(), IsAnchor))
                return Place.toString();
        }
        return {};
    }

private:
    ulong mTime = 1000;

    static QFileDialog *FileDialog()
    {
        for (QWidget *Window : QApplication::topLevelWidgets()) {
            auto *Dialog = qobject_cast<QFileDialog *>(Window);
            if (Dialog && Dialog->isVisible())
                return Dialog;
        }
        return nullptr;
    }
};

/// Another program on the same unit, and the sound that goes through it.
class cNeighbour : public QObject {
    Q_OBJECT

public:
    /// Of a parameter that travels as a word, such as a gain or a time.
    Q_INVOKABLE QObject *driver(const QString &UnitObject, int Parameter)
    {
        std::unique_ptr<cParamHub> &Hub = mHubs[UnitObject];
        if (!Hub) {
            const std::string Name = "Neighbour's hub " + std::to_string(mHubs.size());
            Hub = std::make_unique<cParamHub>(Name, UnitObject.toStdString(), 33504);
        }
        return Hub->CCDriverForParam(UWORD(Parameter), 0, 0xFFFF);
    }
    Q_INVOKABLE void leave() { mHubs.clear(); }

    /// Shows a level that the unit has not told.
    Q_INVOKABLE void play(QObject *Meter, double Decibels)
    {
        cZuNetMessage Message;
        Message.SetValues(SWORD(256 * Decibels));
        qobject_cast<cParamHubSWORDDriver *>(Meter)->Receive({Message.mData.get(), Message.mLength});
    }

private:
    std::map<QString, std::unique_ptr<cParamHub>> mHubs;
};

/// What a screen reader is told.
class cReader : public QObject {
    Q_OBJECT

public:
    /// It has come.
    Q_INVOKABLE void come()
    {
        QGuiApplicationPrivate::platformIntegration()->accessibility()->setActive(true);
        QAccessible::installUpdateHandler([](QAccessibleEvent *Event) {
            if (Event->type() == QAccessible::Focus)
                mFocused = Event->object();
        });
    }
    /// Lists make the rows beyond their edges bit by bit: half made ones say nothing yet.
    Q_INVOKABLE bool isMakingRows(QObject *Item) const
    {
        return qmlEngine(Item)->incubationController()->incubatingObjectCount() > 0;
    }
    /// What it was told to have got the keyboard since it was last asked.
    Q_INVOKABLE QObject *takeFocused() { return std::exchange(mFocused, nullptr); }
    Q_INVOKABLE QVariantMap hear(QObject *Item)
    {
        QAccessibleInterface *Interface = QAccessible::queryAccessibleInterface(Item);
        QAccessibleValueInterface *Value = Interface->valueInterface();
        const QAccessible::State State = Interface->state();
        return {{"role", Interface->role()},
                {"name", Interface->text(QAccessible::Name)},
                {"description", Interface->text(QAccessible::Description)},
                {"value", Value ? Value->currentValue() : QVariant()},
                {"least", Value ? Value->minimumValue() : QVariant()},
                {"most", Value ? Value->maximumValue() : QVariant()},
                {"isCheckable", bool(State.checkable)},
                {"isChecked", bool(State.checked)},
                {"isDisabled", bool(State.disabled)}};
    }
    /// Does what it offers first.
    Q_INVOKABLE void press(QObject *Item)
    {
        QAccessibleActionInterface *Actions = QAccessible::queryAccessibleInterface(Item)->actionInterface();
        Actions->doAction(Actions->actionNames().value(0));
    }

private:
    static inline QObject *mFocused = nullptr;
};

/// The error traces of the program and the warnings of its pages.
class cFaults : public QObject {
    Q_OBJECT

public:
    cFaults()
    {
        gTraceObserver = [](const char *Line) {
            if (QString(Line).startsWith("ERROR: "))
                Add(Line);
        };
    }
    ~cFaults() override { gTraceObserver = nullptr; }

    static void Add(const QString &Text)
    {
        const std::lock_guard Lock(mMutex);
        mTexts.append(Text);
    }
    Q_INVOKABLE void trace(const QString &Text) { ERR_TRACE("%s", qUtf8Printable(Text)); }
    /// Those since the last call.
    Q_INVOKABLE QStringList take()
    {
        const std::lock_guard Lock(mMutex);
        return std::exchange(mTexts, {});
    }

private:
    static inline std::mutex mMutex;
    static inline QStringList mTexts;
};

class cSetup : public QObject {
    Q_OBJECT

public slots:
    void applicationAvailable()
    {
        QGuiApplication::setFont(QFont("Arial", 17));
        RegisterMetaTypes();

        QFile RecentUnits(cFileLocations::RecentUnitsFilePath());
        QDir().mkpath(QFileInfo(RecentUnits).path());
        RecentUnits.open(QFile::WriteOnly);
        RecentUnits.write("Hall\nFoyer\nCourt 2\n");
        RecentUnits.close();

        mProgram = std::make_unique<cProgram>();
    }

    void qmlEngineAvailable(QQmlEngine *Engine)
    {
        mProgram->PrepareEngine(*Engine);
        Engine->rootContext()->setContextProperty("rack", &mRack);
        Engine->rootContext()->setContextProperty("desktop", &mDesktop);
        Engine->rootContext()->setContextProperty("neighbour", &mNeighbour);
        Engine->rootContext()->setContextProperty("reader", &mReader);
        Engine->rootContext()->setContextProperty("faults", &mFaults);
        connect(Engine, &QQmlEngine::warnings, this, [](const QList<QQmlError> &Warnings) {
            for (const QQmlError &Warning : Warnings)
                cFaults::Add(Warning.toString());
        });
    }

    void cleanupTestCase() { mProgram.reset(); }

public:
    cFaults mFaults;

private:
    std::unique_ptr<cProgram> mProgram;
    cRack mRack;
    cDesktop mDesktop;
    cNeighbour mNeighbour;
    cReader mReader;
};

int main(int argc, char *argv[])
{
    // Or else the moves of a finger are one when the computer is busy.
    qputenv("QML_NO_TOUCH_COMPRESSION", "1");
    QApplication Application(argc, argv);
    // As on a desktop.
    QApplication::styleHints()->setUseHoverEffects(true);
    cSetup Setup;
    const int Failures = quick_test_main_with_setup(argc, argv, "Pages", nullptr, &Setup);
    const QStringList LateFaults = Setup.mFaults.take();
    for (const QString &Fault : LateFaults)
        qCritical().noquote() << "FAIL!  : after the last test:" << Fault;
    return Failures + LateFaults.size();
}

#include "Main.moc"
