/*
 * Checks that mail settings reach the unit, outlast a restart and don't reveal the password.
 * Properties are edited in the backend alone until applyUnitSettings() sends them;
 * revertSettings() returns to what was applied last. A new backend shows what the unit holds after
 * a Run(), which is why the tests keep theirs in an optional and make it anew.
 */
#include "RunningUnitTest.h"

#include "app/services/EmailNotificationBackend.h"

namespace {

using EmailSettings = cRunningUnitTest;

TEST_F(EmailSettings, WhatWasAppliedIsThereAfterARestartAndWhatWasNotIsGone)
{
    // The keys are the backend's property names, used both to write and to compare.
    QVariantMap Applied = {{"smtpAddressString", "mail.example.org"},
                           {"smtpPort", 587},
                           {"connectionType", 2},
                           {"loginName", "hall"},
                           {"password", "sésame"},
                           {"senderEmail", "hall@example.org"},
                           {"senderName", "Saal Süd"},
                           {"authType", 1},
                           {"loggingLevel", 3},
                           {"receiverEmail", "zoe@example.org"},
                           {"receiverName", "Zoë"}};
    Start();
    std::optional<cEmailNotificationBackend> Backend(std::in_place, Context());
    Run();
    for (const QString &Name : Applied.keys())
        Backend->setProperty(qPrintable(Name), Applied[Name]);
    EXPECT_TRUE(Backend->settingsChanged());
    Backend->applyUnitSettings();
    EXPECT_FALSE(Backend->settingsChanged());
    Backend->setProperty("smtpPort", 25);
    // No Run() has happened since applying, so 587 comes from the backend's own copy and not from
    // the unit.
    Backend->revertSettings();
    EXPECT_EQ(Backend->smtpPort(), 587);
    // The unit's answer leaves alone what is being typed.
    Backend->setProperty("receiverName", "Bob");
    Run();
    EXPECT_EQ(Backend->receiverName(), "Bob");
    EXPECT_EQ(Backend->password(), cEmailConnectionProfile::SAME_PASSWORD);

    // The backend goes before the program whose Context() it was given.
    Backend.reset();
    Stop();
    QFile Memory(cFileLocations::NonVolatileFilePath());
    ASSERT_TRUE(Memory.open(QIODevice::ReadOnly));
    EXPECT_FALSE(Memory.readAll().contains("sésame"));
    Start();
    Backend.emplace(Context());
    Run();
    // The password can't be read back; a placeholder stands in for it.
    Applied["password"] = cEmailConnectionProfile::SAME_PASSWORD;
    for (const QString &Name : Applied.keys())
        EXPECT_EQ(Backend->property(qPrintable(Name)), Applied[Name]) << qPrintable(Name);
}

TEST_F(EmailSettings, APasswordIsTypedAnewForAnotherAccountAndNeverInPart)
{
    Start();
    std::optional<cEmailNotificationBackend> Backend(std::in_place, Context());
    Run();
    Backend->SetsmtpAddressString("mail");
    Backend->Setpassword("sesame");
    Backend->applyUnitSettings();
    Backend.emplace(Context());
    Run();
    const QString Hidden = Backend->password();
    EXPECT_FALSE(Hidden.isEmpty());
    // The stored password belongs to the former address, so another address empties the field, and
    // the old one brings the placeholder back.
    Backend->SetsmtpAddressString("mails");
    EXPECT_EQ(Backend->password(), "");
    Backend->SetsmtpAddressString("mail");
    EXPECT_EQ(Backend->password(), Hidden);
    // Editing the placeholder leaves only what was really typed: an added "a" remains alone, and
    // one character less leaves nothing.
    Backend->Setpassword(Hidden + 'a');
    EXPECT_EQ(Backend->password(), "a");
    Backend->revertSettings();
    Backend->Setpassword(Hidden.chopped(1));
    EXPECT_EQ(Backend->password(), "");
}

TEST_F(EmailSettings, ALongNameIsCutBetweenItsLetters)
{
    Start();
    std::optional<cEmailNotificationBackend> Backend(std::in_place, Context());
    Run();
    // The euro sign takes three bytes in UTF-8, so this name has 1 + 126 * 3 = 379. What comes
    // back has 1 + 84 * 3 = 253; another sign would make 256. The cut falls between two signs and
    // not inside one.
    Backend->setProperty("receiverName", 'a' + QString("€").repeated(126));
    Backend->applyUnitSettings();
    Run();
    Backend.emplace(Context());
    Run();
    EXPECT_EQ(Backend->receiverName(), 'a' + QString("€").repeated(84));
}

} // namespace
