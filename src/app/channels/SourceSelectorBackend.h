#pragma once

#include "SourceSelectorSourceBackend.h"

#include "ui/lists/QQmlObjectListModel.h"

/// The list of sources of a zone, of which one is heard. When the list changes it is the unit that moves the mark of
/// the current source, and the sound. Which is a place in the list; where there is no source, nothing happens.
class cSourceSelectorBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString info READ info CONSTANT)
    Q_PROPERTY(QObject *sourcesList READ sourcesList CONSTANT)
    Q_PROPERTY(int mostSources READ mostSources CONSTANT)
    Q_PROPERTY(int currentSource READ currentSource NOTIFY currentSourceChanged)
    Q_PROPERTY(int onFadeTime READ onFadeTime NOTIFY onFadeTimeChanged)
    Q_PROPERTY(int offFadeTime READ offFadeTime NOTIFY offFadeTimeChanged)
    Q_PROPERTY(cAdaptingCCDriver *onFadeTimeDriver READ onFadeTimeDriver CONSTANT)
    Q_PROPERTY(cAdaptingCCDriver *offFadeTimeDriver READ offFadeTimeDriver CONSTANT)

public:
    using tSources = QQmlObjectListModel<cSourceSelectorSourceBackend>;

    cSourceSelectorBackend(cPageContext &Context, sPlace Place);

    QString info() const { return tr("<not configured>"); }
    tSources *sourcesList() { return &mSources; }
    int mostSources() const { return nSourceSelector::MOST_SOURCES; }
    int currentSource() const { return mCurrent; }
    int onFadeTime() const { return mOnFadeTime; }
    int offFadeTime() const { return mOffFadeTime; }
    cAdaptingCCDriver *onFadeTimeDriver() { return &mOnFade; }
    cAdaptingCCDriver *offFadeTimeDriver() { return &mOffFade; }

    const sSourceSlot &Slot(int Which) const { return mSlots[std::size_t(Which)]; }
    bool IsPresent(nSourceSelector::eSourceSelectorChannelTypes Type, int Channel) const;

    /// Nothing happens when the list is full, or still on its way from the unit.
    void addSource(nSourceSelector::eSourceSelectorChannelTypes Type, int Channel, const QString &Name, int Colour);
    /// All but its current source.
    void SetFromOther(const cSourceSelectorBackend &Other);

    Q_INVOKABLE QObject *createAddSourcesGridSelection();
    Q_INVOKABLE QObject *createAddPresetsGridSelection();
    Q_INVOKABLE QString shouldConfirmGridItemsChosen(int GridType, const QList<int> &Chosen) const;
    Q_INVOKABLE void gridItemsChosen(int GridType, const QList<int> &Chosen);

    const int mZone;

public slots:
    /// A preset is recalled, also when it is the current source already.
    void setCurrentSource(int Which);
    void setOnFadeTime(int Time);
    void setOffFadeTime(int Time);
    /// Cut to what the unit keeps.
    void setSourceName(int Which, const QString &Name);
    void setSourceColourIndex(int Which, int Colour);
    void setSourceOnLevel(int Which, int Level);
    void setSourceChannel(int Which, int Type, int Channel);
    void removeSource(int Which);
    void moveSourceUp(int Which) { moveSourceDown(Which - 1); }
    void moveSourceDown(int Which);
    /// No sources and no fades.
    void resetAll();

signals:
    void currentSourceChanged();
    void onFadeTimeChanged();
    void offFadeTimeChanged();

private:
    enum eGridType { CHANNELS, PRESETS };
    /// Names, colours and on levels are sixty links, which a zone without sources does without. While they are being
    /// made, the unit's list waits to be shown, or the user's to be sent.
    enum eSlots { UNLINKED, AWAITED_FOR_SHOWING, AWAITED_FOR_SENDING, LINKED };

    int Count() const { return mSources.rowCount(); }
    bool Has(int Which) const { return Which >= 0 && Which < Count(); }
    void Link();
    void LinkSlots(eSlots Next);
    void SlotsLinked();
    int SlotsInUse() const;
    void TakeList(const cZuNetMessage &List);
    /// True when the slot held another value.
    template <class tValue>
    bool Show(int Which, tValue sSourceSlot::*Field, const tValue &Value,
              void (cSourceSelectorSourceBackend::*Signal)());
    /// The items before First stay; the others are new.
    void ReplaceItems(int First, int NewCount);
    void Renumber();
    /// By which the user knows a place in the list. The right half of a new pair is no source any more.
    auto LookAt(int Which) const
    {
        return [=, this] {
            return std::pair(mSlots[std::size_t(Which)].mSource, mContext.mConfiguration.GetInputsStereoConfig());
        };
    }
    void AddChosen(int GridType, const QList<int> &Chosen);
    void SendList();
    void SendName(int Which);
    void UpdateAllToNW();

    cPageContext &mContext;
    std::array<sSourceSlot, nSourceSelector::MOST_SOURCES> mSlots;
    eSlots mSlotsAre = UNLINKED;
    /// An item for each slot in use; those come first.
    tSources mSources{this};
    int mCurrent = 0;
    int mOnFadeTime = 0;
    int mOffFadeTime = 0;
    cValueAdapter mOnFade;
    cValueAdapter mOffFade;
    cUnitMirror mMirror;
};
