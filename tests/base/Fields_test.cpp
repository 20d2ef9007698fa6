/*
 * Checks that a type which lists its members in a static Fields function can be measured, written
 * to bytes and read back through that one list. RECORD and BYTES are the same content in both
 * forms, and the tests go from one to the other, then try too little memory and texts that are too
 * long.
 */
#include "ErrorTraces.h"

#include "base/Fields.h"

#include <gmock/gmock.h>

using testing::ElementsAreArray;

namespace {

struct sPoint {
    SWORD mX = 0;
    bool mIsSet = false;

    bool operator==(const sPoint &) const = default;

    // Record is a template parameter so that the same list takes a const record for writing and a
    // changeable one for reading.
    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mX, Record.mIsSet); }
};

enum class eColour { eRed, eBlue };

struct sRecord {
    std::string mName;
    ULONG mNumber = 0;
    eColour mColour = eColour::eRed;
    sPoint mPoints[2];
    std::string mComment;

    bool operator==(const sRecord &) const = default;

    // The order of these calls is the order of the bytes: moving one changes the format. RECORD
    // takes 4 + 4 + 1 + 2 * 3 + 4 = 19 bytes, the last 4 being "Top" and its zero.
    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Text(Record.mName, 4);
        Fields.Field(Record.mNumber);
        // Without the cast to UBYTE the enum would have the size of an int; here it takes one
        // byte.
        Fields.template FieldAs<UBYTE>(Record.mColour);
        Fields.Field(Record.mPoints);
        Fields.TerminatedText(Record.mComment, 5);
    }
};

const sRecord RECORD = {"Rack", 0x01020304, eColour::eBlue, {{-2, true}, {3, false}}, "Top"};
const std::vector<UBYTE> BYTES = {'R', 'a', 'c', 'k', 1, 2, 3, 4, 1, 0xFF, 0xFE, 1, 0, 3, 0, 'T', 'o', 'p', 0};

TEST(Fields, ARecordIsItsFieldsOneBehindTheOther)
{
    std::vector<UBYTE> Bytes(FieldsSize(RECORD));
    EXPECT_EQ(Bytes.size(), WriteFields(RECORD, Bytes.data(), Bytes.size()));
    EXPECT_EQ(BYTES, Bytes);
    sRecord Read;
    EXPECT_TRUE(ReadFields(Read, Bytes.data(), Bytes.size()));
    EXPECT_EQ(RECORD, Read);
}

TEST(Fields, ARecordThatIsNotAllThereChangesNothing)
{
    for (std::size_t Length = 0; Length < BYTES.size(); ++Length) {
        // Memory of exactly that size: the sanitizer sees a read or write beyond it.
        std::vector<UBYTE> Bytes(BYTES.begin(), BYTES.begin() + std::ptrdiff_t(Length));
        Bytes.shrink_to_fit();
        sRecord Read;
        EXPECT_FALSE(ReadFields(Read, Bytes.data(), Bytes.size())) << Length;
        EXPECT_EQ(sRecord(), Read);
        // The result is the size that is needed, 19, even when nothing like that fits, so a caller
        // can tell a short buffer by comparing.
        EXPECT_EQ(BYTES.size(), WriteFields(RECORD, Bytes.data(), Bytes.size()));
    }
    sRecord Read;
    EXPECT_FALSE(ReadFields(Read, BYTES.data(), BYTES.size(), BYTES.size() + 1));
}

TEST(Fields, TextsAreCutBehindAWholeCharacter)
{
    // The é has two bytes in UTF-8. Four bytes of "abcé" would end in half of it, so the whole
    // letter goes.
    const sRecord Long = {"abcé", 0, {}, {}, "1234é"};
    std::vector<UBYTE> Bytes(FieldsSize(Long));
    WriteFields(Long, Bytes.data(), Bytes.size());
    sRecord Read;
    EXPECT_TRUE(ReadFields(Read, Bytes.data(), Bytes.size()));
    EXPECT_EQ("abc", Read.mName);
    EXPECT_EQ("1234", Read.mComment);
}

} // namespace
