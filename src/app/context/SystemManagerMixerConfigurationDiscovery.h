#pragma once

#include "MainView.h"

#include "model/mixer/MixerConfigurationDiscovery.h"

#include <QList>
#include <QObject>

struct sConnectedUnit;

/// The mixer configuration of the connected unit, for pages. They ask for changes; these hold when the unit tells them.
///
/// GUI thread; made and deleted under the poll lock. The base is the syscall thread's.
class cSystemManagerMixerConfigurationDiscovery : public QObject, private cMixerConfigurationDiscovery {
    Q_OBJECT

public:
    cSystemManagerMixerConfigurationDiscovery(const sConnectedUnit &Unit, cMainView &MainView);
    ~cSystemManagerMixerConfigurationDiscovery() override { Unregister(); }

    const cMixerConfigurationBase &Get() const { return mShown; }
    QList<bool> GetInputsStereoConfig() const;
    QList<bool> GetZonesStereoConfig() const;
    QList<int> GetZonesXOverConfig() const;
    /// The ways of a stereo pair are those of its left zone.
    int GetZoneXOvers(int Zone) const { return mShown.GetXOverWays(mShown.IsZoneStereoRight(Zone) ? Zone - 1 : Zone); }
    /// The mix that carries the way; the number of mixes when there is no such way.
    int GetMixNumberForXOver(int Zone, int Way) const;
    /// Whether the mix carries a crossover way. Pointers that are not null get whose and which.
    bool isZoneXOverWay(int Mix, int *Zone = nullptr, int *Way = nullptr) const;
    /// Mixes that carry neither a zone nor a crossover way.
    int NumberOfSpareChannels() const;

    void SetInputsStereoConfig(const QList<bool> &StereoPairs);
    /// False when the unit has them already. While the unit rebuilds its zones, the pages take no input. AtOnce lets it
    /// drop its settings: others follow.
    bool SetZonesConfig(int NumberOfZones, const QList<bool> &StereoPairs, const QList<int> &XOverWays,
                        bool AtOnce = false);
    /// Makes the zones of another unit fit this one: from the last zone on they lose their crossovers.
    void SanitizeZonesConfig(int &NumberOfZones, QList<bool> &StereoPairs, QList<int> &XOverWays) const;

signals:
    void InputStereosChanged();
    void ZoneStereosChanged();
    void NumberOfZonesChanged();
    /// Whenever the unit tells its zones, also when it keeps the old ones.
    void ZonesTold();
    /// Comes whenever the unit tells the pairs of its inputs.
    void InputsTold();

private:
    void EntrypointMessage(cZuNetMessage &Message) override;
    void Show(const cMixerConfiguration &Told);
    void ShowZones(const cMixerConfiguration &Told);
    void ShowInputs(const cMixerConfiguration &Told);

    cMainView &mMainView;
    cMixerConfiguration mShown;
    /// While the unit rebuilds its zones.
    cBusyHolder mBusy{mMainView};
};
