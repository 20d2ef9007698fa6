/*
 * Checks memory that is kept in a file: a first part of SIZE bytes, handed out in sequence, and
 * behind it 1 MiB for blocks that are found by name. Each test builds a manager on a path in a
 * temporary folder, takes blocks, writes through the pointers and looks at the file or at a second
 * manager on it. Blocks in the first part are found again by taking them in the same order, those
 * with names in any order. When the file can't be used, the manager still has to hand out memory.
 */
#include "ErrorTraces.h"
#include "FullDisk.h"

#include "base/NonVolatileStorageManager.h"

#include <gtest/gtest.h>
#include <QFileInfo>
#include <QTemporaryDir>

#include <sys/resource.h>

#include <cstring>

namespace {

constexpr int SIZE = 64;
/// With the blocks that have names.
constexpr int FILE_SIZE = SIZE + 1024 * 1024;

class NonVolatileStorage : public testing::Test {
protected:
    void WriteFile(const QByteArray &Bytes)
    {
        // The folders in mPath don't exist at first, and QFile doesn't create them.
        QDir().mkpath(QFileInfo(mPath).path());
        QFile File(mPath);
        File.open(QIODevice::WriteOnly);
        File.write(Bytes);
    }

    QByteArray ReadFile()
    {
        QFile File(mPath);
        File.open(QIODevice::ReadOnly);
        return File.readAll();
    }

    // Must be declared before mPath, which is made from it: members are initialized in the order
    // of their declaration.
    const QTemporaryDir mFolder;
    const QString mPath = mFolder.filePath("Missing/Folders/NonVolatileRamFile");
};

} // namespace

TEST_F(NonVolatileStorage, KeepsAFileThatIsLongEnough)
{
    struct {
        const char *mName;
        QByteArray mBefore;
        bool mClear;
        QByteArray mAfter;
    } const Cases[] = {
        {"missing", {}, false, QByteArray(FILE_SIZE, 0)},
        {"shorter: gets what is missing", QByteArray(SIZE - 1, 'x'), false,
         QByteArray(SIZE - 1, 'x') + QByteArray(FILE_SIZE - SIZE + 1, 0)},
        {"of that size", QByteArray(FILE_SIZE, 'x'), false, QByteArray(FILE_SIZE, 'x')},
        {"longer: keeps its end", QByteArray(FILE_SIZE + 1, 'x'), false, QByteArray(FILE_SIZE + 1, 'x')},
        {"to be cleared", QByteArray(FILE_SIZE + 1, 'x'), true, QByteArray(FILE_SIZE, 0) + 'x'},
    };
    // The rounds share one path, but WriteFile truncates, so nothing is left of the round before.
    // An empty mBefore writes no file, which makes the first round the one without file and
    // folders.
    for (const auto &Case : Cases) {
        SCOPED_TRACE(Case.mName);
        if (!Case.mBefore.isEmpty())
            WriteFile(Case.mBefore);
        // This temporary manager is gone at the end of the statement, so the file is compared
        // after its destructor has run.
        cNonVolatileStorageManager(mPath, SIZE, Case.mClear, true);
        EXPECT_TRUE(ReadFile() == Case.mAfter);
        // Qt also reports what the current user may do. Those two flags are masked out, so that
        // what remains is access for the owner and nobody else.
        EXPECT_EQ(QFile::permissions(mPath) & ~(QFile::ReadUser | QFile::WriteUser),
                  QFile::ReadOwner | QFile::WriteOwner);
    }
}

TEST_F(NonVolatileStorage, BlocksFollowEachOther)
{
    for (const bool Align : {true, false}) {
        cNonVolatileStorageManager Storage(mPath, SIZE, true, Align);
        UBYTE *First = Storage.AllocateBBSRAM(3);
        const std::size_t Place = Storage.GetNextFreeAddress();
        UBYTE *Second = Storage.AllocateBBSRAM(1);
        // With alignment a block of 3 bytes takes up 8, so the next begins at 8; without it, at 3.
        EXPECT_EQ(Second - First, Align ? 8 : 3);
        *Second = 77;

        Storage.SetNextFreeAddress(Place);
        EXPECT_EQ(Storage.AllocateBBSRAM(1), Second) << "built again";
        // The manager still lives here: what is written through a pointer must be in the file
        // without waiting for its end.
        EXPECT_EQ(ReadFile().at(int(Second - First)), 77);
    }
}

TEST_F(NonVolatileStorage, ABlockWithANameIsFoundWhateverElseIsTaken)
{
    const struct {
        const char *mName;
        std::vector<const char *> mTaken;
        std::string mFound;
    } Starts[] = {
        {"new", {"B"}, "0"},
        {"behind one that is newer", {"A", "B"}, "0B"},
        {"before it", {"B", "A", "C"}, "BA0"},
        {"alone", {"C"}, "C"},
    };
    // The rounds build on each other through the file, which isn't cleared. The first leaves B;
    // the second adds A and finds B, hence "0B"; the third finds both and adds C, which the fourth
    // finds alone.
    for (const auto &Start : Starts) {
        SCOPED_TRACE(Start.mName);
        cNonVolatileStorageManager Storage(mPath, SIZE, false, true);
        // Uses up the first part, so the blocks with names must come from the room behind it.
        Storage.AllocateBBSRAM(SIZE);
        std::string Found;
        for (const char *Name : Start.mTaken) {
            UBYTE *Block = Storage.AllocateByName(Name, 3);
            EXPECT_EQ(Storage.AllocateByName(Name, 3), Block) << "built again";
            // The last of the 3 bytes is 0 in a new block, else the letter that an earlier round
            // left there.
            Found += Block[2] ? char(Block[2]) : '0';
            Block[2] = UBYTE(*Name);
        }
        EXPECT_EQ(Found, Start.mFound);
    }

    // Behind a damaged place nothing is found, and there is room again.
    QByteArray Bytes = ReadFile();
    Bytes.replace(SIZE, 4, "\xFF\xFF\xFF\x7F");
    WriteFile(Bytes);
    cNonVolatileStorageManager Storage(mPath, SIZE, false, true);
    EXPECT_EQ(Storage.AllocateByName("A", 3)[2], 0);

    ExpectErrorTrace("There is no room to keep \"D\"");
    // FILE_SIZE is 64 bytes more than the whole room for names. The block is still usable up to
    // its last byte and begins as zeros.
    EXPECT_EQ(Storage.AllocateByName("D", FILE_SIZE)[FILE_SIZE - 1], 0);
}

TEST_F(NonVolatileStorage, WhatDoesNotFitGetsMemoryOfItsOwn)
{
    cNonVolatileStorageManager Storage(mPath, SIZE, false, true);
    Storage.AllocateBBSRAM(SIZE - 8);
    auto *Last = reinterpret_cast<UWORD *>(Storage.AllocateBBSRAM(8));

    ExpectErrorTrace("Alloccation out of range. Size = 1000");
    // The number is hexadecimal: 0x428 = 1064, which is the 64 bytes already taken plus the 1000
    // asked for.
    ExpectErrorTrace("mNextFreeAddress = 428, mStartAddress = ");
    UBYTE *Extra = Storage.AllocateBBSRAM(1000);
    std::memset(Extra, 'x', 1000);
    *Last = 1;
    // The second sentinel is wrong, as Extra is full of 'x', yet nothing may be cleared: Last is
    // in the first part and Extra in memory of its own, so the range between them belongs to
    // neither.
    EXPECT_FALSE(Storage.AreSentinelsCorrect(Last, 1, reinterpret_cast<UWORD *>(Extra), 2));
    EXPECT_EQ(*Last, 1) << "nothing lies between two areas";
}

TEST_F(NonVolatileStorage, WrongSentinelsClearWhatLiesBetween)
{
    cNonVolatileStorageManager Storage(mPath, SIZE, false, true);
    auto *Start = reinterpret_cast<UWORD *>(Storage.AllocateBBSRAM(2));
    UBYTE *Value = Storage.AllocateBBSRAM(1);
    auto *End = reinterpret_cast<UWORD *>(Storage.AllocateBBSRAM(2));
    *Start = 1;
    *Value = 2;
    *End = 3;
    EXPECT_TRUE(Storage.AreSentinelsCorrect(Start, 1, End, 3));
    EXPECT_EQ(*Value, 2);
    // The end holds 3, not 4, so everything from the start sentinel up to the end sentinel is set
    // to 0. The end itself is left alone.
    EXPECT_FALSE(Storage.AreSentinelsCorrect(Start, 1, End, 4));
    EXPECT_EQ(*Start, 0);
    EXPECT_EQ(*Value, 0);
    EXPECT_EQ(*End, 3);
}

TEST_F(NonVolatileStorage, AFileThatCannotBeOpenedKeepsItsContent)
{
    WriteFile(QByteArray(SIZE, 'x'));
    ExpectErrorTrace("Could not create SRAM File: ");
    rlimit OpenFiles;
    getrlimit(RLIMIT_NOFILE, &OpenFiles);
    // Only the soft limit becomes 0, so that no file can be opened. The hard limit stays, since
    // without privileges a process could not raise it again.
    const rlimit None = {0, OpenFiles.rlim_max};
    setrlimit(RLIMIT_NOFILE, &None);
    cNonVolatileStorageManager(mPath, SIZE, false, true);
    setrlimit(RLIMIT_NOFILE, &OpenFiles);
    EXPECT_EQ(ReadFile(), QByteArray(SIZE, 'x'));
}

TEST_F(NonVolatileStorage, AnOlderFileThatCannotGrowIsReadAllTheSame)
{
    WriteFile(QByteArray(SIZE, 'x'));
    ExpectErrorTrace("Could not create SRAM File: ");
    // Declared before the manager so that it is destroyed after it: the file can't grow past its
    // 64 bytes even while the manager ends.
    const cFullDisk FullDisk(SIZE);
    cNonVolatileStorageManager Storage(mPath, SIZE, false, true);
    EXPECT_FALSE(Storage.IsKept());
    EXPECT_EQ(Storage.AllocateBBSRAM(SIZE)[SIZE - 1], 'x');
    EXPECT_EQ(Storage.AllocateByName("A", 1)[0], 0);
    EXPECT_EQ(ReadFile(), QByteArray(SIZE, 'x'));
}

TEST_F(NonVolatileStorage, AFileThatCanOnlyBeReadIsReadAllTheSame)
{
    // The system lets nobody write this one: it tells the processors, from 0 on.
    ExpectErrorTrace("Could not create SRAM File: ");
    cNonVolatileStorageManager Storage("/sys/devices/system/cpu/online", SIZE, false, true);
    EXPECT_FALSE(Storage.IsKept());
    EXPECT_EQ(Storage.AllocateBBSRAM(SIZE)[0], '0');
}

TEST_F(NonVolatileStorage, WithoutAFileThereIsMemoryAllTheSame)
{
    // The first is a folder, which can't be opened as a file. The second can be created, but has
    // no room for more than 32 of the 64 bytes.
    const QString Unusable[] = {mFolder.filePath("."), mPath};
    for (const QString &Path : Unusable) {
        ExpectErrorTrace("\n" + Path.toStdString());
        const cFullDisk FullDisk(SIZE / 2);
        cNonVolatileStorageManager Storage(Path, SIZE, false, true);
        std::memset(Storage.AllocateBBSRAM(SIZE), 'x', SIZE);
        Storage.Reset();
    }
}
