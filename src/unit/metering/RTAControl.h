#pragma once

class cFPGAMonitorProc;

/// The real-time analyser. Its band filters never change: write them once.
class cRTAControl {
public:
    static void InitaliseRTA(cFPGAMonitorProc &MonitorProc);
};
