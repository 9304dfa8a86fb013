#pragma once
// How values are written into messages. A reader never reads beyond its message, and refuses everything that no correct
// peer would send: numbers that aren't finite, rotations without length, lists that are longer than the rest of the
// message.

#include "engine/data/Value.h"
#include "engine/net/Connection.h"
#include "engine/net/NetTarget.h"
#include <optional>
#include <stdexcept>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

class MessageWriter {
public:
    void Byte(uint8_t value) { _bytes.push_back(value); }
    void Bytes(const void* data, size_t size);
    void UInt(uint64_t value); // 7 bits a byte, low ones first
    void Int(int64_t value);   // zigzag, then the same
    void Append(const MessageWriter& part) { Bytes(part._bytes.data(), part.Size()); }
    void Sized(const MessageWriter& part); // with its length in front

    const std::vector<uint8_t>& Data() const { return _bytes; }
    size_t Size() const { return _bytes.size(); }
    void Clear() { _bytes.clear(); }

private:
    std::vector<uint8_t> _bytes;
};

// Thrown by readers for bytes that no sound peer writes. The host sends a guest away after a few of them. A call that
// comes too late, or that its sender may not make, is no bad message: such a call does nothing.
struct BadMessage : std::runtime_error {
    using runtime_error::runtime_error;
};

class MessageReader {
public:
    // A reader that has thrown is at its end.
    MessageReader(const uint8_t* data, size_t size) : _at(data), _end(data + size) {}
    uint8_t Byte(uint8_t max = UINT8_MAX);
    const uint8_t* Bytes(size_t size);
    uint64_t UInt(uint64_t max = UINT64_MAX);
    int64_t Int(int64_t min = INT64_MIN, int64_t max = INT64_MAX);
    MessageReader Sized();
    size_t Left() const { return static_cast<size_t>(_end - _at); }
    // Bytes that are left over show that the sender means another message.
    void End() const;

private:
    [[noreturn]] void Fail(const char* problem);

    const uint8_t *_at, *_end;
};

// Specialised for everything that can be an argument or a synchronised value. Shape describes how the type is written,
// so that peers notice when their programs differ; see NetVersion.h. A record names its members:
//     struct Shot { Ref<Weapon> weapon; int damage = 0; auto Wire() { return std::tie(weapon, damage); } };
template<class T> struct WireTraits;

template<class T> void WriteWire(MessageWriter& writer, const T& value) {
    WireTraits<T>::Write(writer, value);
}
template<class T> T ReadWire(MessageReader& reader) { return WireTraits<T>::Read(reader); }

template<class... T> std::string ShapeOf() {
    return ((std::string("(") + ... + (WireTraits<T>::Shape() + ", "))) + ")";
}

#define DECLARE_WIRE(T)                                                                                      \
    template<> struct WireTraits<T> {                                                                        \
        static void Write(MessageWriter& writer, const T& value);                                            \
        static T Read(MessageReader& reader);                                                                \
        static std::string Shape() { return #T; }                                                            \
    }
DECLARE_WIRE(float);
DECLARE_WIRE(Vec2);
DECLARE_WIRE(Vec3);
DECLARE_WIRE(Quat); // 32 bits, good to a tenth of a degree
DECLARE_WIRE(Color);
DECLARE_WIRE(std::string);
DECLARE_WIRE(NetTarget);
DECLARE_WIRE(Connection);
#undef DECLARE_WIRE

// Small numbers take few bytes, those of 8 bits always one.
template<std::integral T> struct WireTraits<T> {
    using Limits = std::numeric_limits<T>;
    static void Write(MessageWriter& writer, T value) {
        if constexpr (sizeof(T) == 1)
            writer.Byte(static_cast<uint8_t>(value));
        else if constexpr (std::is_unsigned_v<T>)
            writer.UInt(value);
        else
            writer.Int(value);
    }
    static T Read(MessageReader& reader) {
        if constexpr (std::same_as<T, bool>)
            return reader.Byte(1) != 0;
        else if constexpr (sizeof(T) == 1)
            return static_cast<T>(reader.Byte());
        else if constexpr (std::is_unsigned_v<T>)
            return static_cast<T>(reader.UInt(Limits::max()));
        else
            return static_cast<T>(reader.Int(Limits::min(), Limits::max()));
    }
    static std::string Shape() {
        return (std::is_unsigned_v<T> ? "unsigned " : "signed ") + std::to_string(Limits::digits);
    }
};

void CheckEnum(uint8_t value, std::string_view names);

template<class T>
requires std::is_enum_v<T>
struct WireTraits<T> {
    static void Write(MessageWriter& writer, T value) { writer.Byte(static_cast<uint8_t>(value)); }
    static T Read(MessageReader& reader) {
        uint8_t value = reader.Byte();
        CheckEnum(value, EnumNames(T{}));
        return static_cast<T>(value);
    }
    static std::string Shape() { return std::string(EnumNames(T{})); }
};

template<class T>
requires requires(T& record) { record.Wire(); }
struct WireTraits<T> {
    static void Write(MessageWriter& writer, const T& value) {
        std::apply([&](auto&... members) { (WriteWire(writer, members), ...); },
                   const_cast<T&>(value).Wire());
    }
    static T Read(MessageReader& reader) {
        T value;
        std::apply(
            [&](auto&... members) {
                ((members = ReadWire<std::remove_reference_t<decltype(members)>>(reader)), ...);
            },
            value.Wire());
        return value;
    }
    static std::string Shape() {
        T value;
        return std::apply(
            [](auto&... members) { return ShapeOf<std::remove_reference_t<decltype(members)>...>(); },
            value.Wire());
    }
};

template<class T> struct WireTraits<std::vector<T>> {
    static std::string Shape() { return "list " + WireTraits<T>::Shape(); }
    static void Write(MessageWriter& writer, const std::vector<T>& list) {
        writer.Int(static_cast<int64_t>(list.size()));
        for (const T& item : list) WriteWire(writer, item);
    }
    static std::vector<T> Read(MessageReader& reader) {
        return ReadItems(reader, static_cast<size_t>(reader.Int(0, Longest(reader))));
    }
    // Each element takes a byte at least.
    static int64_t Longest(const MessageReader& reader) { return static_cast<int64_t>(reader.Left()); }
    static std::vector<T> ReadItems(MessageReader& reader, size_t count) {
        std::vector<T> list;
        list.reserve(count);
        while (list.size() < count) list.push_back(ReadWire<T>(reader));
        return list;
    }
};

// An absent list has the length -1.
template<class T> struct WireTraits<std::optional<std::vector<T>>> {
    using List = WireTraits<std::vector<T>>;
    static std::string Shape() { return "optional " + List::Shape(); }
    static void Write(MessageWriter& writer, const std::optional<std::vector<T>>& list) {
        if (list)
            WriteWire(writer, *list);
        else
            writer.Int(-1);
    }
    static std::optional<std::vector<T>> Read(MessageReader& reader) {
        int64_t count = reader.Int(-1, List::Longest(reader));
        if (count < 0) return {};
        return List::ReadItems(reader, static_cast<size_t>(count));
    }
};

template<class T> struct WireTraits<std::optional<T>> {
    static std::string Shape() { return "optional " + WireTraits<T>::Shape(); }
    static void Write(MessageWriter& writer, const std::optional<T>& value) {
        WriteWire(writer, !value);
        if (value) WriteWire(writer, *value);
    }
    static std::optional<T> Read(MessageReader& reader) {
        if (ReadWire<bool>(reader)) return {};
        return ReadWire<T>(reader);
    }
};

// A reference to a networked object or component. Reads as none if the target isn't networked, or doesn't exist on this
// peer.
template<class T> struct WireTraits<Ref<T>> {
    static std::string Shape() { return "reference to " + std::string(TypeName<T>()); }
    static void Write(MessageWriter& writer, const Ref<T>& ref) { WriteWire(writer, NetTarget::Of(ref)); }
    static Ref<T> Read(MessageReader& reader) { return ReadWire<NetTarget>(reader).template Find<T>(); }
};
