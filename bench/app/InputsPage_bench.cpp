// What the inputs of a Zem-64 cost on the screen. Times are those of the window's thread, for one second at 60 frames.
// Drawing is the graphics card's, and left out.

#include "DrawnWindow.h"
#include "Report.h"
#include "Rig.h"

#include "app/channels/InputChannelBackend.h"

#include <QQmlComponent>

#include <thread>

namespace {

using namespace std::chrono_literals;

constexpr QSize SCREEN(1856, 960);
constexpr auto FRAME = 16667us;
// Half a second, as 30 frames of 16.667 ms are 500 ms. Run() scales its result to a whole second,
// so this can change without touching the limits in main.
constexpr int FRAMES = 30;

enum eView { WIDE, NARROW, CHANNEL };

/// The page in a window that draws when something has changed, sixty times a second at most.
class cPage {
public:
    explicit cPage(QQmlEngine &Engine) : mComponent(&Engine, QUrl("qrc:/InputsForm.qml"))
    {
        // Both signals only set a flag. However many come within a frame, Run() draws once for
        // them.
        const auto Changed = [this] { mChanged = true; };
        QObject::connect(&mWindow.Control(), &QQuickRenderControl::sceneChanged, Changed);
        QObject::connect(&mWindow.Control(), &QQuickRenderControl::renderRequested, Changed);

        Renew();
    }

    /// A page that has shown no other view than this one.
    void Renew(eView View = WIDE)
    {
        // The view is given as an initial property, so that the page doesn't first make its
        // default view. The new page is complete before reset() deletes the old one.
        mPage.reset(qobject_cast<QQuickItem *>(mComponent.createWithInitialProperties({{"view", View}})));
        if (!mPage)
            qFatal("%s", qPrintable(mComponent.errorString()));
        // This puts the page into the window's scene but doesn't hand it over: mPage still owns
        // it.
        mPage->setParentItem(mWindow.Content());
        mPage->setSize(SCREEN);
        Change(View);
    }

    /// Until the view can be drawn.
    tTime Change(eView View)
    {
        const tTime Start = ProcessorTime();
        mPage->setProperty("view", View);
        // What the new view leaves to the event loop belongs to its cost, so it runs before the
        // clock is read again.
        QCoreApplication::processEvents();
        mWindow.Prepare();
        const tTime Used = ProcessorTime() - Start;
        // Not counted, but needed: it waits for the card, so that no drawing is left over for the
        // next measurement.
        mWindow.Draw();
        return Used;
    }

    // Changes the view and lets it settle for two runs, which is one second of frames, so that
    // what is measured next doesn't include the change.
    void Show(eView View)
    {
        mPage->setProperty("view", View);
        Run();
        Run();
    }

    /// Until the input's block can be drawn.
    tTime Open(int Input, const char *Block)
    {
        const tTime Start = ProcessorTime();
        QMetaObject::invokeMethod(mPage.get(), "show",
                                  Q_ARG(QVariant, QVariantMap({{"channel", Input}, {"block", Block}})));
        const tTime Used = ProcessorTime() - Start;
        // The page is in the channel view after this, whatever it showed before. The time of the
        // call and that of the change add up.
        return Used + Change(CHANNEL);
    }

    /// For a second. Move is called before each frame.
    tTime Run(const std::function<void(int)> &Move = [](int) {})
    {
        tTime Used{};
        auto Next = std::chrono::steady_clock::now();
        for (int Frame = 0; Frame < FRAMES; ++Frame) {
            Next += FRAME;
            const tTime Start = ProcessorTime();
            Move(Frame);
            QCoreApplication::processEvents();
            // The flag is cleared before Prepare() and Draw(), so that a change they cause
            // themselves is drawn in the next frame instead of being forgotten.
            const bool Draw = std::exchange(mChanged, false);
            if (Draw)
                mWindow.Prepare();
            Used += ProcessorTime() - Start;
            if (Draw)
                mWindow.Draw();
            // Next counts from the start of the run and not from the end of the work, so delays
            // don't add up. If a frame took too long, this returns at once and the following ones
            // catch up.
            std::this_thread::sleep_until(Next);
        }
        // With 30 frames the time used is doubled: 40 ms in the half second are reported as 80 ms.
        return Used * 60 / FRAMES;
    }

    // The first match in depth-first order, or null when there is none. The item belongs to the
    // page and is gone after Renew().
    QQuickItem *Find(const char *Class) const { return Find(*mPage, Class); }

private:
    static QQuickItem *Find(QQuickItem &Item, const char *Class)
    {
        // Only the beginning is compared, because QML adds a suffix to the class names of its
        // types, as in PEQVarrow_QMLTYPE_12.
        if (QByteArray(Item.metaObject()->className()).startsWith(Class))
            return &Item;
        for (QQuickItem *Child : Item.childItems()) {
            if (QQuickItem *Found = Find(*Child, Class))
                return Found;
        }
        return nullptr;
    }

    QQmlComponent mComponent;
    // Declared before mWindow and mPage and so outlives them: their signals may still set it while
    // they are taken down. It starts as true, so that the first run draws.
    bool mChanged = true;
    cDrawnWindow mWindow{SCREEN};
    // Declared last, so that the page is destroyed before the window that shows it.
    std::unique_ptr<QQuickItem> mPage;
};

} // namespace

int main(int argc, char *argv[])
{
    NeedScreen(argv[0]);
    cRig Rig(argc, argv);
    cSystemManager &Manager = Rig.GetManager();
    // Made after the rig, because finding the program's folder needs the application object. Once
    // this line is done the unit accepts clients.
    cUnitProcess Unit("LoudUnit");
    Connect(Manager, "127.0.0.1");
    for (int Input = 0; Input < 64; ++Input)
        static_cast<cInputChannelBackend *>(Manager.inputChannelBackend(Input))->faderDriver->setNetworkValue(0x8000);

    cPage Page(Rig.GetEngine());
    const sMeasured Silent = {"A second of 64 inputs while nothing moves", [&] { return Page.Run(); }};
    const sMeasured Loud = {"A second in which all their meters move", [&] { return Page.Run(); }};
    const sMeasured Drag = {"A second in which a hand drags a band, too", [&] {
                                // Looked up for each run, which needs the channel view to be shown
                                // already. Over the 30 frames the two numbers go from 400 to 690
                                // and from 100 to 245, so every frame brings new ones.
                                QQuickItem *Graph = Page.Find("PEQVarrow");
                                return Page.Run([&](int Frame) {
                                    QMetaObject::invokeMethod(Graph, "dragged", Q_ARG(int, 2),
                                                              Q_ARG(double, 400 + 10 * Frame),
                                                              Q_ARG(double, 100 + 5 * Frame));
                                });
                            }};

    Page.Show(NARROW);
    Compare(Silent, YARDSTICK, 1);
    // From here on the meters move until the unit ends, as nothing makes it silent again. What
    // needs silence has to be measured above.
    Unit.write("loud\n");
    Unit.waitForBytesWritten();
    Compare(Loud, YARDSTICK, 30);
    Page.Show(CHANNEL);
    Compare(Drag, YARDSTICK, 12);

    // Both sides end in the same view of a new page. They differ only in the view it was made
    // with, and so in what is left behind the channel.
    const auto ChannelAfter = [&](eView First) {
        Page.Renew(First);
        Page.Show(CHANNEL);
        return Page.Run();
    };
    // Behind it, strips that go on moving would take more than the input itself.
    Compare({"A second of one input, 64 hidden strips behind it", [&] { return ChannelAfter(NARROW); }},
            {"without them", [&] { return ChannelAfter(CHANNEL); }}, 1.5);

    // Opens each block for 16 inputs, then goes back to the equaliser of input 0. The subject has
    // opened 48 blocks by then and its baseline 16, but both show the same while they are
    // measured.
    const auto EqualiserAfter = [&](std::initializer_list<const char *> Blocks) {
        Page.Renew(CHANNEL);
        for (const char *Block : Blocks) {
            for (int Input = 0; Input < 16; ++Input)
                Page.Open(Input, Block);
        }
        Page.Open(0, "peq");
        Page.Show(CHANNEL);
        return Page.Run();
    };
    Compare({"A second of an equaliser, after 16 gates and compressors",
             [&] {
                 return EqualiserAfter({"peq", "gate", "comp"});
             }},
            {"without them", [&] { return EqualiserAfter({"peq"}); }}, 1.5);

    // Only the second step is returned. After "gate" the page already shows such a form for input
    // 0; after "peq" it has to change to another one.
    const auto GateAfter = [&](const char *Block) {
        Page.Open(0, Block);
        return Page.Open(1, "gate");
    };
    Compare({"Stepping to the next input's gate", [&] { return GateAfter("gate"); }},
            {"making that form", [&] { return GateAfter("peq"); }}, 0.5);

    for (const auto &[View, What] :
         {std::pair(WIDE, "Coming back to the wide strips"), std::pair(NARROW, "Coming back to the narrow strips"),
          std::pair(CHANNEL, "Coming back to the channel")}) {
        const eView Shown = View;
        const eView Other = Shown == WIDE ? CHANNEL : WIDE;
        // What a hand feels is whether the view is there at once, not how much longer it took to make.
        Compare({What,
                 [&] {
                     // The new page shows the view once, then the other one, and only the way back
                     // is counted. So this is the time of a second visit, not of the first making.
                     Page.Renew(Other);
                     Page.Show(Shown);
                     Page.Show(Other);
                     return Page.Change(Shown);
                 }},
                YARDSTICK, 2.5);
    }
}
