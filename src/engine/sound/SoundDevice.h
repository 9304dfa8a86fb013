#pragma once
#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

// The sound card. While it is open, it calls `fill` on a thread of its own to get samples.
class SoundDevice {
public:
    using Fill = void (*)(void* context, float* stereo, int frames);

    SoundDevice(Fill fill, void* context) : _fill(fill), _context(context) {}
    ~SoundDevice() { Close(); }
    SoundDevice(const SoundDevice&) = delete;

    // Returns an error message, or "" if the device is open.
    std::string Open();
    void Close();
    // False when the device was unplugged too.
    bool IsOpen() const;
    const std::string& Name() const { return _name; }
    // How often samples came too late, which one hears as a crackle.
    int Gaps() const { return _gaps; }

    // The names of the connected microphones; empty unless a sound card is open. The game never opens one.
    static std::vector<std::string> Microphones();

private:
    static void Call(void* self, uint8_t* bytes, int length);

    const Fill _fill;
    void* const _context;
    std::string _name;
    uint32_t _id = 0;
    double _lastReady = 0; // seconds
    std::atomic<int> _gaps = 0;
};
