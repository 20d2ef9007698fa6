/*
 * Checks the message object and the pools that hand messages out. Values are written and read at
 * byte offsets, and Bytes() shows the raw result, so the layout is tested as well as the round
 * trip. The parameterised part runs bad reads and writes against one prepared message, which must
 * give 0 and stay unchanged. The pool tests take and return messages by unique_ptr, so a message
 * belongs either to its pool or to its taker. Where an error trace is due, it is announced before
 * the call that causes it.
 */
#include "ErrorTraces.h"

#include "zunet/objects/ZuNetMessagePool.h"

#include <gmock/gmock.h>

#include <functional>
#include <limits>

using testing::Each;
using testing::ElementsAre;

namespace {

std::vector<int> Bytes(const cZuNetMessage &Message)
{
    return {&Message.mData[0], &Message.mData[0] + Message.mLength};
}

TEST(ZuNetMessage, IntegersAreBigEndianAtAnyOffset)
{
    // The writes cover the 8 bytes without a gap: one at 0, four from 1, two from 5 and one at 7.
    // So the wider values start at odd offsets, where a plain cast of the pointer would be
    // misaligned.
    cZuNetMessage Message(8);
    Message.SetDataBufferUBYTE(0xFF, 0);
    Message.SetDataBufferULONG(0x80000000, 1);
    Message.SetDataBufferUWORD(258, 5);
    Message.SetDataBufferSBYTE(-2, 7);
    // 258 is 0x102 and so becomes 1, 2, while -2 in one byte is 0xFE.
    EXPECT_THAT(Bytes(Message), ElementsAre(0xFF, 0x80, 0, 0, 0, 1, 2, 0xFE));
    EXPECT_EQ(-1, Message.GetDataBufferSBYTE(0));
    EXPECT_EQ(std::numeric_limits<SLONG>::min(), Message.GetDataBufferSLONG(1));
    EXPECT_EQ(0x80000000, Message.GetDataBufferULONG(1));
    EXPECT_EQ(0x102, Message.GetDataBufferUWORD(5));
    Message.SetDataBufferSWORD(-2, 0);
    EXPECT_EQ(-2, Message.GetDataBufferSWORD(0));
    Message.SetDataBufferSLONG(-3, 4);
    EXPECT_EQ(-3, Message.GetDataBufferSLONG(4));
}

TEST(ZuNetMessage, TextsAreUTF8WithANUL)
{
    const QString Text = QString::fromUtf8("é");
    // The letter takes two bytes in UTF-8 and the NUL one, so with the free byte in front the
    // length is 1 + 3 = 4.
    cZuNetMessage Message(UWORD(1 + cZuNetMessage::GetQStringLength(Text)));
    Message.SetDataBufferQString(Text, 1);
    EXPECT_EQ(4, Message.mLength);
    EXPECT_STREQ("é", Message.GetDataBufferString(1));
    // The text with its NUL fills exactly the four bytes, and reading from offset 1 starts at its
    // second letter.
    Message.SetDataBufferString("abc", 0);
    EXPECT_STREQ("bc", Message.GetDataBufferString(1));
}

TEST(ZuNetMessage, TheBufferOnlyGrows)
{
    cZuNetMessage Message(4);
    Message.SetLength(10);
    EXPECT_EQ(10, Message.mCapacity);
    Message.SetLength(2);
    EXPECT_EQ(10, Message.mCapacity);

    // Two values set the length to 2 while the buffer keeps its 10 bytes. The copy below allocates
    // for the length only, hence its capacity of 2.
    Message.SetValues(UBYTE(1), UBYTE(2));
    Message.mMethod = PARAMETER_BASE;
    const cZuNetMessage Copy = Message;
    EXPECT_EQ(2, Copy.mCapacity);
    EXPECT_EQ(PARAMETER_BASE, Copy.mMethod);
    cZuNetMessage Assigned(5);
    Assigned = Copy;
    // Assigning two bytes to a buffer of five keeps the larger buffer.
    EXPECT_EQ(5, Assigned.mCapacity);
    EXPECT_THAT(Bytes(Assigned), ElementsAre(1, 2));
}

TEST(ZuNetMessage, ValuesThatAreTooLongGiveNoData)
{
    // 0xFFFF is the most that a 16-bit length can express; the other array is one byte longer.
    static const UBYTE LONGEST[0xFFFF] = {}, TOO_LONG[0x10000] = {};
    cZuNetMessage Message;
    Message.SetValues(LONGEST);
    EXPECT_EQ(0xFFFF, Message.mLength);
    ExpectErrorTrace("Too much for a message: Size: 65536");
    Message.SetValues(TOO_LONG);
    EXPECT_EQ(0, Message.mLength);
}

struct sOutsideAccess {
    const char *mName;
    /// Returns what a getter gave.
    std::function<long(cZuNetMessage &)> mAccess;
};

class cOutsideAccessTest : public testing::TestWithParam<sOutsideAccess> { };

TEST_P(cOutsideAccessTest, GivesNothingAndChangesNothing)
{
    ExpectErrorTrace("outside its data");
    cZuNetMessage Message(6);
    std::fill_n(&Message.mData[0], 6, UBYTE(7));
    // Bytes 4 and 5 stay in the buffer but no longer belong to the data. Setting the length back
    // to 6 afterwards brings them into view, so a stray write there would show, too.
    Message.SetLength(4);
    EXPECT_EQ(0, GetParam().mAccess(Message));
    Message.SetLength(6);
    EXPECT_THAT(Bytes(Message), Each(7));
}

// The cases sit right at the edges: a UWORD at 3 needs bytes 3 and 4 of a length of 4, and a ULONG
// or "abc" with its NUL at 3 needs byte 6 of a buffer that ends with 5. At the largest int, offset
// plus size would overflow if it were added up as an int.
INSTANTIATE_TEST_SUITE_P(
    ZuNetMessage, cOutsideAccessTest,
    testing::Values(
        sOutsideAccess{"ReadBefore", [](cZuNetMessage &M) { return long(M.GetDataBufferUBYTE(-1)); }},
        sOutsideAccess{"ReadAtTheLargestOffset",
                       [](cZuNetMessage &M) { return long(M.GetDataBufferULONG(std::numeric_limits<int>::max())); }},
        sOutsideAccess{"ReadHalfBehindTheLength", [](cZuNetMessage &M) { return long(M.GetDataBufferUWORD(3)); }},
        sOutsideAccess{"ReadOfAnEmptyMessage",
                       [](cZuNetMessage &) { return long(cZuNetMessage().GetDataBufferSLONG(0)); }},
        sOutsideAccess{"TextWithoutEnd", [](cZuNetMessage &M) { return long(strlen(M.GetDataBufferString(0))); }},
        sOutsideAccess{"TextBehindTheLength", [](cZuNetMessage &M) { return long(strlen(M.GetDataBufferString(4))); }},
        sOutsideAccess{"WriteBefore", [](cZuNetMessage &M) { return M.SetDataBufferUWORD(1, -1), 0L; }},
        sOutsideAccess{"WriteBehindTheBuffer", [](cZuNetMessage &M) { return M.SetDataBufferULONG(1, 3), 0L; }},
        sOutsideAccess{"TextThatDoesNotFit", [](cZuNetMessage &M) { return M.SetDataBufferString("abc", 3), 0L; }}),
    [](const auto &Case) { return Case.param.mName; });

TEST(ZuNetMessagePool, SmallMessagesAreReusedLastInFirstOut)
{
    cZuNetMessagePool Pool(0);
    std::unique_ptr<cZuNetMessage> First = Pool.GetZuNetMessage(256);
    std::unique_ptr<cZuNetMessage> Second = Pool.GetZuNetMessage(0);
    // The address is noted now because First is empty after the move.
    const cZuNetMessage *const LastReturned = First.get();
    EXPECT_EQ(256, First->mCapacity);
    Second->SetLength(12);
    Pool.ReturnZuNetMessage(std::move(Second));
    Pool.ReturnZuNetMessage(std::move(First));
    EXPECT_EQ(LastReturned, Pool.GetZuNetMessage(1).get());

    // One byte more than the 256 above gets a buffer of just the size asked for.
    const std::unique_ptr<cZuNetMessage> Large = Pool.GetZuNetMessage(257);
    EXPECT_EQ(257, Large->mLength);
    EXPECT_EQ(257, Large->mCapacity);
}

TEST(ZuNetMessagePool, PoolsGrowUpToTheirLimits)
{
    cStaticZuNetMessPool Growing(16, 1, 0, 2);
    cStaticZuNetMessPool Limited(16, 1, 3, 2);
    std::vector<std::unique_ptr<cZuNetMessage>> Taken;
    // Keeping the messages in Taken forces the pool to grow, as nothing comes back for reuse. A
    // maximum of 0 sets no limit here.
    for (int i = 0; i < 10; ++i)
        EXPECT_TRUE(Taken.emplace_back(Growing.GetZuNetMessage()));
    // One message at first and one growth by 2 make the maximum of 3, so the fourth request gets
    // null.
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(Taken.emplace_back(Limited.GetZuNetMessage()));
    ExpectErrorTrace("Mess Pools Full");
    EXPECT_FALSE(Limited.GetZuNetMessage());

    // The cap is looked at before the request is added.
    cDynamicZuNetMessPool Large(100);
    // 300 passes a cap of 100 since nothing is taken yet. After that even one byte is refused,
    // until the 300 are returned.
    std::unique_ptr<cZuNetMessage> Message = Large.GetZuNetMessage(300);
    ExpectErrorTrace("Heap Memory Cap Reached");
    EXPECT_FALSE(Large.GetZuNetMessage(1));
    Large.ReturnZuNetMessage(std::move(Message));
    EXPECT_TRUE(Large.GetZuNetMessage(1));

    ExpectErrorTrace("No GrowthIncrement set, but Initial != Max, so growth expected!");
    cStaticZuNetMessPool(16, 1, 3, 0);
    // From 1 to 4 there are 3 to add, and steps of 2 leave 1 over, which is the number in the
    // trace.
    ExpectErrorTrace("GrowthIncrement set, but not a modulo of the Max! 1");
    cStaticZuNetMessPool(16, 1, 4, 2);
}

} // namespace
