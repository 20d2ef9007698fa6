/*
 * Ties one stored setting of a socket pair to a function that passes it on. The two tables tell
 * inputs from outputs; the class itself is the same for both. Each time the base applies the
 * setting, its value goes to mPush as a byte.
 */
#include "DigitalSocket.h"

#include "model/protocol/DigitalSockets.h"

namespace {

constexpr sUnitSetting OF_INPUT[] = {Setting(nDigitalInput::SRC_BYPASS)};
constexpr sUnitSetting OF_OUTPUT[] = {Setting(nDigitalOutput::SAMPLE_RATE)};

} // namespace

const sSettingsTable cDigitalSocket::INPUT = {.mSettings = OF_INPUT,
                                              .mSentinelBegin = 0x1240,
                                              .mSentinelEnd = 0xAD09,
                                              .mVersionTrace = "Mismatched version numbers"};
const sSettingsTable cDigitalSocket::OUTPUT = {.mSettings = OF_OUTPUT,
                                               .mSentinelBegin = 0xABF0,
                                               .mSentinelEnd = 0xBA12,
                                               .mVersionTrace = "Mismatched version numbers"};

cDigitalSocket::cDigitalSocket(const std::string &Name, const sSettingsTable &Table,
                               cNonVolatileStorageManager &Storage, std::function<void(UBYTE)> Push)
    : cTrackedSettings(Name, Table, Storage), mPush(std::move(Push))
{
    // This must wait for the constructor's body: earlier mPush isn't set, and in the base a
    // virtual call wouldn't reach this Apply.
    Start();
}

void cDigitalSocket::Apply(int Setting)
{
    cTrackedSettings::Apply(Setting);
    mPush(UBYTE(Value(Setting)));
}
