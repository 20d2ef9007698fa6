#pragma once

#include "MIDIReader.h"

#include "zunet/objects/NetObject.h"

#include <map>

/// The way to one controller. Called on the syscall thread.
class cAbstractMIDISendReceiver {
public:
    /// Fills the buffer as far as bytes wait, and returns how many.
    virtual std::size_t GetData(std::span<UBYTE> Buffer) = 0;
    virtual void SendData(tMIDIBytes Bytes) = 0;

protected:
    ~cAbstractMIDISendReceiver() = default;
};

/// Translates between a stream of MIDI bytes and messages of net objects. What its transport receives goes to its
/// subscribers as whole messages, once a tick; what an object sends goes to the transport and to the other subscribers.
class cMIDIManager : public cNetObject {
public:
    static constexpr std::size_t BYTES_PER_TICK = 1024;

    /// Only one without a transport gets tocks, and only one with a transport ticks.
    cMIDIManager(const std::string &Name, cAbstractMIDISendReceiver *Transport, UWORD NumberOfParameters);
    ~cMIDIManager() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    /// There is no present value to tell.
    void UpdateNewObject(UWORD, UWORD, UWORD, UWORD) override { }

protected:
    /// A whole MIDI message, with its status byte, out of what an object has sent.
    virtual void ProcessMessage(tMIDIBytes /*Bytes*/, const cZuNetMessage & /*Sent*/) { }
    /// To all subscribers.
    void SendOffNodeMessage(tMIDIBytes Bytes);

private:
    /// Passes a message on to the other controllers.
    void Echo(tMIDIBytes Whole);
    void OffNodeMessage(const cZuNetMessage &Message);
    void TxMIDIData(tMIDIBytes Bytes);

    cAbstractMIDISendReceiver *const mTransport;
    cMIDIReader mStream;
    std::vector<UBYTE> mEcho;
    struct sChoice {
        UBYTE mNumber = 0;
        bool mIsInEcho = false;
    };
    /// By status byte and controller: the strip and the kind of value that the controller has chosen.
    std::map<std::pair<UBYTE, UBYTE>, sChoice> mChoices;
    std::vector<UBYTE> mToTransport;
};
