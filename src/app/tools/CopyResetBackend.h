#pragma once

#include "BlockTools.h"

#include "app/context/SettingsCopier.h"
#include "ui/QObjectCppOwned.h"

struct sChannelBackends;

/// Copies the settings of a block from one channel or crossover way to others, and sets them back to their defaults. A
/// stereo pair is read from its left half, and written as a whole.
class cCopyResetBackend : public cQObjectCppOwned {
    Q_OBJECT

public:
    cCopyResetBackend(cPageContext &Context, sChannelBackends &Channels);

    Q_INVOKABLE QObject *createInputCopyFromGridSelection(int Input, int Mode)
    {
        return CreatePicker(eFrom, sPlace::Input(Input), Mode);
    }
    Q_INVOKABLE QObject *createInputCopyToGridSelection(int Input, int Mode)
    {
        return CreatePicker(eTo, sPlace::Input(Input), Mode);
    }
    Q_INVOKABLE QObject *createZoneCopyFromGridSelection(int Zone, int Mode)
    {
        return CreatePicker(eFrom, sPlace::Zone(Zone), Mode);
    }
    Q_INVOKABLE QObject *createZoneCopyToGridSelection(int Zone, int Mode)
    {
        return CreatePicker(eTo, sPlace::Zone(Zone), Mode);
    }
    Q_INVOKABLE QObject *createZoneWayCopyFromGridSelection(int Zone, int Way, int Mode)
    {
        return CreatePicker(eFrom, sPlace::Way(Zone, Way), Mode);
    }
    Q_INVOKABLE QObject *createZoneWayCopyToGridSelection(int Zone, int Way, int Mode)
    {
        return CreatePicker(eTo, sPlace::Way(Zone, Way), Mode);
    }
    Q_INVOKABLE void gridItemChosen(int GridType, int Channel, int Kind);
    Q_INVOKABLE void gridItemsChosen(int GridType, const QList<int> &ChannelsAndKinds);

    Q_INVOKABLE void resetInputElement(int Input, int Mode) { Reset(sPlace::Input(Input), Mode); }
    Q_INVOKABLE void resetZoneElement(int Zone, int Mode) { Reset(sPlace::Zone(Zone), Mode); }
    Q_INVOKABLE void resetWayElement(int Zone, int Way, int Mode) { Reset(sPlace::Way(Zone, Way), Mode); }

    bool IsBusy() const { return mCopier.IsBusy(); }

private:
    enum eDirection { eFrom, eTo };

    QObject *CreatePicker(eDirection Direction, sPlace Own, int Mode);
    /// A picker's grid type tells the place that has opened it, and the mode.
    int GridTypeOf(sPlace Place, int Mode) const;
    std::pair<sPlace, int> PlaceAndModeOf(int GridType) const;
    /// Modes are of eChannelCopyResetMode; another one does nothing.
    void Copy(sPlace Source, const std::vector<sPlace> &Targets, int Mode);
    void Reset(sPlace Place, int Mode);
    /// Whether a parametric equaliser works in place of the graphic one.
    bool IsParametric(sPlace Place) const;

    cPageContext &mContext;
    sChannelBackends &mChannels;
    cSettingsCopier mCopier{mContext, "SM Copy Reset"};
};
