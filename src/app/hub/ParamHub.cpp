/*
 * Carries parameter values between drivers and one object of the unit. A driver is made on first
 * request, kept in the slot of its number and linked if it listens. Values that arrive wait in
 * mPost until ApplyValues hands them to the drivers; the other way, Send packs a driver's value
 * into a message and leaves it to mPost. Retarget moves the links while the old target still
 * exists, TargetReplaced makes new ones after it has gone.
 */
#include "ParamHub.h"

#include "base/Trace.h"
#include "model/protocol/Mixer.h"
#include "zunet/objects/SystemBuilder.h"

#include <QPointer>

// The queued call brings ApplyValues to the hub's own thread, whichever thread the post calls
// from. Qt discards the call if the hub is deleted before it runs.
cParamHub::cParamHub(const std::string &Name, const std::string &TargetPath, UWORD NumberOfParameters,
                     cParameterPost::eCarried Carried)
    : mName(Name), mTargetPath(TargetPath), mDrivers(NumberOfParameters),
      mPost(
          Name, NumberOfParameters,
          [this] { QMetaObject::invokeMethod(this, &cParamHub::ApplyValues, Qt::QueuedConnection); }, Carried)
{
}

cParamHub::~cParamHub()
{
    // Edits that still wait go out now, so that a setting made just before the hub is deleted
    // isn't lost.
    mPost->SendEdits();
}

// Slots count from PARAMETER_BASE: a hub with 10 parameters has drivers for PARAMETER_BASE to
// PARAMETER_BASE + 9. Null also means that the number is valid but nobody has asked for its driver
// yet.
cParamHubDriver *cParamHub::DriverOf(UWORD Id) const
{
    return Id >= PARAMETER_BASE && Id - PARAMETER_BASE < int(mDrivers.size()) ? mDrivers[Id - PARAMETER_BASE] : nullptr;
}

// The settings shape a driver only when it is made. A later request gets the same driver, whose
// CheckSettings compares the settings but doesn't change them, so the first request decides.
template <class tDriver, class... tSettings>
tDriver *cParamHub::DriverForParam(UWORD Id, const tSettings &...Settings)
{
    if (Id < PARAMETER_BASE || Id - PARAMETER_BASE >= int(mDrivers.size())) {
        ERR_TRACE("Invalid param %d requested", Id);
        return nullptr;
    }
    cParamHubDriver *&Driver = mDrivers[Id - PARAMETER_BASE];
    if (!Driver) {
        auto *Made = new tDriver(*this, Id, Settings...);
        Driver = Made;
        if (Made->Listens())
            Link(Id);
        return Made;
    }
    auto *Known = qobject_cast<tDriver *>(Driver);
    if (Known)
        Known->CheckSettings(Settings...);
    else
        ERR_TRACE("Requested %s driver for param %d but %sw driver already in use", tDriver::TYPE, Id,
                  Driver->GetType());
    return Known;
}

cParamHubBoolDriver *cParamHub::Driver(const sFlagParameter &Parameter)
{
    return BoolDriverForParam(Parameter.mId, Parameter.mInverted);
}

cParamHubUBYTEDriver *cParamHub::Driver(const sByteParameter &Parameter)
{
    return UBYTEDriverForParam(Parameter.mId);
}

cParamHubCCDriver *cParamHub::Driver(const sWordParameter &Parameter)
{
    return CCDriverForParam(Parameter.mId, Parameter.mMin, Parameter.mMax, Parameter.mZeroAtMin,
                            Parameter.mZeroInfAtMax);
}

cParamHubSWORDDriver *cParamHub::Driver(const sSignedParameter &Parameter)
{
    return SWORDDriverForParam(Parameter.mId, Parameter.mMin, Parameter.mMax);
}

cParamHubMeterDriver *cParamHub::Driver(const sMeterParameter &Parameter)
{
    // Stands before the driver is made, because Link reads mUnsynced at the moment it makes a
    // link.
    SetSyncForParam(Parameter.mId, Parameter.mSync);
    return DriverForParam<cParamHubMeterDriver>(Parameter.mId, sParamRange{GainOf(Parameter.mBottom), 0});
}

cParamHubStringDriver *cParamHub::Driver(const sTextParameter &Parameter)
{
    return StringDriverForParam(Parameter.mId);
}

cParamHubMultiValDriver *cParamHub::Driver(const sListParameter<UBYTE> &Parameter)
{
    return MultiUBYTEDriverForParam(Parameter.mId, Parameter.mCount);
}

cParamHubMultiValDriver *cParamHub::Driver(const sListParameter<UWORD> &Parameter)
{
    return MultiUWORDDriverForParam(Parameter.mId, Parameter.mCount);
}

cParamHubMultiValDriver *cParamHub::Driver(const sListParameter<SWORD> &Parameter)
{
    return MultiSWORDDriverForParam(Parameter.mId, Parameter.mCount);
}

cParamHubRangeDriver *cParamHub::Driver(const sRangeParameter &Parameter)
{
    return RangeDriverForParam(Parameter.mId);
}

cParamHubBoolDriver *cParamHub::BoolDriverForParam(UWORD Id, bool Inverted)
{
    return DriverForParam<cParamHubBoolDriver>(Id, Inverted);
}

cParamHubUBYTEDriver *cParamHub::UBYTEDriverForParam(UWORD Id)
{
    return DriverForParam<cParamHubUBYTEDriver>(Id);
}

cParamHubCCDriver *cParamHub::CCDriverForParam(UWORD Id, UWORD Min, UWORD Max, bool ZeroAtMin, bool ZeroInfAtMax)
{
    return DriverForParam<cParamHubCCDriver>(Id, sParamRange{Min, Max, ZeroAtMin, ZeroInfAtMax});
}

cParamHubCCDriver *cParamHub::GainDriverForParam(UWORD Id, UWORD Min, UWORD Max, bool ZeroAtMin)
{
    return CCDriverForParam(Id, Min, Max, ZeroAtMin);
}

// The upper limit is that of the first zone's balance, whatever parameter is asked for.
cParamHubCCDriver *cParamHub::BalanceDriverForParam(UWORD Id)
{
    return CCDriverForParam(Id, 0, nMixer::ZONE_BALANCE[0].mMax);
}

cParamHubSWORDDriver *cParamHub::SWORDDriverForParam(UWORD Id, SWORD Min, SWORD Max)
{
    return DriverForParam<cParamHubSWORDDriver>(Id, sParamRange{Min, Max});
}

cParamHubMultiValDriver *cParamHub::MultiUBYTEDriverForParam(UWORD Id, int Count)
{
    return DriverForParam<cParamHubMultiValDriver>(Id, false, 1, Count);
}

cParamHubMultiValDriver *cParamHub::MultiUWORDDriverForParam(UWORD Id, int Count)
{
    return DriverForParam<cParamHubMultiValDriver>(Id, false, 2, Count);
}

cParamHubMultiValDriver *cParamHub::MultiSWORDDriverForParam(UWORD Id, int Count)
{
    return DriverForParam<cParamHubMultiValDriver>(Id, true, 2, Count);
}

cParamHubStringDriver *cParamHub::StringDriverForParam(UWORD Id)
{
    return DriverForParam<cParamHubStringDriver>(Id);
}

cParamHubRangeDriver *cParamHub::RangeDriverForParam(UWORD Id)
{
    return DriverForParam<cParamHubRangeDriver>(Id);
}

// Both ends of a link have the same number. The target's end is built from the present
// mTargetPath, so old links must be removed before that path changes.
void cParamHub::Link(UWORD Id, bool Remove)
{
    if (mTargetPath.empty())
        return;
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = Id,
                                          .mDestParam = Id,
                                          .mSourcePath = mTargetPath,
                                          .mDestinationPath = mName,
                                          .mSync = !mUnsynced.contains(Id),
                                          .mRemove = Remove,
                                          .mOnlyListens = true},
                                         true);
}

void cParamHub::LinkAll(bool Remove)
{
    for (const cParamHubDriver *Driver : mDrivers) {
        if (Driver && Driver->Listens())
            Link(Driver->GetId(), Remove);
    }
}

// The old links are removed inside LeaveTarget, while mTargetPath still names the old object. With
// an empty new path LinkAll does nothing, and the drivers just hold their values.
void cParamHub::Retarget(const std::string &TargetPath, bool KeepLinks)
{
    mPost->LeaveTarget([&] {
        if (!KeepLinks)
            LinkAll(true);
    });
    mTargetPath = TargetPath;
    LinkAll();
}

void cParamHub::TargetReplaced(const std::string &TargetPath)
{
    // Must be compared before mTargetPath is overwritten. Only a successor of the same path gets
    // the unanswered edits again, and it gets the drivers' present values, not the ones first
    // sent.
    const bool HasSuccessor = TargetPath == mTargetPath;
    // Without a target there are neither links nor edits.
    const auto Unanswered = mTargetPath.empty() ? std::vector<UWORD>() : mPost->TargetGone(HasSuccessor);
    mTargetPath = TargetPath;
    for (const UWORD Id : Unanswered) {
        if (const cParamHubDriver *Driver = DriverOf(Id); Driver && HasSuccessor)
            Send(*Driver);
    }
    LinkAll();
}

// A new link with sync brings the present value, so the existing one is removed and made again.
// For a parameter in mUnsynced this renews the link without asking for a value.
void cParamHub::RefreshLink(UWORD Id)
{
    if (const cParamHubDriver *Driver = DriverOf(Id); !Driver || !Driver->Listens())
        return;
    Link(Id, true);
    Link(Id);
}

// Once the slot is empty, Send and ListeningChanged ignore the old driver, and the next request
// makes a new one. The old driver is deleted later because the call may come from one of its own
// signals.
void cParamHub::ClearParam(UWORD Id)
{
    cParamHubDriver *Driver = DriverOf(Id);
    if (!Driver)
        return;
    Link(Id, true);
    mPost->DropEdit(Id);
    mDrivers[Id - PARAMETER_BASE] = nullptr;
    Driver->deleteLater();
}

void cParamHub::SetSyncForParam(UWORD Id, bool Sync)
{
    if (Sync)
        mUnsynced.erase(Id);
    else
        mUnsynced.insert(Id);
}

void cParamHub::Send(const cParamHubDriver &Driver)
{
    // A driver that ClearParam has taken out still exists until the event loop deletes it; it must
    // not send in place of its successor.
    if (mTargetPath.empty() || DriverOf(Driver.GetId()) != &Driver)
        return;
    cZuNetMessage Value;
    Value.mMethod = Driver.GetId();
    Driver.Pack(Value);
    mPost->Send(Value, !mUnsynced.contains(Driver.GetId()));
}

void cParamHub::ListeningChanged(const cParamHubDriver &Driver)
{
    if (DriverOf(Driver.GetId()) == &Driver)
        Link(Driver.GetId(), !Driver.Listens());
}

void cParamHub::ApplyValues()
{
    // Takes over the memory of the last run. Should a receiver cause a nested call, that one finds
    // mSpare empty and works with a buffer of its own.
    std::vector<UBYTE> Values = std::move(mSpare);
    mPost->TakeValues(Values);
    // Who hears of a value may delete the hub.
    const QPointer<cParamHub> Alive = this;
    int Count = 0;
    bool IsAwaited = false;
    cParameterPost::ForEachValue(Values, [&](UWORD Id, std::span<const UBYTE> Data) {
        ++Count;
        // mAwaited starts as 0, so the very first value counts. After a hit it is empty and
        // matches nothing until the next request. If 40 is requested, values of 39 and 41 pass by
        // and 40 raises the signal.
        if (mAwaited == 0 || mAwaited == Id) {
            IsAwaited = true;
            mAwaited.reset();
        }
        cParamHubDriver *Driver = DriverOf(Id);
        if (Driver && !Driver->Receive({Data.data(), Data.size()}))
            ERR_TRACE("Message too short: %s, Method: 0x%X, Length: %d", mName.c_str(), Id, int(Data.size()));
        return !Alive.isNull();
    });
    // Up to here only local variables may be used after a driver has received; what follows
    // touches members.
    if (!Alive)
        return;
    mSpare = std::move(Values);
    if (mUpdateCallback)
        mUpdateCallback(Count);
    // Comes after all values have reached their drivers, and last, since a receiver may delete the
    // hub.
    if (IsAwaited)
        emit firstMessageReceivedSignal();
}
