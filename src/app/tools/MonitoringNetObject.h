#pragma once

#include "app/hub/UnitMirror.h"
#include "model/protocol/Monitor.h"

#include <QVariantMap>

class cPageContext;

/// The point that the unit's listen bus carries, whoever has chosen it. New zones turn it off; an input is heard with
/// the other half of its pair from when there is one.
class cMonitoringNetObject : public QObject {
    Q_OBJECT

public:
    explicit cMonitoringNetObject(cPageContext &Context);

    /// The left half of a pair stands for both. A place that does not exist changes nothing.
    void SetMonitoringPoint(sPlace Place, int Point);
    void ClearMonitoringPoint() { Choose({}); }
    /// For the end of the program, which waits for no tick.
    void ClearAtOnce();

    /// "I/P5/6(Lectern) Post Gate", or "Off".
    QString monitoringPointInfo() const;
    /// The monitor's "point", and its "input", "zone" and "way": -1 for what it is not.
    QVariantMap Describe() const;

signals:
    /// Also when only the channel's name has changed.
    void monitorPointChangedSignal();

private:
    void Choose(const nMonitor::sSource &Source);
    void Show(const nMonitor::sSource &Source);
    sPlace Place() const;

    cPageContext &mContext;
    nMonitor::sSource mSource;
    cUnitMirror mMirror;
};
