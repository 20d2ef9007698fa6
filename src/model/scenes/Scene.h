#pragma once

#include "SceneData.h"
#include "SceneHeader.h"
#include "UnitSceneSafesOrRecallFilter.h"

/// A snapshot of the state of a unit's objects.
class cScene {
public:
    virtual ~cScene() = default;

    virtual void Reset();
    bool FindObjectInScene(const std::string &Name, ULONG &Offset) const
    {
        return mData.FindObjectInScene(Name, Offset);
    }

    /// The part of a scene file between header and data. A scene without filters has none, and traces that.
    virtual bool StoreRecallFilters(QIODevice &Device) const;
    virtual bool RestoreRecallFilters(QIODevice &Device);

    cSceneHeader mHeader;
    cSceneData mData;
};

/// A scene as units keep it: with the filters that say what its recall changes.
class cUnitScene : public cScene {
public:
    void Reset() override;
    /// As a new one is.
    bool IsEmpty() const;
    /// Makes the header tell what the scene holds; true when that changed the header.
    bool Rescan(const cMixerConfigurationBase &Configuration);

    bool StoreRecallFilters(QIODevice &Device) const override { return Device << mRecallFilters; }
    bool RestoreRecallFilters(QIODevice &Device) override { return Device >> mRecallFilters; }

    cUnitSceneSafesOrRecallFilter mRecallFilters;
};

/// A scene file. Both trace what goes wrong and return false then. A scene that can't be read whole has no data; its
/// header and filters may be those that it had before.
bool operator<<(QIODevice &Device, const cScene &Scene);
bool operator>>(QIODevice &Device, cScene &Scene);
