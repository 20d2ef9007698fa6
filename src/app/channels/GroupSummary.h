#pragma once

#include <QString>

#include <functional>

class cPageContext;

struct sSummaryForm {
    QString mHeading;
    const char *mSeparator;
    /// Stands before the number of those that are not named.
    const char *mBeforeOthers;
    int mMostNamed;
};

/// The control groups of which something is a member, each with its level, the muted ones first. Empty for none.
QString GroupSummary(cPageContext &Context, const sSummaryForm &Form, const std::function<bool(int Group)> &IsMember);
