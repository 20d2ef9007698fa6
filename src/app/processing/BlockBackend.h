#pragma once

#include "app/context/PageContext.h"
#include "app/hub/HubBackend.h"
#include "model/protocol/Metering.h"

/// The hub of one block of an input, a zone or a crossover way. It is linked with the block's intermediate whenever the
/// unit has one, however pairs, zones and ways come and go; meanwhile its drivers just hold values.
class cBlockHub : public cParamHub {
    Q_OBJECT

public:
    enum eWhere { eEverywhere, eOnlyInPairs, eOnlyWithWays };

    /// The number of ways in the place does not count.
    cBlockHub(cPageContext &Context, const sBlock &Block, sPlace Place, eWhere Where = eEverywhere);

    /// Whether the unit has the block now. That of a pair is the left channel's.
    bool IsThere() const;
    /// The block goes back to its defaults, in both halves of a pair.
    void Reset();

    /// Of a kind of meters the one of this place, and that of the right half; null while there is none. A way's meters
    /// move with its mix.
    cParamHubMeterDriver *Meter(const nMetering::tMeters &Meters) const;
    cParamHubMeterDriver *RightMeter(const nMetering::tMeters &Meters) const;
    /// The parameter of such a meter, without linking it.
    std::optional<sMeterParameter> FindMeter(const nMetering::tMeters &Meters, bool OfRightHalf = false) const;

    cKnownChannel &mChannel;

signals:
    /// The block has come, has gone or is another one: IsThere and the meters may differ.
    void Relinked();

private:
    void Relink();

    cPageContext &mContext;
    const sBlock mBlock;
    const sPlace mPlace;
    const eWhere mWhere;
};

/// A row for a meter of a cBlockBackend, and for that of the pair's right half.
#define BLOCK_METERS(Name, RightName, Meters)                           \
    Q_PROPERTY(QObject *Name READ Name NOTIFY linksRecreated)           \
    Q_PROPERTY(QObject *RightName READ RightName NOTIFY linksRecreated) \
public:                                                                 \
    cParamHubMeterDriver *Name() const                                  \
    {                                                                   \
        return mHub.Meter(Meters);                                      \
    }                                                                   \
    cParamHubMeterDriver *RightName() const                             \
    {                                                                   \
        return mHub.RightMeter(Meters);                                 \
    }                                                                   \
                                                                        \
private:

/// The backend of a block: a table of HUB_PARAMETER rows on mHub, and the rules of its page. cDelayBackend is the
/// smallest. A block of several objects has a cBlockHub more for each; a backend that needs another base, as the
/// equaliser does, has only the hub.
class cBlockBackend : public cQObjectCppOwned {
    Q_OBJECT

signals:
    void linksRecreated();

protected:
    cBlockBackend(cPageContext &Context, const sBlock &Block, sPlace Place)
        : mContext(Context), mPlace(Place), mHub(Context, Block, Place)
    {
        connect(&mHub, &cBlockHub::Relinked, this, &cBlockBackend::linksRecreated);
    }

    cPageContext &mContext;
    const sPlace mPlace;
    cBlockHub mHub;
};
