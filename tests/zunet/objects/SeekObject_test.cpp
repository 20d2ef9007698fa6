/*
 * Checks the search for an object by path, whether it lives here or on another unit, and the cache
 * that can shorten it. SeekObject() only starts a search; the result reaches FoundObject() later,
 * when the queue is delivered. The cSeeker class turns each result into a line of text, and mUnits
 * records which lookups really reached a unit. Connections are numbered from 1 in the order in
 * which they are added, which is what the expected texts rely on.
 */
#include "MessagingCoreTest.h"
#include "OtherUnits.h"

#include "zunet/objects/SeekObject.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr UWORD CACHE_SIZE = 2;

class cSeeker : public cSeekObject {
public:
    explicit cSeeker(UWORD CacheSize = 0) : cSeekObject("Seeker", 0, false, CacheSize) { }
    ~cSeeker() override { Unregister(); }

    /// What was found: path, connection, handle.
    std::vector<std::string> mFound;

protected:
    // A failed search is reported through the same call, with both numbers invalid. Such a result
    // is written as "no " and the path.
    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override
    {
        mFound.push_back(Handle == INVALID_HANDLE && ConnectionId == INVALID_CONNECTION
                             ? "no " + Path
                             : Path + " " + std::to_string(ConnectionId) + " " + std::to_string(Handle));
    }
};

class cSeekObjectTest : public cMessagingCoreTest {
protected:
    std::vector<std::string> Seek(cSeeker &Seeker, const std::string &Path)
    {
        Seeker.mFound.clear();
        // False means that the search was accepted, even if it finds nothing later; true means
        // that another one is still under way.
        EXPECT_FALSE(Seeker.SeekObject(Path));
        Deliver();
        return Seeker.mFound;
    }

    cOtherUnits mUnits;
    // The initializer uses mUnits, so this member must stay declared after it. Rack gets
    // connection 1, Mixer is object 1 and Meter object 2.
    const UWORD mRack = mUnits.Add("Rack", {"Mixer", "Meter"});
};

TEST_F(cSeekObjectTest, ObjectsAreFoundHereAndOnOtherUnits)
{
    cSeeker Seeker;
    const std::string Own = std::to_string(Seeker.GetHandle());
    EXPECT_THAT(Seek(Seeker, "Seeker"), ElementsAre("Seeker 0 " + Own));
    EXPECT_THAT(Seek(Seeker, "Rack/Meter"), ElementsAre("Rack/Meter 1 2"));
    EXPECT_THAT(Seek(Seeker, "Nobody"), ElementsAre("no Nobody"));
    EXPECT_THAT(Seek(Seeker, "Rack/Nobody"), ElementsAre("no Rack/Nobody"));
    EXPECT_THAT(Seek(Seeker, "Attic/Mixer"), ElementsAre("no Attic/Mixer"));
    ExpectErrorTrace("Path too long");
    // The limit applies to local and remote paths alike. The search is still accepted, and its
    // failure is reported like any other.
    for (const char *Unit : {"", "Rack/"}) {
        const std::string TooLong = Unit + std::string(128, 'x');
        EXPECT_THAT(Seek(Seeker, TooLong), ElementsAre("no " + TooLong));
    }
}

TEST_F(cSeekObjectTest, OnlyTheFirstOfTwoSeeksCounts)
{
    cSeeker Seeker;
    EXPECT_FALSE(Seeker.SeekObject("Rack/Mixer"));
    // The second path is not kept for later: only the first gets a lookup and a result.
    EXPECT_TRUE(Seeker.SeekObject("Rack/Meter"));
    Deliver();
    EXPECT_THAT(Seeker.mFound, ElementsAre("Rack/Mixer 1 1"));
    EXPECT_THAT(mUnits.mLookUps, ElementsAre("Rack/Mixer"));
}

TEST_F(cSeekObjectTest, AnswersComeOnlyFromWhoWasAsked)
{
    const UWORD Stage = mUnits.Add("Stage", {});
    mUnits.OutgoingRemoteConnection("Stage");
    // The units stay silent from here on, so the test can send each reply by hand.
    mUnits.mAnswering = false;
    cSeeker Seeker;
    mUnits.Send(mRack, Seeker.GetHandle(), M_REPLY_OK, UWORD(9)); // Nothing was asked.
    // The reply queued above arrives after this search has begun but ahead of its request. It
    // comes from the right unit and still doesn't count.
    EXPECT_THAT(Seek(Seeker, "Rack/Mixer"), IsEmpty());
    mUnits.Send(Stage, Seeker.GetHandle(), M_REPLY_OK, UWORD(9));
    mUnits.Send(LOCAL_CONNECTION, Seeker.GetHandle(), M_REPLY_OK, UWORD(9));
    Deliver();
    EXPECT_THAT(Seeker.mFound, IsEmpty());
    // The reply comes from the unit that was asked, so it ends the search, but one byte can't hold
    // a handle and the object counts as not found.
    mUnits.Send(mRack, Seeker.GetHandle(), M_REPLY_OK, UBYTE(9)); // Too short for a handle.
    Deliver();
    EXPECT_THAT(Seeker.mFound, ElementsAre("no Rack/Mixer"));

    // This search is local, so now it is Rack's reply that must be ignored in favour of the
    // registry's own.
    EXPECT_FALSE(Seeker.SeekObject("Seeker"));
    mUnits.Send(mRack, Seeker.GetHandle(), M_REPLY_OK, UWORD(9));
    Deliver();
    EXPECT_EQ("Seeker 0 " + std::to_string(Seeker.GetHandle()), Seeker.mFound.back());
}

TEST_F(cSeekObjectTest, ASeekEndsWithItsConnection)
{
    cSeeker Seeker;
    Seek(Seeker, "Rack/Mixer");
    mUnits.mAnswering = false;
    EXPECT_THAT(Seek(Seeker, "Rack/Mixer"), IsEmpty());
    // Losing the connection stands in for the missing answer, so a search can't hang forever.
    mUnits.Lose("Rack");
    Deliver();
    EXPECT_THAT(Seeker.mFound, ElementsAre("no Rack/Mixer"));

    // A request that has not left yet goes out over the next connection, and only that answers.
    mUnits.mAnswering = true;
    mUnits.Add("Rack", {"Mixer"});
    Seek(Seeker, "Rack/Mixer");
    Seeker.mFound.clear();
    Seeker.SeekObject("Rack/Mixer");
    mUnits.Lose("Rack");
    // Rack returns as connection 3 with Mixer in second place. The result "3 2" proves that
    // neither the old connection nor the old handle was used.
    mUnits.Add("Rack", {"Meter", "Mixer"});
    Deliver();
    EXPECT_THAT(Seeker.mFound, ElementsAre("Rack/Mixer 3 2"));
}

TEST_F(cSeekObjectTest, ACacheAnswersThroughTheQueue)
{
    cSeeker Seeker(CACHE_SIZE);
    Seek(Seeker, "Rack/Mixer");
    Seek(Seeker, "Rack/Meter");
    cRecordingObject Before("Before");
    mUnits.Send(LOCAL_CONNECTION, Before.GetHandle(), PARAMETER_BASE);
    Seeker.mFound.clear();
    EXPECT_FALSE(Seeker.SeekObject("Rack/Mixer"));
    // A cached answer is queued too, so until it is delivered the seeker is as busy as with a real
    // search.
    EXPECT_TRUE(Seeker.SeekObject("Rack/Mixer"));
    EXPECT_THAT(Seeker.mFound, IsEmpty());
    Deliver();
    EXPECT_THAT(Seeker.mFound, ElementsAre("Rack/Mixer 1 1"));
    EXPECT_THAT(mUnits.mLookUps, ElementsAre("Rack/Mixer", "Rack/Meter"));

    // A third path empties it first, and so does the end of any connection.
    Seek(Seeker, "Before");
    // "Before" found the cache full with two paths and cleared it, local paths taking up room as
    // well. Rack/Mixer therefore needs a third lookup.
    Seek(Seeker, "Rack/Mixer");
    EXPECT_EQ(3u, mUnits.mLookUps.size());
    // Connection 5 has nothing to do with the cached path, yet the whole cache is dropped and a
    // fourth lookup follows.
    gRegistryRouter->ConnectionTerminated(5, false);
    Seek(Seeker, "Rack/Mixer");
    EXPECT_EQ(4u, mUnits.mLookUps.size());
}

TEST(ObjectHandleCache, ACachedPathKeepsItsHandle)
{
    cObjectHandleCache Cache(CACHE_SIZE);
    Cache.AddObjectToCache("Mixer", 1, 2);
    // The second entry for the same path is ignored, so the find below returns 1 and 2, not 3 and
    // 4.
    Cache.AddObjectToCache("Mixer", 3, 4);
    UWORD ConnectionId = 0, Handle = 0;
    EXPECT_TRUE(Cache.TryCacheFind("Mixer", ConnectionId, Handle));
    EXPECT_EQ(1, ConnectionId);
    EXPECT_EQ(2, Handle);
}

} // namespace
