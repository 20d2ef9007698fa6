// An input is all that an expander link's FPGA ever answers: the PHY's status, then for each poll the number of bytes
// that wait, and those bytes. A message id of 0xFF stands for that of the unit's last message.

#include "model/expansion/CoilDevices.h"
#include "unit/expansion/link/CoilDeviceManager.h"

#include <QtGlobal>

namespace {

constexpr int MOST_TICKS = 1000;

struct sBus : cSPIMaster {
    UBYTE Take()
    {
        if (mRest.empty())
            return 0;
        return std::exchange(mRest, mRest.subspan(1)).front();
    }

    void SPITransaction(sSPIConfig &, UBYTE *Data, ULONG Count) override
    {
        const int Register = Data[2] | Data[3] << 8;
        if (Data[0] == 0) {
            Data[3] = Take();
        } else if (Data[0] == 3 && (Register == 0x0900 || Register == 0x1700)) {
            mLastId = Data[6];
        } else if (Data[0] == 2 && (Register == 0x0800 || Register == 0x0404)) {
            Data[4] = 0x08;
            Data[5] = mPHY;
        } else if (Data[0] == 2) {
            std::generate(Data + 4, Data + Count, [&] { return Take(); });
            if (Count > 6 && Data[6] == 0xFF)
                Data[6] = mLastId;
        }
    }

    std::span<const UBYTE> mRest;
    UBYTE mPHY = 0;
    UBYTE mLastId = 0;
};

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *Data, std::size_t Size)
{
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &) {});
    const auto Bus = std::make_shared<sBus>();
    Bus->mRest = {Data, Size};
    Bus->mPHY = Bus->Take();
    const sUnitHardware Hardware{.mSPIMaster = Bus, .mImages = {{IMAGE_STRAND_BETA, {1, 2, 3}}}};
    std::uint64_t Owners[nCoilLink::SLOTS] = {};
    cCoilDeviceManager Manager(Hardware, Bus->mPHY & 1 ? cLinkFPGA::ON_OPTION_CARD : cLinkFPGA::ON_MAIN_BOARD, Owners,
                               {.mSetDigitalGain = [](int, GAIN) {}, .mHasPreamp = [](int, UBYTE) {}});
    Manager.CheckLink();
    for (int Tick = 0; Tick < MOST_TICKS && !Bus->mRest.empty(); ++Tick) {
        if (Manager.TickEvent())
            Manager.CheckLink();
    }

    // Whatever the slots hold now, every socket can be set and asked for.
    sCoilDevices Published;
    std::ranges::copy(Manager.Slots(), Published.mSlots.begin());
    for (int Socket = 1; Socket < nCoilLink::SOCKETS; Socket += 2) {
        Manager.Sockets().SetGain(Socket, GAIN(Socket * 256));
        Manager.Sockets().SetSRCBypass(Socket / 2, Published.IsInputConnected(Socket));
        Manager.Sockets().SetSampleRate(Socket / 2, Published.IsOutputConnected(Socket));
    }
    return 0;
}
