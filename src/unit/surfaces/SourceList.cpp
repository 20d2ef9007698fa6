/*
 * Mirrors a zone's source selector into an object's own methods and sends a choice back. Link ties
 * the selector's count, current source, names and colours to those methods, HandleMessage stores
 * what arrives and says what kind of change it was, and Select publishes a new current source.
 */
#include "SourceList.h"

using namespace nSourceSelector;

namespace {

enum eParameter { CURRENT, NAMES, COLOURS = NAMES + MOST_SOURCES };

constexpr UWORD COUNT_METHOD = NON_PARAMETER_BASE;

} // namespace

void cSourceList::Link(int Zone, bool Remove)
{
    const auto Follow = [&](UWORD OfSelector, int Own) {
        QueueLink({OF_ZONE.Name(Zone), OfSelector}, {mObject.GetName(), UWORD(mFirstMethod + Own)},
                  {.mSync = !Remove, .mBothWays = Own == CURRENT, .mRemove = Remove});
    };
    for (int Source = 0; Source < MOST_SOURCES; ++Source) {
        Follow(NAME[Source].mId, NAMES + Source);
        Follow(COLOUR[Source].mId, COLOURS + Source);
    }
    // Follow adds mFirstMethod, so it is subtracted here to land on COUNT_METHOD itself, apart
    // from the part's other methods.
    Follow(NUMBER_OF_SOURCES.mId, COUNT_METHOD - mFirstMethod);
    Follow(CURRENT_SOURCE.mId, CURRENT);
}

cSourceList::eChange cSourceList::HandleMessage(const cZuNetMessage &Message)
{
    if (Message.mMethod == COUNT_METHOD) {
        Message.GetValues(mCount);
        // Has relies on this limit to keep indexes inside mSources.
        mCount = std::min<UBYTE>(mCount, MOST_SOURCES);
        return eCount;
    }
    const int Parameter = ParameterOf(Message.mMethod);
    if (Parameter >= METHODS)
        return eNotMine;
    if (Parameter >= COLOURS) {
        Message.GetValues(mSources[Parameter - COLOURS].mColour);
    } else if (Parameter >= NAMES) {
        mSources[Parameter - NAMES].mName =
            QString::fromStdString(CutText(Message.GetDataBufferString(0), NAME_LENGTH));
    } else {
        Message.GetValues(mCurrent);
    }
    return Parameter == CURRENT ? eCurrentSource : eList;
}

void cSourceList::Select(int Source)
{
    if (!Has(Source))
        return;
    // The copy changes at once, without waiting for the selector to confirm.
    mCurrent = UBYTE(Source);
    mSendMessage.SetValues(mCurrent);
    InformEverybodyOf(CURRENT);
}
