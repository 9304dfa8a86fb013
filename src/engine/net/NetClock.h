#pragma once
#include <cstdint>

class MessageReader;
class MessageWriter;

// The time that all peers of a session share, in ticks. The host's runs by the clock on the wall; clients follow it
// smoothly. For the sources of this folder only.
class NetClock {
public:
    int rate = 30; // ticks a second

    uint32_t Tick() const { return _tick; }
    double Seconds() const { return _time / rate; }

    void Start(double time);
    void Advance(float seconds);
    // Goes on to the next tick if it is due.
    bool NextTick();

    void Write(MessageWriter& message) const;
    // The host's time, which took some seconds to arrive.
    void Read(MessageReader& message, float delay);

private:
    double _time = 0;
    double _lead = 0; // of the host, still to be caught up
    uint32_t _tick = 0;
};
