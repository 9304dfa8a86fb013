#pragma once
#include <functional>
#include <set>
#include <string>
#include <vector>

// Notices when a microphone is plugged in or unplugged.
class MicrophoneDevicesListener {
public:
    explicit MicrophoneDevicesListener(std::function<void()> onDevicesChanged)
        : _onDevicesChanged(std::move(onDevicesChanged)) {}

    void Poll(const std::vector<std::string>& actualDevices) {
        std::set<std::string> devices(actualDevices.begin(), actualDevices.end());
        if (devices == _devices) return;
        _devices = std::move(devices);
        _onDevicesChanged();
    }

private:
    std::set<std::string> _devices;
    std::function<void()> _onDevicesChanged;
};
