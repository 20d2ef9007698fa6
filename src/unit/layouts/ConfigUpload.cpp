#include "ConfigUpload.h"

#include "ConfigDocument.h"

#include "base/Trace.h"
#include "unit/board/DiskUtilities.h"
#include "zunet/objects/ActionTickDriver.h"

#include <QDir>

#include <unistd.h>

namespace CustomController {

namespace {

constexpr int MOST_SILENT_TICKS = 30000 / cActionTickDriver::TICK_MILLISECONDS;

} // namespace

cConfigUpload::cConfigUpload(const QString &ConfigPath, sObjectAddress Owner, UWORD LastPart)
    : mOwner(Owner), mConfigPath(ConfigPath), mLastPart(LastPart), mFile(ConfigPath + "_tmp")
{
}

cConfigUpload::~cConfigUpload()
{
    if (mOutcome.valid())
        mOutcome.wait();
    // The file's own remove() gives up when what is still to be written does not fit on the disk.
    QFile::remove(mFile.fileName());
}

bool cConfigUpload::CreateTempFile()
{
    if (mFile.exists() && !mFile.remove()) {
        ERR_TRACE("Unable to delete temp file");
        return false;
    }
    QDir().mkpath(QFileInfo(mFile).path());
    if (mLastPart * qint64(sEnvelope::FULL) > RoomForUpload(mFile.fileName())) {
        ERR_TRACE("No room for the upload, Parts: %d", mLastPart + 1);
        return false;
    }
    if (!mFile.open(QFile::ReadWrite)) {
        ERR_TRACE("Unable to open temp file");
        return false;
    }
    return true;
}

eStatusCodes cConfigUpload::Take(const sEnvelope &Envelope)
{
    if (Envelope.mPart != mNextPart || Envelope.mLast != mLastPart || IsComplete()) {
        ERR_TRACE("Unexpected sequence number %d %d", Envelope.mPart, Envelope.mLast);
        return STATUS_SEQUENCE_ERROR;
    }
    if (Envelope.mPart == 0 && !CreateTempFile())
        return STATUS_FILE_ERROR;
    if (mFile.write(Envelope.mContent) != Envelope.mContent.size() || !mFile.flush()) {
        ERR_TRACE("Failed to write to temp file");
        return STATUS_FILE_ERROR;
    }
    mSilentTicks = 0;
    if (mNextPart++ == mLastPart)
        mOutcome = std::async(std::launch::async, &cConfigUpload::CommitTempFile, this);
    return STATUS_OK;
}

bool cConfigUpload::IsAbandoned()
{
    return !IsComplete() && ++mSilentTicks >= MOST_SILENT_TICKS;
}

std::optional<eStatusCodes> cConfigUpload::TakeOutcome()
{
    if (!IsComplete() || mOutcome.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return {};
    return mOutcome.get();
}

eStatusCodes cConfigUpload::CommitTempFile()
{
    if (mFile.size() > 0 && !IsConfigDocument(mFile)) {
        ERR_TRACE("Uploaded file is no custom controller configuration");
        return STATUS_INVALID_CONFIG;
    }
    if (fsync(mFile.handle()) != 0) {
        ERR_TRACE("Failed to write to temp file");
        return STATUS_FILE_ERROR;
    }
    // Unlike QFile's, this one replaces its target in one step.
    if (std::rename(QFile::encodeName(mFile.fileName()), QFile::encodeName(mConfigPath)) != 0) {
        ERR_TRACE("Unable to move temp file");
        return STATUS_FILE_ERROR;
    }
    return STATUS_OK;
}

} // namespace CustomController
