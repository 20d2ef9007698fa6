/*
 * Holds the table of nBlockTools against three outside sources: the blocks that inputs and mixes
 * are made of, the copy modes and library types, and the QML pages in the program's resources. A
 * gap is reported by the name of the block, so a new block of a channel has to go into the table
 * or among the exceptions below.
 */
#include "app/tools/BlockTools.h"
#include "unit/channels/InputChannel.h"
#include "unit/channels/MixChannel.h"

#include <gtest/gtest.h>

#include <QDirIterator>

#include <set>

namespace {

/// What belongs to the place and not to its sound, so that nobody copies it.
const std::set<std::string> OF_THE_PLACE = {
    "Digital Attenuator Input Channel ",
    "Stereo Image Input Channel ",
    "Direct Output, Input Channel ",
    "Insert 1, Input Channel ",
    "Insert 2, Input Channel ",
    "Insert, Zone ",
    "Insert, XOver Zone ",
    "Gate side chain, Input Channel ",
    "Compressor side chain, Input Channel ",
    "Compressor side chain, Zone ",
    "Compressor side chain, XOver Zone ",
    // Not used.
    "Compressor, XOver Zone ",
};

TEST(BlockTools, HaveEveryBlockOfAChannel)
{
    // Starts from the exceptions and adds the three prefixes of each object in the table. A null
    // prefix goes in as empty text, since a std::string can't be made from a null pointer.
    std::set<std::string> Known = OF_THE_PLACE;
    for (const auto &Block : nBlockTools::TABLE) {
        for (const auto &[Type, Names] : Block.mObjects) {
            for (const sBlock &Name : {Names.mOfInput, Names.mOfZone, Names.mOfWay})
                Known.insert(Name.mPrefix ? Name.mPrefix : "");
        }
    }
    const auto Expect = [&](const sBlock &Name) {
        EXPECT_TRUE(Known.contains(Name.mPrefix))
            << Name.mPrefix << "is missing in BlockTools.h, or in OF_THE_PLACE if no page can copy it";
    };
    for (const sChannelBlock &Block : BLOCKS_OF_INPUTS)
        Expect(Block.mNames.mOfInput);
    for (const sChannelBlock &Block : BLOCKS_OF_MIXES) {
        Expect(Block.mNames.mOfZone);
        Expect(Block.mNames.mOfWay);
    }
}

TEST(BlockTools, CopyResetAndKeepEveryBlockWithSettings)
{
    for (const auto &Block : nBlockTools::TABLE) {
        // A crossover is kept by the number of its ways, and the second equaliser with the first.
        if (Block.mObjects.size() == 0 || Block.mKey == std::string("crossover") || !*Block.mKey)
            continue;
        // Zero counts as a valid mode and a valid type, so just a negative number fails here.
        EXPECT_GE(Block.mCopy.mMode, 0) << Block.mKey;
        EXPECT_GE(Block.mLibrary.mType, 0) << Block.mKey;
    }
}

TEST(BlockTools, BelongToBlocksOfThePages)
{
    QByteArray Pages;
    // ":/" is the root of Qt's resources. The pages are joined into one text, so a key may stand
    // on whichever page, but it must be spelt exactly as key: "name" with one blank.
    for (QDirIterator Files(":/", {"*.qml"}, QDir::Files, QDirIterator::Subdirectories); Files.hasNext();) {
        QFile File(Files.next());
        File.open(QFile::ReadOnly);
        Pages += File.readAll();
    }
    for (const auto &Block : nBlockTools::TABLE) {
        if (*Block.mKey)
            EXPECT_TRUE(Pages.contains("key: \"" + QByteArray(Block.mKey) + '"')) << Block.mKey << " is on no page";
    }
}

} // namespace
