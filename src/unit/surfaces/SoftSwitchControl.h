#pragma once

#include "QueueLink.h"

/// Carries out the function of a key, when that is pressed or when it is released. It links itself to what it works.
class cSoftSwitchControl : public cNetObject {
public:
    struct sIdentity {
        std::string mName;
        /// Otherwise it acts on the release.
        bool mActsOnPress = true;
    };

    ~cSoftSwitchControl() override { Unregister(); }

    /// Is told of both edges.
    virtual void SwitchStateChanged(bool Pressed) = 0;
    /// Of the press before: a release that comes sooner ends what the key has open, as if it had been held.
    virtual void SetShortestTap(int /*Ticks*/) { }

    /// Whether it goes on through a change of zones or pairs that leaves its channels there. Until a new one is linked,
    /// a key does nothing: the release that ends a talk would be lost.
    virtual bool Outlives() const { return true; }

    /// The front panel offers its screen or takes it away. True when the control has it now.
    virtual bool ScreenControl(bool /*Offered*/) { return false; }
    // While it has the screen:
    virtual void UpSwitchStateChanged(bool /*Pressed*/) { }
    virtual void DownSwitchStateChanged(bool /*Pressed*/) { }
    /// True gives the screen back.
    virtual bool SelSwitchStateChanged(bool /*Pressed*/) { return true; }
    virtual void NewSceneHeader(UWORD /*Scene*/) { }

protected:
    /// The parameter that carries what the switch sets.
    static constexpr UWORD VALUE = PARAMETER_BASE;

    cSoftSwitchControl(const sIdentity &Identity, UWORD NumberOfParameters, bool Scan = false)
        : cNetObject(Identity.mName, NumberOfParameters, Scan), mActsOnPress(Identity.mActsOnPress)
    {
    }

    sLinkEnd Own(UWORD Parameter) const { return {GetName(), Parameter}; }

    const bool mActsOnPress;
};
