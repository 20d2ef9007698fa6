#pragma once

#include "ChannelGrid.h"

#include <QSet>

/// The driver of a level's crossfade time, in ticks.
cParamHubCCDriver *CrossfadeDriver(cParamHub &Hub, sWordParameter FadeTime);
/// "1.5s"; nothing for none.
QString CrossfadeText(const cParamHubCCDriver &Time);

/// The crossfade times of one matrix of sends. A cell is on while the user has selected it.
class cCrossfadeGridBackend : public cChannelGrid {
    Q_OBJECT
    Q_PROPERTY(bool hasSelection READ hasSelection NOTIFY selectionChanged)

public:
    cCrossfadeGridBackend(cPageContext &Context, const cSends &Sends) : cChannelGrid(Context), mSends(Sends) { }

    bool showText() const override { return true; }
    bool hasSelection() const { return !mSelected.isEmpty(); }

    /// Sets the crossfades of all cells that are selected and shown.
    Q_INVOKABLE void setCrossfades(int NewValue);
    Q_INVOKABLE void selectAll();
    Q_INVOKABLE void deselectAll();

signals:
    void selectionChanged();

private:
    QVector<sGridHeader> Rows() override { return SenderRows(mSends); }
    QVector<sGridHeader> Columns() override;
    sMatrixCell Look(int From, int To) override;
    void Set(int From, int To, bool On) override;
    /// The time is followed from the first time that it is asked for.
    cParamHubCCDriver &Time(int From, int To);

    const cSends &mSends;
    QSet<QPair<int, int>> mSelected;
    QSet<const QObject *> mFollowed;
};
