/*
 * Computes the hashes, proofs and random secrets for logging in by challenge. Of hashes name and
 * password once, and ProofsFor mixes each result with the challenge and hashes it again.
 */
#include "ConfigProof.h"

#include <QCryptographicHash>
#include <QRandomGenerator>

namespace CustomController {

QByteArray Hash(const QByteArray &Bytes)
{
    return QCryptographicHash::hash(Bytes, QCryptographicHash::Keccak_512);
}

QByteArray SaltHash(QByteArray Digest, const QByteArray &Salt)
{
    // An empty salt mixes nothing in, which leaves the plain hash of the digest.
    for (int i = 0; i < std::min(Digest.size(), Salt.size()); ++i)
        Digest[i] = char(Digest[i] ^ Salt[i]);
    return Hash(Digest);
}

QByteArray RandomSecret()
{
    quint32 Words[SECRET_SIZE / sizeof(quint32)];
    QRandomGenerator::system()->fillRange(Words);
    return QByteArray(reinterpret_cast<const char *>(Words), sizeof Words);
}

std::string ToBase64(const QByteArray &Bytes)
{
    return Bytes.toBase64().toStdString();
}

QByteArray FromBase64(const std::string &Text)
{
    return QByteArray::fromBase64(QByteArray::fromStdString(Text));
}

sLoginDigests sLoginDigests::Of(const std::string &UserName, ULONG Password)
{
    // The password goes in as decimal text: 255 is hashed as three characters, not as four bytes.
    return {Hash(QByteArray::fromStdString(UserName)), Hash(QByteArray::number(Password))};
}

sTwoTexts sLoginDigests::ProofsFor(const QByteArray &Challenge) const
{
    return {ToBase64(SaltHash(mName, Challenge)), ToBase64(SaltHash(mPassword, Challenge))};
}

} // namespace CustomController
