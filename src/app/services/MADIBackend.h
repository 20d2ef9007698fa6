/*
 * Shows the state and settings of the MADI card and its two links as properties. One hub, set up
 * by the base class with the card's parameters, serves them all: the card's own properties use it
 * directly, and the links hold a reference to it and pick their element of the parameter arrays by
 * link number.
 */
#pragma once

#include "app/hub/HubBackend.h"
#include "model/protocol/OptionCards.h"

/// What one link of the MADI card receives, and which faults it lets pass.
class cMADILinkBackend : public cQObjectCppOwned {
    Q_OBJECT

    cParamHub &mHub;
    // The index into the parameter arrays below, counted from 0. It can't change, so a link object
    // stays with its link.
    const int mLink;

    Q_PROPERTY(int linkNumber MEMBER mLink CONSTANT)
    HUB_PARAMETER(mHub, channelCount, nMADI::CHANNEL_COUNT[mLink])
    HUB_PARAMETER(mHub, signalStatus, nMADI::HAS_SIGNAL[mLink])
    HUB_PARAMETER(mHub, clockStatus, nMADI::HAS_CLOCK[mLink])
    HUB_PARAMETER(mHub, streamLockStatus, nMADI::STREAM_LOCK[mLink])
    HUB_PARAMETER(mHub, streamOKStatus, nMADI::STREAM_OK[mLink])
    HUB_PARAMETER(mHub, symbolErrorStatus, nMADI::SYMBOL_ERROR[mLink])
    HUB_PARAMETER(mHub, parityErrorStatus, nMADI::PARITY_ERROR[mLink])
    HUB_PARAMETER(mHub, parityInvertedStatus, nMADI::PARITY_INVERTED[mLink])
    HUB_PARAMETER(mHub, parityStuckHighStatus, nMADI::PARITY_STUCK_HIGH[mLink])
    HUB_PARAMETER(mHub, parityStuckLowStatus, nMADI::PARITY_STUCK_LOW[mLink])
    HUB_PARAMETER(mHub, validInvertedStatus, nMADI::VALID_INVERTED[mLink])
    HUB_PARAMETER(mHub, activeInvertedStatus, nMADI::ACTIVE_INVERTED[mLink])
    HUB_PARAMETER(mHub, ignoreSymbolErrors, nMADI::IGNORE_SYMBOL_ERRORS[mLink])
    HUB_PARAMETER(mHub, ignoreParity, nMADI::IGNORE_PARITY[mLink])
    HUB_PARAMETER(mHub, ignoreValid, nMADI::IGNORE_VALID[mLink])
    HUB_PARAMETER(mHub, ignoreActive, nMADI::IGNORE_ACTIVE[mLink])

public:
    // The hub is only referred to and has to outlive the link.
    cMADILinkBackend(cParamHub &Hub, int Link) : mHub(Hub), mLink(Link) { }
};

/// The MADI card.
class cMADIBackend : public cHubBackend {
    Q_OBJECT
    Q_PROPERTY(QList<QObject *> madiLinkBackends READ madiLinkBackends CONSTANT)
    HUB_PARAMETER(mHub, rxMode, nMADI::RX_MODE)
    HUB_PARAMETER(mHub, syncSourceLinkNumber, nMADI::SYNC_SOURCE)
    HUB_PARAMETER(mHub, wordClockOut, nMADI::WORD_CLOCK_OUT)
    HUB_PARAMETER(mHub, redundant, nMADI::REDUNDANT)

public:
    explicit cMADIBackend(const std::string &Path)
        : cHubBackend("MADI Backend Hub", Path, nMADI::OBJECT.mParameters) { }

    // The pointers lead to members of this object: whoever gets the list must not delete them or
    // use them after the card's backend is gone.
    QList<QObject *> madiLinkBackends() { return {&mFirstLink, &mSecondLink}; }

private:
    // The hub belongs to the base class, so it exists before the links are made and until after
    // they are destroyed.
    cMADILinkBackend mFirstLink{mHub, 0};
    cMADILinkBackend mSecondLink{mHub, 1};
};
