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

class NonVolatileStorage : public testing::Test {
protected:
    void WriteFile(const QByteArray &Bytes)
    {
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
        {"missing", {}, false, QByteArray(SIZE, 0)},
        {"shorter: starts anew", QByteArray(SIZE - 1, 'x'), false, QByteArray(SIZE, 0)},
        {"of that size", QByteArray(SIZE, 'x'), false, QByteArray(SIZE, 'x')},
        {"longer: keeps its end", QByteArray(SIZE + 1, 'x'), false, QByteArray(SIZE + 1, 'x')},
        {"to be cleared", QByteArray(SIZE + 1, 'x'), true, QByteArray(SIZE, 0) + 'x'},
    };
    for (const auto &Case : Cases) {
        SCOPED_TRACE(Case.mName);
        if (!Case.mBefore.isEmpty())
            WriteFile(Case.mBefore);
        cNonVolatileStorageManager(mPath, SIZE, Case.mClear, true);
        EXPECT_EQ(ReadFile(), Case.mAfter);
    }
}

TEST_F(NonVolatileStorage, BlocksFollowEachOther)
{
    for (const bool Align : {true, false}) {
        cNonVolatileStorageManager Storage(mPath, SIZE, true, Align);
        UBYTE *First = Storage.AllocateBBSRAM(3);
        const std::size_t Place = Storage.GetNextFreeAddress();
        UBYTE *Second = Storage.AllocateBBSRAM(1);
        EXPECT_EQ(Second - First, Align ? 8 : 3);
        *Second = 77;

        Storage.SetNextFreeAddress(Place);
        EXPECT_EQ(Storage.AllocateBBSRAM(1), Second) << "built again";
        EXPECT_EQ(ReadFile().at(int(Second - First)), 77);
    }
}

TEST_F(NonVolatileStorage, WhatDoesNotFitGetsMemoryOfItsOwn)
{
    cNonVolatileStorageManager Storage(mPath, SIZE, false, true);
    Storage.AllocateBBSRAM(SIZE - 8);
    auto *Last = reinterpret_cast<UWORD *>(Storage.AllocateBBSRAM(8));

    ExpectErrorTrace("Alloccation out of range. Size = 1000");
    ExpectErrorTrace("mNextFreeAddress = 428, mStartAddress = ");
    UBYTE *Extra = Storage.AllocateBBSRAM(1000);
    std::memset(Extra, 'x', 1000);
    *Last = 1;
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
    const rlimit None = {0, OpenFiles.rlim_max};
    setrlimit(RLIMIT_NOFILE, &None);
    cNonVolatileStorageManager(mPath, SIZE, false, true);
    setrlimit(RLIMIT_NOFILE, &OpenFiles);
    EXPECT_EQ(ReadFile(), QByteArray(SIZE, 'x'));
}

TEST_F(NonVolatileStorage, WithoutAFileThereIsMemoryAllTheSame)
{
    const QString Unusable[] = {mFolder.filePath("."), mPath};
    for (const QString &Path : Unusable) {
        ExpectErrorTrace("\n" + Path.toStdString());
        const cFullDisk FullDisk(SIZE / 2);
        cNonVolatileStorageManager Storage(Path, SIZE, false, true);
        std::memset(Storage.AllocateBBSRAM(SIZE), 'x', SIZE);
        Storage.Reset();
    }
}
