#pragma once

#include "app/hub/Coalescer.h"
#include "model/mixer/ChannelMapperBase.h"
#include "ui/QObjectCppOwned.h"

/// What lies behind the Tether port, or behind the I/O port. Channels count from 0.
class cChannelLink {
public:
    virtual bool IsInputConnected(int Channel) const = 0;
    /// A cChannelStatusBackend::eInputType, or another socket type that the unit tells.
    virtual int InputType(int Channel) const = 0;
    virtual bool IsOutputConnected(int Channel) const = 0;
    /// The output is connected and has a sample rate converter, which it shares with the other output of its pair.
    virtual bool IsDigitalOutput(int Channel) const = 0;

protected:
    ~cChannelLink() = default;
};

/// Which sources and outputs are fitted just now, and of what kind they are. All are, but those of the two ports: they
/// depend on expanders and cards.
class cChannelStatusBackend : public cQObjectCppOwned {
    Q_OBJECT

public:
    enum eInputType { eNoInput, eDigitalInput, eAnalogueInput, eOtherAnalogueInput };
    using ePatchType = cChannelMapperBase::ePatchType;

    /// Without a link nothing is fitted at that port. A link takes itself away before it goes.
    void SetTether(const cChannelLink *Link);
    void SetIOPort(const cChannelLink *Link);
    /// A link may answer differently now.
    void StatusChanged();

    bool AudioSourcePresent(const sAudioSource &Source) const;
    int AudioSourceInputType(const sAudioSource &Source) const;
    bool OutputChannelPresent(ePatchType Type, int Channel) const;
    bool OutputChannelSupportsSRC(ePatchType Type, int Channel) const;
    bool OutputChannelSRCSharedPair(ePatchType Type, int Channel) const
    {
        return OutputChannelSupportsSRC(Type, Channel);
    }
    /// No card shares a converter between two ports.
    bool OutputChannelSRCSharedPort(ePatchType, int /*Channel*/) const { return false; }

    /// The names of the unit's objects behind a socket; empty when it has no such thing.
    std::string MicPreOf(const sAudioSource &Source) const;
    std::string ConverterOf(const sAudioSource &Source) const;
    std::string ConverterOf(ePatchType Type, int Channel) const;

signals:
    void audioSourcePresencesChanged();
    void audioSourceInputTypesChanged();
    void outputChannelPresencesChanged();
    /// Comes once for a burst of changes.
    void combinedStatusChanged();

private:
    const cChannelLink *LinkOf(const sAudioSource &Source) const;
    const cChannelLink *LinkOf(ePatchType Type) const;

    const cChannelLink *mTether = nullptr;
    const cChannelLink *mIOPort = nullptr;
    cCoalescer mCombined{500, [this] { emit combinedStatusChanged(); }};
};
