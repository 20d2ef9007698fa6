#include "NonVolatileStorageManager.h"

#include "Trace.h"

#include <QDir>
#include <QFileInfo>

#include <cstring>
#include <functional>

namespace {

constexpr std::size_t ALIGNMENT = 8;
/// Behind the blocks without names. None of them is ever given back: an older or a later version may want it. A new
/// block of zones takes 70 KB at most, once the crossovers of a Zem-64 have had every shape.
constexpr std::size_t SIZE_OF_NAMED_BLOCKS = 1024 * 1024;

std::size_t Aligned(std::size_t Address)
{
    return (Address + ALIGNMENT - 1) / ALIGNMENT * ALIGNMENT;
}

} // namespace

/// Stands before the values of a block with a name. These blocks follow each other, up to one without a size.
struct cNonVolatileStorageManager::sNamedBlock {
    ULONG mSize;
    char mName[60];
};

cNonVolatileStorageManager::cNonVolatileStorageManager(const QString &FilePath, qint64 Size, bool Clear, bool Align)
    : mFile(FilePath), mSizeOfSRAM(std::size_t(Size)), mAlign(Align), mStartAddress(MapFile())
{
    if (!mStartAddress) {
        mPrivateArea = std::make_unique<UBYTE[]>(mSizeOfSRAM + SIZE_OF_NAMED_BLOCKS);
        mStartAddress = mPrivateArea.get();
        // An older file may have no room to grow, and one on a broken disk may only be read.
        if (mFile.isOpen() && mFile.seek(0))
            mFile.read(reinterpret_cast<char *>(mStartAddress), qint64(mSizeOfSRAM + SIZE_OF_NAMED_BLOCKS));
    }
    if (Clear)
        Reset();
}

UBYTE *cNonVolatileStorageManager::MapFile()
{
    const qint64 Size = qint64(mSizeOfSRAM + SIZE_OF_NAMED_BLOCKS);
    QDir().mkpath(QFileInfo(mFile).path());
    bool Usable = mFile.open(QIODevice::ReadWrite | QIODevice::Unbuffered);
    const qint64 SizeBefore = mFile.size();
    // The zeros are written out: memory that is mapped to a hole of the file would end the program once the disk is
    // full.
    if (Usable && SizeBefore < Size) {
        const QByteArray Missing(int(Size - SizeBefore), 0);
        Usable = mFile.seek(SizeBefore) && mFile.write(Missing) == Missing.size();
    }
    if (!Usable) {
        ERR_TRACE("Could not create SRAM File: %s\n%s", qPrintable(mFile.errorString()), qPrintable(mFile.fileName()));
        // The file's content is of use now and at the next start.
        if (mFile.isOpen())
            mFile.resize(SizeBefore);
        else
            mFile.open(QIODevice::ReadOnly | QIODevice::Unbuffered);
        return nullptr;
    }
    // Some of what a unit keeps is secret.
    mFile.setPermissions(QFile::ReadOwner | QFile::WriteOwner);
    UBYTE *Area = mFile.map(0, Size);
    if (!Area)
        ERR_TRACE("SRAM Mapping Failed");
    return Area;
}

UBYTE *cNonVolatileStorageManager::AllocateBBSRAM(std::size_t Size)
{
    if (mAlign)
        mNextFreeAddress = Aligned(mNextFreeAddress);
    const std::size_t Address = mNextFreeAddress;
    mNextFreeAddress += Size;
    if (mNextFreeAddress <= mSizeOfSRAM)
        return mStartAddress + Address;

    ERR_TRACE("Alloccation out of range. Size = %zu", Size);
    ERR_TRACE("mNextFreeAddress = %zX, mStartAddress = %zX, mSizeOfSRAM = %zX", mNextFreeAddress,
              std::size_t(mStartAddress), mSizeOfSRAM);
    return AllocateElsewhere(Size);
}

UBYTE *cNonVolatileStorageManager::AllocateByName(const std::string &Name, std::size_t Size)
{
    const std::string Key = Name.substr(0, sizeof sNamedBlock::mName - 1);
    std::size_t Room = SIZE_OF_NAMED_BLOCKS;
    for (UBYTE *Place = mStartAddress + Aligned(mSizeOfSRAM); Room >= sizeof(sNamedBlock) + Aligned(Size);) {
        auto &Block = *reinterpret_cast<sNamedBlock *>(Place);
        const std::size_t Occupied = sizeof(sNamedBlock) + Aligned(Block.mSize);
        // The end, or damage that hides what follows.
        if (Block.mSize == 0 || Occupied > Room) {
            std::memset(Place, 0, Room);
            Block.mSize = ULONG(Size);
            Key.copy(Block.mName, Key.size());
        }
        if (Block.mSize == Size && Key == Block.mName)
            return Place + sizeof(sNamedBlock);
        Place += Occupied;
        Room -= Occupied;
    }
    ERR_TRACE("There is no room to keep \"%s\"", Name.c_str());
    return AllocateElsewhere(Size);
}

UBYTE *cNonVolatileStorageManager::AllocateElsewhere(std::size_t Size)
{
    return mExtraBlocks.emplace_back(std::make_unique<UBYTE[]>(Size)).get();
}

bool cNonVolatileStorageManager::AreSentinelsCorrect(UWORD *Start, UWORD ExpectedStart, const UWORD *End,
                                                     UWORD ExpectedEnd)
{
    if (*Start == ExpectedStart && *End == ExpectedEnd)
        return true;
    const auto *First = reinterpret_cast<UBYTE *>(Start);
    const auto *Last = reinterpret_cast<const UBYTE *>(End);
    const std::less_equal<> NotBehind;
    const bool MayBeNew = mAllowsNewBlocks || NotBehind(mStartAddress + mSizeOfSRAM, First);
    if (!MayBeNew || *Start != 0 || *End != 0)
        ++mLostBlocks;
    // Words outside the area have blocks of their own, with nothing in between.
    if (NotBehind(mStartAddress, First) && NotBehind(First, Last) &&
        NotBehind(Last, mStartAddress + mSizeOfSRAM + SIZE_OF_NAMED_BLOCKS))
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
    std::memset(mStartAddress, 0, mSizeOfSRAM + SIZE_OF_NAMED_BLOCKS);
}
