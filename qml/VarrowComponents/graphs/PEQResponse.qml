import ZuQml 2.0

/// What an equaliser of eight bands does to the signal, as curves of its graphs.
PEQQmlBackEnd {
    gainRangeMin: -20
    gainRangeMax: 20
    bandList: [
        PEQQmlBand { }, PEQQmlBand { }, PEQQmlBand { }, PEQQmlBand { },
        PEQQmlBand { }, PEQQmlBand { }, PEQQmlBand { }, PEQQmlBand { }
    ]
}
