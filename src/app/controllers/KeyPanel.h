#pragma once

#include "app/hub/UnitMirror.h"
#include "ui/drivers/AdaptingDrivers.h"

#include <QElapsedTimer>
#include <QTimer>

/// A key on the screen that presses one of the unit. A key that goes while the hand holds it is released.
///
/// Every edge leaves at once, except when the program or the unit has heard of a press so late that the unit would take
/// the hand's hold for a tap, which leaves a paging microphone open: then the release waits until it ends a hold.
class cPanelKey : public cAdaptingBoolDriver {
    Q_OBJECT

public:
    cPanelKey(cUnitMirror &Mirror, UWORD Id);
    ~cPanelKey() override;

    /// True also while somebody else holds the key.
    bool value() const override { return mDown; }
    void setValue(bool Down) override;

private:
    cUnitMirror &mMirror;
    const UWORD mId;
    bool mDown = false;
    bool mHeldHere = false;
    /// The unit confirms presses.
    bool mUnitAnswers = false;
    bool mPressIsOnItsWay = false;
    /// Counts anew when the unit says that it has got the press.
    QElapsedTimer mSincePress;
    QTimer mRelease;
};

class cPanelLED : public cQObjectCppOwned {
    Q_OBJECT
    /// An eRGBLEDColours.
    Q_PROPERTY(int integerValue MEMBER mColour NOTIFY integerValueChanged)

public:
    cPanelLED(cUnitMirror &Mirror, UWORD Id);

    int mColour = 0;

signals:
    void integerValueChanged();
};

/// The keys and LEDs of one object of the unit, for a window that stands in for the real ones.
class cKeyPanel {
public:
    cKeyPanel(const std::string &Name, const std::string &TargetPath, UWORD NumberOfParameters)
        : mMirror(Name, TargetPath, NumberOfParameters)
    {
    }

    /// The key and the LED live as long as the panel.
    cPanelKey *AddKey(cUnitMirror::sId Id) { return &mKeys.emplace_back(mMirror, Id); }
    cPanelLED *AddLED(cUnitMirror::sId Id) { return &mLEDs.emplace_back(mMirror, Id); }

    /// For the object's other parameters.
    cUnitMirror mMirror;

private:
    std::deque<cPanelKey> mKeys;
    std::deque<cPanelLED> mLEDs;
};
