/*
 * Holds the latest level from the net object in an atomic and tells QML when the visible bar
 * changes.
 */
#include "QtSignalSlotMeterDriver.h"

cQtSignalSlotMeterDriver::cQtSignalSlotMeterDriver(const QString &Name, SWORD Bottom, eBallisticsSetting Setting,
                                                   QObject *Parent, const sMeterOptions &Options)
    : cNetObjectHolder(Parent, std::string(), Options.mBallistics), mBottom(Bottom), mTop(Options.mTop),
      mSetting(Setting), mLevel(Options.mStartsAtZero ? 0 : GAIN_OFF)
{
    setNetObjectName(Name);
}

void cQtSignalSlotMeterDriver::Link(const std::string &Path, UWORD Parameter, bool Remove)
{
    LinkParameter(mSetting == eNoBallistics ? M_METER_VALUE_NO_BALLISTICS : M_METER_VALUE, Path, Parameter,
                  {.mRemove = Remove});
}

// Old and new level are compared after limiting: with a bottom of -48 dB, a fall from -60 to -70
// dB is stored but gives no signal.
void cQtSignalSlotMeterDriver::NewMeterValueLog(SWORD Level, SWORD)
{
    // Most meters are silent most of the time, and readings come every 20 ms.
    if (LimitedLevel(mLevel.exchange(Level)) != LimitedLevel(Level))
        emit valueChanged();
}
