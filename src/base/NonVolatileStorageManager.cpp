#include "NonVolatileStorageManager.h"

#include "Trace.h"

#include <QDir>
#include <QFileInfo>

#include <cstring>
#include <functional>

namespace {
constexpr std::size_t ALIGNMENT = 8;
}

cNonVolatileStorageManager::cNonVolatileStorageManager(const QString &FilePath, qint64 Size, bool Clear, bool Align)
    : mFile(FilePath), mSizeOfSRAM(std::size_t(Size)), mAlign(Align), mStartAddress(MapFile())
{
    if (!mStartAddress) {
        mPrivateArea = std::make_unique<UBYTE[]>(mSizeOfSRAM);
        mStartAddress = mPrivateArea.get();
    }
    if (Clear)
        Reset();
}

UBYTE *cNonVolatileStorageManager::MapFile()
{
    QDir().mkpath(QFileInfo(mFile).path());
    bool Usable = mFile.open(QIODevice::ReadWrite | QIODevice::Unbuffered);
    // The zeros are written out: memory that is mapped to a hole of the file would end the program once the disk is
    // full.
    if (Usable && std::size_t(mFile.size()) < mSizeOfSRAM)
        Usable = mFile.write(QByteArray(int(mSizeOfSRAM), 0)) == qint64(mSizeOfSRAM);
    if (!Usable) {
        ERR_TRACE("Could not create SRAM File: %s\n%s", qPrintable(mFile.errorString()), qPrintable(mFile.fileName()));
        // What could not even be opened may be sound the next time.
        if (mFile.isOpen())
            mFile.resize(0);
        return nullptr;
    }
    UBYTE *Area = mFile.map(0, qint64(mSizeOfSRAM));
    if (!Area)
        ERR_TRACE("SRAM Mapping Failed");
    return Area;
}

UBYTE *cNonVolatileStorageManager::AllocateBBSRAM(std::size_t Size)
{
    if (mAlign)
        mNextFreeAddress = (mNextFreeAddress + ALIGNMENT - 1) / ALIGNMENT * ALIGNMENT;
    const std::size_t Address = mNextFreeAddress;
    mNextFreeAddress += Size;
    if (mNextFreeAddress <= mSizeOfSRAM)
        return mStartAddress + Address;

    ERR_TRACE("Alloccation out of range. Size = %zu", Size);
    ERR_TRACE("mNextFreeAddress = %zX, mStartAddress = %zX, mSizeOfSRAM = %zX", mNextFreeAddress,
              std::size_t(mStartAddress), mSizeOfSRAM);
    return mExtraBlocks.emplace_back(std::make_unique<UBYTE[]>(Size)).get();
}

bool cNonVolatileStorageManager::AreSentinelsCorrect(UWORD *Start, UWORD ExpectedStart, const UWORD *End,
                                                     UWORD ExpectedEnd)
{
    if (*Start == ExpectedStart && *End == ExpectedEnd)
        return true;
    if (!mAllowsNewBlocks || *Start != 0 || *End != 0)
        ++mLostBlocks;
    const auto *First = reinterpret_cast<UBYTE *>(Start);
    const auto *Last = reinterpret_cast<const UBYTE *>(End);
    // Words outside the area have blocks of their own, with nothing in between.
    const std::less_equal<> NotBehind;
    if (NotBehind(mStartAddress, First) && NotBehind(First, Last) && NotBehind(Last, mStartAddress + mSizeOfSRAM))
        std::memset(Start, 0, std::size_t(Last - First));
    return false;
}

void cNonVolatileStorageManager::ReportLostBlocks() const
{
    if (mFileWasThere && mLostBlocks > 0)
        ERR_TRACE("Stored settings are damaged or of another version, %d blocks start from their defaults: %s",
                  mLostBlocks, qPrintable(mFile.fileName()));
}

void cNonVolatileStorageManager::Reset()
{
    std::memset(mStartAddress, 0, mSizeOfSRAM);
}
