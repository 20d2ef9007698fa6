#pragma once

#include "IOGridDetails.h"

/// One kind of patch points against one kind of sources. Each point has a cell, which stands at its source. For inputs
/// and tie lines the points are the rows; zones, direct outputs and the monitor have rows of their own.
class cIOGridBackend : public cIOGridDetails {
    Q_OBJECT
    /// What the setFor functions take on this unit, and at the same places what people read.
    Q_PROPERTY(QStringList inputSourceTypes READ InputNames CONSTANT)
    Q_PROPERTY(QStringList inputTopTitles READ InputTitles CONSTANT)
    Q_PROPERTY(QStringList zoneTargetTypes READ OutputNames CONSTANT)
    Q_PROPERTY(QStringList zoneTopTitles READ OutputTitles CONSTANT)
    Q_PROPERTY(QStringList directOutTargetTypes READ OutputNames CONSTANT)
    Q_PROPERTY(QStringList directOutTopTitles READ OutputTitles CONSTANT)
    Q_PROPERTY(QStringList listenTargetTypes READ OutputNames CONSTANT)
    Q_PROPERTY(QStringList listenTopTitles READ OutputTitles CONSTANT)

public:
    explicit cIOGridBackend(cPageContext &Context);

    QStringList InputNames() const;
    QStringList InputTitles() const;
    QStringList OutputNames() const;
    QStringList OutputTitles() const;

    /// An unknown name leaves a trace and changes nothing.
    Q_INVOKABLE void setForInput(const QString &WhichType);
    Q_INVOKABLE void setForZone(const QString &WhichType);
    Q_INVOKABLE void setForDirectOut(const QString &WhichType);
    Q_INVOKABLE void setForListenOut(const QString &WhichType);
    Q_INVOKABLE void setForTieLine(const QString &WhichInputType, const QString &WhichOutputType);

    /// Who would lose the point, or both of a pair.
    QString remarkAt(int Row, int Column) const override;
    bool shiftLineForbidRowDupes() const override { return PointsAreRows(); }
    bool shiftLineForbidColumnDupes() const override { return !PointsAreRows(); }
    bool shiftBoxPermitted() const override { return false; }

private:
    using ePatchType = cChannelMapperBase::ePatchType;

    struct sPatch {
        sPatchPoint mPoint;
        sAudioSource mSource;
    };

    /// False, and nothing changes, without both.
    bool SetMode(std::optional<ePatchType> Points, std::optional<eAudioSourceType> Sources);
    bool PointsAreRows() const;

    sContents Build() override;
    /// A star stands at each point that has a source which this matrix does not show.
    void MarkTaken(sContents &Contents) const;
    QVector<sGridHeader> PointHeaders() const;
    QVector<sGridHeader> SourceHeaders() const;
    QVector<sGridHeader> SenderRows();
    sMatrixCell CellOf(int Point) const;

    /// What the position stands for.
    sPatch PatchAt(int Row, int Column) const;
    bool IsOn(int Row, int Column) const override;
    void SetOn(int Row, int Column, bool On) override;

    ePatchType mPoints = cChannelMapperBase::eInputChannel;
    eAudioSourceType mSources = eAudioSourceType::eLocalInput;
    /// Where the rows are sources: that of each. Else the row of each point.
    std::vector<sAudioSource> mSenders;
    std::vector<int> mRowOfPoint;
};
