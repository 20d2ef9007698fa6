#pragma once

#include "app/hub/Coalescer.h"
#include "model/mixer/ChannelMapperDiscovery.h"
#include "ui/QObjectCppOwned.h"

class cSystemManagerMixerConfigurationDiscovery;
struct sConnectedUnit;

struct sPatchPoint {
    cChannelMapperBase::ePatchType mType;
    int mIndex;
};

/// Sockets of one kind, as pages offer them.
template <class eType>
struct sPatchFamily {
    eType mType;
    QString mTitle;
};

/// The unit's patch bay, for pages. GUI thread; made and deleted under the poll lock.
class cChannelMapperManager : public cQObjectCppOwned, public cChannelMapperDiscovery {
    Q_OBJECT

public:
    cChannelMapperManager(const sConnectedUnit &Unit, const cSystemManagerMixerConfigurationDiscovery &Configuration);
    ~cChannelMapperManager() override { Unregister(); }

    /// Patches the source, and the one beside it when the point is the left input of a stereo pair. What the unit does
    /// not have leaves a trace and changes nothing.
    void SetSourceForPatch(ePatchType Type, UWORD Index, const sAudioSource &Source);
    void SetSourceForPatch(sPatchPoint Point, const sAudioSource &Source)
    {
        SetSourceForPatch(Point.mType, UWORD(Point.mIndex), Source);
    }
    sAudioSource SourceOf(sPatchPoint Point) const { return GetSourceForPatch(Point.mType, UWORD(Point.mIndex)); }

    /// What this unit can be patched to and from, in the order of the tabs.
    std::vector<sPatchFamily<ePatchType>> OutputFamilies() const;
    std::vector<sPatchFamily<eAudioSourceType>> InputFamilies() const;
    /// How many of a kind pages show; the tables may be longer.
    int ShownPoints(ePatchType Type) const;
    int ShownSources(eAudioSourceType Type) const;

    /// All points of these kinds that the source feeds, kind by kind. Without kinds: all sockets.
    std::vector<sPatchPoint> PointsFedBy(const sAudioSource &Source,
                                         std::initializer_list<ePatchType> Kinds = {eLocalOutput, eTetherOutput,
                                                                                    eIOPortOutput}) const;
    /// Zones and ways that are no more keep what is patched to them, but feed it nothing.
    bool IsThere(const sAudioSource &Source) const;
    /// Whether outputs are patched to ways of the zone's crossover, also to those of one that has gone. The left half
    /// of a pair speaks for both.
    bool DoWaysFeedOutputs(int Zone) const;
    /// The labels of the first few points that the source feeds, and how many more there are.
    QString assignmentsForSource(const sAudioSource &Source, int Maximum, const QString &Separator) const;
    /// The label of the point's source; empty without one.
    QString assignmentForPatch(ePatchType Type, int Index) const;

signals:
    /// Comes for a change by a page, and for one by the unit, then from the syscall thread.
    void PatchSourceChanged(int PatchType, int Index, int SourceType, int SourceNumber, int PriorSourceType,
                            int PriorSourceNumber);
    /// Comes once for a burst of PatchSourceChanged.
    void combinedChanged();

protected:
    void SourceChanged(ePatchType Type, UWORD Index, const sAudioSource &Source, const sAudioSource &Prior) override;

private:
    const sConnectedUnit &mUnit;
    const cSystemManagerMixerConfigurationDiscovery &mConfiguration;
    cCoalescer mCombined{500, [this] { emit combinedChanged(); }};
};
