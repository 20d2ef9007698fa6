#pragma once

#include "base/ZemUnitType.h"

#include <string>

class cUserProfile;

/// The unit that pages work with, as it has introduced itself.
struct sConnectedUnit {
    /// Where links and look-ups find an object of the unit.
    std::string ConnectedUnitPath(const std::string &ObjectName) const { return mPathPrefix + ObjectName; }
    /// The prefix without its "/".
    std::string NameInPaths() const { return mPathPrefix.substr(0, mPathPrefix.size() - 1); }
    /// Whether a name or an address means this unit. Names may be Latin-1 or UTF-8.
    bool IsCalled(const std::string &Text) const
    {
        return !Text.empty() && (Text == NameInPaths() || Text == mAddress || Text == mName ||
                                 Text == QString::fromLatin1(mName.c_str()).toStdString());
    }

    /// The name or address by which the connection was made, and "/"; nothing for the unit of this process.
    std::string mPathPrefix;
    /// Who is logged in, as the unit has that user now; only while there are pages.
    const cUserProfile *mUser = nullptr;
    /// The unit does not answer, so what pages show of it may be out of date.
    bool mIsSilent = false;
    /// What follows stays after the end of a connection, except the type.
    nZemUnitType::eZemUnitType mType = nZemUnitType::NUMBER_OF_ZEM_UNIT_TYPES;
    int mNumberOfInputs = 1;
    int mNumberOfMixes = 1;
    int mNumberOfMicPres = 1;
    int mNumberOfLocalOutputs = 0;
    int mNumberOfPlaybackSlots = 0;
    int mNumberOfExpanderReturns = 0;
    int mNumberOfAECChannels = 0;
    /// Latin-1.
    std::string mName = {};
    std::string mAddress = {};
};
