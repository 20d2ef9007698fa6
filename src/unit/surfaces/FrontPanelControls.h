#pragma once

#include "LevelSoftControl.h"
#include "SourceList.h"

class cFrontPanel;
class cPanelPainter;

/// A level key of the front panel: while it has the screen, that shows the channel, its level and its meters.
class cFrontPanelLevelSoftControl : public cLevelSoftControl {
public:
    cFrontPanelLevelSoftControl(const sIdentity &Identity, const sMixTarget &Target, sMixFunction::eAction Action,
                                const sLevelRange &Range, cFrontPanel &Panel,
                                const cMixerConfigurationBase &Configuration, UWORD NumberOfParameters = 1);

    /// Pairs have two meters.
    bool Outlives() const override { return false; }
    bool ScreenControl(bool Offered) override;
    void EntrypointMessage(cZuNetMessage &Message) override;

protected:
    struct sChannel {
        QString mName;
        UBYTE mColour = 0;
    };

    /// Only while it has the screen.
    void DrawScreen();
    /// All but the level bar and the meters.
    virtual void Paint(cPanelPainter &Painter) const;
    virtual bool ShowsLevels() const { return true; }

    /// One, or the two of a crosspoint.
    std::vector<sChannel> mChannels;

private:
    void DrawLevel() override;
    void MeterChanged(int Side, const cZuNetMessage &Message);

    cFrontPanel &mPanel;
    std::vector<int> mMeterHeights;
    bool mHasScreen = false;
};

/// The arrow keys set the level of a zone; after Select they choose its source.
class cFrontPanelSourceSelectSoftControl : public cFrontPanelLevelSoftControl {
public:
    cFrontPanelSourceSelectSoftControl(const sIdentity &Identity, const sZoneControlSourceData &Zone,
                                       cFrontPanel &Panel, const cMixerConfigurationBase &Configuration);

    void SwitchStateChanged(bool Pressed) override;
    void UpSwitchStateChanged(bool Pressed) override;
    void DownSwitchStateChanged(bool Pressed) override;
    bool SelSwitchStateChanged(bool Pressed) override;
    void EntrypointMessage(cZuNetMessage &Message) override;

private:
    void Paint(cPanelPainter &Painter) const override;
    bool ShowsLevels() const override { return !mSelecting; }
    void Point(int Source);

    cSourceList mSources{*this, VALUE + 1};
    bool mSelecting = false;
    int mSelection = 0;
};

/// The arrow keys choose among some scenes, Select recalls.
class cFrontPanelSceneSelectSwitch : public cSoftSwitchControl {
public:
    cFrontPanelSceneSelectSwitch(const sIdentity &Identity, const sSceneSelectData &Range, cFrontPanel &Panel);

    bool ScreenControl(bool Offered) override { return mHasScreen = Offered; }
    void SwitchStateChanged(bool Pressed) override;
    void UpSwitchStateChanged(bool Pressed) override { Move(Pressed, -1); }
    void DownSwitchStateChanged(bool Pressed) override { Move(Pressed, 1); }
    bool SelSwitchStateChanged(bool Pressed) override;
    void NewSceneHeader(UWORD Scene) override;
    void EntrypointMessage(cZuNetMessage &Message) override;

private:
    bool Offers(int Scene) const { return Scene >= mFirst && Scene <= mLast; }
    void Move(bool Pressed, int Step);
    void DrawScreen();

    cFrontPanel &mPanel;
    const UWORD mFirst;
    const UWORD mLast;
    UWORD mCurrent = mFirst;
    UWORD mSelection = mFirst;
    bool mSelecting = false;
    bool mHasScreen = false;
};
