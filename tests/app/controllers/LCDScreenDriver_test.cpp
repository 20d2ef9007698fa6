/*
 * Sends screen parameters from a recording object to the driver and reads them back as Qt
 * properties. One driver serves all rows, so a row can rely on an earlier one: alignment "\3"
 * alone leaves the southText of the row before.
 */
#include "MessagingCoreTest.h"

#include "app/controllers/QtSignalSlotLCDScreenDriver.h"

#include <QCoreApplication>

namespace {

using LCDScreenDriver = cMessagingCoreTest;

TEST_F(LCDScreenDriver, ShowsWhatEachParameterSays)
{
    // Eleven characters and a zero, one more than the longest text shown: most areas cut it to
    // ten, midAreaText2 to nine.
    const QByteArray ELEVEN("Eleven lets", 12);
    const struct {
        UWORD mParameter;
        QByteArray mData;
        const char *mProperty;
        QVariant mShown;
    } CASES[] = {
        {0x1000, "\1", "borderColour", QColor("#FF454A")},
        {0x1000, "\11", "borderColour", QColor("#1E1E1E")},
        {0x1002, QByteArray("\1\0\4\1", 4) + ELEVEN, "northText", "Eleven let"},
        {0x1003, QByteArray(1, 0), "northButtonWidgetOnColour", QColor("#00AEEF")},
        {0x1003, "\1", "northButtonWidgetState", true},
        {0x1004, ELEVEN, "midAreaText1", "Eleven let"},
        {0x1005, ELEVEN, "midAreaText2", "Eleven le"},
        {0x1005, QByteArray("Caf\xC3\xA9", 6), "midAreaText2", "Café"},
        {0x1008, "\xFF", "eastMeterWidgetValue", 1.0},
        {0x1009, QByteArray("\0\2", 2) + ELEVEN, "southTextAlignment", 2},
        {0x1009, "\3", "southText", "Eleven let"},
        {0x100C, "\x80", "southPanWidgetValue", -1.0},
        {0x100C, "\x7F", "southPanWidgetValue", 1.0},
    };
    cRecordingObject Screen("Screen");
    cQtSignalSlotLCDScreenDriver Driver("Driver", "Screen");
    Tick();
    for (const auto &Case : CASES) {
        cZuNetMessage Message;
        Message.SetValues(std::span(Case.mData.begin(), Case.mData.end()));
        Message.mMethod = Case.mParameter;
        Screen.InformOtherObjects(Message);
        // Tick() carries the message to the driver, and processEvents() then delivers queued
        // signals.
        Tick();
        QCoreApplication::processEvents();
        EXPECT_EQ(Driver.property(Case.mProperty), Case.mShown) << Case.mProperty;
    }
}

} // namespace
