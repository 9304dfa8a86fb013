/*
 * Turns JSON text into a tree of Json values, and writes JSON text. JsonParser descends
 * recursively through Value and Items; Fail throws a message with the line, which Parse catches
 * and returns, and an empty string means success. JsonWriter needs no tree: pieces go to a small
 * buffer, _part, which Room empties into _out when little space is left, while _needsComma
 * remembers between calls whether a comma is due. Calls must therefore come in the order of the
 * text, with Key before each value of a record.
 */
#include "engine/data/Json.h"
#include "engine/core/Format.h"
#include "engine/core/Utf8.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <utility>

// What lookups return when nothing is there, so json["a"]["b"] can be chained without checks.
static const Json missing;

// Written here because the usual libraries either refuse a whole file for one number like 1e400, or don't say
// on which line a value stands.
class JsonParser {
public:
    explicit JsonParser(std::string_view text) : _at(text.data()), _end(text.data() + text.size()) {}

    std::string Parse(Json& out) {
        try {
            Value(out, 0);
            SkipBlanks();
            if (_at != _end) Fail("nothing more was expected");
            return "";
        } catch (const std::string& problem) {
            // What was read before the mistake is thrown away, so callers don't get half a tree.
            out = Json();
            return problem;
        }
    }

private:
    [[noreturn]] void Fail(std::string_view problem) { throw Format("line {}: {}", _line, problem); }

    char Peek() const { return _at == _end ? '\0' : *_at; }

    bool Take(std::string_view word) {
        if (!std::string_view(_at, _end - _at).starts_with(word)) return false;
        _at += word.size();
        return true;
    }

    void SkipBlanks() {
        // A comment up to the end of its line counts as blank; its line break is left for the loop
        // to count.
        for (;; _at++) {
            if (Take("//"))
                while (_at != _end && *_at != '\n') _at++;
            if (Peek() == '\n')
                _line++;
            else if (_at == _end || !std::strchr(" \t\r", *_at))
                return;
        }
    }

    void Value(Json& out, int depth) {
        if (depth > 100)
            Fail("nested too deeply"); // each level takes stack; no file of ours nests deeper than 20
        SkipBlanks();
        out._line = _line;
        char c = Peek();
        if (c == '{' || c == '[') {
            Items(out, depth);
        } else if (c == '"') {
            out._kind = Json::Kind::Text;
            out._text = String();
        } else if (c == '-' || (c >= '0' && c <= '9')) {
            out._kind = Json::Kind::Number;
            Number(out._text);
        } else if (Take("true")) {
            // The text carries the value: "true" here, empty for false, which is what Json::Bool
            // tests.
            out._kind = Json::Kind::Bool;
            out._text = "true";
        } else if (Take("false")) {
            out._kind = Json::Kind::Bool;
        } else if (Take("null")) {
            out._kind = Json::Kind::Null;
        } else {
            Fail("a value was expected");
        }
    }

    void Items(Json& out, int depth) {
        bool record = *_at++ == '{';
        char close = record ? '}' : ']';
        out._kind = record ? Json::Kind::Record : Json::Kind::List;
        // After a comma the loop may meet the closing bracket, so [1, 2,] is accepted. At the end
        // of the text Peek returns '\0', which isn't the bracket, so an unclosed list goes on to
        // Value and fails there.
        for (SkipBlanks(); Peek() != close; SkipBlanks()) {
            Json& item = out._items.emplace_back();
            if (record) {
                if (Peek() != '"') Fail("a name in quotes was expected");
                item._key = String();
                SkipBlanks();
                if (!Take(":")) Fail("':' was expected");
            }
            Value(item, depth + 1);
            SkipBlanks();
            if (!Take(",") && Peek() != close)
                Fail(record ? "',' or '}' was expected" : "',' or ']' was expected");
        }
        _at++;
    }

    void Digits() {
        if (Peek() < '0' || Peek() > '9') Fail("a digit was expected");
        while (Peek() >= '0' && Peek() <= '9') _at++;
    }

    // Only checks the form and keeps the characters; Json::Number converts them when asked. So
    // 1e400 parses, and is infinite when read.
    void Number(std::string& out) {
        const char* start = _at;
        Take("-");
        Digits();
        if (Take(".")) Digits();
        if (Take("e") || Take("E")) {
            if (!Take("+")) Take("-");
            Digits();
        }
        out.assign(start, _at);
    }

    std::string String() {
        std::string out;
        _at++;
        while (!Take("\"")) {
            // Raw control characters are refused, line breaks among them, so _line needs no
            // counting inside strings.
            if (_at == _end || static_cast<unsigned char>(*_at) < 0x20) Fail("a string isn't closed");
            if (*_at == '\\')
                Escape(out);
            else
                out += *_at++;
        }
        if (!IsUtf8(out)) Fail("a string isn't valid UTF-8");
        return out;
    }

    void Escape(std::string& out) {
        static constexpr std::string_view names = "\"\\/bfnrt", values = "\"\\/\b\f\n\r\t";
        _at++;
        if (Take("u")) {
            uint32_t code = Hex4();
            if (code >= 0xD800 && code < 0xDC00 && Take("\\u"))
                code = 0x10000 + ((code - 0xD800) << 10) + (Hex4() - 0xDC00);
            AppendUtf8(out, code);
            return;
        }
        size_t index = _at == _end ? std::string_view::npos : names.find(*_at++);
        if (index == std::string_view::npos) Fail("an unknown escape in a string");
        out += values[index];
    }

    uint32_t Hex4() {
        uint32_t code = 0;
        if (_end - _at < 4 || std::from_chars(_at, _at + 4, code, 16).ptr != _at + 4)
            Fail("four hex digits were expected");
        _at += 4;
        return code;
    }

    const char *_at, *_end;
    int _line = 1;
};

std::string Json::Parse(std::string_view text, Json& out) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    out = Json();
    return JsonParser(text).Parse(out);
}

bool Json::Bool(bool otherwise) const { return _kind == Kind::Bool ? !_text.empty() : otherwise; }

double Json::Number(double otherwise) const {
    return _kind == Kind::Number ? std::strtod(_text.c_str(), nullptr) : otherwise;
}

const Json& Json::operator[](std::string_view key) const {
    // Of equal keys, the first one counts.
    if (_kind == Kind::Record)
        for (const Json& item : _items)
            if (item._key == key) return item;
    return missing;
}

const Json& Json::operator[](size_t index) const { return index < _items.size() ? _items[index] : missing; }

static constexpr size_t LongestPiece = 200; // the most characters that are written to _part at once

// The memory grows eightfold when it is full: what isn't used yet costs no time, while copying the text at every
// doubling would take as long as all the rest.
const std::string& JsonWriter::Result() {
    if (!_out.empty() && _out.size() + _partSize > _out.capacity()) _out.reserve(8 * _out.size());
    _out.append(_part, std::exchange(_partSize, 0));
    return _out;
}

std::string JsonWriter::Take() {
    Result();
    return std::move(_out);
}

// Makes room for a piece of up to LongestPiece characters. Emptying _part starts it again from the
// front, so a pointer from an earlier call no longer fits; Text asks anew after each piece.
char* JsonWriter::Room() {
    if (_partSize + LongestPiece > sizeof _part) Result();
    return _part + _partSize;
}

char* JsonWriter::NextValue() {
    char* at = Room();
    if (_needsComma) *at++ = ',';
    _needsComma = true;
    return at;
}

void JsonWriter::Open(char bracket) {
    char* at = NextValue();
    *at++ = bracket;
    End(at);
    _needsComma = false;
}

// Uses Room instead of NextValue, since no comma goes before a closing bracket. Afterwards one is
// due, even when the brackets were empty.
void JsonWriter::Close(char bracket) {
    char* at = Room();
    *at++ = bracket;
    End(at);
    _needsComma = true;
}

static char* Copy(std::string_view text, char* at) { return std::copy(text.begin(), text.end(), at); }

static char* Escape(char c, char* at) {
    const char* digits = "0123456789abcdef";
    auto code = static_cast<unsigned char>(c);
    if (code < 0x20) {
        at = Copy("\\u00", at);
        *at++ = digits[code >> 4];
        *at++ = digits[code & 15];
        return at;
    }
    if (c == '"' || c == '\\') *at++ = '\\';
    *at++ = c;
    return at;
}

void JsonWriter::Text(std::string_view text) {
    // 200 / 6 - 1 is 32, and 32 escapes take 192 characters; the other eight are enough for the
    // comma, the quotes and the colon that Key adds without asking for room.
    static constexpr size_t length = LongestPiece / 6 - 1; // an escape has six characters
    char* at = NextValue();
    *at++ = '"';
    while (text.size() > length) {
        for (char c : text.substr(0, length)) at = Escape(c, at);
        text.remove_prefix(length);
        End(at);
        at = Room();
    }
    for (char c : text) at = Escape(c, at);
    *at++ = '"';
    End(at);
}

void JsonWriter::Key(std::string_view key) {
    Text(key);
    _part[_partSize++] = ':';
    _needsComma = false;
}

void JsonWriter::Bool(bool value) { End(Copy(value ? "true" : "false", NextValue())); }
void JsonWriter::Null() { End(Copy("null", NextValue())); }

template<class T> static char* Number(T value, char* at) {
    return std::to_chars(at, at + LongestPiece / 2, value).ptr;
}

// Most numbers have at most three decimals. This writes them like to_chars, in a fifth of its time.
static char* Number(float value, char* at) {
    int thousandths = std::abs(value) < 1000 ? static_cast<int>(value * 1000) : 0;
    // Falls back to to_chars when the thousandths don't give back exactly the same float, as for
    // 0.0001 or for anything from 1000 on.
    if (static_cast<float>(thousandths) / 1000 != value)
        return std::to_chars(at, at + LongestPiece / 2, value).ptr;
    if (thousandths < 0) *at++ = '-';
    int rest = std::abs(thousandths);
    at = Number(rest / 1000, at);
    if (rest %= 1000) *at++ = '.';
    // For 1.25 the rest is 250: unit 100 writes 2 and leaves 50, unit 10 writes 5 and leaves 0, so
    // no zeros trail. For 0.05 the first digit is 0.
    for (int unit = 100; rest > 0; rest %= unit, unit /= 10) *at++ = static_cast<char>('0' + rest / unit);
    return at;
}

void JsonWriter::Int(int64_t value) { End(Number(value, NextValue())); }
void JsonWriter::UInt(uint64_t value) { End(Number(value, NextValue())); }
// JSON has no infinity or NaN, so 0 stands in for them.
void JsonWriter::Float(float value) { End(Number(std::isfinite(value) ? value : 0.0f, NextValue())); }
void JsonWriter::Double(double value) { End(Number(std::isfinite(value) ? value : 0.0, NextValue())); }
