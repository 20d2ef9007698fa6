#include "MessagingCoreTest.h"

#include "model/mixer/ChannelMapperDiscovery.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr sAudioSource INPUT_3{eAudioSourceType::eLocalInput, 3};

class cRecordingMapper : public cChannelMapperDiscovery {
public:
    // The sizes give patch types 0 to 2 two points each and type 3 none, which the table of the
    // last test relies on.
    cRecordingMapper() : cChannelMapperDiscovery("Mirror", "Channel Mapper", {2, 0, 0}) { }
    // Has to happen here, while mChanges and the override still exist, because a message handled
    // later would find neither.
    ~cRecordingMapper() override { Unregister(); }

    /// Kind, index, new type and number, prior type.
    std::vector<std::vector<int>> mChanges;

private:
    void SourceChanged(ePatchType Type, UWORD Index, const sAudioSource &New, const sAudioSource &Prior) override
    {
        mChanges.push_back({int(Type), Index, int(New.mSourceType), New.mSourceNumber, int(Prior.mSourceType)});
    }
};

class cChannelMapperTest : public cMessagingCoreTest {
protected:
    // Declared ahead of the mapper so that it exists before the mapper looks for it and is
    // destroyed after it.
    cRecordingObject mUnit{"Channel Mapper"};
    cRecordingMapper mMapper;
};

TEST_F(cChannelMapperTest, ReportsEachPointThatTheUnitHasPatched)
{
    Deliver();
    for (UWORD Method = PARAMETER_BASE; Method < PARAMETER_BASE + 9; ++Method)
        EXPECT_EQ(mUnit.GetNumberOfInformListItems(Method), 1) << Method;

    sAudioSource Ports[128];
    // Table methods don't follow the order of the patch types: 4102 carries type 7 and 4103
    // carries type 6, as the first numbers of the expected changes show.
    Ports[5] = {eAudioSourceType::eXOverWay, 0x0102};
    mUnit.Send(mMapper, 4102, Ports);
    // The same table again must add no change, since the mapper reports differences and not
    // arrivals.
    mUnit.Send(mMapper, 4102, Ports);
    // A type number as high as 200 is kept and reported as it came.
    const sAudioSource Tether[128] = {{eAudioSourceType(200), 7}};
    mUnit.Send(mMapper, 4103, Tether);
    mUnit.Send(mMapper, 4096, INPUT_3, sAudioSource());
    mUnit.Send(mMapper, 4099);
    Deliver();
    EXPECT_THAT(mMapper.mChanges, ElementsAre(ElementsAre(7, 5, 10, 0x0102, 1), ElementsAre(6, 0, 200, 7, 1),
                                              ElementsAre(0, 0, 0, 3, 1)));
    EXPECT_EQ(mMapper.GetSourceForPatch(cChannelMapperBase::eIOPortOutput, 5), Ports[5]);
    EXPECT_EQ(mMapper.GetInputChannelSource(0), INPUT_3);
    EXPECT_EQ(mMapper.GetInputChannelSource(2), sAudioSource());
}

TEST_F(cChannelMapperTest, SendsWholeTablesOnceTheyAreKnown)
{
    Deliver();
    // Nothing is known of the other three points yet, so a table sent now would overwrite them
    // with guesses. The patch is held back instead.
    mMapper.Patch(cChannelMapperBase::eiMX6Input, 1, {{eAudioSourceType::eZone, 0x0203}});
    Deliver();
    EXPECT_THAT(mUnit.Received(4101), IsEmpty());
    const sAudioSource OfUnit[4] = {INPUT_3};
    mUnit.Send(mMapper, 4101, OfUnit);
    Deliver();
    // Four points of three bytes: INPUT_3 as the unit had it, the zone 0x0203 from the waiting
    // patch as 9, 2, 3, and two default sources as 1, 0, 0.
    EXPECT_THAT(mUnit.Received(4101), ElementsAre(ElementsAre(0, 0, 3, 9, 2, 3, 1, 0, 0, 1, 0, 0)));
}

TEST_F(cChannelMapperTest, TakesASocketOnlyFromTheSourceThatItWasSeenWith)
{
    constexpr sAudioSource ZONE_1{eAudioSourceType::eZone, 0}, ZONE_2{eAudioSourceType::eZone, 1};
    constexpr UWORD FIRST_ANSWER = 0xFFFF;
    sAudioSource Sockets[12] = {ZONE_1, ZONE_1};
    Deliver();
    mUnit.Send(mMapper, 4100, Sockets);
    Deliver();
    // Asks to clear two sockets that were both seen with ZONE_1. The mapper remembers that source
    // along with the request.
    mMapper.Patch(cChannelMapperBase::eLocalOutput, 0, {{}, {}});
    Deliver();
    EXPECT_THAT(mUnit.Received(4100), IsEmpty()) << "It would take back what is heard late";
    // Somebody else was quicker.
    Sockets[0] = ZONE_2;
    mUnit.Send(mMapper, 4100, Sockets);
    // Follows the new table, so by the time this answer lets the patch go on, the mapper already
    // knows that socket 0 has moved to ZONE_2.
    mUnit.Send(mMapper, FIRST_ANSWER, Sockets);
    Deliver();
    const auto Sent = mUnit.Received(4100);
    // Stops the test here if nothing was sent, because the next line reads the first element.
    ASSERT_EQ(Sent.size(), 1u);
    // Socket 0 keeps ZONE_2 (9, 0, 1), since it no longer has the source that the patch meant to
    // remove. Socket 1 still had ZONE_1 and is cleared (1, 0, 0).
    EXPECT_THAT(std::vector(Sent[0].begin(), Sent[0].begin() + 6), ElementsAre(9, 0, 1, 1, 0, 0));
}

TEST_F(cChannelMapperTest, IgnoresAShortTable)
{
    ExpectErrorTrace("Short patch table, Method: 4096, Length: 3");
    // Two input channels need 6 bytes and this has 3. The table is dropped as a whole, even though
    // its first entry is complete.
    mUnit.Send(mMapper, 4096, INPUT_3);
    Deliver();
    EXPECT_THAT(mMapper.mChanges, IsEmpty());
}

TEST_F(cChannelMapperTest, HasNoSourceForAPointThatThereIsNot)
{
    const struct {
        int mType;
        UWORD mNumberOfPoints;
        const char *mTrace;
    } CASES[] = {
        {1, 2, "Requested audio source for invalid input channel insert return 1"},
        {2, 2, "Requested audio source for invalid input channel insert return 2"},
        {3, 0, "Requested audio source for invalid zone insert return"},
        {4, 12, "Requested audio source for invalid local output channel"},
        {5, 4, "Requested audio source for invalid imx6 channel"},
        {6, 128, "Requested audio source for invalid Tether Output channel"},
        {7, 128, "Requested audio source for invalid IO Port channel"},
        {8, 256, "Requested audio source for invalid AEC Output channel"},
        {9, 0, "Requested audio source for invalid patch type PatchType = 9"},
        // Behind the texts that begin like it.
        {0, 2, "Requested audio source for invalid input channel"},
    };
    for (const auto &[Type, NumberOfPoints, Trace] : CASES) {
        // The points below the count must answer without a trace of their own; the count itself is
        // the first index that is refused. For types 3 and 9 that is already index 0.
        for (UWORD i = 0; i < NumberOfPoints; ++i)
            EXPECT_EQ(mMapper.GetSourceForPatch(cChannelMapperBase::ePatchType(Type), i), sAudioSource());
        ExpectErrorTrace(Trace);
        EXPECT_EQ(mMapper.GetSourceForPatch(cChannelMapperBase::ePatchType(Type), NumberOfPoints), sAudioSource());
    }
}

} // namespace
