import QtQuick 2.15
import Varrow 1.0
import VarrowEnums 1.0

/// Which tools a block has, by its key, and the listen bus that they share.
/// No singleton: that would load with every control, also where the application has not registered its types.
QtObject {
    /// `listen` and `alsoListen` are points of the listen bus, `copy` is a mode of copying and resetting, `library` a type
    /// of entries or a function of channel and backend that tells it.
    readonly property var table: ({
        channel: { listen: MonitorPointEnum.MONITOR_FADER,
                   library: channel => channel.isInputChannel ? LibraryEntryType.LIBRARY_ENTRY_INPUT
                                                              : LibraryEntryType.LIBRARY_ENTRY_ZONE },
        source: { listen: MonitorPointEnum.MONITOR_TRIM,
                  alsoListen: MonitorPointEnum.MONITOR_PREAMP, alsoListenText: qsTr("Listen to preamp") },
        gate: { listen: MonitorPointEnum.MONITOR_GATE,
                alsoListen: MonitorPointEnum.MONITOR_GATE_SC_FILTER, alsoListenText: qsTr("Listen to side chain"),
                copy: ChannelCopyResetMode.CHANNEL_COPY_GATE, library: LibraryEntryType.LIBRARY_ENTRY_GATE },
        insert: { listen: MonitorPointEnum.MONITOR_INSERT_RETURN_A },
        insertA: { listen: MonitorPointEnum.MONITOR_INSERT_RETURN_A },
        insertB: { listen: MonitorPointEnum.MONITOR_INSERT_RETURN_B },
        peq: { listen: MonitorPointEnum.MONITOR_PEQ,
               copy: ChannelCopyResetMode.CHANNEL_COPY_PEQ, library: LibraryEntryType.LIBRARY_ENTRY_PEQ },
        geq: { listen: MonitorPointEnum.MONITOR_GEQ_PEQ, copy: ChannelCopyResetMode.CHANNEL_COPY_GEQ,
               library: (channel, backend) => backend.unitTypeIsGEQ ? LibraryEntryType.LIBRARY_ENTRY_GEQ
                                                                    : LibraryEntryType.LIBRARY_ENTRY_PEQ },
        comp: { listen: MonitorPointEnum.MONITOR_COMP,
                alsoListen: MonitorPointEnum.MONITOR_COMP_SC_FILTER, alsoListenText: qsTr("Listen to side chain"),
                copy: ChannelCopyResetMode.CHANNEL_COPY_COMP, library: LibraryEntryType.LIBRARY_ENTRY_COMP },
        delay: { listen: MonitorPointEnum.MONITOR_DELAY,
                 copy: ChannelCopyResetMode.CHANNEL_COPY_DELAY, library: LibraryEntryType.LIBRARY_ENTRY_DELAY },
        mixer: { listen: MonitorPointEnum.MONITOR_AMM },
        limiter: { listen: MonitorPointEnum.MONITOR_LIMITER,
                   copy: ChannelCopyResetMode.CHANNEL_COPY_LIMITER, library: LibraryEntryType.LIBRARY_ENTRY_LIMITER },
        ambient: { copy: ChannelCopyResetMode.CHANNEL_COPY_ANC, library: LibraryEntryType.LIBRARY_ENTRY_ANC },
        sources: { copy: ChannelCopyResetMode.CHANNEL_COPY_SELECTOR,
                   library: LibraryEntryType.LIBRARY_ENTRY_SOURCE_SELECT },
        crossover: { library: zone => zone.numberOfXOvers > 0
                                      ? LibraryEntryType.LIBRARY_ENTRY_XOVER_2WAY + zone.numberOfXOvers - 2 : undefined }
    })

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
