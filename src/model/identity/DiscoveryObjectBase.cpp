#include "DiscoveryObjectBase.h"

#include "base/UnitModel.h"
#include "base/UnitTypeNames.h"

#include <cctype>

namespace {

/// Between the end of one search for the unit and the next.
constexpr int RETRY_TICKS = 125;

/// The text of an answer, cut.
std::string TextOf(const cZuNetMessage &Answer, std::size_t MostCharacters)
{
    std::string Text;
    cFieldReader(Answer.mData.get(), Answer.mLength).Text(Text, Answer.mLength);
    return Text.substr(0, MostCharacters);
}

void StoreVersion(sUnitInformation &Unit)
{
    const std::size_t Start = Unit.mUnitTypeText.rfind('V');
    if (Start == std::string::npos)
        return;
    Unit.mVersionText = Unit.mUnitTypeText.substr(Start);
    if (Unit.mVersionText.size() < 5)
        return;
    const auto Digit = [&](std::size_t Place) { return UBYTE(Unit.mVersionText[Place] - '0'); };
    Unit.mVersionMajor = Digit(1);
    Unit.mVersionMinor = Digit(3);
    if (std::isalpha(UBYTE(Unit.mVersionText[4])))
        Unit.mVersionLetter = Unit.mVersionText[4];
    else
        Unit.mVersionThird = Digit(4);
}

void StoreUnitType(sUnitInformation &Unit, const cZuNetMessage &Answer)
{
    Unit.mUnitTypeText = TextOf(Answer, 64);
    StoreVersion(Unit);

    using namespace nZemUnitType;
    for (const eZemUnitType Type : {ZEM_64_VARROW, ZEM_32_TINDLE, ZEM_16_MOBBET}) {
        if (!Unit.mUnitTypeText.starts_with(UNIT_TYPE_NAMES[Type]))
            continue;
        const sUnitModel Model = UnitModelOf(Type);
        Unit.mUnitType = Type;
        Unit.mNumberOfInputs = Unit.mNumberOfMixes = Model.mChannels;
        Unit.mNumberOfLocalOutputs = Model.mLocalOutputs;
        Unit.mNumberOfMicPres = Model.mMicPres;
        Unit.mNumberOfPlaybackSlots = Model.mPlaybackSlots;
    }
}

struct sQuestion {
    UWORD mMethod;
    void (*mStore)(sUnitInformation &Unit, const cZuNetMessage &Answer);
    /// Units of version 1 can answer it from this minor version on.
    UBYTE mSinceMinorVersion = 0;
};

/// What an answer does not hold keeps its value.
const sQuestion QUESTIONS[] = {
    {M_GET_BOX_TYPE, StoreUnitType},
    {M_GET_UNIT_NAME,
     [](sUnitInformation &Unit, const cZuNetMessage &Answer) {
         Unit.mUnitName = TextOf(Answer, cDiscoveryObjectBase::MAX_UNIT_NAME_LENGTH);
     }},
    {M_GET_NETWORK_SETTINGS,
     [](sUnitInformation &Unit, const cZuNetMessage &Answer) { UnpackRecord(Answer, Unit.mNetworkSettings); }},
    {M_GET_LPC_VERSION,
     [](sUnitInformation &Unit, const cZuNetMessage &Answer) { Unit.mLPCVersion = TextOf(Answer, 12); }},
    {M_GET_DIP_SWITCH_SETTINGS,
     [](sUnitInformation &Unit, const cZuNetMessage &Answer) {
         // Older units have four.
         const std::size_t Switches = Answer.mLength == 6 ? 6 : 4;
         cFieldReader(Answer.mData.get(), Answer.mLength).Field(std::span(Unit.mDIPSwitches).first(Switches));
     }},
    {M_GET_EXPANSION_MODULE_TYPE,
     [](sUnitInformation &Unit, const cZuNetMessage &Answer) {
         cFieldReader(Answer.mData.get(), Answer.mLength).Field(Unit.mExpansionModuleType);
     },
     1},
    {M_GET_IP_AND_MAC_ADDRESSES,
     [](sUnitInformation &Unit, const cZuNetMessage &Answer) {
         cFieldReader Fields(Answer.mData.get(), Answer.mLength);
         Fields.Text(Unit.mActualIPAddress, 16);
         Fields.Text(Unit.mMACAddress, 17);
     },
     2},
    {M_GET_BOOT_STATUS,
     [](sUnitInformation &Unit, const cZuNetMessage &Answer) {
         cFieldReader(Answer.mData.get(), Answer.mLength).Field(Unit.mBootStatus);
     }},
};

} // namespace

cDiscoveryObjectBase::cDiscoveryObjectBase(const std::string &Name, const std::string &UnitName,
                                           const std::string &IdentityObjectName, UWORD NumberOfParameters,
                                           UBYTE MaximumAttempts)
    : cSeekObject(Name, NumberOfParameters, true, 0),
      mIdentityPath(UnitName.substr(0, MAX_UNIT_NAME_LENGTH) + (UnitName.empty() ? "" : "/") + IdentityObjectName),
      mMaximumAttempts(MaximumAttempts), mRetryCountdown(RETRY_TICKS)
{
    SeekObject(mIdentityPath);
}

void cDiscoveryObjectBase::SetUnitName(const std::string &Name)
{
    mUnit.mUnitName = Name.substr(0, MAX_UNIT_NAME_LENGTH);
    char Field[MAX_UNIT_NAME_LENGTH + 1] = {};
    mUnit.mUnitName.copy(Field, MAX_UNIT_NAME_LENGTH);
    Command(M_SET_UNIT_NAME, Field);
}

void cDiscoveryObjectBase::SetNetworkSettings(const sNetworkSettings &Settings)
{
    mUnit.mNetworkSettings = Settings;
    Command(M_SET_NETWORK_SETTINGS, Settings);
}

void cDiscoveryObjectBase::TakeAnswer(UWORD Question, const cZuNetMessage &Answer)
{
    std::ranges::find(QUESTIONS, Question, &sQuestion::mMethod)->mStore(mUnit, Answer);
}

void cDiscoveryObjectBase::EntrypointMessage(cZuNetMessage &Message)
{
    if (mState != eAsking || (Message.mMethod != M_REPLY_OK && Message.mMethod != M_REPLY_FAIL)) {
        cSeekObject::EntrypointMessage(Message);
        return;
    }
    if (Message.mConnectionId != mIdentityConnection)
        return;
    const UWORD Question = mQuestions.front();
    mQuestions.pop_front();
    if (Message.mMethod == M_REPLY_FAIL) {
        if (mAttempts++ >= mMaximumAttempts)
            Complete(false);
        else
            Ask(Question);
        return;
    }
    TakeAnswer(Question, Message);
    if (Question == QUESTIONS[0].mMethod)
        AskForTheRest();
    if (mQuestions.empty())
        Complete(true);
}

void cDiscoveryObjectBase::FoundObject(const std::string &, UWORD ConnectionId, UWORD Handle)
{
    if (Handle == INVALID_HANDLE) {
        mState = eNotFound;
        return;
    }
    mIdentityConnection = ConnectionId;
    mIdentityHandle = Handle;
    mUnit = {};
    mQuestions.clear();
    mState = eAsking;
    Ask(QUESTIONS[0].mMethod);
}

void cDiscoveryObjectBase::ActionTick()
{
    if (mState != eNotFound)
        return;
    if (mAttempts >= mMaximumAttempts) {
        Complete(false);
    } else if (--mRetryCountdown == 0) {
        mRetryCountdown = RETRY_TICKS;
        ++mAttempts;
        mState = eFinding;
        SeekObject(mIdentityPath);
    }
}

void cDiscoveryObjectBase::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
    if (mState == eAsking && ConnectionId == mIdentityConnection)
        mState = eNotFound;
}

void cDiscoveryObjectBase::Ask(UWORD Question)
{
    mQuestions.push_back(Question);
    SendValues(mIdentityConnection, mIdentityHandle, Question);
}

void cDiscoveryObjectBase::AskForTheRest()
{
    for (const sQuestion &Question : std::span(QUESTIONS).subspan(1)) {
        if (mUnit.mVersionMajor != 1 || mUnit.mVersionMinor >= Question.mSinceMinorVersion)
            Ask(Question.mMethod);
    }
}

void cDiscoveryObjectBase::Complete(bool IdentityFound)
{
    mIdentityFound = IdentityFound;
    mState = eComplete;
    InitialEnquiryComplete();
}
