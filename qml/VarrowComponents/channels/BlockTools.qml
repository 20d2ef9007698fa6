import QtQuick 2.15
import Varrow 1.0
import VarrowEnums 1.0

/// What the pages' tools of blocks share: the type of a block's library, and the listen bus.
/// No singleton: that would load with every control, also where the application has not registered its types.
QtObject {
    /// A type of entries, -1 for none. Some depend on what the channel has now.
    function libraryOf(block, channel) {
        if (block.key === "channel")
            return channel.isInputChannel ? LibraryEntryType.LIBRARY_ENTRY_INPUT : LibraryEntryType.LIBRARY_ENTRY_ZONE
        if (block.key === "crossover" && channel.numberOfXOvers > 0)
            return LibraryEntryType.LIBRARY_ENTRY_XOVER_2WAY + channel.numberOfXOvers - 2
        return systemManager.blockTools(block.key === "geq" && !block.backend.unitTypeIsGEQ ? "peq" : block.key).library
    }

    /// The way is -1 for the channel itself.
    function isListening(channel, way, point) {
        const heard = systemManager.monitorPoint
        return heard.point === point && heard.way === way
               && channel.channelNumber === (channel.isInputChannel ? heard.input : heard.zone)
    }
    /// The point that is listened to already goes off.
    function toggleListening(channel, way, point) {
        if (isListening(channel, way, point))
            systemManager.monitorClear()
        else if (channel.isInputChannel)
            systemManager.monitorInputPoint(channel.channelNumber, point)
        else if (way < 0)
            systemManager.monitorZonePoint(channel.channelNumber, point)
        else
            systemManager.monitorXOverPoint(channel.channelNumber, way, point)
    }
}
