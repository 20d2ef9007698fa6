#include "Encryption.h"

#include <bit>

// Whoever changes one of these constants makes every stored password invalid, here and in all that share digests.

namespace {

/// Where a residue lies in a residue word. Each modulus is the largest prime that fits its field. Bit 19 is free.
constexpr struct {
    ULONG mModulus;
    int mFirstBit;
    int mBits;
} FIELDS[] = {{3, 0, 2}, {7, 2, 3}, {31, 5, 5}, {509, 10, 9}, {4093, 20, 12}};

constexpr ULONG FREE_BIT = 0x00080000;
/// The free bit becomes the parity of these.
constexpr ULONG FREE_BIT_PARITY = 0xB5A693D5;

/// Two groups of bits that trade places: the lower one, and how far above it the other one lies.
struct sExchange {
    ULONG mBits;
    int mDistance;
};

constexpr sExchange NEIGHBOURS = {0x55555555, 1};
constexpr sExchange NIBBLES = {0x000F00F0, 8};
constexpr sExchange MIDDLE_BYTES = {0x0000FF00, 8};
constexpr sExchange HALVES = {0x0000FFFF, 16};
constexpr sExchange OUTER_NIBBLES = {0x000000F0, 20};

/// The halves trade places when an odd number of these is set, the outer nibbles when one of those is. The exchange
/// itself does not change the parity, so that it can be undone.
constexpr ULONG HALVES_PARITY = 0x5A3C5A3C;
constexpr ULONG OUTER_NIBBLES_PARITY = 0x60C3960A;

constexpr ULONG Exchange(ULONG Word, const sExchange &Groups)
{
    const ULONG Difference = (Word ^ (Word >> Groups.mDistance)) & Groups.mBits;
    return Word ^ Difference ^ (Difference << Groups.mDistance);
}

constexpr bool IsParityOdd(ULONG Word)
{
    return std::popcount(Word) % 2 == 1;
}

static_assert((FREE_BIT_PARITY & FREE_BIT) == 0);
static_assert(Exchange(HALVES_PARITY, HALVES) == HALVES_PARITY);
static_assert((OUTER_NIBBLES_PARITY & (OUTER_NIBBLES.mBits | OUTER_NIBBLES.mBits << OUTER_NIBBLES.mDistance)) == 0);

} // namespace

ULONG cEncryption::EncryptPassword(const tPassword &Password)
{
    ULONG Residues = 0;
    for (std::size_t i = 0; i < Password.size(); i += 4) {
        const auto Word = [&](std::size_t Low) { return UWORD(Password[Low] | Password[Low + 1] << 8); };
        const ULONG Group = Encryption({{Word(i), Word(i + 2), 0}});
        Residues = i == 0 ? Group : Multiply(Residues, Group);
    }
    return Entangle(Residues);
}

ULONG cEncryption::EncryptPassword(const QString &Password)
{
    tPassword Characters;
    Characters.fill(' ');
    for (int i = 0; i < Password.size() && i < int(Characters.size()); ++i)
        Characters[std::size_t(i)] = Password[i].unicode() <= 255 ? UBYTE(Password[i].unicode()) : 0;
    return EncryptPassword(Characters);
}

ULONG cEncryption::GetBlankPassword()
{
    static const ULONG Digest = EncryptPassword(QString());
    return Digest;
}

ULONG cEncryption::Encryption(const sSextet &Sextet)
{
    ULONG Residues = 0;
    for (const auto &Field : FIELDS)
        Residues |= SingleEncryptionStage(Sextet, Field.mModulus) << Field.mFirstBit;
    return Residues;
}

ULONG cEncryption::SingleEncryptionStage(const sSextet &Sextet, ULONG Modulus)
{
    std::uint64_t Number = 0;
    for (const UWORD Word : Sextet.mWords)
        Number = Number << 16 | Word;
    return ULONG(Number % Modulus);
}

ULONG cEncryption::Multiply(ULONG First, ULONG Second)
{
    ULONG Product = 0;
    for (const auto &Field : FIELDS) {
        const auto Residue = [&](ULONG Residues) { return Residues >> Field.mFirstBit & ((1u << Field.mBits) - 1); };
        Product |= Residue(First) * Residue(Second) % Field.mModulus << Field.mFirstBit;
    }
    return Product;
}

ULONG cEncryption::Entangle(ULONG Residues)
{
    ULONG Word = IsParityOdd(Residues & FREE_BIT_PARITY) ? Residues | FREE_BIT : Residues;
    Word = Exchange(Word, NEIGHBOURS);
    Word = Exchange(Word, NIBBLES);
    Word = Exchange(Word, MIDDLE_BYTES);
    if (IsParityOdd(Word & HALVES_PARITY))
        Word = Exchange(Word, HALVES);
    if (IsParityOdd(Word & OUTER_NIBBLES_PARITY))
        Word = Exchange(Word, OUTER_NIBBLES);
    return Word;
}

ULONG cEncryption::Disentangle(ULONG Digest)
{
    ULONG Word = Digest;
    if (IsParityOdd(Word & OUTER_NIBBLES_PARITY))
        Word = Exchange(Word, OUTER_NIBBLES);
    if (IsParityOdd(Word & HALVES_PARITY))
        Word = Exchange(Word, HALVES);
    Word = Exchange(Word, MIDDLE_BYTES);
    Word = Exchange(Word, NIBBLES);
    Word = Exchange(Word, NEIGHBOURS);
    return Word & ~FREE_BIT;
}
