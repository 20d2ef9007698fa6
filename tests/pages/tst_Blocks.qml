import QtQuick 2.15

/// Works on the blocks of inputs and zones, beside another program that changes what they belong to.
PageTest {
    unit: "Zem-16"

    function choose(name, label) {
        const choice = wanted(name, item => item.labels !== undefined)
        choice.choose(choice.labels.indexOf(label))
    }
    /// Presses the handle, calls during(moveBy) and lets go. moveBy returns how far the handle is from the pointer.
    function hold(name, during) {
        rest()
        const handle = wanted(name), graph = handle.parent, centre = () => handle.mapToItem(graph, 20, 20), from = centre()
        mousePress(graph, from.x, from.y)
        during((x, y) => {
            mouseMove(graph, from.x + x, from.y + y)
            return Math.hypot(centre().x - from.x - x, centre().y - from.y - y)
        }, graph)
        mouseRelease(graph, from.x, from.y)
    }
    function setZones(pairs, ways) {
        systemManager.setZonesConfig(4, pairs, ways)
        until(() => !systemManager.isBusy && systemManager.zoneChannelBackend(0).numberOfXOvers === ways[0]
              && systemManager.zoneChannelBackend(0).isStereoLHS === Boolean(pairs[0]))
    }
    function holds(object, parameter, raw) {
        const driver = neighbour.driver(object, parameter)
        until(() => driver.networkValue === raw, object)
    }

    function test_1_theGate() {
        go("inputs", "channels")
        mouseClick(wanted("Gate", mark => mark.mapToItem(null, 0, 0).x < 150))
        click("In")
        click("Side Chain Source")
        sees("Side Chain Source for Input 1 Gate")
        mouseClick(wanted("2: Input 2", item => item.isCursor !== undefined))
        systemManager.inputChannelBackend(1).name = "Lectern"
        until(() => find("Side Chain Source", item => item.clicked !== undefined).text === "2: Lectern")

        hold("Depth handle", moveBy => verify(moveBy(0, 40) < 2))
        verify(value("Depth").raw > 32768 + 25 * 256)
        wanted("Threshold handle").forceActiveFocus()
        keys("-20")
        keyClick(Qt.Key_Return)
        holds("Gate Input Channel 01", 0x1001, 32768 - 20 * 256)
        compare(reader.hear(wanted("Threshold handle")).description, "-20.0 dB")

        click("Filter In")
        enter("High-pass", "100")
        enter("Low-pass", "5k")
        draw("gate")
        click("Band pass")
        sees("Band-pass handle")
        compare([find("High-pass handle"), find("Low-pass handle")], [null, null])
        const before = value("Band-pass").raw
        hold("Band-pass handle", moveBy => moveBy(30, 0))
        verify(value("Band-pass").raw > before)

        choose("View", "Wide")
        until(() => find("Gate", item => item.isLit) !== null)
        draw("marks")
    }
    function test_2_theRatioHandleStaysUnderThePointer() {
        openBlock("inputs", 3, "comp")
        click("In")
        enter("Threshold", "-20")
        enter("Gain", "4")
        for (const knee of ["hard", "soft"]) {
            enter("Ratio", "1")
            hold("Ratio handle", (moveBy, graph) => {
                for (let y = 20; y < graph.height / 2; y += 20)
                    verify(moveBy(0, y) < graph.height / 50, knee + " " + y)
                moveBy(0, graph.height * 0.8)
                reads("Ratio", "Infinity")
                moveBy(0, -5)
                reads("Ratio", "1  : 1")
                moveBy(0, graph.height * 0.45)
            })
            click("Soft Knee")
        }
        draw("compressor")
    }
    function test_3_theViewFollowsAPairAndMakesNoFormAnew() {
        const threshold = value("Threshold")
        hold("Threshold handle", moveBy => {
            moveBy(-20, 20)
            systemManager.setInputsStereoConfig([false, true])
            sees("Level of 3/4: Input 3")
            moveBy(-40, 40)
        })
        reads("Threshold", "-6.0 dB")
        enter("Threshold", "-9")
        holds("Compressor Input Channel 03", 0x1000, 32768 - 9 * 256)
        holds("Compressor Input Channel 04", 0x1000, 32768 - 9 * 256)

        keyClick(Qt.Key_Right)
        sees("Level of 5: Input 5")
        reads("Threshold", "-6.0 dB")
        compare(value("Threshold"), threshold)
    }
    function test_4_aPairHasAnImageAndOneDirectLevel() {
        openBlock("inputs", 2, "source")
        enter("Width", "60")
        holds("Stereo Image Input Channel 04", 0x1000, 60)
        draw("source-of-a-pair")

        go("inputs", "direct")
        enter("Direct output of 3/4: Input 3 in dB", "-12")
        holds("Direct Output, Input Channel 04", 0x1001, 32768 - 12 * 256)
        enter("Direct output of 5: Input 5 in dB", "-3")
        holds("Direct Output, Input Channel 05", 0x1001, 32768 - 3 * 256)
        systemManager.setInputsStereoConfig([false, true, true])
        holds("Direct Output, Input Channel 06", 0x1001, 32768 - 3 * 256)

        choose("Global I/P Direct Output Source", "Post PEQ")
        compare(systemManager.directOutFormBackend.sourceIndex, 3)
        draw("direct-outputs")
        click("Follow all (Ctrl Grp Fader/Mute, Ch Fader/Mute)")
        compare(find("Follow Channel Fader"), null)
        click("Patch them to outputs...")
        sees("4: Input 3 R")
    }
    function test_5_aDelayInAllUnits() {
        openBlock("inputs", 0, "delay")
        click("In")
        enter("Delay", "10")
        reads("In samples", "960 S")
        reads("In metres", "3.43 m")
        reads("In feet", "11.3 ft")
        draw("delay")
        enter("Air temperature", "0")
        reads("In metres", "3.31 m")
        go("configure", "metering")
        choose("Inputs", "samples")
        draw("delay-display")
        openBlock("inputs", 0, "delay")
        reads("Delay", "960 S")
        reads("In milliseconds", "10.00 ms")
    }
    function test_6_theGraphicEqualiser() {
        openBlock("zones", 0, "geq")
        enter("1k", "9")
        holds("GEQ, Zone Channel 01 - Intermediate", 0x1021 + 15, 32768 + 9 * 256)
        enter("125", "-10.5")
        reads("Gain at 125", "-10.5 dB")
        draw("geq")
        choose("Type of equaliser", "PEQ")
        enter("Gain", "3")
        holds("Second Parametric EQ, Zone Channel 01 - Intermediate", 0x1006, 32768 + 3 * 256)
        draw("geq-as-peq")

        choose("Type", "Notch")
        enter("Width", "1")
        keyClick(Qt.Key_Up)
        reads("Width", "2")
        holds("Second Parametric EQ, Zone Channel 01 - Intermediate", 0x1016, 2 * 256)
    }
    function test_7_theCrossover() {
        openBlock("zones", 0, "crossover")
        sees("No crossover: the zone has one full-range output")
        choose("Number of Ways", "4")
        sees("4 ways need 4 more mixes. Use fewer zones, or fewer ways elsewhere.")
        click("Cancel")
        setZones([true], [0])
        choose("Number of Ways", "4")
        click("Split")
        sees("X3  High Mid")
        until(() => !systemManager.isBusy)

        enter("Frequency 1", "120")
        hold("Crossover handle 3", moveBy => moveBy(30, 0))
        choose("Low-pass of Low", "Butt 24")
        compare(systemManager.zoneChannelBackend(0).xover0LowerSlope, 2)
        enter("Delay of Low Mid", "10")
        holds("Mix Delay, XOver Zone 02 Way 02 - 04", 0x1000, 960)
        enter("Level of High", "-4")
        holds("XOver Levels 01", 0x1003, 32768 - 4 * 256)
        draw("crossover")
        click("GEQ of Low")
        enter("63", "6")
        draw("way-geq")
        keys("9")
        keyClick(Qt.Key_Escape)
        // Only what was being typed has gone.
        click("Close")

        // Without its filters a tweeter gets the bass.
        const bypass = systemManager.zoneChannelBackend(0).bypassXOversDriver
        openBlock("zones", 0, "outputs")
        click("Patch High Left")
        click("5")
        click("OK")
        openBlock("zones", 0, "crossover")
        keyClick(Qt.Key_B)
        click("Cancel")
        verify(!bypass.value)
        mouseClick(wanted("In", item => item.parent === find("Library...").parent))
        sees("Switch Crossover out?")
        click("Switch out")
        until(() => bypass.value)
        click("Library...")
        click("Store New...")
        type("Name", "Full range")
        click("Store")
        sees("\"Full range\" is stored.")
        click("Close")
        keyClick(Qt.Key_B)
        until(() => !bypass.value)
        click("Library...")
        click("Full range")
        click("Recall")
        sees("Recall \"Full range\"?")
        click("Cancel")
        click("Close")
        verify(!bypass.value)
    }
    function test_8_aWaysLimiterClosesWhenTheWayGoes() {
        click("Limiter of High Mid")
        enter("Threshold", "-5")
        holds("Limiter, XOver Zone 02 Way 03 - 04", 0x1000, 32768 - 5 * 256)
        draw("way-limiter")
        // The dialog goes, too, when others pair inputs. What was half typed there sets nothing.
        keys("-1")
        systemManager.setInputsStereoConfig([false, true])
        sees("What was not finished is lost: somebody else has changed the channels.")
        click("Limiter of High Mid")
        reads("Threshold", "-5.0 dB")
        click("Reset...")
        setZones([true], [2])
        until(() => find("Threshold") === null && find("Reset") === null)

        openBlock("zones", 0, "limiter")
        click("In")
        reads("Threshold", "0.0 dB")
        draw("limiter")
        choose("View", "Wide")
        draw("zone-marks")
    }
    function test_9_disconnectingIsHarmless_data() {
        return [{ tag: "zones", block: "crossover" }, { tag: "zones", block: "geq" }, { tag: "inputs", block: "gate" }]
    }
    function test_9_disconnectingIsHarmless(row) {
        neighbour.leave()
        if (!systemManager.connectedToUnit)
            connect(unit)
        openBlock(row.tag, 0, row.block)
        systemManager.disconnectFromUnit()
        until(() => !systemManager.connectedToUnit)
        rest()
    }
}
