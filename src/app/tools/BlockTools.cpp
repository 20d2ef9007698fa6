/*
 * Answers two questions from TABLE: which tools a page offers for a block, and under which paths
 * the unit keeps an object of a place. PathsOf gets the names from FindNames, checks the place
 * against the channels that are known now, and lets the page context turn each name into a path.
 */
#include "BlockTools.h"

#include "app/context/PageContext.h"
#include "base/Trace.h"

namespace {

/// Null when places of that kind have no such object.
const sBlock *FindNames(eLibraryEntryObjectType Object, sPlace Place)
{
    for (const nBlockTools::sBlockTools &Block : nBlockTools::TABLE) {
        for (const nBlockTools::sUnitObject &Candidate : Block.mObjects) {
            // One type may stand in several blocks: the parametric equaliser's names for ways are
            // under "crossover", those for inputs and zones under "peq". So the search goes on
            // past an entry without a prefix.
            if (Candidate.mType == Object && Candidate.mNames[Place].mPrefix)
                return &Candidate.mNames[Place];
        }
    }
    return nullptr;
}

} // namespace

QVariantMap nBlockTools::ToolsOf(const QString &Key)
{
    const auto Block = std::ranges::find(TABLE, Key, &sBlockTools::mKey);
    if (Block == std::end(TABLE)) {
        ERR_TRACE("Block \"%s\" is missing in BlockTools.h", qPrintable(Key));
        return {};
    }
    return {{"listen", Block->mListen.mPoint},
            {"alsoListen", Block->mAlsoListen.mPoint},
            {"alsoListenText", QObject::tr(Block->mAlsoListen.mText)},
            {"copy", Block->mCopy.mMode},
            {"library", Block->mLibrary.mType}};
}

std::vector<std::string> nBlockTools::PathsOf(cPageContext &Context, eLibraryEntryObjectType Object, sPlace Place)
{
    const sBlock *Names = FindNames(Object, Place);
    if (!Names && Place.mKind == sPlace::WAY) {
        Place = sPlace::Zone(Place.mChannel);
        Names = FindNames(Object, Place);
    }
    const cKnownChannel &Channel = Context.mChannels.Of(Place);
    Place.mWays = Channel.Ways();
    // As unsigned, a way of -1 becomes a huge number and fails the same test as one that is too
    // high.
    if (!Names || !Channel.Exists() || (Place.mKind == sPlace::WAY && unsigned(Place.mWay) >= unsigned(Place.mWays))) {
        ERR_TRACE("Channel %d has no block of type %d", Place.mChannel + 1, Object);
        return {};
    }
    std::vector<std::string> Paths{Context.Path(Names->Name(Place))};
    if (Channel.IsLeft())
        Paths.push_back(Context.Path(Names->Name(Place.Right())));
    return Paths;
}
