/*
 * Lays out rotaries, switches, combo boxes and texts in a grid on one window, a row for each kind
 * and a column for each state, and checks that the four pictures in a row differ. AddRow calls a
 * maker once per state, and the rotary and switch helpers wrap it. The test fills the grid, shows
 * the window and settles it, then grabs it once and cuts the cells out of that single picture. The
 * comparison counts on the cells having been added four at a time, in the order of the states.
 */
#include "WidgetsTest.h"

#include "widgets/controls/ComboBoxWidget.h"
#include "widgets/controls/RotaryWidget.h"
#include "widgets/controls/SwitchWidget.h"
#include "widgets/drivers/UserControlDriverWrapper.h"
#include "widgets/drivers/WidgetWithValue.h"

#include <QGridLayout>
#include <QPainter>

namespace {

QImage Disc(QColor Colour, QRect Rect = {1, 1, 54, 54})
{
    QImage Image(56, 56, QImage::Format_ARGB32);
    // A QImage made from a size has undefined pixels, so without this fill the area round the disc
    // would show garbage.
    Image.fill(Qt::transparent);
    QPainter Painter(&Image);
    Painter.setRenderHint(QPainter::Antialiasing);
    Painter.setBrush(Colour);
    Painter.drawEllipse(Rect);
    return Image;
}

/// Every widget in every state, as a picture beside the test programs: a row for each kind.
class cGalleryTest : public cWidgetsTest {
protected:
    // The values double as grid columns, and NUMBER_OF_STATES as the length of a row, so they must
    // count up from 0 without gaps.
    enum eState { LOW, HIGH, ACTIVE, DISABLED, NUMBER_OF_STATES };

    void AddRow(const std::function<QWidget *(eState)> &Make)
    {
        // Read before the loop, because the first widget added makes the count grow and the next
        // ones would slide into further rows.
        const int Row = mGrid->rowCount();
        for (const eState State : {LOW, HIGH, ACTIVE, DISABLED})
            mGrid->addWidget(Make(State), Row, State, Qt::AlignCenter);
    }

    void AddRotaries(const QString &Label, const std::function<void(cRotaryWidget &)> &Dress)
    {
        AddRow([&](eState State) {
            auto *Rotary = new cRotaryWidget;
            Rotary->SetStandardSize(cRotaryWidget::SIZE_56);
            Dress(*Rotary);
            // HIGH, ACTIVE and DISABLED share 0.8, so what tells them apart is the external
            // control display and the enabling below.
            Rotary->UpdateToPos(State == LOW ? 0.2F : 0.8F);
            const std::string Name = Label.toStdString() + std::to_string(State);
            auto *Driver = new cUserControlDriverWrapper({&mFormat, Rotary, Name}, {0x7000, 0x9000});
            auto *WithValue =
                new cWidgetWithValue(Rotary, Driver->GetValueInterpreter(), White(), mSmall, 2, LABEL_ALIGNMENT_BOTTOM);
            WithValue->GetTwinText()->ConnectToExternalControlState(Rotary);
            auto *Labeled = new cLabeledComponent(Label, White(), WithValue);
            Rotary->SetDisplayAsConnectedToExternalControl(State == ACTIVE);
            Rotary->setEnabled(State != DISABLED);
            return Labeled;
        });
    }

    void AddSwitches(const QString &Style, bool Upright = false)
    {
        AddRow([&](eState State) {
            auto *Switch = new cSwitchWidget;
            if (!Style.isEmpty())
                Switch->SetStyle(Style, true);
            Switch->setFixedSize(Upright ? QSize(30, 60) : QSize(80, 30));
            Switch->SetRotateVirticaly(Upright);
            Switch->SetFonts(White(), cFontManager::Instance()->mBlackTextStyle,
                             cFontManager::Instance()->mGreyTextStyle);
            Switch->SetLabelText("Off", "On");
            Switch->SetState(State == HIGH);
            // A press without a release keeps the switch held down for the picture. ACTIVE gets
            // the same SetState(false) as LOW, so the press is what sets them apart.
            if (State == ACTIVE)
                Mouse(Switch, QEvent::MouseButtonPress, {});
            Switch->setEnabled(State != DISABLED);
            return Switch;
        });
    }

    cZuCCFormat mFormat{cZuCCFormat::GAIN_OFFSET_DB, cZuCCFormat::ONE_DECIMAL_PLACE};
    sFontStyle mSmall{&cFontManager::Instance()->mScaledFont8, &cFontManager::WHITE};
    QGridLayout *mGrid = new QGridLayout(&mWindow);
};

} // namespace

TEST_F(cGalleryTest, ShowsEachStateDifferently)
{
    const sAffinePotImages Pictures{Disc(Qt::darkCyan),
                                    Disc(Qt::darkYellow),
                                    Disc({0, 0, 0, 150}),
                                    Disc(Qt::white, {10, 37, 9, 9}),
                                    135,
                                    0,
                                    4,
                                    4,
                                    2};
    AddRotaries("Plain", [](cRotaryWidget &Rotary) { Rotary.SetColour(Qt::darkRed); });
    AddRotaries("Glow", [](cRotaryWidget &Rotary) {
        Rotary.SetColour(Qt::green);
        Rotary.SetIndicatorStyle(cRotaryWidget::ARC_FROM_MINIMUM);
        Rotary.EnableExternalControlEffect(true);
    });
    AddRotaries("Centred", [](cRotaryWidget &Rotary) {
        Rotary.SetColour(Qt::cyan);
        Rotary.SetIndicatorStyle(cRotaryWidget::ARC_FROM_CENTRE);
        Rotary.SetZeroPoint(0.5F);
    });
    AddRotaries("Pictures", [&](cRotaryWidget &Rotary) {
        Rotary.SetAffinePotImages(&Pictures, true);
        Rotary.SetColour(Qt::white);
        Rotary.SetIndicatorStyle(cRotaryWidget::ARC_FROM_MINIMUM);
        Rotary.SetZeroPoint(0.5F);
    });
    AddSwitches({});
    for (const QString Colour : {"GREEN", "GREY", "YELLOW", "RED", "BLUE"})
        AddSwitches("BASIC_" + Colour + "_RECT_BUTTON", Colour == "BLUE");
    AddRow([](eState State) {
        auto *Combo = new cComboBoxWidget;
        Combo->addItems({"Mic", "Line", "Player"});
        // The states 0 to 3 give the indexes 0, 1, 2 and 0: DISABLED shows Mic just as LOW does
        // and differs by its disabled look.
        Combo->setCurrentIndex(State % 3);
        Combo->setEnabled(State != DISABLED);
        return Combo;
    });
    AddRow([](eState State) {
        auto *Text = new cTextDisplay("Zone 1", White());
        Text->SetMargin(4);
        Text->SetBorderColour(State == LOW ? Qt::transparent : Qt::gray);
        Text->SetBackground(State == LOW ? Qt::transparent : Qt::black);
        Text->SetCornerRadius(State == HIGH ? 0 : 6);
        Text->SetActive(State == ACTIVE);
        return Text;
    });
    mWindow.setPalette(QColor(77, 77, 79));
    mWindow.show();
    Settle();

    const QImage Picture = mWindow.grab().toImage();
    const QString Folder = QApplication::applicationDirPath() + "/pictures";
    EXPECT_TRUE(QDir().mkpath(Folder) && Picture.save(Folder + "/widgets.png"));
    QList<QImage> Cells;
    for (int i = 0; i < mGrid->count(); ++i) {
        const QImage Cell = Picture.copy(mGrid->itemAt(i)->widget()->geometry());
        // mid() starts at the first cell of the row: for i = 6 that is 6 - 2 = 4, so cell 6 is
        // compared with cells 4 and 5. The first cell of a row meets an empty list, and cells of
        // different rows are not compared.
        EXPECT_FALSE(Cells.mid(i - i % NUMBER_OF_STATES).contains(Cell)) << i;
        Cells.append(Cell);
    }
}
