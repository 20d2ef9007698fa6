import QtQuick 2.15
import VarrowComponents 1.0

/// One zone among many.
ChannelColumn {
    id: strip

    details: Column {
        StripSources { width: parent.width; channel: strip.channel; onOpened: strip.opened("sources") }
        StripRouting { width: parent.width; channel: strip.channel; onOpened: strip.opened(block) }
        // A mono zone keeps the place, so that all faders stand in line.
        Item {
            width: parent.width
            height: balance.height

            Balance {
                id: balance
                width: parent.width
                channel: strip.channel
            }
        }
    }
}
