#include "engine/net/Wire.h"
#include "engine/core/Utf8.h"
#include "engine/math/Math.h"
#include <cstring>

void MessageWriter::Bytes(const void* data, size_t size) {
    auto bytes = static_cast<const uint8_t*>(data);
    _bytes.insert(_bytes.end(), bytes, bytes + size);
}

void MessageWriter::UInt(uint64_t value) {
    for (; value > 127; value >>= 7) Byte(static_cast<uint8_t>(value | 128));
    Byte(static_cast<uint8_t>(value));
}

void MessageWriter::Int(int64_t value) {
    UInt(static_cast<uint64_t>(value) << 1 ^ static_cast<uint64_t>(value >> 63));
}

void MessageWriter::Sized(const MessageWriter& part) {
    UInt(part.Size());
    Append(part);
}

void MessageReader::Fail(const char* problem) {
    _at = _end;
    throw BadMessage(problem);
}

uint8_t MessageReader::Byte(uint8_t max) {
    uint8_t value = *Bytes(1);
    if (value > max) Fail("a number is too large");
    return value;
}

const uint8_t* MessageReader::Bytes(size_t size) {
    if (size > Left()) Fail("it ends too early");
    return std::exchange(_at, _at + size);
}

uint64_t MessageReader::UInt(uint64_t max) {
    uint64_t value = 0;
    for (int shift = 0;; shift += 7) {
        uint64_t byte = Byte();
        if (shift == 63 && byte > 1) Fail("a number is too long");
        value |= (byte & 127) << shift;
        if (byte < 128) break;
    }
    if (value > max) Fail("a number is too large");
    return value;
}

int64_t MessageReader::Int(int64_t min, int64_t max) {
    uint64_t bits = UInt();
    auto value = static_cast<int64_t>(bits >> 1 ^ (~(bits & 1) + 1));
    if (value < min || value > max) Fail("a number is out of range");
    return value;
}

MessageReader MessageReader::Sized() {
    size_t size = UInt(Left());
    return {Bytes(size), size};
}

void MessageReader::End() const {
    if (Left() > 0) throw BadMessage("it is longer than it should be");
}

void WireTraits<float>::Write(MessageWriter& writer, const float& value) {
    writer.Bytes(&value, sizeof value);
}

float WireTraits<float>::Read(MessageReader& reader) {
    float value;
    std::memcpy(&value, reader.Bytes(sizeof value), sizeof value);
    if (!std::isfinite(value)) throw BadMessage("a number isn't finite");
    return value;
}

void WireTraits<Vec2>::Write(MessageWriter& writer, const Vec2& value) { writer.Bytes(&value, sizeof value); }

Vec2 WireTraits<Vec2>::Read(MessageReader& reader) {
    float x = ReadWire<float>(reader), y = ReadWire<float>(reader);
    return {x, y};
}

void WireTraits<Vec3>::Write(MessageWriter& writer, const Vec3& value) { writer.Bytes(&value, sizeof value); }

Vec3 WireTraits<Vec3>::Read(MessageReader& reader) {
    float x = ReadWire<float>(reader), y = ReadWire<float>(reader), z = ReadWire<float>(reader);
    return {x, y, z};
}

void WireTraits<Color>::Write(MessageWriter& writer, const Color& value) {
    writer.Bytes(&value, sizeof value);
}

Color WireTraits<Color>::Read(MessageReader& reader) {
    float r = ReadWire<float>(reader), g = ReadWire<float>(reader), b = ReadWire<float>(reader);
    return {r, g, b, ReadWire<float>(reader)};
}

// The largest part of a rotation follows from the other three. Which one it is takes 2 bits; each of the others has
// 1023 steps around an exact 0.
static constexpr float QuatRange = std::numbers::sqrt2_v<float> / 2, QuatSteps = 511;

void WireTraits<Quat>::Write(MessageWriter& writer, const Quat& value) {
    Quat q = value.Normalized();
    const float parts[] = {q.x, q.y, q.z, q.w};
    uint32_t largest = 0;
    for (uint32_t i = 1; i < 4; i++)
        if (std::fabs(parts[i]) > std::fabs(parts[largest])) largest = i;
    float sign = parts[largest] < 0 ? -1.0f : 1.0f;
    uint32_t bits = largest;
    for (uint32_t i = 0; i < 4; i++)
        if (i != largest)
            bits = bits << 10 |
                   static_cast<uint32_t>(std::lround(parts[i] * sign / QuatRange * QuatSteps) + 511);
    writer.Bytes(&bits, sizeof bits);
}

Quat WireTraits<Quat>::Read(MessageReader& reader) {
    uint32_t bits;
    std::memcpy(&bits, reader.Bytes(sizeof bits), sizeof bits);
    float parts[4], rest = 1;
    uint32_t largest = bits >> 30;
    for (uint32_t i = 4; i-- > 0;) {
        if (i == largest) continue;
        parts[i] = (static_cast<float>(bits & 1023) - QuatSteps) / QuatSteps * QuatRange;
        rest -= parts[i] * parts[i];
        bits >>= 10;
    }
    if (rest < 0.2f) throw BadMessage("a rotation makes no sense"); // the largest part has a quarter at least
    parts[largest] = std::sqrt(rest);
    return Quat{parts[0], parts[1], parts[2], parts[3]}.Normalized();
}

void WireTraits<std::string>::Write(MessageWriter& writer, const std::string& value) {
    writer.UInt(value.size());
    writer.Bytes(value.data(), value.size());
}

std::string WireTraits<std::string>::Read(MessageReader& reader) {
    size_t size = reader.UInt(reader.Left());
    std::string text(reinterpret_cast<const char*>(reader.Bytes(size)), size);
    if (!IsUtf8(text)) throw BadMessage("a text isn't UTF-8");
    return text;
}

void WireTraits<NetTarget>::Write(MessageWriter& writer, const NetTarget& value) {
    writer.UInt(value.object);
    if (value.object) writer.Byte(value.part);
}

NetTarget WireTraits<NetTarget>::Read(MessageReader& reader) {
    NetTarget target;
    target.object = ReadWire<uint32_t>(reader);
    if (target.object) target.part = reader.Byte();
    return target;
}

void WireTraits<Connection>::Write(MessageWriter& writer, const Connection& value) { writer.UInt(value.id); }
Connection WireTraits<Connection>::Read(MessageReader& reader) { return {ReadWire<uint32_t>(reader)}; }

void CheckEnum(uint8_t value, std::string_view names) {
    // A value without a name is shown as its number.
    if (std::string name = EnumName(value, names); name.front() >= '0' && name.front() <= '9')
        throw BadMessage("a choice doesn't exist");
}
