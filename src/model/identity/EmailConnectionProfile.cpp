#include "EmailConnectionProfile.h"

#include "base/Fields.h"

#include <QRandomGenerator>

#include <nettle/blowfish.h>

namespace {

blowfish_ctx Cipher()
{
    const QByteArray Key = qEnvironmentVariable("ZEM_EMAIL_KEY", "q7#Lw2!vRk9$eT4m").toUtf8();
    blowfish_ctx Tables;
    blowfish128_set_key(&Tables, reinterpret_cast<const UBYTE *>(Key.leftJustified(BLOWFISH128_KEY_SIZE, 0).data()));
    return Tables;
}

} // namespace

cEmailConnectionProfile::tPasswordBlock cEmailConnectionProfile::Encipher(tPasswordBlock Block)
{
    const blowfish_ctx Tables = Cipher();
    blowfish_encrypt(&Tables, Block.size(), Block.data(), Block.data());
    return Block;
}

void cEmailConnectionProfile::SetPassword(const std::string &Password)
{
    tPasswordBlock Block = {};
    std::generate(Block.begin(), Block.end() - 1, [] { return UBYTE(QRandomGenerator::global()->generate()); });
    cFieldWriter(Block.data(), Block.size()).TerminatedText(Password, sRecipient::MAX_LENGTH);
    mPassword = Encipher(Block);
}

void cEmailConnectionProfile::HidePassword()
{
    if (GetPassword().empty())
        return;
    // Zeros, not random bytes: the placeholder has no length to hide, and looks the same each time that it is told.
    tPasswordBlock Block = {};
    std::ranges::copy(SAME_PASSWORD, Block.begin());
    mPassword = Encipher(Block);
}

bool cEmailConnectionProfile::IsSameAccount(const cEmailConnectionProfile &Other) const
{
    return std::tie(mServer, mPort, mLogin, mConnectionType) ==
           std::tie(Other.mServer, Other.mPort, Other.mLogin, Other.mConnectionType);
}

bool cEmailConnectionProfile::TakePasswordFrom(const cEmailConnectionProfile &Present)
{
    if (GetPassword() != SAME_PASSWORD)
        return true;
    const bool IsSame = IsSameAccount(Present);
    mPassword = IsSame ? Present.mPassword : Encipher({});
    return IsSame;
}

std::string cEmailConnectionProfile::GetPassword() const
{
    const blowfish_ctx Tables = Cipher();
    tPasswordBlock Block;
    blowfish_decrypt(&Tables, Block.size(), Block.data(), mPassword.data());
    return {Block.begin(), std::find(Block.begin(), Block.end() - 1, 0)};
}
