#pragma once

#include "MIDIManager.h"
#include "MIDISysex.h"
#include "MIDITargets.h"

#include "model/protocol/Scenes.h"
#include "unit/objects/UnitFollower.h"

#include <deque>
#include <functional>
#include <optional>
#include <set>

class cMIDISoftControlManager;

/// "MIDI Manager": lets controllers work the unit, and tells them what changes. Inputs are on MIDI channel 1, zones on
/// 2, control groups on 3. Of the values that arrive for one target the last is applied, at the end of the tick in
/// which the connections have read them. Then all hear of the values that have changed, unless one of them has set it.
class cUnitMIDIManager : public cMIDIManager, private cMIDIReports, private cUnitFollower {
public:
    cUnitMIDIManager(sMIDITargets Targets, const cNetObject &Playback, cMIDISoftControlManager &SoftControls,
                     sUnitFollowers &Followers);
    ~cUnitMIDIManager() override;

    /// The preamps behind one kind of socket.
    void AddPreamps(eAudioSourceType Sockets, cInputDriverBase &Driver);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTock() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

private:
    /// What one controller's earlier messages have chosen.
    struct sSender {
        UBYTE mBank;
        UBYTE mStrip = 0;
        UBYTE mNRPN = 0;
        int mActionsInThisTick = 0;
    };

    struct sWaitingRecall {
        UWORD mScene;
        std::function<void()> mBegin;
        std::vector<std::function<void()>> mBehind;
    };

    void ProcessMessage(tMIDIBytes Bytes, const cZuNetMessage &Sent) override;
    void ProcessControlChange(eStripKind Kind, UBYTE Controller, UBYTE Value, sSender &Sender);
    void ProcessProgramChange(UBYTE Program, const sSender &Sender);
    void SetLater(const sMIDITarget &Target, UBYTE Byte);
    void StepLater(const sMIDITarget &Target, UBYTE Direction);
    /// Counts a key press or a choice of source: its own MIDI string may ask for the next one without end.
    static bool MayAct(sSender &Sender);

    void Report(const sMIDITarget &Target) override { mChanged.insert(Target); }
    void ReportPreamp(const sAudioSource &Socket, eMIDIValue Which) override;
    void NewMixerConfiguration(const cMixerConfigurationBase &Configuration) override;
    /// Begin is what recalls the scene.
    void RecallLater(UWORD Scene, std::function<void()> Begin);
    void Recall(const sWaitingRecall &Next);
    void RecallHasEnded();
    /// At once, or behind the recalls that came before it: they would undo it.
    void InTurn(std::function<void()> Action);
    void ApplyPending();
    void TellChanges();
    void Answer(const sMIDITarget &Target);
    void SendValue(const sMIDITarget &Target, int Value);
    void SendScene();
    void Send(std::initializer_list<int> Bytes) { Send(std::vector<UBYTE>(Bytes.begin(), Bytes.end())); }
    void Send(const cMIDISysex &Message) { Send(Message.Bytes()); }
    void Send(const std::vector<UBYTE> &Bytes);

    void ProcessSysex(cMIDISysex Request, sSender &Sender);
    void GetValue(cMIDISysex Request);
    void SendName(eStripKind Kind, UBYTE Strip);
    void SendColour(eStripKind Kind, UBYTE Strip);
    void SelectSource(cSourceSelectorController &Selector, UBYTE Source);
    void SendSources(const cSourceSelectorController &Selector);
    void ReportSource(const cSourceSelectorController &Selector) override;

    sMIDITargets mTargets;
    const cNetObject &mPlayback;
    cMIDISoftControlManager &mSoftControls;
    /// Who has sent something, by connection and handle.
    std::map<std::pair<UWORD, UWORD>, sSender> mSenders;
    /// Data bytes that wait for the tock.
    std::map<sMIDITarget, UBYTE> mPending;
    /// Values that controllers may not know.
    std::set<sMIDITarget> mChanged;
    /// Data bytes as the controllers last had them, from here or from one of them.
    std::map<sMIDITarget, UBYTE> mKnown;
    /// Reports of one tick leave together.
    std::optional<std::vector<UBYTE>> mReports;
    /// The first may be under way.
    std::deque<sWaitingRecall> mRecalls;
    bool mIsRecalling = false;
    UWORD mLastScene = NO_SCENE;
    /// The bank of the last scene that was told.
    UBYTE mBank = 0;
};
