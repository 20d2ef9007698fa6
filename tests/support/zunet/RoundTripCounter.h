#pragma once

#include <QTcpServer>

#include <optional>

/// A proxy that counts how often clients would have to wait for a slow network. They connect to ADDRESS; the unit
/// listens at UNIT_ADDRESS. It works in the event loop of the thread that made it.
///
/// No clock is involved. What one side sends is held back until it has handled all that it got, and then goes over
/// together; each such batch from a client is one round trip. Datagrams pass it by; the unit gets signs of
/// life from the proxy.
class cRoundTripCounter : private QTcpServer {
public:
    static constexpr char ADDRESS[] = "127.0.0.1";
    static constexpr char UNIT_ADDRESS[] = "127.0.0.2";

    cRoundTripCounter();

    /// Since the last call.
    int TakeRoundTrips() { return std::exchange(mRoundTrips, 0); }

    /// After so many more round trips no message reaches the unit; it is alive all the same. None ends that.
    void SwallowAfter(std::optional<int> RoundTrips) { mRoundTripsLeft = RoundTrips; }
    bool IsSwallowing() const { return mRoundTripsLeft && *mRoundTripsLeft <= 0; }

private:
    class cLine;

    int mRoundTrips = 0;
    std::optional<int> mRoundTripsLeft;
};
