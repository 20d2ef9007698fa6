/*
 * Sends parameter messages from a recording page to a compressor driver and checks what comes out:
 * the words written for the signal processor, and the messages that linked pages receive. Send
 * delivers its message at once, and Word then folds the fresh writes into a map, so a test can ask
 * for an address long after it was written. The later tests spoil a stored value, edit a stereo
 * pair through an intermediate, and recall a status.
 */
#include "UnitTest.h"

#include "unit/processing/Compressor.h"

#include <map>

namespace {

class cCompressorTest : public cUnitTest {
protected:
    /// What the words at the compressor's addresses are by now.
    ULONG Word(UWORD Address)
    {
        // The writes are taken out of the driver here, so they are kept in mWords for later
        // questions. An address that was not written reads as 0.
        for (const auto &[Written, Value] : mFDSPDriver.TakeWords())
            mWords[Written] = Value;
        return mWords[Address];
    }

    void Send(UWORD Method, auto Value)
    {
        mPage.Send(mDriver.Object(), Method, Value);
        Deliver();
    }

    // The order matters: the address list comes from the processor, and the driver needs both.
    cFPGAInputProc mProcessor{mFDSPDriver};
    const sCompressorParamAddressList &mAddresses = *mProcessor.GetCompressorParamAddressList(1);
    cCompressorDriver mDriver{"Compressor", *mStorage, mProcessor, mAddresses, 192};
    cRecordingObject mPage{"Page"};
    std::map<ULONG, ULONG> mWords;
};

TEST_F(cCompressorTest, WritesWhatTheDetectorNeeds)
{
    EXPECT_EQ(Word(mAddresses.mExponentialRelease), 0x3B30u);
    EXPECT_EQ(Word(mAddresses.mLinearRelease), 0u);
    EXPECT_EQ(Word(mAddresses.mDryGain), cFPGAAudioProc::UNITY) << "not in circuit";
    EXPECT_EQ(Word(mAddresses.mWetGain), 0u);

    // The manual type moves the release from the exponential word to the linear one; the word not
    // in use is 0.
    Send(0x1008, UBYTE(nCompressor::MANUAL_PEAK));
    EXPECT_EQ(Word(mAddresses.mExponentialRelease), 0u);
    EXPECT_EQ(Word(mAddresses.mLinearRelease), 0x440u);
    Send(0x1004, UWORD(0));
    EXPECT_EQ(Word(mAddresses.mLinearRelease), cFPGAAudioProc::UNITY) << "no time at all";

    Send(0x1007, UBYTE(1));
    EXPECT_EQ(Word(mAddresses.mDryGain), 0u);
    EXPECT_EQ(Word(mAddresses.mWetGain), cFPGAAudioProc::UNITY);

    Send(0x1002, UWORD(0));
    EXPECT_EQ(Word(mAddresses.mRatio), 0u) << "1:1";
    Send(0x1002, UWORD(16));
    // Read as signed, this is minus half of UNITY: 1/2 - 1 for 2:1, just as 1:1 gives 1/1 - 1 = 0.
    EXPECT_EQ(Word(mAddresses.mRatio), 0xF8000000u) << "2:1";
    const SLONG Threshold = SLONG(Word(mAddresses.mThreshold));
    Send(0x1000, GainToUWORD(-20 * 256));
    EXPECT_LT(SLONG(Word(mAddresses.mThreshold)), Threshold);
}

TEST_F(cCompressorTest, ADamagedRatioGivesWayToTheDefault)
{
    constexpr std::size_t VALUES = 8;
    const ULONG Default = Word(mAddresses.mRatio);
    mStorage->SetNextFreeAddress(VALUES);
    auto *const Values = reinterpret_cast<SLONG *>(mStorage->AllocateBBSRAM(0));
    // Proves that the pointer has hit the stored ratio before it is overwritten. Setting the next
    // free address back to 0 afterwards makes the second driver start from the spoiled values.
    ASSERT_EQ(Values[cCompressor::eRatio], 20);
    Values[cCompressor::eRatio] = -1;
    mStorage->SetNextFreeAddress(0);
    const cCompressorDriver Restarted("Restarted", *mStorage, mProcessor, mAddresses, 192);
    EXPECT_EQ(Word(mAddresses.mRatio), Default);
}

TEST_F(cCompressorTest, TellsPagesWhatIsInForceInsteadOfWhatTheySent)
{
    using testing::ElementsAre;
    ExpectErrorTrace("Cant SetCompressType: 5");
    for (const UWORD Method : {0x1002, 0x1006, 0x1008, 0x1010})
        Link({.mSourceParam = Method, .mDestParam = Method, .mSourcePath = "Compressor", .mDestinationPath = "Page"});

    Send(0x1008, UBYTE(5));
    EXPECT_THAT(mPage.Received(0x1008), ElementsAre(ElementsAre(nCompressor::MANUAL_RMS)));
    // Gains count 256 steps per dB from 0x8000, so +19 dB is cut to 0x9200, which is +18 dB.
    Send(0x1006, GainToUWORD(19 * 256));
    EXPECT_THAT(mPage.Received(0x1006), ElementsAre(ElementsAre(0x92, 0))) << "+18 dB";
    Send(0x1002, UWORD(41));
    EXPECT_THAT(mPage.Received(0x1002), ElementsAre(ElementsAre(0, 20)));
    Send(0x1010, UWORD(1));
    EXPECT_THAT(mPage.Received(0x1010), ElementsAre(ElementsAre(0xBA, 0x2D))) << "an emulation's";
}

TEST_F(cCompressorTest, PagesEditBothOfAStereoPair)
{
    cCompressorDriver Right("Right", *mStorage, mProcessor, *mProcessor.GetCompressorParamAddressList(2), 320);
    cCompressorIntermediate Intermediate("Intermediate", "Compressor", "Right");
    Deliver();
    mPage.Send(Intermediate, 0x1002, UWORD(5));
    mPage.Send(Intermediate, 0x102B, UWORD(30000)); // a frequency of the filter in front of the detector
    Deliver();

    const auto Status = [&](const cCompressor &Compressor) {
        // Without this, an earlier answer could be taken for the new one.
        mPage.mMessages.clear();
        mPage.Send(Compressor, M_ALL_GET_CURRENT_STORE);
        Deliver();
        return mPage.Received(M_REPLY_OK).back();
    };
    const auto LeftStatus = Status(mDriver.Object());
    EXPECT_EQ(LeftStatus[15], 5);
    EXPECT_EQ(Status(Right.Object()), LeftStatus);
}

TEST_F(cCompressorTest, TellsTheRangeOfItsGainWithDefaultsAndRecalls)
{
    const cCompressorIntermediate Intermediate("Intermediate", "Compressor", "");
    Link({.mSourceParam = 0x1005, .mDestParam = 0x1005, .mSourcePath = "Intermediate", .mDestinationPath = "Page"});
    Send(M_ALL_COPY_DEFAULT_TO_CURRENT_STORE, UBYTE(0));
    Send(M_ALL_GET_CURRENT_STORE, UBYTE(0));
    const std::vector<int> Status = mPage.Received(M_REPLY_OK).back();
    const std::vector<UBYTE> Bytes(Status.begin(), Status.end());
    Send(M_ALL_SET_CURRENT_STORE, std::span(Bytes));
    // From 0x8000 to 0x9200, or 0 to +18 dB. It is expected twice, once for the defaults and once
    // for the recall; asking for the status in between tells no range.
    const auto Range = testing::ElementsAre(0x80, 0, 0x92, 0, 0);
    EXPECT_THAT(mPage.Received(0x1005), testing::ElementsAre(Range, Range));
}

} // namespace
