#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// A parsed JSON value that knows its line, so that a mistake in a data file can be pointed at.
// Files may hold comments and trailing commas.
class Json {
public:
    enum class Kind : uint8_t { Missing, Null, Bool, Number, Text, List, Record };

    // Returns what is wrong with the text, with its line, or "" when `out` holds the value.
    static std::string Parse(std::string_view text, Json& out);

    Kind GetKind() const { return _kind; }
    bool Exists() const { return _kind != Kind::Missing && _kind != Kind::Null; }
    bool IsList() const { return _kind == Kind::List; }
    bool IsRecord() const { return _kind == Kind::Record; }
    int Line() const { return _line; }

    // The text of a string, or a number as it was written: large integers keep all their digits.
    const std::string& Text() const { return _text; }
    bool Bool(bool otherwise = false) const;
    double Number(double otherwise = 0) const;

    // Elements of a list, or members of a record in their order.
    const std::vector<Json>& Items() const { return _items; }
    const std::string& Key() const { return _key; }
    // A member or element; a Missing value when there is none.
    const Json& operator[](std::string_view key) const;
    const Json& operator[](size_t index) const;

private:
    friend class JsonParser;
    std::string _key, _text;
    std::vector<Json> _items;
    int _line = 0;
    Kind _kind = Kind::Missing;
};

// Writes compact JSON, member by member.
class JsonWriter {
public:
    void BeginRecord() { Open('{'); }
    void EndRecord() { Close('}'); }
    void BeginList() { Open('['); }
    void EndList() { Close(']'); }
    void Key(std::string_view key);

    void Bool(bool value);
    void Int(int64_t value);
    void UInt(uint64_t value);
    // A number that JSON can't hold (infinite, not a number) is written as 0: null would reset it when read.
    void Float(float value);
    void Double(double value);
    void Text(std::string_view value);
    void Null();

    const std::string& Result();
    std::string Take();

private:
    void Open(char bracket);
    void Close(char bracket);
    char* Room();
    char* NextValue();
    void End(const char* end) { _partSize = static_cast<size_t>(end - _part); }

    std::string _out;
    char _part[1024]; // the end of the text: to write values in place here takes a third of the time
    size_t _partSize = 0;
    bool _needsComma = false;
};
