// Whatever a reader of records takes, damaged or not, it must be able to write and to read again.

#include "model/controllers/IPCtlrContinuousControllerSetting.h"
#include "model/controllers/SoftControlSetting.h"
#include "model/events/TraceEvent.h"
#include "model/identity/NetworkSettings.h"
#include "model/identity/UserProfile.h"
#include "model/mixer/MixerConfiguration.h"
#include "model/scenes/CustomIPMessageForPresets.h"
#include "model/scenes/LibraryFile.h"
#include "model/scenes/Scene.h"

#include <QBuffer>

#include <cstdlib>
#include <optional>

namespace {

/// What the bytes held, written again; nothing when they were refused.
using tWritten = std::optional<QByteArray>;

// Copies the bytes out, so the result outlives the message.
QByteArray DataOf(const cZuNetMessage &Message)
{
    return {reinterpret_cast<const char *>(Message.mData.get()), Message.mLength};
}

// The form, if there is one, must be the same for reading, sizing and writing, so it is one
// template argument pack that goes to all three calls.
template <class tRecord, auto... tForm>
tWritten Fields(const QByteArray &Bytes)
{
    tRecord Record;
    if (!ReadFields(Record, Bytes.data(), std::size_t(Bytes.size()), 0, tForm...))
        return {};
    // The size comes from the record that was read, not from Bytes, so what is written may differ
    // in length from what came.
    QByteArray Written(int(FieldsSize(Record, tForm...)), 0);
    WriteFields(Record, Written.data(), std::size_t(Written.size()), 0, tForm...);
    return Written;
}

cZuNetMessage MessageOf(const QByteArray &Bytes)
{
    cZuNetMessage Message;
    Message.SetValues(std::span(Bytes.data(), std::size_t(Bytes.size())));
    return Message;
}

// Takes the zones first and then the input pairs from one message. If either is refused, nothing
// is packed.
tWritten Zones(const QByteArray &Bytes)
{
    cMixerConfiguration Configuration(16, 16);
    cZuNetMessage Message = MessageOf(Bytes);
    if (!Configuration.UnpackZones(Message) || !Configuration.UnpackInputPairs(Message))
        return {};
    // Whatever it says, it can be asked for anything.
    Configuration.IsConfigValid();
    // The results of these calls are dropped. They run for their side effects on a damaged
    // configuration, where a crash is the failure to be found.
    Configuration.GetMixNumberForXOver(255, 255);
    cUnitSceneSafesOrRecallFilter().AreAllFiltersSet(Configuration);
    // Packs into the message it was read from, so a second pass starts from exactly what this call
    // leaves there.
    Configuration.PackZones(Message);
    return DataOf(Message);
}

// A stream that can't be read is refused, but a scene that was read and then can't be written ends
// the process.
tWritten Scene(const QByteArray &Bytes)
{
    QBuffer Device;
    Device.setData(Bytes);
    Device.open(QIODevice::ReadOnly);
    cUnitScene Scene;
    if (!(Device >> Scene))
        return {};
    // Rescan runs on both passes, so its changes must be stable too: a second one may not alter
    // what the first has written.
    Scene.Rescan(cMixerConfiguration(64, 64));
    QBuffer Written;
    Written.open(QIODevice::WriteOnly);
    if (!(Written << Scene))
        abort();
    return Written.data();
}

// Never refuses, so each input for this reader goes through the comparison.
tWritten Event(const QByteArray &Bytes)
{
    // An event that is not there whole is one without text.
    sTraceEvent Event;
    Event.UnpackZuNetMessage(MessageOf(Bytes), 0);
    // The message gets its length from the event before packing, as PackZuNetMessage fills a
    // message that already exists.
    cZuNetMessage Message(Event.PackZuNetMessageLength());
    Event.PackZuNetMessage(Message, 0);
    return DataOf(Message);
}

tWritten LibraryFile(const QByteArray &Bytes)
{
    sLibraryFile File;
    return File.Read(Bytes) == sLibraryFile::eRead ? File.Bytes() : tWritten();
}

/// The first byte of an input chooses one.
constexpr tWritten (*READERS[])(const QByteArray &Bytes) = {
    Scene,
    Fields<cSceneHeader>,
    Fields<cSceneHeader, cSceneHeader::eLimitedMessage>,
    Fields<cUnitSceneSafesOrRecallFilter>,
    Fields<cSoftControlSetting>,
    Fields<cIPCtlrContinuousControllerSetting>,
    Fields<cUserProfile>,
    Fields<sNetworkSettings>,
    Fields<sCustomIPMessageForPresets, UBYTE(1)>,
    Fields<sCustomIPMessageForPresets, UBYTE(2)>,
    Zones,
    Event,
    LibraryFile,
};

} // namespace

// Byte 0 is the index into READERS and the rest is its input: 0 selects Scene and 12 LibraryFile,
// while 13 and above are ignored.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *Data, std::size_t Size)
{
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &) {});
    // Leaves the reader at most 65534 bytes, a number that fits in 16 bits.
    if (Size == 0 || Size > 0xFFFF || Data[0] >= std::size(READERS))
        return 0;
    const auto Read = READERS[Data[0]];
    const tWritten Written = Read({reinterpret_cast<const char *>(Data + 1), int(Size - 1)});
    // The first output may differ from the input, since damaged data can be put right in reading.
    // From then on it must be stable: a second pass that refuses it gives nothing, which is
    // unequal as well and aborts.
    if (Written && Read(*Written) != Written)
        abort();
    return 0;
}
