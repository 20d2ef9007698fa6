/*
 * Switches a channel between an insert's return and the way past it, and sets the send and return
 * gains for the level mode. SetAssigned and Apply write no gains themselves: they start mSettle,
 * and ActionTick mutes at its mute step and writes the new gains at its apply step. The state is
 * read only at the apply step, so one write covers all changes made until then. Beside this,
 * mKnownUnchanged decides whether a scene update is answered with the status at once or goes to
 * the base class.
 */
#include "Insert.h"

#include "unit/dsp/CoeffLookup.h"

using namespace nInsert;

namespace {

/// The first version of the record knew two levels, by a flag.
constexpr UBYTE INSERT_VERSION_1 = 1;
constexpr UBYTE INSERT_VERSION_2 = 2;

constexpr auto SETTINGS = SettingsOf({
    {cInsertNetObject::eBypass, Setting(BYPASS)},
    {cInsertNetObject::eLevelMode, Setting(LEVEL_MODE)},
});
constexpr sSettingsTable TABLE = {.mSettings = SETTINGS,
                                  .mSentinelBegin = 17553,
                                  .mSentinelEnd = 8997,
                                  .mStatusVersion = INSERT_VERSION_2,
                                  .mVersionTrace = "insert version mismatch %d",
                                  .mApplyOnlyChanges = true};
/// Each side of a pair has a return of its own.
constexpr sUnitSetting ONLY_LEFT[] = {Setting(ASSIGNED)};

/// By eInsertLevelMode.
constexpr struct {
    // By the decibels beside them, a gain of one is 0x10000000: 0x40000000 is four times that, 20
    // * log10(4) = 12.04 dB, and 0x04000000 is a quarter.
    ULONG mSend;
    ULONG mReturn;
} LEVELS[] = {
    {0x40000000, 0x04000000}, // +12.04 dB, -12.04 dB
    {0x40000000, 0x02763B35}, // +12.04 dB, -16.26 dB
    {0x107A213C, 0x09D8ECD5}, // +0.26 dB, -4.22 dB
};

} // namespace

cInsertNetObject::cInsertNetObject(const std::string &Name, cInsertDriver &Driver, cNonVolatileStorageManager &Storage,
                                   bool LoadDefaults)
    : cUnitSettings(Name, TABLE, Storage, std::size(ONLY_LEFT), true), mDriver(Driver)
{
    // Start is called from this body because virtual calls made in the base's constructor would
    // not reach the overrides here, and because Apply needs mSettle.
    Start(LoadDefaults);
}

cInsertNetObject::~cInsertNetObject()
{
    Unregister();
}

void cInsertNetObject::SetAssigned(bool Assigned)
{
    // Without a change nobody is told and the return is not muted.
    if (std::exchange(mAssigned, Assigned) == Assigned)
        return;
    InformEverybody(ASSIGNED.mId, Assigned);
    mSettle.Start();
}

void cInsertNetObject::Reset()
{
    // An insert that already has its defaults is left alone, so that a reset does not interrupt
    // its sound.
    if (Value(eBypass) != DefaultOf(eBypass) || Value(eLevelMode) != DefaultOf(eLevelMode))
        LoadDefaultsAndInform();
}

void cInsertNetObject::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == ASSIGNED.mId)
        ERR_TRACE("Insert needs to be assigned via the channel mapper");
    else if (Message.mMethod == M_CURRENT_STORE_TRACKING_CHANGES)
        Message.GetValues(mKnownUnchanged);
    else if (Message.mMethod == M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE && !mKnownUnchanged)
        SendStatus(Message.mConnectionId, Message.mSource);
    else
        cUnitSettings::EntrypointMessage(Message);
}

void cInsertNetObject::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    // mAssigned is not among the settings of TABLE, so it is answered for here.
    if (SourceMethod == ASSIGNED.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, mAssigned);
    else
        cUnitSettings::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cInsertNetObject::Apply(int)
{
    mKnownUnchanged = false;
    mSettle.Start();
}

void cInsertNetObject::ActionTick()
{
    const cSettle::eStep Step = mSettle.Tick();
    if (Step == cSettle::eMute)
        mDriver.MuteReturn(SETTLE_GAIN);
    else if (Step == cSettle::eApply)
        mDriver.SetBypassAndLevel(mAssigned, Value(eBypass), eInsertLevelMode(Value(eLevelMode)));
}

void cInsertNetObject::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    cUnitSettings::SetStatus(Status, Recall);
    // Cleared whatever the status held, so the next scene update is answered even if no setting
    // had to be applied.
    mKnownUnchanged = false;
}

bool cInsertNetObject::ReadOldStatus(UBYTE Version, cFieldReader &Status, std::span<SLONG> Values) const
{
    if (Version != INSERT_VERSION_1)
        return false;
    // The two reads follow the order of the old record, bypass before level. A level flag of 1
    // becomes DIGITAL, 0 becomes MINUS_10_DBV.
    Values[eBypass] = ReadParameter(Status, FORM_FLAG);
    Values[eLevelMode] = ReadParameter(Status, FORM_FLAG) ? DIGITAL : MINUS_10_DBV;
    return true;
}

cInsertDriver::cInsertDriver(const std::string &Name, cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                             const sAddresses &Addresses, bool LoadDefaults)
    : mProcessor(Processor), mAddresses(Addresses)
{
    CreateAudioObject<cInsertNetObject>(Name, *this, Storage, LoadDefaults);
}

void cInsertDriver::MuteReturn(GAIN Gain)
{
    // Both ways get the gain, since either may be the one in use.
    for (const UWORD Address : {mAddresses.mReturn, mAddresses.mBypass})
        mProcessor.WriteCoefficientMemory(Address, COEFF_LOOKUP.GetCoeffS3d24(Gain));
}

void cInsertDriver::SetBypassAndLevel(bool Assigned, bool Bypass, eInsertLevelMode Level)
{
    const bool Active = Assigned && !Bypass;
    const bool Known = Level < std::size(LEVELS);
    if (!Active) {
        mProcessor.WriteCoefficientMemory(mAddresses.mReturn, 0);
        mProcessor.WriteCoefficientMemory(mAddresses.mBypass, cFPGAAudioProc::UNITY);
    } else if (Known) {
        mProcessor.WriteCoefficientMemory(mAddresses.mReturn, LEVELS[Level].mReturn);
    }
    // The send follows the level even while the insert is bypassed or not assigned.
    if (Known)
        mProcessor.WriteCoefficientMemory(mAddresses.mSend, LEVELS[Level].mSend);
    else
        ERR_TRACE("Unknown insert level %d", Level);
    // The way past closes last, once the return has its gain. An active insert at level 1 ends
    // with 0x40000000 for the send, 0x02763B35 for the return and 0 here.
    if (Active)
        mProcessor.WriteCoefficientMemory(mAddresses.mBypass, 0);
}

cInsertIntermediate::cInsertIntermediate(const std::string &Name, const std::string &Left, const std::string &Right)
    : cLinkedIntermediate(Name, Left, Right, TABLE, ONLY_LEFT)
{
}
