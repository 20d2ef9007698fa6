/*
 * Checks the limits for names and passwords. For a text that fits, the refusal is empty; otherwise
 * it quotes the letters that can't be kept or the part that would remain. The table runs different
 * limits through the same checks, including that a text cut by kept passes its own limit.
 */
#include "model/protocol/Texts.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::IsEmpty;

namespace {

TEST(Texts, ARefusalNamesWhatTheUnitWouldNotKeep)
{
    const struct {
        sTextLimits mLimits;
        QString mText;
        std::string mRefusal;
    } CASES[] = {
        {cTexts::CHANNEL_NAME, "Küche Ø1", ""},
        {cTexts::CHANNEL_NAME, "Cafe\u0301 bar", ""},
        {cTexts::CHANNEL_NAME, "Wejście", "\"ś\""},
        {cTexts::CHANNEL_NAME, "Hall 🎹", "\"🎹\""},
        {cTexts::CHANNEL_NAME, "Reception", "\"Receptio\""},
        {cTexts::UNIT_NAME, "Größe 1", ""},
        {cTexts::UNIT_NAME, "Hall/Bar", "\"/\""},
        {cTexts::PRESET_NAME, "Вечер: зал", ""},
        {cTexts::PRESET_NAME, "朝のロビー音楽", "\"朝のロビー音\""},
        {cTexts::USER_NAME, "Jérôme Lefèvre", "\"Jérôme Lefèvr\""},
        {cTexts::PASSWORD, "Übung 1!", ""},
        {cTexts::PASSWORD, "U\u0308bung", "all others for the same one"},
        {cTexts::PASSWORD, "пароль", "all others for the same one"},
    };
    for (const auto &Case : CASES) {
        const std::string Refusal = Case.mLimits.fault(Case.mText).toStdString();
        EXPECT_THAT(Refusal, HasSubstr(Case.mRefusal));
        // Needed beside the search above, because an empty text is found in every refusal.
        EXPECT_EQ(Refusal.empty(), Case.mRefusal.empty()) << Case.mText.toStdString();
        EXPECT_THAT(Case.mLimits.fault(Case.mLimits.kept("Lounge at the back")).toStdString(), IsEmpty());
    }
    EXPECT_EQ(cTexts::CHANNEL_NAME.Bytes("Cafe\u0301 bar"), "Caf\xE9 bar") << "An accent of its own";
}

} // namespace
