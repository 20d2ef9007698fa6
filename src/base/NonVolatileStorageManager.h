#pragma once

#include "Types.h"

#include <QFile>

#include <cstddef>
#include <memory>
#include <string>
#include <vector>

/// The battery-backed memory of a unit, kept in a file that is mapped into memory: what unit objects write into their
/// blocks is there again after the next start, also when that is a later version's.
///
/// The blocks of the first version have no names: the order in which they are taken is the layout of the file and never
/// changes, so each object puts a sentinel word before and behind its blocks to see whether they still are its own.
/// What came later has a name, by which it is found behind all of them.
class cNonVolatileStorageManager {
public:
    /// Without a usable file there is memory all the same. It starts with what can be read, and is lost at the end.
    cNonVolatileStorageManager(const QString &FilePath, qint64 Size, bool Clear, bool Align);

    bool IsKept() const { return !mPrivateArea; }

    /// The next block: zeros, or what was last written there. It lives as long as the manager.
    UBYTE *AllocateBBSRAM(std::size_t Size);
    /// The same for the block of that name, at most 59 bytes long, which keeps its size in all later versions.
    UBYTE *AllocateByName(const std::string &Name, std::size_t Size);

    /// When the sentinels are not the expected ones, everything from the first up to the last is cleared; then write
    /// the defaults and the sentinels.
    bool AreSentinelsCorrect(UWORD *Start, UWORD ExpectedStart, const UWORD *End, UWORD ExpectedEnd);

    /// Once, when all blocks of a start have been looked at: an error trace if the file was there before and some of
    /// them were not. Blocks that are built again later may well find others in their places.
    void ReportLostBlocks() const;
    /// Around the blocks of hardware that may be fitted for the first time: one that was never written is not lost.
    void AllowNewBlocks(bool Allowed) { mAllowsNewBlocks = Allowed; }

    void Reset();

    /// Where the next block goes, counted from the first one. Objects that are built again take their old places when
    /// this is set back to where it was before they were first built.
    std::size_t GetNextFreeAddress() const { return mNextFreeAddress; }
    void SetNextFreeAddress(std::size_t Address) { mNextFreeAddress = Address; }

private:
    struct sNamedBlock;

    UBYTE *MapFile();
    UBYTE *AllocateElsewhere(std::size_t Size);

    QFile mFile;
    const std::size_t mSizeOfSRAM;
    const bool mAlign;
    const bool mFileWasThere = mFile.size() > 0;
    int mLostBlocks = 0;
    bool mAllowsNewBlocks = false;
    /// Stands in for the file.
    std::unique_ptr<UBYTE[]> mPrivateArea;
    /// Blocks for which there was no room.
    std::vector<std::unique_ptr<UBYTE[]>> mExtraBlocks;
    UBYTE *mStartAddress;
    std::size_t mNextFreeAddress = 0;
};
