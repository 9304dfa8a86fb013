#include "engine/data/Json.h"
#include "engine/core/Format.h"
#include "engine/core/Utf8.h"
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <cstring>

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
    if (_kind == Kind::Record)
        for (const Json& item : _items)
            if (item._key == key) return item;
    return missing;
}

const Json& Json::operator[](size_t index) const { return index < _items.size() ? _items[index] : missing; }

void JsonWriter::Separate() {
    if (_needsComma) _out += ',';
    _needsComma = true;
}

void JsonWriter::Open(char bracket) {
    Separate();
    _out += bracket;
    _needsComma = false;
}

void JsonWriter::Close(char bracket) {
    _out += bracket;
    _needsComma = true;
}

void JsonWriter::Key(std::string_view key) {
    Separate();
    Quote(key);
    _out += ':';
    _needsComma = false;
}

void JsonWriter::Bool(bool value) {
    Separate();
    _out += value ? "true" : "false";
}

void JsonWriter::Null() {
    Separate();
    _out += "null";
}

template<class T> static void AppendNumber(std::string& out, T value) {
    char buffer[40];
    out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
}

void JsonWriter::Int(int64_t value) {
    Separate();
    AppendNumber(_out, value);
}

void JsonWriter::UInt(uint64_t value) {
    Separate();
    AppendNumber(_out, value);
}

void JsonWriter::Float(float value) {
    Separate();
    AppendNumber(_out, std::isfinite(value) ? value : 0.0f);
}

void JsonWriter::Double(double value) {
    Separate();
    AppendNumber(_out, std::isfinite(value) ? value : 0.0);
}

void JsonWriter::Text(std::string_view value) {
    Separate();
    Quote(value);
}

void JsonWriter::Quote(std::string_view text) {
    _out += '"';
    for (char c : text) {
        auto code = static_cast<unsigned char>(c);
        if (c == '"' || c == '\\') {
            _out += '\\';
            _out += c;
        } else if (code < 0x20) {
            const char* digits = "0123456789abcdef";
            _out += "\\u00";
            _out += digits[code >> 4];
            _out += digits[code & 15];
        } else {
            _out += c;
        }
    }
    _out += '"';
}
