#include "DigitalSocket.h"

#include "model/protocol/DigitalSockets.h"

namespace {

constexpr sUnitSetting OF_INPUT[] = {Setting(nDigitalInput::SRC_BYPASS)};
constexpr sUnitSetting OF_OUTPUT[] = {Setting(nDigitalOutput::SAMPLE_RATE)};

} // namespace

const sSettingsTable cDigitalSocket::INPUT = {
    OF_INPUT, TABLE_ORDER<1>, 0x1240, 0xAD09, 1, "Mismatched version numbers"};
const sSettingsTable cDigitalSocket::OUTPUT = {
    OF_OUTPUT, TABLE_ORDER<1>, 0xABF0, 0xBA12, 1, "Mismatched version numbers"};

cDigitalSocket::cDigitalSocket(const std::string &Name, const sSettingsTable &Table,
                               cNonVolatileStorageManager &Storage, std::function<void(UBYTE)> Push)
    : cTrackedSettings(Name, Table, Storage), mPush(std::move(Push))
{
    Start();
}

void cDigitalSocket::Apply(int Setting)
{
    cTrackedSettings::Apply(Setting);
    mPush(UBYTE(Value(Setting)));
}
