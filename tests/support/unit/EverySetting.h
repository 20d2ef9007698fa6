#pragma once

#include "Witness.h"

#include "base/ZemUnitType.h"
#include "model/mixer/MixerConfiguration.h"

#include <QRegularExpression>

#include <functional>
#include <set>

/// Some parameters, or all, of the objects whose names begin as the pattern says.
struct sParameters {
    sParameters(const char *Pattern) : mNames(QString("^(%1)").arg(Pattern)) { }
    sParameters(const char *Pattern, UWORD First, int Count = 1) : sParameters(Pattern)
    {
        mFirst = First;
        mCount = Count;
    }
    template <class tParameter>
    sParameters(const char *Pattern, const tParameter &One) requires requires
    {
        One.mId;
    } : sParameters(Pattern, One.mId) { }
    template <class tParameter>
    sParameters(const char *Pattern, const sIndexed<tParameter> &Row) : sParameters(Pattern, Row.mFirst.mId, Row.mCount)
    {
    }
    template <class tParameter>
    sParameters(const char *Pattern, const sGrid<tParameter> &Grid)
        : sParameters(Pattern, Grid.mFirst.mId, Grid.mRows * Grid.mColumns)
    {
    }

    /// A kind is a name whose numbers are 0.
    bool IsOf(const std::string &Kind) const;
    bool Has(UWORD Id) const { return Id >= mFirst && Id - mFirst < mCount; }

    QRegularExpression mNames;
    UWORD mFirst = PARAMETER_BASE;
    int mCount = MAX_PARAMETERS;
    mutable std::unordered_map<std::string, bool> mKnownKinds;
};
using tParameterList = std::vector<sParameters>;

/// All settings of a unit. Whatever an object tells a subscriber is a setting unless EverySetting.cpp says otherwise,
/// so a new object or parameter is changed and compared without anybody's doing, or is complained of.
class cEverySetting {
public:
    cEverySetting(nZemUnitType::eZemUnitType UnitType, const cMixerConfigurationBase &Configuration)
        : mUnitType(UnitType), mConfiguration(Configuration)
    {
    }

    /// Gives each setting another value than the witness has; each round has values of its own. Meanwhile is called
    /// once for each object, while an edit is on its way; Settle lets fades end.
    void Change(cWitness &Witness, int Round, const std::function<void()> &Meanwhile,
                const std::function<void()> &Settle) const;

    /// False for what belongs to a channel or a slot that the unit does not have, or to the right half of a pair.
    std::function<bool(UWORD)> ParametersInUse(const std::string &Object) const;

    // Complaints, a line for each kind of object; empty for none.
    /// The settings that are the same in both, and the objects that have none and are not known for that.
    std::string Unchanged(const tToldState &Before, const tToldState &After) const;
    /// What was not found as expected. The exceptions must be as in the last state instead.
    std::string Differences(const tToldState &Expected, const tToldState &Found, const tParameterList &Exceptions = {},
                            const tToldState &OfExceptions = {}) const;

private:
    /// Calls Visit with each parameter that tells a setting or, if wanted, what follows from settings.
    void ForEach(const std::string &Object, const std::vector<std::string> &Values, bool DerivedToo,
                 const std::function<void(UWORD)> &Visit) const;
    void Change(cWitness &Witness, const std::string &Object, const std::vector<std::string> &Before, int Round,
                const std::function<void()> &Meanwhile) const;
    bool HasZone(int Zone) const;
    bool IsInUse(const std::string &Object) const;

    const nZemUnitType::eZemUnitType mUnitType;
    const cMixerConfiguration mConfiguration;
};

/// Gathers complaints, so that one fault in 64 channels is one line.
class cComplaints {
public:
    void Add(const std::string &Object, UWORD Id, const std::string &What);
    std::string Text() const;

    static std::string Hex(const std::string &Data);

private:
    struct sOfKind {
        std::string mFirst;
        std::set<UWORD> mIds;
    };

    std::map<std::string, sOfKind> mKinds;
};
