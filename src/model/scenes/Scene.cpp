/*
 * Writes and reads a scene as a version byte, the header, the recall filters and the data. The
 * stream operators leave the filters to virtual methods, so the class of the scene decides what
 * stands between header and data. Rescan derives the header's flags from the data and filters.
 */
#include "Scene.h"

#include "base/Trace.h"
#include "model/protocol/CustomIPSend.h"
#include "model/protocol/EmbeddedRecall.h"
#include "model/protocol/Playback.h"
#include "model/protocol/SceneMIDI.h"

#include <QIODevice>

namespace {

constexpr char VERSION = 1;

bool ReadParts(QIODevice &Device, cScene &Scene)
{
    char Version = 0;
    Device.getChar(&Version);
    if (Version != VERSION) {
        ERR_TRACE("Invalid Scene Version: %d", UBYTE(Version));
        return false;
    }
    // The order must be that of operator<<. The first part that fails ends the reading, and later
    // parts are not touched.
    return Device >> Scene.mHeader && Scene.RestoreRecallFilters(Device) && Device >> Scene.mData;
}

} // namespace

void cScene::Reset()
{
    mHeader.Reset();
    mData.Reset();
}

bool cScene::StoreRecallFilters(QIODevice &) const
{
    // True lets the saving go on, with no bytes for the filters.
    ERR_TRACE("Base class should never be called");
    return true;
}

bool cScene::RestoreRecallFilters(QIODevice &)
{
    ERR_TRACE("Base class should never be called");
    return true;
}

void cUnitScene::Reset()
{
    cScene::Reset();
    mRecallFilters.Reset();
}

bool cUnitScene::IsEmpty() const
{
    return mHeader == cSceneHeader() && mData.GetLength() == 0 && mRecallFilters.IsAsNew();
}

bool cUnitScene::Rescan(const cMixerConfigurationBase &Configuration)
{
    const auto Holds = [this](const char *Name) {
        ULONG Offset = 0;
        return FindObjectInScene(Name, Offset);
    };
    // The flags are overwritten in place, so telling whether anything changed needs a copy.
    const cSceneHeader Old = mHeader;
    mHeader.mHasData = mData.GetLength() > 0;
    mHeader.mAreAnyFiltersSet = mRecallFilters.AreAnyFiltersSet(Configuration);
    mHeader.mAreAllFiltersSet = mRecallFilters.AreAllFiltersSet(Configuration);
    mHeader.mHasEmbeddedRecall = Holds(nEmbeddedRecall::OBJECT.mName);
    mHeader.mHasTrackPlayback = Holds(nPlayback::OBJECT.mName);
    mHeader.mHasExternalControl = Holds(nSceneMIDI::OBJECT.mName) || Holds(nCustomIPSend::OBJECT.mName);
    return !(mHeader == Old);
}

bool operator<<(QIODevice &Device, const cScene &Scene)
{
    return Device.putChar(VERSION) && Device << Scene.mHeader && Scene.StoreRecallFilters(Device) &&
           Device << Scene.mData;
}

bool operator>>(QIODevice &Device, cScene &Scene)
{
    if (ReadParts(Device, Scene))
        return true;
    // Reading may have stopped before the data, or left them alone because of their version.
    // Without this, old objects would stay behind a header that is already new.
    Scene.mData.Reset();
    return false;
}
