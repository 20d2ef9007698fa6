#pragma once

#include "SoftSwitchControl.h"

#include "model/controllers/MixTarget.h"

/// Moves a gain within a range: by 1 dB at a press, and on while the key is held.
class cLevelSoftControl : public cSoftSwitchControl {
public:
    cLevelSoftControl(const sIdentity &Identity, const sMixTarget &Target, sMixFunction::eAction Action,
                      const sLevelRange &Range, UWORD NumberOfParameters = 1);

    void SwitchStateChanged(bool Pressed) override;
    void UpSwitchStateChanged(bool Pressed) override { ArrowKey(Pressed, eUp); }
    void DownSwitchStateChanged(bool Pressed) override { ArrowKey(Pressed, eDown); }
    void ActionTick() override;
    void EntrypointMessage(cZuNetMessage &Message) override;

protected:
    /// After every step, and when the gain was changed elsewhere.
    virtual void DrawLevel() { }
    void StopRamp() { mRamp = eResting; }
    /// A gain word.
    UWORD Level() const { return mLevel; }

private:
    enum eRamp { eResting, eUp, eDown };

    void ArrowKey(bool Pressed, eRamp Direction);
    void Ramp(bool On, eRamp Direction);
    void ChangeLevel(int Step);
    UWORD LevelAfter(int Step) const;

    const sMixFunction::eAction mAction;
    const sLevelRange mRange;
    UWORD mLevel = 0;
    eRamp mRamp = eResting;
};
