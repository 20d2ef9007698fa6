/*
 * Gives the unit the zones and pairs of a backup and ends when the mirrored configuration shows
 * them. Start sends them; the connections made in the constructor then wait for the unit's
 * answers. The silence watch is both the time limit and the sign that a wait is under way. What a
 * successful restore has left is kept, so that ChangesByOthers can compare it later.
 */
#include "ZonesPhase.h"

#include "app/context/SystemManagerMixerConfigurationDiscovery.h"

using tConfiguration = cSystemManagerMixerConfigurationDiscovery;

cZonesPhase::cZonesPhase(tConfiguration &Configuration)
    : cBackupPhase(0, tr("zones and stereo pairs")), mConfiguration(Configuration)
{
    // The unit also tells its configuration when no restore waits for it; the inactive watch keeps
    // such news from ending the phase.
    const auto EndWhenComplete = [this] {
        if (mSilence.isActive() && !mAwaitsZones && HasInputs())
            End({});
    };
    connect(&Configuration, &tConfiguration::InputsTold, this, EndWhenComplete);
    // The flag is cleared first, as EndWhenComplete does nothing while it is set. After a refusal
    // End has stopped the watch, so the call that follows has no effect.
    connect(&Configuration, &tConfiguration::ZonesTold, this, [=, this] {
        // A unit that refuses zones tells those that it keeps.
        if (std::exchange(mAwaitsZones, false) && !HasZones())
            End(QObject::tr(BACKUP_NOT_RESTORED) + tr("\nThe unit keeps its zones, and refuses those of the backup."));
        EndWhenComplete();
    });
    connect(&mSilence, &QTimer::timeout, this, [this] {
        End(QObject::tr(BACKUP_NOT_RESTORED) +
            tr("\nThe unit has not answered when it was given its zones and stereo pairs."));
    });
}

void cZonesPhase::Start(const sBackupJob &Job)
{
    mRestored.reset();
    if (!Job.mRestore || !Job.mConfiguration.mMixer) {
        emit Ended();
        return;
    }
    mWanted = *Job.mConfiguration.mMixer;
    // These are references into mWanted, so whatever sanitizing adjusts is also what HasZones
    // later expects.
    auto &[InputPairs, ZonePairs, NumberOfZones, XOverWays] = mWanted;
    mConfiguration.SetInputsStereoConfig(InputPairs);
    mConfiguration.SanitizeZonesConfig(NumberOfZones, ZonePairs, XOverWays);
    mAwaitsZones = mConfiguration.SetZonesConfig(NumberOfZones, ZonePairs, XOverWays, true);
    // When no answer about zones is due and the inputs already fit, there may be nothing to wait
    // for.
    if (mAwaitsZones || !HasInputs())
        mSilence.start();
    else
        End({});
}

QString cZonesPhase::ChangesByOthers() const
{
    if (!mRestored || mConfiguration.Get() == *mRestored)
        return {};
    return QObject::tr(BACKUP_NOT_RESTORED) +
           tr("\nSomebody else has changed the zones or stereo pairs meanwhile. Restore the backup again.");
}

// Entries beyond the number of zones don't count: with 8 zones, 4 pairs and 8 crossover values are
// compared.
bool cZonesPhase::HasZones() const
{
    const int Zones = mWanted.mNumberOfZones;
    return mConfiguration.Get().GetNumberOfZones() == Zones &&
           mConfiguration.GetZonesStereoConfig().mid(0, Zones / 2) == mWanted.mZonePairs.mid(0, Zones / 2) &&
           mConfiguration.GetZonesXOverConfig().mid(0, Zones) == mWanted.mXOverWays.mid(0, Zones);
}

// Goes by the pairs of the unit. One that the backup lacks reads as false, so it must not be
// stereo.
bool cZonesPhase::HasInputs() const
{
    const QList<bool> Pairs = mConfiguration.GetInputsStereoConfig();
    for (int Pair = 0; Pair < Pairs.size(); ++Pair) {
        if (Pairs[Pair] != mWanted.mInputPairs.value(Pair))
            return false;
    }
    return true;
}

void cZonesPhase::End(const QString &Error)
{
    mAwaitsZones = false;
    if (Error.isEmpty())
        mRestored.emplace(mConfiguration.Get());
    mSilence.stop();
    emit Ended(Error);
}
