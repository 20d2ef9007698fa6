/*
 * Passes on the name and colour of one channel, and tells when its use changes and when its blocks
 * are linked. MakeLinks has no effect until the channel has been told its use; from then on Relink
 * announces new blocks, and the first time it also leads to Complete.
 */
#include "KnownChannel.h"

#include "ChannelColours.h"
#include "ConnectedUnit.h"

#include "model/protocol/Compressor.h"
#include "model/protocol/Names.h"

// Numbers count from 0 but are shown from 1: 2 gives "3", or "3/4" as a pair.
QString NumberText(int Number, bool Pair)
{
    return Pair ? QString("%1/%2").arg(Number + 1).arg(Number + 2) : QString::number(Number + 1);
}

// Zones do not exist until the unit tells of them; other kinds do from the start.
cKnownChannel::cKnownChannel(eKind Kind, int Number, cParamHubStringDriver &Name, cParamHubUBYTEDriver &Colour,
                             const cKnownChannel *Even)
    : mKind(Kind), mNumber(Number), mName(&Name), mColour(&Colour), mEven(Even), mUse{.mExists = Kind != ZONE}
{
    connect(mName, &cParamHubDriver::valueChanged, this, &cKnownChannel::NameChanged);
    connect(mColour, &cParamHubDriver::valueChanged, this, &cKnownChannel::ColourChanged);
    if (Even) {
        // A right half goes by its left neighbour's name. Whether it is one is asked when the
        // signal comes, as pairs change.
        connect(Even->mName, &cParamHubDriver::valueChanged, this, [this] {
            if (IsRight())
                emit NameChanged();
        });
    }
}

QString cKnownChannel::NumberedName() const
{
    if (!mName)
        return {};
    return IsRight() ? mEven->NumberedName() : NumberText(mNumber, IsLeft()) + ": " + Name();
}

QColor cKnownChannel::Colour() const
{
    return ColourForIndex(ColourIndex());
}

void cKnownChannel::SetName(const QString &Name)
{
    // The fault is sought in the text as it would be kept. A name with a fault is dropped without
    // notice.
    const QString Kept = cTexts::CHANNEL_NAME.kept(Name);
    if (mName && cTexts::CHANNEL_NAME.fault(Kept).isEmpty())
        mName->setValue(Kept);
}

void cKnownChannel::SetColourIndex(int Index)
{
    if (mColour)
        mColour->setValue(Index);
}

// Expects the new use in mUse already, and compares it with the one before. A change of pairing
// also changes the numbered name, hence NameChanged.
void cKnownChannel::Announce(const sUse &Before)
{
    if (mUse == Before)
        return;
    if (Before.mRight && !IsRight())
        emit LeftItsPair();
    emit UseChanged();
    if (Before.mLeft != IsLeft() || Before.mRight != IsRight())
        emit NameChanged();
}

void cKnownChannel::MakeLinks(const sConnectedUnit &Unit)
{
    // The flag is set only once the channel was told, so an earlier call does not use up the one
    // chance.
    if (mTold && !std::exchange(mLinksMade, true))
        Relink(Unit);
}

void cKnownChannel::Relink(const sConnectedUnit &Unit)
{
    if (!mLinksMade)
        return;
    emit BlocksChanged();
    if (mCompleted)
        return;
    if (!HasBlocks()) {
        Complete();
        return;
    }
    const sBlock &Compressor = mKind == INPUT ? nCompressor::OF_INPUT : nCompressor::OF_ZONE;
    const std::string Object = Compressor.Intermediate(mNumber);
    // The old mirror must go first, or it would still exist while its successor of the same name
    // is made.
    mLastLink.reset();
    mLastLink =
        std::make_unique<cUnitMirror>("SM Last Link " + Object, Unit.ConnectedUnitPath(Object), Compressor.mParameters);
    // The value does not matter, only that it has come from the unit.
    mLastLink->Follow(
        nCompressor::ENABLE, [this](bool) { Complete(); }, cUnitMirror::eFromUnit);
}

void cKnownChannel::Complete()
{
    mLastLink.reset();
    mCompleted = true;
    emit Completed();
}
