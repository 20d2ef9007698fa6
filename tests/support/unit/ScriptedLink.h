#pragma once

#include "base/Types.h"

#include <array>
#include <deque>
#include <functional>
#include <list>
#include <map>
#include <optional>
#include <vector>

/// An expander as it behaves on the cable.
struct sScriptedExpander {
    using tBytes = std::vector<UBYTE>;

    /// The payloads that it has got with that command, oldest first.
    std::vector<tBytes> Got(UBYTE Command) const;
    struct sPreamp {
        /// Of a deluxe preamp the gain in dB.
        int mGainCode = 0;
        bool mPad = false;
        bool mPhantomPower = false;
    };
    /// As it works just now. Inputs count within the device; the cards of Drift devices don't.
    sPreamp Preamp(int Input, int FirstCard = 0) const;
    bool HasPhantomPower(int Input) const { return Preamp(Input).mPhantomPower; }
    /// It forgets its slot and all that it was told.
    void Restart();

    UBYTE mModel;
    std::array<UBYTE, 2> mVersion;
    std::array<UBYTE, 4> mCards = {};
    UBYTE mPort = 0;
    /// Links A and B up, locked, first supply good.
    UBYTE mStatusBits = 0x33;
    bool mThruMode = true;
    UBYTE mCardsThatAsk = 0;
    /// Of a hub.
    UBYTE mPortsWithoutLink = 0;
    /// It has power and its cable.
    bool mIsPlugged = true;
    /// It answers.
    bool mIsReachable = true;
    /// The hub or the device of a chain through which it is reached; none when it is the unit itself.
    const sScriptedExpander *mWay = nullptr;
    /// For a command: how many of the next replies are lost.
    std::map<UBYTE, int> mLostReplies = {};
    /// For a command: how many of the next messages never reach it.
    std::map<UBYTE, int> mLostMessages = {};
    /// Or it restarts at once when its new image is whole.
    bool mConfirmsEnd = true;
    /// What it says once it has restarted with a new image.
    std::array<UBYTE, 2> mVersionOfImage = {};

    /// The lowest byte of its address.
    UBYTE mSerial = 0;
    std::optional<UBYTE> mSlot = {};
    std::map<ULONG, UBYTE> mFlash = {};
    std::vector<std::pair<UBYTE, tBytes>> mReceived = {};
    /// Called when it restarts: devices behind it lose their link.
    std::function<void()> mRestarts = {};
    /// What each card was last told of its preamps, with the command before it.
    std::map<int, tBytes> mPreamps = {};
};

/// A link's FPGA with its registers, its PHY and its buffers, and the expanders at the end of its cable.
class cScriptedLink {
public:
    using tBytes = std::vector<UBYTE>;

    // Upper bytes of the PHY's link register.
    static constexpr UBYTE NO_CABLE = 0x00, MBIT_10 = 0x08, MBIT_100 = 0x48, MBIT_1000 = 0x88;

    /// With the firmware that goes with the unit.
    static sScriptedExpander StrandAlpha(std::array<UBYTE, 4> Cards) { return {1, {'4', '0'}, Cards}; }
    static sScriptedExpander StrandBeta(UBYTE Port = 0) { return {4, {'4', '5'}, {9, 9}, Port}; }
    static sScriptedExpander StrandHub() { return {9, {'2', '3'}}; }
    static sScriptedExpander GableAlpha() { return {48, {'3', '3'}, {16, 16, 16, 16}}; }
    static sScriptedExpander Rook(UBYTE Model) { return {.mModel = Model, .mVersion = {1, 0x32}, .mStatusBits = 0x50}; }

    sScriptedExpander &Add(sScriptedExpander Expander);
    /// All expanders forget their slots.
    void PullCable();
    /// Its cable is out, or its power with it: those behind it have no link either.
    void LoseLink(sScriptedExpander &Expander, bool AndPower);
    /// One frame of the serial bus.
    void Transfer(UBYTE *Data, ULONG Count);

    UBYTE mPHY = MBIT_100;
    bool mPHYAnswers = true;
    /// What was written last to each register.
    std::map<int, tBytes> mRegisters;
    /// Messages that wait for the unit.
    std::deque<tBytes> mInbox;
    /// So many polls say that the buffer is out of step.
    int mPollsOutOfStep = 0;
    /// Expanders without a link believe themselves in their slots.
    bool mKeepsSlots = false;
    int mTransfers = 0;
    int mRepliesLost = 0;
    std::list<sScriptedExpander> mExpanders;

private:
    /// The buffers of the other protocol are dead.
    int TransmitRegister() { return mRegisters[0x1900] == tBytes{3} ? 0x0900 : 0x1700; }
    static bool Reaches(const sScriptedExpander *Expander);
    bool HasLink(const sScriptedExpander &Way, int Port) const;
    void Deliver(const tBytes &Message, sScriptedExpander &Expander);
};
