#pragma once

#include "EverySetting.h"

#include <QObject>

#include <set>

/// Knows every QObject that this thread makes while it lives, whoever holds it: all backends, hubs and drivers.
class cApplicationWitness {
public:
    /// The class and the plain properties of each object.
    using tProperties = std::multiset<QString>;

    cApplicationWitness();
    ~cApplicationWitness();

    /// Reading makes what is made on demand, as pages do; its values come later.
    tProperties ReadProperties() const;
    std::vector<QObject *> Objects() const;
    std::size_t NumberOfObjects() const;
    /// Whether a backend is still gathering a burst of changes.
    bool HasWorkPutOff() const;
    /// Complains of the first object of each class that has no twin among the old ones.
    static std::string Unmatched(const tProperties &New, const tProperties &Old);

    /// Complains of each driver of a hub that holds something else than its object of the unit tells.
    std::string UntrueDrivers(const tToldState &Unit, const cEverySetting &Settings, int &Compared) const;
};
