#pragma once

#include "ControlFunctions.h"

#include "app/context/PageContext.h"
#include "ui/drivers/AdaptingDrivers.h"

/// A value of an editor that pages write: a change goes to the unit at once.
#define EDITED_VALUE(Type, Name, Member)                                  \
    Q_PROPERTY(Type Name READ Name WRITE Set_##Name NOTIFY Name##Changed) \
public:                                                                   \
    Type Name() const                                                     \
    {                                                                     \
        return mValues.Member;                                            \
    }                                                                     \
    void Set_##Name(Type Value)                                           \
    {                                                                     \
        Edit(mValues.Member, Value);                                      \
    }                                                                     \
    Q_SIGNAL void Name##Changed();                                        \
                                                                          \
private:

/// Something that follows from the values, such as whether the function has some field.
#define EDITOR_FACT(Type, Name, Expression)            \
    Q_PROPERTY(Type Name READ Name NOTIFY coreChanged) \
public:                                                \
    Type Name() const                                  \
    {                                                  \
        return Expression;                             \
    }                                                  \
                                                       \
private:

/// A value of an editor as the driver of a control, within a range.
#define EDITED_DRIVER(Name, Member, Min, Max)                                     \
    Q_PROPERTY(QObject *Name MEMBER Name CONSTANT)                                \
public:                                                                           \
    cAdaptingCCDriver *const Name = new cDriver(*this, mValues.Member, Min, Max); \
                                                                                  \
private:

/// What the editors of keys and of rotaries share: a function, its channels, a range of levels or of presets, and the
/// pickers for them. An editor holds the values of one setting; whoever has loaded it hears of each edit.
class cSettingEditor : public cQObjectCppOwned {
    Q_OBJECT

protected:
    using enum sControlFunction::eChannel;
    using enum sControlFunction::eData;

    /// The values of all functions. Levels are gain words.
    struct sValues {
        int mFunction = 0;
        int mChannels[NO_CHANNEL] = {};
        int mSceneLow = 0;
        int mSceneHigh = 0;
        int mLevelMin = 0;
        int mLevelMax = 0;
        bool mMinusInfinity = false;
        // Of rotaries.
        bool mAudioTaper = false;
        bool mShowValues = false;
        // Of keys and LEDs.
        int mScene = 0;
        int mLayer = 0;
        int mTrack = 0;
        int mTrackMode = 0;
        int mMuteType = 0;
        bool mInvert = false;
        int mMeter = eMeterInputPostTrim;
        int mSwitchOn = HIGHEST_THRESHOLD;
        int mSwitchOff = LOWEST_THRESHOLD;
        int mHold = 0;
        bool mPagingZones[nMixer::MOST_MIXES] = {};
        int mColour = 0;
        QList<int> mBytes = {};
        QString mAddress = {};
        int mPort = 0;
        int mSendType = 0;
    } mValues;

    static constexpr int LOWEST_THRESHOLD = GainWordOf(-62);
    static constexpr int HIGHEST_THRESHOLD = GainWordOf(18);
    static constexpr int HIGHEST_LEVEL = GainWordOf(10);

    Q_PROPERTY(int functionIndex READ functionIndex WRITE setFunctionIndex NOTIFY functionIndexChanged)
    EDITED_VALUE(int, inputChannel, mChannels[INPUT])
    EDITED_VALUE(int, zoneChannel, mChannels[ZONE])
    EDITED_VALUE(int, groupChannel, mChannels[GROUP])
    EDITED_VALUE(int, zoneFromChannel, mChannels[ZONE_FROM])
    EDITED_VALUE(int, zoneToChannel, mChannels[ZONE_TO])
    EDITED_VALUE(int, sceneIndexLow, mSceneLow)
    EDITED_VALUE(int, sceneIndexHigh, mSceneHigh)
    EDITED_VALUE(bool, minusInfMin, mMinusInfinity)

    EDITOR_FACT(bool, active, mIndex >= 0)
    EDITOR_FACT(QList<int>, availableFunctions, mFunctions)
    EDITOR_FACT(bool, usesInputChannel, Uses(INPUT))
    EDITOR_FACT(bool, usesZoneChannel, Uses(ZONE))
    EDITOR_FACT(bool, usesGroupChannel, Uses(GROUP))
    EDITOR_FACT(bool, usesZoneFromChannel, Uses(ZONE_FROM))
    EDITOR_FACT(bool, usesZoneToChannel, Uses(ZONE_TO))
    EDITOR_FACT(bool, usesSceneRange, Has(SCENE_RANGE))

    EDITOR_FACT(QString, inputLabel, LabelOf(INPUT))
    EDITOR_FACT(QString, zoneLabel, LabelOf(ZONE))
    EDITOR_FACT(QString, groupLabel, LabelOf(GROUP))
    EDITOR_FACT(QString, zoneFromLabel, LabelOf(ZONE_FROM))
    EDITOR_FACT(QString, zoneToLabel, LabelOf(ZONE_TO))
    EDITOR_FACT(QString, sceneLowLabel, mContext.mPresets.sceneLabelForIndex(mValues.mSceneLow))
    EDITOR_FACT(QString, sceneHighLabel, mContext.mPresets.sceneLabelForIndex(mValues.mSceneHigh))
    /// Why the unit cannot carry the setting out; empty when it can.
    EDITOR_FACT(QString, problem, Problem())

public:
    int functionIndex() const { return mValues.mFunction; }
    /// The new function begins with its defaults.
    void setFunctionIndex(int Code);
    Q_INVOKABLE virtual QString functionLabelForFunctionType(int Code) const = 0;
    /// The editor holds no setting any more, and nobody is told of edits.
    void disable();

    Q_INVOKABLE QObject *createInputChannelGridSelection(bool IncludeRHS = false)
    {
        return ChannelPicker(INPUT, IncludeRHS);
    }
    Q_INVOKABLE QObject *createZoneChannelGridSelection() { return ChannelPicker(ZONE); }
    Q_INVOKABLE QObject *createZoneFromChannelGridSelection() { return ChannelPicker(ZONE_FROM); }
    Q_INVOKABLE QObject *createZoneToChannelGridSelection() { return ChannelPicker(ZONE_TO); }
    Q_INVOKABLE QObject *createGroupChannelGridSelection() { return ChannelPicker(GROUP); }
    Q_INVOKABLE QObject *createSceneLowGridSelection() { return ScenePicker(eLowSceneGrid); }
    Q_INVOKABLE QObject *createSceneHighGridSelection() { return ScenePicker(eHighSceneGrid); }
    Q_INVOKABLE void gridItemChosen(int GridType, int Value, int);

signals:
    void functionIndexChanged();
    void coreChanged();
    /// The user has edited the setting.
    void Edited();

protected:
    enum eGridType {
        eInputGrid,
        eZoneGrid,
        eGroupGrid,
        eSceneGrid,
        eLowSceneGrid,
        eHighSceneGrid,
        eZoneFromGrid,
        eZoneToGrid,
        eTrackGrid
    };

    class cDriver : public cAdaptingCCDriver {
    public:
        cDriver(cSettingEditor &Editor, int &Value, int Min, int Max);

        int networkValue() const override { return mValue; }
        void setNetworkValue(int Value) override { mEditor.Edit(mValue, Value); }

    private:
        cSettingEditor &mEditor;
        int &mValue;
    };

    /// The two ways in which a field of a setting and a value of the editor are made the same.
    static constexpr auto LOAD = [](const auto &Field, auto &Value) { Value = Field; };
    static constexpr auto STORE = []<class tField>(tField &Field, const auto &Value) { Field = tField(Value); };

    explicit cSettingEditor(cPageContext &Context);

    virtual const sControlFunction &Function() const = 0;
    /// mValues is as new but for its function.
    virtual void TakeDefaults(const sValues &Before) = 0;
    virtual std::array<sControlFunction::eChannel, 2> Channels() const;
    virtual QString Problem() const;

    bool Has(sControlFunction::eData Data) const { return Function().mData == Data; }
    bool Uses(sControlFunction::eChannel Channel) const { return std::ranges::count(Channels(), Channel) > 0; }
    void ExchangeChannels(auto Exchange, UBYTE &A, UBYTE &B)
    {
        for (const auto &[Channel, Field] : {std::pair(Channels()[0], &A), std::pair(Channels()[1], &B)}) {
            if (Channel != NO_CHANNEL)
                Exchange(*Field, mValues.mChannels[Channel]);
        }
    }

    template <class tValue>
    void Edit(tValue &Member, tValue Value)
    {
        if (std::exchange(Member, Value) == Value)
            return;
        MoveOtherEnd(&Member);
        WriteBack();
    }
    void WriteBack();
    /// Signals all properties.
    void Announce();
    QObject *ScenePicker(eGridType GridType);

    cPageContext &mContext;
    /// The control's number, as the page counts.
    int mIndex = -1;
    int mLocation = -1;
    QList<int> mFunctions;

private:
    int *ValueOfGrid(int GridType);
    cKnownChannels &AllOf(sControlFunction::eChannel Channel) const;
    QString LabelOf(sControlFunction::eChannel Channel) const;
    QObject *ChannelPicker(sControlFunction::eChannel Channel, bool BothHalves = false);
    void MoveOtherEnd(const void *Changed);
};
