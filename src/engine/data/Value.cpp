/*
 * Turns JSON values into the engine's basic types and back. The readers build on each other:
 * vectors, colors, curves and gradients read their parts with the float reader, gradients also use
 * the color reader, and colors turn to the palette for names. A result is assigned only after its
 * checks have passed, so a failed read leaves the old value. Vectors, rotations and colors are
 * written as records with named members, which their readers take beside the shorter forms.
 */
#include "engine/data/Value.h"
#include "engine/core/Format.h"
#include "engine/data/Palette.h"
#include <charconv>
#include <cmath>

// Report returns false, so the right side of `||` both logs the mistake and gives the result.
// Other readers here use the same pattern.
bool ReadsAsList(const Json& json, ReadContext& context) {
    return json.IsList() || context.Report(json, "a list in brackets was expected");
}

// Tries the text as an exact int64_t first and goes through double only when characters are left
// over, because a double can't hold every integer above 2^53. The caller's range comes last: with
// the limits of uint8_t, 256 is refused instead of being cut to 0 by the caller's cast.
bool ReadInteger(int64_t& value, int64_t min, int64_t max, const Json& json, ReadContext& context) {
    const std::string& text = json.Text();
    const char* end = text.data() + text.size();
    if (json.GetKind() != Json::Kind::Number) return context.Report(json, "a whole number was expected");
    int64_t number = 0;
    auto [stop, error] = std::from_chars(text.data(), end, number);
    if (stop != end) { // "3.0" and "1e3" are whole numbers too
        double real = json.Number();
        // "2.5" fails the first test. The second stays just below 2^53, about 9.007e15, up to
        // where a double holds every whole number; it also keeps the cast below within int64_t.
        if (real != std::trunc(real) || std::abs(real) > 9e15)
            return context.Report(json, "a whole number was expected");
        number = static_cast<int64_t>(real);
    } else if (error != std::errc()) {
        // The digits were all consumed but don't fit, as with 9223372036854775808, one above the
        // largest int64_t.
        return context.Report(json, "the number is too large");
    }
    if (number < min || number > max) return context.Report(json, Format("must be from {} to {}", min, max));
    value = number;
    return true;
}

// ReadInteger works in int64_t and would lose the upper half of this range, so the digits are
// parsed here. Only plain digits are taken: "3.0" leaves ".0" over and a minus sign stops the
// parse at once, so both are refused.
bool ValueTraits<uint64_t>::Read(uint64_t& value, const Json& json, ReadContext& context) {
    const char *begin = json.Text().data(), *end = begin + json.Text().size();
    uint64_t number = 0;
    auto [stop, error] = std::from_chars(begin, end, number);
    // The kind is tested as well because a quoted "12" has the same text as the number 12.
    if (json.GetKind() != Json::Kind::Number || stop != end)
        return context.Report(json, "a whole number was expected");
    if (error != std::errc()) return context.Report(json, "the number is too large");
    value = number;
    return true;
}
void ValueTraits<uint64_t>::Write(const uint64_t& value, JsonWriter& writer) { writer.UInt(value); }

bool ValueTraits<bool>::Read(bool& value, const Json& json, ReadContext& context) {
    if (json.GetKind() != Json::Kind::Bool) return context.Report(json, "true or false was expected");
    value = json.Bool();
    return true;
}
void ValueTraits<bool>::Write(const bool& value, JsonWriter& writer) { writer.Bool(value); }

bool ValueTraits<double>::Read(double& value, const Json& json, ReadContext& context) {
    if (json.GetKind() != Json::Kind::Number) return context.Report(json, "a number was expected");
    // Keeps infinity and NaN out of doubles, and out of floats too, since their reader starts with
    // this one.
    if (!std::isfinite(json.Number())) return context.Report(json, "the number is too large");
    value = json.Number();
    return true;
}
void ValueTraits<double>::Write(const double& value, JsonWriter& writer) { writer.Double(value); }

bool ValueTraits<float>::Read(float& value, const Json& json, ReadContext& context) {
    double number = 0;
    if (!ValueTraits<double>::Read(number, json, context)) return false;
    // Tested before the cast, while the value is still a double: 1e39 fits there but is above the
    // largest float, about 3.4e38.
    if (std::abs(number) > std::numeric_limits<float>::max())
        return context.Report(json, "the number is too large");
    value = static_cast<float>(number);
    return true;
}
void ValueTraits<float>::Write(const float& value, JsonWriter& writer) { writer.Float(value); }

bool ValueTraits<std::string>::Read(std::string& value, const Json& json, ReadContext& context) {
    if (json.GetKind() != Json::Kind::Text) return context.Report(json, "a text in quotes was expected");
    value = json.Text();
    return true;
}
void ValueTraits<std::string>::Write(const std::string& value, JsonWriter& writer) { writer.Text(value); }

// Vectors stand as [x, y] in our files and as {"x":…,"y":…} in saves.
static bool ReadNumbers(float* out, size_t count, const Json& json, ReadContext& context) {
    static constexpr std::string_view names[] = {"x", "y", "z", "w"};
    // Only a list is checked for its length. In a record each name is looked up, so a missing one
    // reaches the float reader as a Missing value and is reported there, while extra members are
    // ignored.
    if (!json.IsRecord() && (!json.IsList() || json.Items().size() != count))
        return context.Report(json, Format("{} numbers in brackets were expected", count));
    // `count` can be 4 at most, the length of this array and of `names`.
    float numbers[4] = {};
    for (size_t i = 0; i < count; i++)
        if (!ValueTraits<float>::Read(numbers[i], json.IsList() ? json[i] : json[names[i]], context))
            return false;
    // `out` points at the x of the target, so its floats must lie one after another in the order
    // of `names`.
    std::copy(numbers, numbers + count, out);
    return true;
}
static void WriteNumbers(std::initializer_list<float> numbers, JsonWriter& writer) {
    static constexpr std::string_view names[] = {"x", "y", "z", "w"};
    writer.BeginRecord();
    for (size_t i = 0; i < numbers.size(); i++) {
        writer.Key(names[i]);
        writer.Float(numbers.begin()[i]);
    }
    writer.EndRecord();
}

bool ValueTraits<Vec2>::Read(Vec2& value, const Json& json, ReadContext& context) {
    return ReadNumbers(&value.x, 2, json, context);
}
void ValueTraits<Vec2>::Write(const Vec2& v, JsonWriter& writer) { WriteNumbers({v.x, v.y}, writer); }

bool ValueTraits<Vec3>::Read(Vec3& value, const Json& json, ReadContext& context) {
    if (json.GetKind() != Json::Kind::Number) return ReadNumbers(&value.x, 3, json, context);
    float all = 0;
    if (!ValueTraits<float>::Read(all, json, context)) return false;
    value = {all, all, all};
    return true;
}
void ValueTraits<Vec3>::Write(const Vec3& v, JsonWriter& writer) { WriteNumbers({v.x, v.y, v.z}, writer); }

bool ValueTraits<Vec4>::Read(Vec4& value, const Json& json, ReadContext& context) {
    return ReadNumbers(&value.x, 4, json, context);
}
void ValueTraits<Vec4>::Write(const Vec4& v, JsonWriter& writer) {
    WriteNumbers({v.x, v.y, v.z, v.w}, writer);
}

// The two forms differ in meaning: a record holds the four parts x, y, z, w, as Write puts them
// out, while a list holds three angles in degrees. A list of four numbers is therefore refused.
bool ValueTraits<Quat>::Read(Quat& value, const Json& json, ReadContext& context) {
    if (json.IsRecord()) {
        Quat read;
        if (!ReadNumbers(&read.x, 4, json, context)) return false;
        // This compares the squared length, so 1e-6 stands for a length of 0.001. Anything shorter
        // gives no usable direction to normalize.
        if (Dot(read, read) < 1e-6f) return context.Report(json, "a rotation of length 0");
        value = read.Normalized();
        return true;
    }
    Vec3 degrees;
    if (!ReadNumbers(&degrees.x, 3, json, context)) return false;
    value = Quat::Euler(degrees);
    return true;
}
void ValueTraits<Quat>::Write(const Quat& q, JsonWriter& writer) {
    WriteNumbers({q.x, q.y, q.z, q.w}, writer);
}

bool ValueTraits<Color>::Read(Color& value, const Json& json, ReadContext& context) {
    if (json.IsRecord()) {
        // All four parts must be there, "a" included; they are collected here so that a bad one
        // doesn't leave the caller with half a color.
        Color read;
        float* parts[] = {&read.r, &read.g, &read.b, &read.a};
        static constexpr std::string_view names[] = {"r", "g", "b", "a"};
        for (int i = 0; i < 4; i++)
            if (!ValueTraits<float>::Read(*parts[i], json[names[i]], context)) return false;
        value = read;
        return true;
    }
    const std::string& text = json.Text();
    // The '#' decides which message fits: an unknown name is shown in the log, while broken hex
    // digits get the general hint below.
    if (json.GetKind() == Json::Kind::Text && !text.starts_with('#'))
        return FindPaletteColor(text, value) ||
               context.Report(json, Format("the palette has no color \"{}\"", text));
    return (json.GetKind() == Json::Kind::Text && ParseHexColor(text, value)) ||
           context.Report(json, "a color like \"#ffcc00\" or a name of the palette was expected");
}
// Parts go out as floats because two hex digits have only 256 steps and can't go above 1.
void ValueTraits<Color>::Write(const Color& color, JsonWriter& writer) {
    writer.BeginRecord();
    writer.Key("r");
    writer.Float(color.r);
    writer.Key("g");
    writer.Float(color.g);
    writer.Key("b");
    writer.Float(color.b);
    writer.Key("a");
    writer.Float(color.a);
    writer.EndRecord();
}

// Reads all keys first and fills in the missing slopes afterwards, since the slope out of a key
// depends on the key that follows. An empty list is accepted and gives a curve without keys.
bool ValueTraits<Curve>::Read(Curve& value, const Json& json, ReadContext& context) {
    if (json.GetKind() == Json::Kind::Number) {
        float constant = 0;
        if (!ValueTraits<float>::Read(constant, json, context)) return false;
        value = Curve::Constant(constant);
        return true;
    }
    if (!ReadsAsList(json, context)) return false;
    Curve curve;
    for (const Json& item : json.Items()) {
        // NAN marks a slope that wasn't given. The float reader refuses NaN, so the mark can't be
        // confused with a value from the file.
        float numbers[4] = {0, 0, NAN, NAN};
        size_t count = item.Items().size();
        if (count != 2 && count != 4)
            return context.Report(item, "[time, value] or [time, value, in, out] was expected");
        for (size_t i = 0; i < count; i++)
            if (!ValueTraits<float>::Read(numbers[i], item[i], context)) return false;
        // Equal times are refused too: `slope` divides by the difference between neighbours.
        if (!curve.keys.empty() && numbers[0] <= curve.keys.back().time)
            return context.Report(item, "times must rise from key to key");
        curve.keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
    }
    // Keys without slopes are joined by straight lines.
    for (size_t i = 0; i < curve.keys.size(); i++) {
        auto slope = [&](size_t a) {
            if (a + 1 >= curve.keys.size()) return 0.0f;
            return (curve.keys[a + 1].value - curve.keys[a].value) /
                   (curve.keys[a + 1].time - curve.keys[a].time);
        };
        // A key's `in` follows the line from the key before it and `out` the line to the next; the
        // outer ends get 0. With [0, 0], [2, 4], [3, 4] the middle key gets in = (4 - 0) / (2 - 0)
        // = 2 and out = (4 - 4) / (3 - 2) = 0.
        if (std::isnan(curve.keys[i].in)) curve.keys[i].in = i == 0 ? 0 : slope(i - 1);
        if (std::isnan(curve.keys[i].out)) curve.keys[i].out = slope(i);
    }
    value = std::move(curve);
    return true;
}
// Slopes are written even where they were filled in, so reading the curve back takes them as they
// stand.
void ValueTraits<Curve>::Write(const Curve& curve, JsonWriter& writer) {
    writer.BeginList();
    for (const Curve::Key& key : curve.keys) {
        writer.BeginList();
        for (float number : {key.time, key.value, key.in, key.out}) writer.Float(number);
        writer.EndList();
    }
    writer.EndList();
}

// Keys stay in the order of the list. One bad key fails the whole gradient, unlike the elements of
// a vector, which are skipped one by one.
bool ValueTraits<Gradient>::Read(Gradient& value, const Json& json, ReadContext& context) {
    if (!ReadsAsList(json, context)) return false;
    Gradient gradient;
    for (const Json& item : json.Items()) {
        Gradient::Key key;
        if (item.Items().size() != 2) return context.Report(item, "[time, color] was expected");
        if (!ValueTraits<float>::Read(key.time, item[0], context)) return false;
        if (!ValueTraits<Color>::Read(key.color, item[1], context)) return false;
        gradient.keys.push_back(key);
    }
    value = std::move(gradient);
    return true;
}
void ValueTraits<Gradient>::Write(const Gradient& gradient, JsonWriter& writer) {
    writer.BeginList();
    for (const Gradient::Key& key : gradient.keys) {
        writer.BeginList();
        writer.Float(key.time);
        ValueTraits<Color>::Write(key.color, writer);
        writer.EndList();
    }
    writer.EndList();
}

// Calls `visit(name, value)` for each name of a list like "Fire, Poison = 4" until it returns true.
template<class Visit> static void ForEachName(std::string_view names, Visit visit) {
    // Counts as the language does for enumerations: one more than the entry before, unless '='
    // sets the value. "Fire, Poison = 4, Ice" gives Fire 0, Poison 4 and Ice 5.
    for (int64_t value = 0; !names.empty(); value++) {
        size_t comma = std::min(names.find(','), names.size());
        std::string_view entry = names.substr(0, comma);
        // After the last entry `comma` is the length of the text, and one more would step past its
        // end; the limit leaves `names` empty, which ends the loop.
        names.remove_prefix(std::min(comma + 1, names.size()));
        entry.remove_prefix(std::min(entry.find_first_not_of(" \n"), entry.size()));
        if (size_t equals = entry.find('='); equals != std::string_view::npos) {
            std::string_view number = entry.substr(entry.find_first_not_of(' ', equals + 1));
            // The value after '=' has to be written in decimal digits; from_chars understands
            // neither the name of another entry nor 0x.
            std::from_chars(number.data(), number.data() + number.size(), value);
        }
        entry = entry.substr(0, entry.find_first_of(" ="));
        if (!entry.empty() && visit(entry, value)) return;
    }
}

bool ReadEnum(int64_t& value, std::string_view names, const Json& json, ReadContext& context) {
    bool known = false;
    int64_t number = 0;
    // ENUM types are stored in a uint8_t, hence 0 to 255. Being in range isn't enough: the number
    // must also belong to an entry, so 3 is refused for "Fire, Poison = 4". ReadInteger has
    // already reported its own failures.
    if (json.GetKind() == Json::Kind::Number && !ReadInteger(number, 0, 255, json, context)) return false;
    ForEachName(names, [&](std::string_view name, int64_t entry) {
        known = json.GetKind() == Json::Kind::Number ? entry == number : json.Text() == name;
        if (known) value = entry;
        // Stops at the match; going on would overwrite `known` with the result for the next name.
        return known;
    });
    return known || context.Report(json, Format("one of {} was expected", names));
}

// Starts with the number as text, which remains the answer when no entry has that value: 3 gives
// "3" for "Fire, Poison = 4". If two names share a value, the first one is returned.
std::string EnumName(int64_t value, std::string_view names) {
    std::string found = Format("{}", value);
    ForEachName(names, [&](std::string_view name, int64_t entry) {
        if (entry == value) found = name;
        return entry == value;
    });
    return found;
}
