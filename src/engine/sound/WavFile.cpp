#include "engine/sound/WavFile.h"
#include "engine/sound/SampleBuffer.h"
#include <vector>

bool WavFile::Open(const std::string& path) {
    _bytes = 0;
    _file.open(path, std::ios::binary | std::ios::trunc);
    WriteHeader();
    return _file.good();
}

void WavFile::WriteHeader() {
    struct Header {
        char riff[4] = {'R', 'I', 'F', 'F'};
        uint32_t size;
        char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
        uint32_t formatSize = 16;
        uint16_t format = 1, channels = 2;
        uint32_t rate = SampleRate, bytesPerSecond = SampleRate * 4;
        uint16_t bytesPerFrame = 4, bits = 16;
        char data[4] = {'d', 'a', 't', 'a'};
        uint32_t bytes;
    } header;
    header.size = 36 + _bytes;
    header.bytes = _bytes;
    _file.write(reinterpret_cast<const char*>(&header), sizeof header);
}

void WavFile::Append(std::span<const float> stereo) {
    std::vector<int16_t> samples(stereo.size());
    for (size_t i = 0; i < stereo.size(); i++) samples[i] = ToSample(stereo[i]);
    auto size = static_cast<uint32_t>(samples.size() * sizeof(int16_t));
    _file.write(reinterpret_cast<const char*>(samples.data()), size);
    _bytes += size;
}

bool WavFile::Close() {
    if (!_file.is_open()) return true;
    _file.seekp(0);
    WriteHeader();
    _file.close();
    return _file.good();
}
