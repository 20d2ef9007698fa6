#pragma once

#include "ChannelDirectory.h"

#include "ui/grids/MatrixGrid.h"

/// The headers of the channels that exist, with number as index, name and colour. A stereo pair is its left channel.
/// Those of rows are labelled "3/4: Tape", those of columns "3/4".
QVector<sGridHeader> ChannelRows(cKnownChannels &Channels);
QVector<sGridHeader> ChannelColumns(cKnownChannels &Channels);

/// From now on the grid is built anew when names, colours, pairs or zones change.
void FollowChannels(cMatrixGrid &Grid, const cChannelDirectory &Channels);
