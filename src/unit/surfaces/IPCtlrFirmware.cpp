/*
 * Decides whether a controller needs the packaged firmware and cuts the image into messages for
 * it. OpenFor compares versions and hands out an object with the image open. PackHeader then reads
 * the whole image for its sum, and PackNextBlock walks through it, both sharing the file's read
 * position.
 */
#include "IPCtlrFirmware.h"

#include "base/EventLogger.h"
#include "base/FileLocations.h"

namespace {

constexpr qint64 BLOCK_SIZE = 512;

/// By eIPControllerManagerType.
constexpr struct {
    QString (*mVersion)();
    QString (*mImage)();
} PATHS[] = {
    {cFileLocations::Remo6FirmwareVersionPath, cFileLocations::Remo6FirmwarePath},
    {cFileLocations::Remo8FirmwareVersionPath, cFileLocations::Remo8FirmwarePath},
    {cFileLocations::Remo1FirmwareVersionPath, cFileLocations::Remo1FirmwarePath},
    {cFileLocations::RemoG8FirmwareVersionPath, cFileLocations::RemoG8FirmwarePath},
};
static_assert(std::size(PATHS) == std::size(nWallControllers::MODELS));

} // namespace

std::unique_ptr<cIPCtlrFirmware> cIPCtlrFirmware::OpenFor(eIPControllerManagerType Model, const std::string &Version)
{
    if (Version.starts_with("V9.99"))
        return nullptr;
    QFile VersionFile(PATHS[Model].mVersion());
    if (!VersionFile.open(QFile::ReadOnly | QFile::Text)) {
        DIAGNOSTIC_TRACE("Could not open Firmware Version file %s. Update will not complete.",
                         qPrintable(VersionFile.fileName()));
        return nullptr;
    }
    // Going through constData() ends the text at the first zero byte, and simplified() takes away
    // line ends and double spaces.
    const QByteArray Packaged = QByteArray(VersionFile.readAll().constData()).simplified();
    // The versions are compared for equality, not for order: a packaged version that is older than
    // the controller's is installed, too.
    if (Packaged.left(VERSION_LENGTH).trimmed() == QByteArray::fromStdString(Version).trimmed())
        return nullptr;

    auto Firmware = std::make_unique<cIPCtlrFirmware>();
    Firmware->mImage.setFileName(PATHS[Model].mImage());
    if (!Firmware->mImage.open(QFile::ReadOnly)) {
        DIAGNOSTIC_TRACE("Could not open Firmware Binary file. The controller keeps version %s.", Version.c_str());
        return nullptr;
    }
    if (cEventLogger *Log = cEventLogger::Instance())
        Log->EventLoggerReportEvent(QByteArray("Updating IP Controller Firmware to - " + Packaged).constData());
    return Firmware;
}

void cIPCtlrFirmware::PackHeader(cZuNetMessage &Message)
{
    ULONG Sum = 0;
    for (QByteArray Block; !(Block = mImage.read(BLOCK_SIZE)).isEmpty();) {
        // Bytes count as 0 to 255. A signed char would add 0xFF as -1 and change the sum.
        for (const char Byte : std::as_const(Block))
            Sum += UBYTE(Byte);
    }
    // Back to the start, or the first block would find the file at its end.
    mImage.seek(0);
    Message.SetValues(Sum, ULONG(mImage.size()));
}

// The last block is as short as what remains: 1300 bytes go out as 512, 512 and 276.
bool cIPCtlrFirmware::PackNextBlock(cZuNetMessage &Message)
{
    const QByteArray Block = mImage.read(BLOCK_SIZE);
    if (Block.isEmpty())
        ERR_TRACE("Could not read %s", qPrintable(mImage.fileName()));
    Message.SetValues(std::span(Block.constData(), std::size_t(Block.size())));
    return !Block.isEmpty();
}
