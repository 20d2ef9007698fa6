/*
 * Keeps the settings of one echo canceller channel and hands those with a row in COMMANDS to the
 * controller as commands for the FPGAs. The base class holds the values by the layout of TABLE,
 * and Queue reads a held value back before it goes out. A message therefore changes the value
 * first and is queued afterwards, with ganging; recalls and single changes are queued for this
 * channel alone.
 */
#include "AECNetObject.h"

#include "AECController.h"

#include "base/Convert.h"

using namespace nEchoCanceller;
namespace nHost = AECHostCommunication;

namespace {

constexpr UBYTE AEC_CHANNEL_VERSION1 = 1;
constexpr UWORD SENTINEL_BEGINNING = 5432;
constexpr UWORD SENTINEL_END = 9801;

// Settings of the module's firmware that the unit only keeps.
constexpr sUnitSetting KeptFlag(UWORD Id, bool Default)
{
    return {Id, FORM_FLAG, Default};
}
constexpr sUnitSetting KeptWord(UWORD Id, UWORD Default)
{
    return {Id, FORM_WORD, Default};
}

// Gains are words here: the status record has them as their parameters do.
constexpr sUnitSetting SETTINGS[PARAMETERS] = {
    Setting(AGC_ON),
    Setting(FAR_END_TRIM.AsWord()),
    KeptWord(0x1002, 20),
    KeptWord(0x1003, 500),
    Setting(ADAPTIVE_FILTER_LEVEL),
    KeptWord(0x1005, 40),
    KeptWord(0x1006, 10),
    Setting(COMFORT_NOISE_LEVEL.AsWord()),
    Setting(ADAPTIVE_FILTER_ON),
    Setting(GATE_ON),
    KeptFlag(0x100A, false),
    KeptWord(0x100B, GainWordOf(-9)),
    KeptFlag(0x100C, false),
    KeptWord(0x100D, GainWordOf(-60)),
    KeptWord(0x100E, GainWordOf(-30)),
    KeptWord(0x100F, GainWordOf(-6)),
    KeptFlag(0x1010, true),
    Setting(NLP_ON),
    Setting(NLP_LEVEL),
    Setting(NOISE_REDUCTION_ON),
    Setting(NOISE_REDUCTION_LEVEL),
    KeptWord(0x1015, 8),
    KeptWord(0x1016, 0),
    KeptWord(0x1017, 0),
    KeptWord(0x1018, 100),
    KeptWord(0x1019, 5),
};
constexpr sSettingsTable TABLE = {.mSettings = SETTINGS,
                                  .mSentinelBegin = SENTINEL_BEGINNING,
                                  .mSentinelEnd = SENTINEL_END,
                                  .mStatusVersion = AEC_CHANNEL_VERSION1,
                                  .mVersionTrace = "Mismatched version numbers"};

/// In the order in which they are queued together.
constexpr struct {
    UWORD mParameter;
    nHost::eHostCommand mCommand;
    // The value is held as a gain word, and Queue turns it into a gain before it goes out.
    bool mIsGain = false;
} COMMANDS[] = {
    {AGC_ON.mId, nHost::AGC_ON},
    {FAR_END_TRIM.mId, nHost::FAR_END_TRIM, true},
    {COMFORT_NOISE_LEVEL.mId, nHost::COMFORT_NOISE_LEVEL, true},
    {ADAPTIVE_FILTER_LEVEL.mId, nHost::ADAPTIVE_FILTER_LEVEL},
    {ADAPTIVE_FILTER_ON.mId, nHost::ADAPTIVE_FILTER_ON},
    {GATE_ON.mId, nHost::GATE_ON},
    {NLP_ON.mId, nHost::NLP_ON},
    {NLP_LEVEL.mId, nHost::NLP_LEVEL},
    {NOISE_REDUCTION_ON.mId, nHost::NOISE_REDUCTION_ON},
    {NOISE_REDUCTION_LEVEL.mId, nHost::NOISE_REDUCTION_LEVEL},
};

} // namespace

cAECNetObject::cAECNetObject(cAECController &Controller, UBYTE Channel, cNonVolatileStorageManager &Storage)
    : cUnitSettings(ChannelName(Channel), TABLE, Storage), mController(Controller), mChannel(Channel)
{
    // Queues the parameters in their order. Start fills in the values.
    AddAllParametersToControllerQueue();
    // Values set from here on need no second entry: the controller gives a command that still
    // waits the new value.
    Start();
}

// Does nothing for a parameter without a row in COMMANDS, so settings that are only kept can be
// handed in like the others.
void cAECNetObject::Queue(UWORD Parameter, bool Gang)
{
    for (const auto &Row : COMMANDS) {
        if (Row.mParameter != Parameter)
            continue;
        const SLONG Held = Value(SettingOf(Parameter));
        // The value travels as ULONG, so a negative gain goes out in its two's complement form.
        mController.AddCommandToQueue(mChannel, Row.mCommand, ULONG(Row.mIsGain ? UWORDToGain(UWORD(Held)) : Held),
                                      Gang);
    }
}

void cAECNetObject::AddAllParametersToControllerQueue()
{
    for (const auto &Row : COMMANDS)
        Queue(Row.mParameter, false);
}

void cAECNetObject::TakeFarEndSettings(const cAECNetObject &Model)
{
    for (const UWORD Parameter : {AGC_ON.mId, FAR_END_TRIM.mId}) {
        // The index fits Model as well, since both channels are built on the same TABLE.
        const int Setting = SettingOf(Parameter);
        SetAndInform(Setting, Model.Value(Setting));
    }
}

void cAECNetObject::Apply(int Setting)
{
    Queue(SETTINGS[Setting].mParameter, false);
}

void cAECNetObject::EntrypointMessage(cZuNetMessage &Message)
{
    // Read before the base class handles the message. Queue runs after it and so sends the value
    // that is now held, whatever the message asked for.
    const UWORD Method = Message.mMethod;
    cUnitSettings::EntrypointMessage(Message);
    Queue(Method, true);
}

void cAECNetObject::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    cUnitSettings::SetStatus(Status, Recall);
    // Settings that have not changed here are sent, too: the FPGA may hold another channel's far-end settings.
    AddAllParametersToControllerQueue();
}
