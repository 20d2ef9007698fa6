#pragma once

#include "QueueLink.h"

#include "model/protocol/SourceSelector.h"
#include "unit/objects/ObjectPart.h"

/// A copy of the sources of a zone's selector, as a part of a net object that shows them and lets somebody choose.
class cSourceList : private cObjectPart {
public:
    /// The part takes this many methods, and method 256. Only the first needs to be a parameter of the object.
    static constexpr int METHODS = 1 + 2 * nSourceSelector::MOST_SOURCES;

    enum eChange { eNotMine, eCurrentSource, eCount, eList };

    cSourceList(cNetObject &Object, UWORD FirstMethod) : cObjectPart(Object, FirstMethod) { }

    /// Begins to follow the selector of a zone, or ends it.
    void Link(int Zone, bool Remove = false);
    eChange HandleMessage(const cZuNetMessage &Message);

    int Count() const { return mCount; }
    int Current() const { return mCurrent; }
    bool Has(int Source) const { return Source >= 0 && Source < mCount; }
    /// Empty, and dark, for a source that the list does not have.
    QString Name(int Source) const { return Has(Source) ? mSources[Source].mName : QString(); }
    UBYTE Colour(int Source) const { return Has(Source) ? mSources[Source].mColour : 0; }
    void Select(int Source);

private:
    struct {
        QString mName;
        UBYTE mColour = 0;
    } mSources[nSourceSelector::MOST_SOURCES];
    UBYTE mCount = 0;
    UBYTE mCurrent = 0;
};
