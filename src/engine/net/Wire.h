#pragma once
// How values travel. Every reader is bounded by its message and refuses what no sound peer would send: numbers that
// aren't finite, rotations without length, lengths beyond the rest of the message.

#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include <string>
#include <vector>

class MessageWriter {
public:
    void Byte(uint8_t value) { _bytes.push_back(value); }
    void Bytes(const void* data, size_t size);
    void UInt(uint64_t value); // 7 bits a byte, low ones first
    void Int(int64_t value);   // zigzag, then the same
    std::vector<uint8_t>& Data() { return _bytes; }

private:
    std::vector<uint8_t> _bytes;
};

// Thrown by readers; the message is dropped and logged once per kind.
struct BadMessage : std::runtime_error {
    using runtime_error::runtime_error;
};

class MessageReader {
public:
    MessageReader(const uint8_t* data, size_t size) : _at(data), _end(data + size) {}
    uint8_t Byte();
    const uint8_t* Bytes(size_t size);
    uint64_t UInt(uint64_t max = UINT64_MAX);
    int64_t Int();
    size_t Left() const { return static_cast<size_t>(_end - _at); }

private:
    const uint8_t *_at, *_end;
};

// Specialised for everything that can be an argument or a synchronised value.
template<class T> struct WireTraits;
