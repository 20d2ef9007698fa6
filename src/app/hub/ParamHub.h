#pragma once

#include "ParameterPost.h"
#include "ParamHubDrivers.h"

#include "model/protocol/Parameter.h"
#include "zunet/objects/PollLocked.h"

#include <set>

/// The application's mirror of one object of the unit, its target. It has the target's parameters by the same numbers,
/// and a driver for each that a page uses: what the unit tells reaches the drivers, what the user sets goes to the unit
/// with the next tick, once for each parameter, or as soon as its link is made.
///
/// GUI thread. A hub can be deleted at any moment, also while its links are being made.
class cParamHub : public QObject {
    Q_OBJECT

public:
    /// Without a target path the drivers just hold values.
    cParamHub(const std::string &Name, const std::string &TargetPath, UWORD NumberOfParameters,
              cParameterPost::eCarried Carried = cParameterPost::eParametersOnly);
    ~cParamHub() override;

    /// The driver of a parameter, made and linked when it is asked for first. Null, with an error trace, when the hub
    /// has no such parameter or a driver of another type.
    cParamHubBoolDriver *Driver(const sFlagParameter &Parameter);
    cParamHubUBYTEDriver *Driver(const sByteParameter &Parameter);
    cParamHubCCDriver *Driver(const sWordParameter &Parameter);
    cParamHubCCDriver *Driver(const sGainParameter &Parameter) { return Driver(Parameter.AsWord()); }
    cParamHubSWORDDriver *Driver(const sSignedParameter &Parameter);
    /// A meter's driver listens only while it is watched.
    cParamHubMeterDriver *Driver(const sMeterParameter &Parameter);
    cParamHubStringDriver *Driver(const sTextParameter &Parameter);
    cParamHubMultiValDriver *Driver(const sListParameter<UBYTE> &Parameter);
    cParamHubMultiValDriver *Driver(const sListParameter<UWORD> &Parameter);
    cParamHubMultiValDriver *Driver(const sListParameter<SWORD> &Parameter);
    cParamHubRangeDriver *Driver(const sRangeParameter &Parameter);

    /// The same by number, for parameters that are known only at run time.
    cParamHubBoolDriver *BoolDriverForParam(UWORD Id, bool Inverted = false);
    cParamHubUBYTEDriver *UBYTEDriverForParam(UWORD Id);
    cParamHubCCDriver *CCDriverForParam(UWORD Id, UWORD Min, UWORD Max, bool ZeroAtMin = false,
                                        bool ZeroInfAtMax = false);
    cParamHubCCDriver *GainDriverForParam(UWORD Id, UWORD Min, UWORD Max, bool ZeroAtMin);
    cParamHubCCDriver *BalanceDriverForParam(UWORD Id);
    cParamHubSWORDDriver *SWORDDriverForParam(UWORD Id, SWORD Min, SWORD Max);
    cParamHubMultiValDriver *MultiUBYTEDriverForParam(UWORD Id, int Count);
    cParamHubMultiValDriver *MultiUWORDDriverForParam(UWORD Id, int Count);
    cParamHubMultiValDriver *MultiSWORDDriverForParam(UWORD Id, int Count);
    cParamHubStringDriver *StringDriverForParam(UWORD Id);
    cParamHubRangeDriver *RangeDriverForParam(UWORD Id);

    const std::string &GetTargetPath() const { return mTargetPath; }
    /// Lets all drivers follow another object, or none. KeepLinks leaves those to the old one in place.
    void Retarget(const std::string &TargetPath, bool KeepLinks = false);
    /// The target has gone, and its links with it; this one, or none, takes its place. One of the same path gets the
    /// edits that wait, and once more those that the former one has not answered.
    void TargetReplaced(const std::string &TargetPath);
    /// Fetches the present value.
    void RefreshLink(UWORD Id);
    /// The parameter's driver goes; another one may follow.
    void ClearParam(UWORD Id);
    /// For parameters whose present value the target can't tell: links that are made from now on don't ask for it.
    void SetSyncForParam(UWORD Id, bool Sync);

    /// Has firstMessageReceivedSignal come once more: for the next value of this parameter, or with 0 for that of any.
    void RequestSignalOnFirstMessage(UWORD Id) { mAwaited = Id; }

    /// A driver of this hub sends its value.
    void Send(const cParamHubDriver &Driver);
    void ListeningChanged(const cParamHubDriver &Driver);

    /// Called with the number of values that have just reached the drivers of a hub. Connecting shows its progress by
    /// them; at other times it is empty.
    static inline std::function<void(int)> mUpdateCallback;

signals:
    /// The first value of all has come, or the one that was asked for.
    void firstMessageReceivedSignal();

private:
    template <class tDriver, class... tSettings>
    tDriver *DriverForParam(UWORD Id, const tSettings &...Settings);
    cParamHubDriver *DriverOf(UWORD Id) const;
    void Link(UWORD Id, bool Remove = false);
    void LinkAll(bool Remove = false);
    void ApplyValues();

    const std::string mName;
    std::string mTargetPath;
    std::vector<cParamHubDriver *> mDrivers;
    std::set<UWORD> mUnsynced;
    std::optional<UWORD> mAwaited = 0;
    /// Memory for the next values.
    std::vector<UBYTE> mSpare;
    /// Last, so that it finds the rest complete.
    cPollLocked<cParameterPost> mPost;
};
