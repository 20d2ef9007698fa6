#pragma once

#include "ContinuousControllerDriver.h"

class cMultiCCDriverChild;

/// One rotary that drives one of several controls at a time. Another object tells it which: parameter 0 is the index of
/// the selected control. Derived classes read the rotary. Build and delete them under a cPollLock.
class cMultiContinuousControllerDriverBase : public cNetObject {
public:
    /// The object at AssignmentPath selects the control, by its parameter 0.
    cMultiContinuousControllerDriverBase(const std::string &Name, UBYTE NumberOfControls,
                                         const std::string &AssignmentPath);
    ~cMultiContinuousControllerDriverBase() override;

    /// Each with a net object of its own. An index beyond the number of controls creates nothing.
    void CreateControl(UBYTE Index, const std::string &Name);
    void SetRange(UBYTE Index, UWORD Minimum, UWORD Maximum, bool LevelType);
    /// The rotary moves only enabled controls.
    void SetEnabled(UBYTE Index, bool Enabled);
    /// After applying the rotary.
    UWORD ReadControllerValue(UBYTE Index);

    void EntrypointMessage(cZuNetMessage &Message) override;

protected:
    /// The rotary's steps since the last call.
    virtual SBYTE ReadSelectedControllerDelta(UBYTE Index) = 0;

private:
    struct sControl {
        std::unique_ptr<cMultiCCDriverChild> mDriver;
        bool mEnabled = false;
    };

    std::vector<sControl> mControls;
    UBYTE mSelected = 0;
};
