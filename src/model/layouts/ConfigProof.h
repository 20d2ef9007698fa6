#pragma once

#include "ConfigRecords.h"

namespace CustomController {

/// Keccak-512, which is not SHA3-512.
QByteArray Hash(const QByteArray &Bytes);
/// The hash of the digest, as many of whose bytes as the salt has are mixed with it.
QByteArray SaltHash(QByteArray Digest, const QByteArray &Salt);
/// A challenge or a token, which nobody can guess.
QByteArray RandomSecret();

std::string ToBase64(const QByteArray &Bytes);
QByteArray FromBase64(const std::string &Text);

/// What a client must know to log in. It never travels: a challenge is answered with proofs.
struct sLoginDigests {
    QByteArray mName;
    QByteArray mPassword;

    /// The password as user profiles keep it.
    static sLoginDigests Of(const std::string &UserName, ULONG Password);
    sTwoTexts ProofsFor(const QByteArray &Challenge) const;
};

} // namespace CustomController
