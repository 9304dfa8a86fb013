#include "engine/core/Utf8.h"

static constexpr uint32_t Replacement = 0xFFFD;

uint32_t TakeUtf8(std::string_view& text) {
    if (text.empty()) return 0;
    auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    uint32_t first = byte(0);
    size_t length = first < 0x80 ? 1 : first >> 5 == 6 ? 2 : first >> 4 == 14 ? 3 : first >> 3 == 30 ? 4 : 0;
    uint32_t code = length < 2 ? first : first & (0x7Fu >> length);
    bool valid = length > 0;
    for (size_t i = 1; i < length && valid; i++) {
        valid = byte(i) >> 6 == 2;
        code = code << 6 | (byte(i) & 0x3F);
    }
    static constexpr uint32_t least[] = {0, 0, 0x80, 0x800, 0x10000};
    if (!valid || code < least[length] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) {
        text.remove_prefix(1);
        return Replacement;
    }
    text.remove_prefix(length);
    return code;
}

bool IsUtf8(std::string_view text) {
    while (!text.empty()) {
        bool written = text.starts_with("\xEF\xBF\xBD");
        if (TakeUtf8(text) == Replacement && !written) return false;
    }
    return true;
}

void AppendUtf8(std::string& out, uint32_t code) {
    if (code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) code = Replacement;
    auto add = [&](uint32_t byte) { out += static_cast<char>(byte); };
    if (code < 0x80) {
        add(code);
    } else if (code < 0x800) {
        add(0xC0 | code >> 6);
        add(0x80 | (code & 0x3F));
    } else if (code < 0x10000) {
        add(0xE0 | code >> 12);
        add(0x80 | (code >> 6 & 0x3F));
        add(0x80 | (code & 0x3F));
    } else {
        add(0xF0 | code >> 18);
        add(0x80 | (code >> 12 & 0x3F));
        add(0x80 | (code >> 6 & 0x3F));
        add(0x80 | (code & 0x3F));
    }
}

static bool IsControl(uint32_t code) {
    return code < ' ' || (code >= 0x7F && code < 0xA0) || code == 0x2028 || code == 0x2029;
}

std::string ToLine(std::string_view text, size_t longest) {
    std::string line;
    for (size_t i = 0; i < longest && !text.empty();) {
        uint32_t code = TakeUtf8(text);
        if (IsControl(code)) continue;
        AppendUtf8(line, code);
        i++;
    }
    return line;
}
