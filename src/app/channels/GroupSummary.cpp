/*
 * Builds a one-line text on the control groups that the caller's predicate accepts, reading level
 * and mute from the mixer hub at each call.
 */
#include "GroupSummary.h"

#include "app/context/PageContext.h"

static QString LevelText(UWORD Level)
{
    if (Level == 0)
        return "-Inf dB";
    const GAIN Gain = UWORDToGain(Level);
    // The gain counts in steps of 1/256 dB: 640 gives "+2.5 dB" and -1536 gives "-6.0 dB". Only
    // the plus sign has to be added by hand.
    return QString(Gain > 0 ? "+%1 dB" : "%1 dB").arg(Gain / 256.0, 0, 'f', 1);
}

QString GroupSummary(cPageContext &Context, const sSummaryForm &Form, const std::function<bool(int)> &IsMember)
{
    QStringList Muted;
    QStringList Open;
    for (const cKnownChannel &Group : Context.mChannels.mGroups) {
        const int Number = Group.Number();
        if (!IsMember(Number))
            continue;
        const auto Level = UWORD(Context.mMixer.Driver(nMixer::GROUP_LEVEL[Number])->networkValue());
        if (Context.mMixer.Driver(nMixer::GROUP_MUTE[Number])->value())
            Muted.append(Group.Name() + QObject::tr(": MUTED"));
        else
            Open.append(Group.Name() + ": " + LevelText(Level));
    }
    // Muted groups come first so that they are the last to be cut off by mMostNamed.
    const QStringList All = Muted + Open;
    if (All.isEmpty())
        return {};
    const QString Named = Form.mHeading + All.mid(0, Form.mMostNamed).join(Form.mSeparator);
    // With five groups and mMostNamed at 3, three are named and "(+2 others...)" follows; with
    // three or fewer the result is not positive and nothing is added.
    const int Others = All.size() - Form.mMostNamed;
    return Others > 0 ? Named + Form.mBeforeOthers + QObject::tr("(+%1 others...)").arg(Others) : Named;
}
