#include "ConfigUpload.h"

#include "ConfigDocument.h"

#include "base/Trace.h"
#include "unit/board/DiskUtilities.h"
#include "zunet/objects/ActionTickDriver.h"

#include <QDir>

namespace CustomController {

namespace {

constexpr int MOST_SILENT_TICKS = 30000 / cActionTickDriver::TICK_MILLISECONDS;

} // namespace

cConfigUpload::cConfigUpload(const QString &ConfigPath, sObjectAddress Owner, UWORD LastPart)
    : mOwner(Owner), mLastPart(LastPart), mFile(ConfigPath)
{
}

cConfigUpload::~cConfigUpload()
{
    if (mOutcome.valid())
        mOutcome.wait();
}

eStatusCodes cConfigUpload::Take(const sEnvelope &Envelope)
{
    if (Envelope.mPart != mNextPart || Envelope.mLast != mLastPart || IsComplete()) {
        ERR_TRACE("Unexpected sequence number %d %d", Envelope.mPart, Envelope.mLast);
        return STATUS_SEQUENCE_ERROR;
    }
    if ((mLastPart - Envelope.mPart) * qint64(sEnvelope::FULL) > RoomForUpload(mFile.Path())) {
        ERR_TRACE("No room for the upload, Parts left: %d", mLastPart - Envelope.mPart + 1);
        return STATUS_FILE_ERROR;
    }
    if (Envelope.mPart == 0 && !(QDir().mkpath(QFileInfo(mFile.Path()).path()) && mFile.Create())) {
        ERR_TRACE("Unable to open temp file");
        return STATUS_FILE_ERROR;
    }
    if (mFile.write(Envelope.mContent) != Envelope.mContent.size()) {
        ERR_TRACE("Failed to write to temp file");
        return STATUS_FILE_ERROR;
    }
    mSilentTicks = 0;
    if (mNextPart++ == mLastPart)
        mOutcome = std::async(std::launch::async, &cConfigUpload::Store, this);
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

eStatusCodes cConfigUpload::Store()
{
    QFile Content(mFile.fileName());
    if (!Content.open(QIODevice::ReadOnly) || (Content.size() > 0 && !IsConfigDocument(Content))) {
        ERR_TRACE("Uploaded file is no custom controller configuration");
        return STATUS_INVALID_CONFIG;
    }
    if (!mFile.Replace()) {
        ERR_TRACE("Unable to move temp file");
        return STATUS_FILE_ERROR;
    }
    return STATUS_OK;
}

} // namespace CustomController
