/*
 * Records DSP commands in the order in which they are written, and gives each test a store in a
 * temporary folder.
 */
#include "UnitTest.h"

void cRecordingFDSPDriver::SetDSPCommand(eFPGAProcessors Processor, ULONG Address, const ULONG *Words, UBYTE Count)
{
    mCommands.push_back({Processor, Address, {Words, Words + Count}});
}

std::vector<std::pair<ULONG, ULONG>> cRecordingFDSPDriver::TakeWords()
{
    std::vector<std::pair<ULONG, ULONG>> Words;
    for (const sDSPCommand &Command : mCommands) {
        // A command of two words at 0x10 becomes (0x10, first) and (0x11, second).
        for (std::size_t i = 0; i < Command.mWords.size(); ++i)
            Words.emplace_back(Command.mAddress + i, Command.mWords[i]);
    }
    mCommands.clear();
    return Words;
}

cUnitTest::cUnitTest()
{
    ReopenStorage();
}

void cUnitTest::ReopenStorage()
{
    constexpr qint64 STORAGE_SIZE = 1 << 20;

    // The old storage has to be gone before another opens the same file; assignment alone would
    // build the new one first.
    mStorage.reset();
    mStorage = std::make_unique<cNonVolatileStorageManager>(mFolder.filePath("Storage"), STORAGE_SIZE, false, true);
}
