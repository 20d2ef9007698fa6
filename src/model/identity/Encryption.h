#pragma once

#include "base/Types.h"

#include <array>

#include <QString>

/// The digest in which passwords are kept, sent and compared: 16 characters in, 32 bits out, and no way back.
class cEncryption {
public:
    using tPassword = std::array<UBYTE, 16>;

    static ULONG EncryptPassword(const tPassword &Password);
    /// A shorter text is filled with spaces, a character above 255 counts as 0.
    static ULONG EncryptPassword(const QString &Password);
    /// The digest of no password, or of 16 spaces.
    static ULONG GetBlankPassword();

    /// Three words of a 48-bit number, the highest first.
    struct sSextet {
        UWORD mWords[3];
    };

    /// The number's residues for five moduli, packed into one word.
    static ULONG Encryption(const sSextet &Sextet);
    static ULONG SingleEncryptionStage(const sSextet &Sextet, ULONG Modulus);
    /// Multiplies two such words residue by residue.
    static ULONG Multiply(ULONG First, ULONG Second);
    /// Scrambles the bits of such a word; Disentangle gives it back.
    static ULONG Entangle(ULONG Residues);
    static ULONG Disentangle(ULONG Digest);
};
