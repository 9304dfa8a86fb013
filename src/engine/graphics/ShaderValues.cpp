#include "engine/graphics/ShaderValues.h"
#include "engine/core/Log.h"
#include "engine/data/Palette.h"
#include "engine/graphics/Texture.h"
#include <atomic>
#include <deque>
#include <mutex>

namespace {
// Names get numbers in the order in which they come. Assets are read on several threads.
class NameTable {
public:
    uint32_t NumberOf(std::string_view name) {
        std::lock_guard lock(_mutex);
        for (uint32_t i = 0; i < _names.size(); i++)
            if (_names[i] == name) return i;
        _names.emplace_back(name);
        return static_cast<uint32_t>(_names.size()) - 1;
    }
    const std::string& NameOf(uint32_t number) {
        std::lock_guard lock(_mutex);
        return _names[number];
    }

private:
    std::mutex _mutex;
    std::deque<std::string> _names; // a deque, because it never moves its elements
};
} // namespace

static NameTable& PropertyNames() {
    static NameTable table;
    return table;
}
static NameTable& KeywordNames() {
    static NameTable table;
    return table;
}

ShaderProperty::ShaderProperty(std::string_view name) : _number(PropertyNames().NumberOf(name)) {}
const std::string& ShaderProperty::Name() const { return PropertyNames().NameOf(_number); }

// ---- Keywords

uint64_t ShaderKeywords::Bit(std::string_view name) {
    uint32_t number = KeywordNames().NumberOf(name);
    if (number >= 64) LogError("There are too many shader keywords for \"{}\"", name);
    return number < 64 ? uint64_t{1} << number : 0;
}

void ShaderKeywords::Set(std::string_view name, bool on) {
    uint64_t bit = Bit(name);
    _bits = on ? _bits | bit : _bits & ~bit;
}

std::vector<std::string> ShaderKeywords::Names(uint64_t bits) {
    std::vector<std::string> names;
    for (uint32_t i = 0; i < 64; i++)
        if (bits >> i & 1) names.push_back(KeywordNames().NameOf(i));
    return names;
}

bool ValueTraits<ShaderKeywords>::Read(ShaderKeywords& keywords, const Json& json, ReadContext& context) {
    std::vector<std::string> names;
    if (!ValueTraits<std::vector<std::string>>::Read(names, json, context)) return false;
    keywords = {};
    for (const std::string& name : names) keywords.Set(name, true);
    return true;
}

void ValueTraits<ShaderKeywords>::Write(const ShaderKeywords& keywords, JsonWriter& writer) {
    ValueTraits<std::vector<std::string>>::Write(ShaderKeywords::Names(keywords.Bits()), writer);
}

// ---- Values

static uint32_t NextVersion() {
    static std::atomic<uint32_t> last = 0;
    return ++last;
}

ShaderValues::Value& ShaderValues::Place(ShaderProperty name) {
    _version = NextVersion();
    for (Value& value : _values)
        if (value.name == name) return value;
    return _values.emplace_back(Value{name, {}, nullptr});
}

void ShaderValues::Set(ShaderProperty name, Vec4 numbers) {
    const Value* known = Find(name);
    if (!known || known->numbers != numbers) Place(name).numbers = numbers;
}

void ShaderValues::Set(ShaderProperty name, std::shared_ptr<Texture> texture) {
    const Value* known = Find(name);
    if (!known || known->texture != texture) Place(name).texture = std::move(texture);
}

void ShaderValues::Set(ShaderProperty name, Texture* texture) {
    Set(name, std::shared_ptr<Texture>(std::shared_ptr<void>(), texture)); // owns nothing
}

void ShaderValues::Clear() {
    if (_values.empty()) return;
    _values.clear();
    _version = NextVersion();
}

const ShaderValues::Value* ShaderValues::Find(ShaderProperty name) const {
    for (const Value& value : _values)
        if (value.name == name) return &value;
    return nullptr;
}

// ---- Data files

static bool ReadShaderValue(ShaderValues& values, const Json& json, ReadContext& context) {
    ShaderProperty name(json.Key());
    Vec4 numbers;
    switch (json.GetKind()) {
    case Json::Kind::Bool:
        values.Set(name, json.Bool() ? 1.0f : 0.0f);
        return true;
    case Json::Kind::Number:
        return ValueTraits<float>::Read(numbers.x, json, context) && (values.Set(name, numbers), true);
    case Json::Kind::List: {
        std::array<float, 4> parts{};
        if (!ValueTraits<std::array<float, 4>>::Read(parts, json, context)) return false;
        values.Set(name, Vec4{parts[0], parts[1], parts[2], parts[3]});
        return true;
    }
    case Json::Kind::Text: {
        Color color;
        if (ParseHexColor(json.Text(), color) || FindPaletteColor(json.Text(), color)) {
            values.Set(name, color);
            return true;
        }
        Texture* texture = nullptr;
        return ValueTraits<Texture*>::Read(texture, json, context) && (values.Set(name, texture), true);
    }
    default:
        return context.Report(json, "a number, a list of numbers, a color or a texture was expected");
    }
}

bool ValueTraits<ShaderValues>::Read(ShaderValues& values, const Json& json, ReadContext& context) {
    if (!json.IsRecord()) return context.Report(json, "a record in braces was expected");
    for (const Json& item : json.Items()) ReadShaderValue(values, item, context);
    return true;
}

void ValueTraits<ShaderValues>::Write(const ShaderValues& values, JsonWriter& writer) {
    writer.BeginRecord();
    for (const ShaderValues::Value& value : values.All()) {
        writer.Key(value.name.Name());
        if (value.texture)
            writer.Text(value.texture->Path());
        else
            ValueTraits<Vec4>::Write(value.numbers, writer);
    }
    writer.EndRecord();
}
