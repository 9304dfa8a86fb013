#include "engine/core/Format.h"
#include <algorithm>
#include <charconv>
#include <cmath>

static std::string Fixed(double value, int decimals) {
    char buffer[400];
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed, decimals).ptr;
    return {buffer, end};
}

// "F2", "D2", "0.##", "#0": what the game's texts use.
void FormatValue::AppendTo(std::string& out, std::string_view format) const {
    if (_kind == Text) {
        out += _text;
        return;
    }
    char buffer[64];
    double value = _kind == Real     ? _real
                   : _kind == Signed ? static_cast<double>(_signed)
                                     : static_cast<double>(_unsigned);
    if (format.empty()) {
        auto end = _kind == Real     ? std::to_chars(buffer, buffer + 64, static_cast<float>(_real)).ptr
                   : _kind == Signed ? std::to_chars(buffer, buffer + 64, _signed).ptr
                                     : std::to_chars(buffer, buffer + 64, _unsigned).ptr;
        out.append(buffer, end);
        return;
    }
    int digits = 0;
    std::from_chars(format.data() + 1, format.data() + format.size(), digits);
    digits = std::clamp(digits, 0, 20);
    if (format[0] == 'F') {
        out += Fixed(value, digits);
    } else if (format[0] == 'D') {
        std::string text = Fixed(std::abs(std::trunc(value)), 0);
        if (value < 0) out += '-';
        if (static_cast<int>(text.size()) < digits) out.append(digits - text.size(), '0');
        out += text;
    } else {
        size_t point = format.find('.');
        size_t decimals = point == std::string_view::npos ? 0 : format.size() - point - 1;
        size_t kept =
            point == std::string_view::npos ? 0 : std::count(format.begin() + point, format.end(), '0');
        // These patterns round halves away from zero, as people do.
        double scale = std::pow(10.0, static_cast<double>(decimals));
        std::string text = Fixed(std::round(value * scale) / scale, static_cast<int>(decimals));
        for (size_t extra = decimals - kept; extra > 0 && text.back() == '0'; extra--) text.pop_back();
        if (text.back() == '.') text.pop_back();
        out += text == "-0" ? "0" : text;
    }
}

std::string FormatText(std::string_view pattern, std::initializer_list<FormatValue> values) {
    std::string out;
    size_t next = 0;
    for (size_t i = 0; i < pattern.size(); i++) {
        char c = pattern[i];
        if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
            out += c;
            i++;
            continue;
        }
        size_t end = c == '{' ? pattern.find('}', i) : std::string_view::npos;
        if (end == std::string_view::npos) {
            out += c;
            continue;
        }
        std::string_view place = pattern.substr(i + 1, end - i - 1);
        std::string_view index = place.substr(0, place.find(':'));
        std::string_view format = index.size() < place.size() ? place.substr(index.size() + 1) : "";
        size_t number = next;
        bool valid =
            index.empty() || std::from_chars(index.data(), index.data() + index.size(), number).ptr ==
                                 index.data() + index.size();
        if (valid && number < values.size()) {
            (values.begin() + number)->AppendTo(out, format);
            next = number + 1;
        } else {
            out += pattern.substr(i, end - i + 1);
        }
        i = end;
    }
    return out;
}
