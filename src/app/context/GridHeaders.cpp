/*
 * Turns the existing channels into grid headers and keeps a grid in step with them. Rows are the
 * columns with longer labels, so both list the same channels in the same order.
 */
#include "GridHeaders.h"

QVector<sGridHeader> ChannelColumns(cKnownChannels &Channels)
{
    QVector<sGridHeader> Headers;
    for (const cKnownChannel &Channel : Channels) {
        // The left half stands for both: channels 2 and 3 as a pair give one header "3/4" with
        // index 2. Indices are channel numbers and may have gaps.
        if (Channel.Exists() && !Channel.IsRight())
            Headers.append({.mIndex = Channel.Number(),
                            .mLabel = NumberText(Channel.Number(), Channel.IsLeft()),
                            .mName = Channel.Name(),
                            .mColour = Channel.Colour()});
    }
    return Headers;
}

QVector<sGridHeader> ChannelRows(cKnownChannels &Channels)
{
    QVector<sGridHeader> Headers = ChannelColumns(Channels);
    for (sGridHeader &Header : Headers)
        Header.mLabel = Channels[Header.mIndex].NumberedName();
    return Headers;
}

void FollowChannels(cMatrixGrid &Grid, const cChannelDirectory &Channels)
{
    // Names and colours leave the indices valid, so this refresh can wait.
    QObject::connect(&Channels, &cChannelDirectory::NameOrColourChanged, &Grid, &cMatrixGrid::ScheduleRefresh);
    // At once: no click must reach a channel that has gone.
    for (const auto Signal : {&cChannelDirectory::InputsChanged, &cChannelDirectory::ZonesChanged})
        QObject::connect(&Channels, Signal, &Grid, &cMatrixGrid::Refresh);
}
