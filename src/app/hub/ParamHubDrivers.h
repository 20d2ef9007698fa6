#pragma once

#include "ui/items/MeterWatch.h"
#include "zunet/objects/ZuNetMessage.h"

#include <QList>
#include <QObject>

class cParamHub;

/// UTF-8, or Latin-1 where it is none: programs send both.
QString TextOfUnit(const std::string &Bytes);

/// One parameter of the unit, for QML. A hub makes the drivers and owns them; each knows the form that its value has in
/// messages. GUI thread.
class cParamHubDriver : public QObject {
    Q_OBJECT

public:
    UWORD GetId() const { return mId; }
    /// For traces.
    const char *GetType() const { return mType; }
    /// False while it wants no values from the unit.
    virtual bool Listens() const { return true; }

    /// Takes the value that the unit has sent; false when the data is too short for one.
    virtual bool Receive(cFieldReader Data) = 0;
    /// Gives the message the value as its data.
    virtual void Pack(cZuNetMessage &Message) const = 0;

    /// A driver can be asked for again: with other settings than at first it traces an error. Derived ones take the
    /// arguments that their constructors have besides the first two.
    void CheckSettings() const { }

signals:
    void valueChanged();

protected:
    cParamHubDriver(cParamHub &Hub, UWORD Id, const char *Type);

    void Send();
    /// Keeps what the user has set, and sends it.
    template <class tValue>
    void Edit(tValue &Value, const tValue &NewValue)
    {
        if (Value == NewValue)
            return;
        Value = NewValue;
        Send();
        emit valueChanged();
    }

    /// Keeps what the unit has sent.
    template <class tValue>
    void Show(tValue &Value, const tValue &NewValue)
    {
        if (Value == NewValue)
            return;
        Value = NewValue;
        emit valueChanged();
    }

    cParamHub &mHub;

private:
    const UWORD mId;
    const char *const mType;
};

class cParamHubBoolDriver : public cParamHubDriver {
    Q_OBJECT
    Q_PROPERTY(bool value READ value WRITE setValue NOTIFY valueChanged)

public:
    static constexpr char TYPE[] = "Bool";

    /// Inverted: the unit holds the opposite of the value.
    cParamHubBoolDriver(cParamHub &Hub, UWORD Id, bool Inverted) : cParamHubDriver(Hub, Id, TYPE), mInverted(Inverted)
    {
    }
    void CheckSettings(bool Inverted) const;

    bool value() const { return mValue; }
    void setValue(bool Value) { Edit(mValue, Value); }

    bool Receive(cFieldReader Data) override;
    void Pack(cZuNetMessage &Message) const override { Message.SetValues(mValue != mInverted); }

private:
    const bool mInverted;
    bool mValue = false;
};

class cParamHubUBYTEDriver : public cParamHubDriver {
    Q_OBJECT
    Q_PROPERTY(int value READ value WRITE setValue NOTIFY valueChanged)

public:
    static constexpr char TYPE[] = "UBYTE";

    cParamHubUBYTEDriver(cParamHub &Hub, UWORD Id) : cParamHubDriver(Hub, Id, TYPE) { }

    int value() const { return mValue; }
    /// Keeps the low byte.
    void setValue(int Value) { Edit(mValue, UBYTE(Value)); }

    bool Receive(cFieldReader Data) override;
    void Pack(cZuNetMessage &Message) const override { Message.SetValues(mValue); }

private:
    UBYTE mValue = 0;
};

struct sParamRange {
    int mMin = 0;
    int mMax = 0xFFFF;
    /// At the bottom the value is 0 instead of the minimum: off.
    bool mZeroAtMin = false;
    /// At the top the value is 0: infinite.
    bool mZeroInfAtMax = false;

    bool operator==(const sParamRange &) const = default;
};

/// A value in a range. The user's hand stays within it; the unit's value is shown as it is.
class cParamHubContinuousDriver : public cParamHubDriver {
    Q_OBJECT
    /// The position in the range, 0 to 1.
    Q_PROPERTY(float value READ value WRITE setValue NOTIFY valueChanged)
    Q_PROPERTY(int networkValue READ networkValue WRITE setNetworkValue NOTIFY valueChanged)
    Q_PROPERTY(int min READ min NOTIFY rangeChanged)
    Q_PROPERTY(int max READ max NOTIFY rangeChanged)
    Q_PROPERTY(int range READ range NOTIFY rangeChanged)
    Q_PROPERTY(bool zeroAtMin READ zeroAtMin NOTIFY rangeChanged)
    Q_PROPERTY(bool zeroInfAtMax READ zeroInfAtMax CONSTANT)

public:
    void CheckSettings(const sParamRange &Range) const;

    float value() const;
    void setValue(float Position);
    int networkValue() const { return mRaw; }
    void setNetworkValue(int Raw);
    int min() const { return mRange.mMin; }
    int max() const { return mRange.mMax; }
    int range() const { return mRange.mMax - mRange.mMin; }
    bool zeroAtMin() const { return mRange.mZeroAtMin; }
    bool zeroInfAtMax() const { return mRange.mZeroInfAtMax; }

public slots:
    /// For a range that the unit tells. The value stays: the unit limits it and tells that, too.
    void setRange(int Min, int Max, bool ZeroAtMin = false);

signals:
    void rangeChanged();

protected:
    cParamHubContinuousDriver(cParamHub &Hub, UWORD Id, const char *Type, const sParamRange &Range)
        : cParamHubDriver(Hub, Id, Type), mRange(Range)
    {
    }

    int mRaw = 0;

private:
    int Limited(int Raw) const;

    sParamRange mRange;
};

class cParamHubCCDriver : public cParamHubContinuousDriver {
    Q_OBJECT
    Q_PROPERTY(int valueUWORD READ valueUWORD WRITE setValueUWORD NOTIFY valueChanged)

public:
    static constexpr char TYPE[] = "CC";

    cParamHubCCDriver(cParamHub &Hub, UWORD Id, const sParamRange &Range)
        : cParamHubContinuousDriver(Hub, Id, TYPE, Range)
    {
    }

    int valueUWORD() const { return mRaw; }
    void setValueUWORD(int Raw) { setNetworkValue(Raw); }

    bool Receive(cFieldReader Data) override;
    void Pack(cZuNetMessage &Message) const override { Message.SetValues(UWORD(mRaw)); }
};

class cParamHubSWORDDriver : public cParamHubContinuousDriver {
    Q_OBJECT
    Q_PROPERTY(int valueSWORD READ valueSWORD WRITE setValueSWORD NOTIFY valueChanged)

public:
    static constexpr char TYPE[] = "SWORD";

    cParamHubSWORDDriver(cParamHub &Hub, UWORD Id, const sParamRange &Range)
        : cParamHubContinuousDriver(Hub, Id, TYPE, Range)
    {
    }

    int valueSWORD() const { return mRaw; }
    void setValueSWORD(int Raw) { setNetworkValue(Raw); }

    bool Receive(cFieldReader Data) override;
    void Pack(cZuNetMessage &Message) const override { Message.SetValues(SWORD(mRaw)); }
};

/// A level: its value is its bar. It listens only while it is watched.
class cParamHubMeterDriver : public cParamHubSWORDDriver, public cWatchedMeter {
    Q_OBJECT

public:
    cParamHubMeterDriver(cParamHub &Hub, UWORD Id, const sParamRange &Range);

    bool Listens() const override { return mListens; }

private:
    void WatchedChanged() override;
    void Listen();
    /// Until its first reading a meter shows nothing. For a gain reduction that is 0 dB.
    void ShowNothing();

    bool mListens = false;
};

/// Several numbers of one size.
class cParamHubMultiValDriver : public cParamHubDriver {
    Q_OBJECT
    Q_PROPERTY(QList<int> value READ value WRITE setValue NOTIFY valueChanged)

public:
    static constexpr char TYPE[] = "MultiVal";

    /// An item has one byte or two; signed ones have two.
    cParamHubMultiValDriver(cParamHub &Hub, UWORD Id, bool Signed, int ItemSize, int Count);
    void CheckSettings(bool Signed, int ItemSize, int Count) const;

    QList<int> value() const { return mValue; }
    void setValue(const QList<int> &Value) { Edit(mValue, Value); }

    bool Receive(cFieldReader Data) override;
    void Pack(cZuNetMessage &Message) const override;

private:
    const bool mSigned;
    const int mItemSize;
    QList<int> mValue;
};

class cParamHubStringDriver : public cParamHubDriver {
    Q_OBJECT
    Q_PROPERTY(QString value READ value WRITE setValue NOTIFY valueChanged)

public:
    static constexpr char TYPE[] = "String";

    cParamHubStringDriver(cParamHub &Hub, UWORD Id) : cParamHubDriver(Hub, Id, TYPE) { }

    QString value() const { return mValue; }
    /// Units keep texts as Latin-1: what that lacks becomes "?" here, too.
    void setValue(const QString &Value) { Edit(mValue, QString::fromLatin1(Value.toLatin1())); }

    /// Some programs send UTF-8.
    bool Receive(cFieldReader Data) override;
    void Pack(cZuNetMessage &Message) const override;

private:
    QString mValue;
};

/// The range that the unit gives another parameter. It is never sent.
class cParamHubRangeDriver : public cParamHubDriver {
    Q_OBJECT
    Q_PROPERTY(int min READ min NOTIFY rangeChanged)
    Q_PROPERTY(int max READ max NOTIFY rangeChanged)
    Q_PROPERTY(bool zeroAtMin READ zeroAtMin NOTIFY rangeChanged)

public:
    static constexpr char TYPE[] = "Range";

    cParamHubRangeDriver(cParamHub &Hub, UWORD Id) : cParamHubDriver(Hub, Id, TYPE) { }

    int min() const { return mMin; }
    int max() const { return mMax; }
    bool zeroAtMin() const { return mZeroAtMin; }

    bool Receive(cFieldReader Data) override;
    void Pack(cZuNetMessage &) const override { }

signals:
    /// For each message, also when nothing has changed.
    void rangeChanged(int Min, int Max, bool ZeroAtMin);

private:
    UWORD mMin = 0;
    UWORD mMax = 255;
    bool mZeroAtMin = false;
};
