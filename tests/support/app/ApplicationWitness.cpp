/*
 * Keeps a set of the QObjects that are created on one thread while a witness lives, fed by the
 * hooks that Qt calls for each object. From that set it tells whether short timers are pending,
 * writes the properties of backends as text so that two readings can be compared, and checks the
 * values held by parameter drivers against what the unit has told.
 */
#include "ApplicationWitness.h"

#include "app/hub/ParamHub.h"

#include <QMetaProperty>
#include <QTimer>

#include <unordered_set>

/// Where Qt lets debuggers hear of objects that come and go.
extern Q_CORE_EXPORT quintptr qtHookData[];

namespace {

// Positions in Qt's hook table: the first is called for each new QObject, the second for each one
// destroyed.
constexpr int ADD_HOOK = 3;
constexpr int REMOVE_HOOK = 4;

// Set only on the thread that made the witness. The hooks run on whichever thread creates or
// destroys an object, and this keeps the others away from Known, which has no lock.
thread_local bool IsWatched = false;
std::unordered_set<QObject *> Known;

// Called from QObject's constructor, when the derived class does not exist yet, so the pointer may
// be stored but not examined.
void Add(QObject *Object)
{
    if (IsWatched)
        Known.insert(Object);
}

void Remove(QObject *Object)
{
    if (IsWatched)
        Known.erase(Object);
}

/// Empty for what is no plain value.
QString TextOf(const QVariant &Value)
{
    // A QStringList counts as convertible to a string, but yields text only if it has one item, so
    // it is taken item by item below.
    if (Value.canConvert<QString>() && Value.userType() != QMetaType::QStringList)
        return Value.toString();
    QStringList Items;
    // Only the values of a map are kept, in the order of their keys: {a: 1, b: [2, 3]} becomes
    // "1,2,3".
    if (Value.canConvert<QVariantMap>()) {
        for (const QVariant &Item : Value.toMap())
            Items << TextOf(Item);
    } else if (Value.canConvert<QVariantList>()) {
        for (const QVariant &Item : Value.value<QSequentialIterable>())
            Items << TextOf(Item);
    }
    return Items.join(',');
}

// Gives the driver's value as the bytes of a message, the form in which the unit's values are
// held. The length is passed on because the bytes may contain zeros.
std::string DataOf(const cParamHubDriver &Driver)
{
    cZuNetMessage Message;
    if (const auto *Range = qobject_cast<const cParamHubRangeDriver *>(&Driver))
        Message.SetValues(UWORD(Range->min()), UWORD(Range->max()), Range->zeroAtMin());
    else
        Driver.Pack(Message);
    return {reinterpret_cast<const char *>(Message.mData.get()), Message.mLength};
}

} // namespace

cApplicationWitness::cApplicationWitness()
{
    IsWatched = true;
    qtHookData[ADD_HOOK] = quintptr(&Add);
    qtHookData[REMOVE_HOOK] = quintptr(&Remove);
}

cApplicationWitness::~cApplicationWitness()
{
    // The hooks stay installed and do nothing once this is false. The flag belongs to the thread,
    // so a witness has to be destroyed where it was made.
    IsWatched = false;
    Known.clear();
}

std::vector<QObject *> cApplicationWitness::Objects() const
{
    return {Known.begin(), Known.end()};
}

std::size_t cApplicationWitness::NumberOfObjects() const
{
    return Known.size();
}

bool cApplicationWitness::HasWorkPutOff() const
{
    // Those that run longer are time limits.
    constexpr int LONGEST_MILLISECONDS = 1000;

    // Repeating timers don't count, as they would never let the application come to rest.
    return std::ranges::any_of(Known, [](QObject *Object) {
        const auto *Timer = qobject_cast<QTimer *>(Object);
        return Timer && Timer->isActive() && Timer->isSingleShot() && Timer->interval() <= LONGEST_MILLISECONDS;
    });
}

cApplicationWitness::tProperties cApplicationWitness::ReadProperties() const
{
    tProperties All;
    // Goes through a copy, since reading a property may create or destroy objects and so change
    // Known. The check below skips those that have gone in the meantime.
    for (QObject *Object : Objects()) {
        if (!Known.contains(Object) || qobject_cast<cParamHubDriver *>(Object))
            continue;
        const QMetaObject &Class = *Object->metaObject();
        QString Text;
        // Starts after the properties that every QObject has, such as objectName.
        for (int i = QObject::staticMetaObject.propertyCount(); i < Class.propertyCount(); ++i) {
            const QString Value = TextOf(Class.property(i).read(Object));
            if (!Value.isEmpty())
                Text += QString(" %1=%2").arg(Class.property(i).name(), Value);
        }
        // Qt's own are no backends, and the time moves on.
        if (!Text.isEmpty() && Class.className()[0] != 'Q' && !Object->inherits("cDateTimeUIManager"))
            All.insert(Class.className() + Text);
    }
    return All;
}

// Both sets have to be sorted for the differences. Entries of one class are then neighbours, so
// comparing with the previous class is enough to report each class once.
std::string cApplicationWitness::Unmatched(const tProperties &New, const tProperties &Old)
{
    std::vector<QString> OnlyNew, OnlyOld;
    std::ranges::set_difference(New, Old, std::back_inserter(OnlyNew));
    std::ranges::set_difference(Old, New, std::back_inserter(OnlyOld));
    QString Text, Class;
    for (const QString &Object : OnlyNew) {
        if (Class == Object.section(' ', 0, 0))
            continue;
        Class = Object.section(' ', 0, 0);
        // A class name sorts just before its own entries, "cGain" before "cGain value=3", so this
        // finds the first old entry of the class if there is one.
        const auto Stale = std::ranges::lower_bound(OnlyOld, Class);
        Text += QString("new: %1\nold: %2\n").arg(Object, Stale == OnlyOld.end() ? "none" : *Stale);
    }
    return Text.toStdString();
}

// Adds to Compared without resetting it, so a caller can sum up several calls and see whether
// anything was compared at all.
std::string cApplicationWitness::UntrueDrivers(const tToldState &Unit, const cEverySetting &Settings,
                                               int &Compared) const
{
    cComplaints Complaints;
    // Holds one predicate for each target, so the settings are asked once per target and not once
    // per driver.
    std::map<std::string, std::function<bool(UWORD)>> InUse;
    for (QObject *Object : Known) {
        const auto *Driver = qobject_cast<cParamHubDriver *>(Object);
        if (!Driver)
            continue;
        // Relies on every driver having a cParamHub as its parent; the cast does not check.
        const std::string &Target = static_cast<cParamHub *>(Driver->parent())->GetTargetPath();
        // Meters come from the application's own repeater.
        if (Target.empty() || Target.starts_with("SM "))
            continue;
        if (!Unit.contains(Target)) {
            Complaints.Add(Target, 0, "has a driver, but is not there");
            continue;
        }
        if (!InUse.contains(Target))
            InUse[Target] = Settings.ParametersInUse(Target);
        if (!InUse[Target](Driver->GetId()))
            continue;
        // Parameter ids count from PARAMETER_BASE, so PARAMETER_BASE + 2 is entry 2.
        const std::string &Told = Unit.at(Target).at(Driver->GetId() - PARAMETER_BASE);
        const std::string Held = DataOf(*Driver);
        // Adds 1 or 0. An empty entry means that nothing was told, and is neither counted nor
        // complained of.
        Compared += !Told.empty();
        // Texts are told in fields of a fixed length.
        if (!Told.empty() && !Told.starts_with(Held))
            Complaints.Add(Target, Driver->GetId(),
                           "is " + cComplaints::Hex(Told) + ", its driver " + cComplaints::Hex(Held));
    }
    return Complaints.Text();
}
