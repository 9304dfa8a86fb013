#pragma once
#include <cstdint>
#include <fstream>
#include <span>
#include <string>

// Writes stereo sound as a 16-bit WAV file.
class WavFile {
public:
    // False when the file can't be written.
    bool Open(const std::string& path);
    void Append(std::span<const float> stereo);
    // The destructor does this too. False if not everything could be written.
    bool Close();
    ~WavFile() { Close(); }

private:
    void WriteHeader();

    std::ofstream _file;
    uint32_t _bytes = 0;
};
