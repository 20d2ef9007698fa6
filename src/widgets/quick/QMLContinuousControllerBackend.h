#pragma once

#include "QMLUserControl.h"

#include "ui/drivers/QtSignalSlotContinuousControllerDriver.h"

/// The backend of a fader or rotary in QML. Links are made through its driver.
class cQMLContinuousControllerBackend : public cQMLUserControl {
    Q_OBJECT
    /// Positions, 0 to 1.
    Q_PROPERTY(double value READ Value WRITE SetValue NOTIFY ValueChanged)
    Q_PROPERTY(double zeroValue READ zeroValue NOTIFY zeroValueChanged)
    Q_PROPERTY(int network_value READ NetworkValue WRITE SetNetworkValue NOTIFY ValuePropertyChanged)
    Q_PROPERTY(int range READ Span NOTIFY rangeChanged)

public:
    cQMLContinuousControllerBackend(const QString &Name, const cControlData &Data, const sControllerRange &Range);

    cQtSignalSlotContinuousControllerDriver &Driver() { return mDriver; }
    /// The unit's side ends, while QML may still hold this one.
    void DestroyDriver();

    double Value() const { return mDriver.GetValue(); }
    /// Where the zero of a centred range lies.
    double zeroValue() const { return mDriver.Range().GetFloatForUWORD(0x8000); }
    int NetworkValue() const { return mDriver.GetNetworkValue(); }
    int Span() const { return mDriver.Range().Span(); }

public slots:
    void requestToggleExternalControl();
    void setValue(double arg) { SetValue(arg); }
    void SetValue(double arg) { mDriver.SetValue(float(arg)); }
    void SetNetworkValue(int arg) { mDriver.SetNetworkValue(arg); }
    void setRange(int Min, int Max, bool LevelType) { mDriver.setRange(UWORD(Min), UWORD(Max), LevelType); }
    /// For controls that no external controller can take.
    void requstDisplayAsConnectedToExternalControl() { RequestDisplay(true); }
    void requstDisplayAsDisconnectedFromExternalControl() { RequestDisplay(false); }

signals:
    void ValueChanged(float Value);
    void zeroValueChanged(double arg);
    void ValuePropertyChanged();
    void rangeChanged();

private:
    void RequestDisplay(bool Connected);

    cQtSignalSlotContinuousControllerDriver mDriver;
};
