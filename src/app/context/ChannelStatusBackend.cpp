/*
 * Tells pages whether a socket is fitted, what kind it is and which object of the unit serves it.
 * Sockets of the two ports are answered by the link set for that port; others have fixed answers.
 * The names of mic preamps and converters build on those answers, so a socket of the wrong kind
 * gets an empty name. New links and changes behind them all go through StatusChanged.
 */
#include "ChannelStatusBackend.h"

#include "model/protocol/DigitalSockets.h"
#include "model/protocol/MicPre.h"

using enum eAudioSourceType;

void cChannelStatusBackend::SetTether(const cChannelLink *Link)
{
    // Stored before the signals go out, so that a slot that asks back is answered by the new link.
    mTether = Link;
    StatusChanged();
}

void cChannelStatusBackend::SetIOPort(const cChannelLink *Link)
{
    mIOPort = Link;
    StatusChanged();
}

void cChannelStatusBackend::StatusChanged()
{
    emit audioSourcePresencesChanged();
    emit audioSourceInputTypesChanged();
    emit outputChannelPresencesChanged();
    mCombined.Schedule();
}

// Null means either that the source is not at a port or that its port has no link. Callers must
// tell the two apart.
const cChannelLink *cChannelStatusBackend::LinkOf(const sAudioSource &Source) const
{
    return Source.mSourceType == eTetherInput ? mTether : Source.mSourceType == eIOPortInput ? mIOPort : nullptr;
}

const cChannelLink *cChannelStatusBackend::LinkOf(ePatchType Type) const
{
    return Type == ePatchType::eTetherOutput ? mTether : Type == ePatchType::eIOPortOutput ? mIOPort : nullptr;
}

bool cChannelStatusBackend::AudioSourcePresent(const sAudioSource &Source) const
{
    if (const cChannelLink *Link = LinkOf(Source))
        return Link->IsInputConnected(Source.mSourceNumber);
    // Reached without a link: a tether input is then absent, a local input present.
    return Source.mSourceType != eTetherInput && Source.mSourceType != eIOPortInput;
}

int cChannelStatusBackend::AudioSourceInputType(const sAudioSource &Source) const
{
    if (const cChannelLink *Link = LinkOf(Source))
        return Link->InputType(Source.mSourceNumber);
    return Source.mSourceType == eLocalInput ? eAnalogueInput : eNoInput;
}

bool cChannelStatusBackend::OutputChannelPresent(ePatchType Type, int Channel) const
{
    if (const cChannelLink *Link = LinkOf(Type))
        return Link->IsOutputConnected(Channel);
    return Type != ePatchType::eTetherOutput && Type != ePatchType::eIOPortOutput;
}

bool cChannelStatusBackend::OutputChannelSupportsSRC(ePatchType Type, int Channel) const
{
    const cChannelLink *Link = LinkOf(Type);
    return Link && Link->IsDigitalOutput(Channel);
}

std::string cChannelStatusBackend::MicPreOf(const sAudioSource &Source) const
{
    // Without a link only local inputs count as analogue, so what gets past here is local, tether
    // or I/O port, and the last case below needs no check.
    if (const int Type = AudioSourceInputType(Source); Type != eAnalogueInput && Type != eOtherAnalogueInput)
        return {};
    const sBlock &Block = Source.mSourceType == eLocalInput    ? nMicPre::OF_UNIT
                          : Source.mSourceType == eTetherInput ? nMicPre::OF_TETHER
                                                               : nMicPre::OF_IO_PORT;
    return Block.Name(Source.mSourceNumber);
}

std::string cChannelStatusBackend::ConverterOf(const sAudioSource &Source) const
{
    if (AudioSourceInputType(Source) != eDigitalInput)
        return {};
    const sBlock &Block = Source.mSourceType == eTetherInput ? nDigitalInput::OF_TETHER : nDigitalInput::OF_IO_PORT;
    // Two neighbours share a converter: channels 4 and 5 both give block 2.
    return Block.Name(Source.mSourceNumber / 2);
}

std::string cChannelStatusBackend::ConverterOf(ePatchType Type, int Channel) const
{
    // Only outputs with a link get past here, so what is not tether is I/O port.
    if (!OutputChannelSupportsSRC(Type, Channel))
        return {};
    const sBlock &Block = Type == ePatchType::eTetherOutput ? nDigitalOutput::OF_TETHER : nDigitalOutput::OF_IO_PORT;
    return Block.Name(Channel / 2);
}
