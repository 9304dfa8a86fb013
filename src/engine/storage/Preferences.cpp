#include "engine/storage/Preferences.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Json.h"
#include "engine/storage/DataFolder.h"
#include <cmath>
#include <cstdint>
#include <variant>

static constexpr std::string_view FileName = "preferences.json", BackupName = "preferences.json.backup";

namespace {
using Value = std::variant<double, std::string>; // a double holds every int and every float

class Values {
public:
    Values();
    ~Values() { Save(); }

    template<class T> const T* Find(std::string_view key) const {
        auto found = _values.find(key);
        return found == _values.end() ? nullptr : std::get_if<T>(&found->second);
    }
    bool Has(std::string_view key) const { return _values.contains(key); }
    void Set(std::string_view key, Value value) {
        _values.insert_or_assign(std::string(key), std::move(value));
        _isChanged = true;
    }
    void Delete(std::string_view key) { _isChanged |= _values.erase(std::string(key)) > 0; }
    void DeleteAll() {
        _values.clear();
        _isChanged = true;
    }
    void Save();

private:
    std::map<std::string, Value, std::less<>> _values;
    bool _isChanged = false;
};
} // namespace

static Static<Values> preferences;

// Returns what is wrong, or "".
static std::string Parse(const std::string& content, Json& json) {
    std::string problem = Json::Parse(content, json);
    if (problem.empty() && !json.IsRecord()) problem = "a record in braces was expected";
    for (const Json& item : json.Items())
        if (item.GetKind() != Json::Kind::Text && item.GetKind() != Json::Kind::Number)
            problem = Format("line {}: {} is neither a number nor a text", item.Line(), item.Key());
    return problem;
}

// Returns what is wrong, or "".
static std::string Load(std::string_view name, Json& json) {
    try {
        std::string content;
        return DataFolder::Read(name, content) ? Parse(content, json) : "it is gone";
    } catch (const std::exception& exception) {
        return exception.what();
    }
}

Values::Values() {
    Json json, backup;
    std::string problem = Load(FileName, json);
    if (!problem.empty() && Load(BackupName, backup).empty()) {
        LogWarning("The latest preferences are lost, older ones take their place. {}: {}", FileName, problem);
        json = std::move(backup);
    } else if (!problem.empty() && DataFolder::Exists(FileName)) {
        LogWarning("Some preferences are lost. {}: {}", FileName, problem);
    }
    for (const Json& item : json.Items())
        if (item.GetKind() == Json::Kind::Text)
            _values[item.Key()] = item.Text();
        else if (item.GetKind() == Json::Kind::Number && std::isfinite(item.Number()))
            _values[item.Key()] = item.Number();
}

void Values::Save() {
    if (!std::exchange(_isChanged, false)) return;
    JsonWriter writer;
    writer.BeginRecord();
    for (const auto& [key, value] : _values) {
        const double* number = std::get_if<double>(&value);
        if (number && !std::isfinite(*number)) continue;
        writer.Key(key);
        if (!number)
            writer.Text(std::get<std::string>(value));
        else if (auto shorter = static_cast<float>(*number); shorter == *number)
            writer.Float(shorter);
        else
            writer.Double(*number);
    }
    writer.EndRecord();
    // A damaged file stays beside the new one.
    DataFolder::WriteWithBackup(FileName, writer.Take(), [](const std::string& content) {
        Json json;
        return Parse(content, json).empty();
    });
}

int Preferences::GetInt(std::string_view key, int otherwise) {
    const double* value = preferences->Find<double>(key);
    bool fits = value && *value >= INT32_MIN && *value <= INT32_MAX && *value == std::trunc(*value);
    return fits ? static_cast<int>(*value) : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) {
    const double* value = preferences->Find<double>(key);
    return value && std::isfinite(static_cast<float>(*value)) ? static_cast<float>(*value) : otherwise;
}

std::string Preferences::GetString(std::string_view key, std::string_view otherwise) {
    const std::string* value = preferences->Find<std::string>(key);
    return value ? *value : std::string(otherwise);
}

bool Preferences::Has(std::string_view key) { return preferences->Has(key); }
void Preferences::SetInt(std::string_view key, int value) {
    preferences->Set(key, static_cast<double>(value));
}
void Preferences::SetFloat(std::string_view key, float value) { preferences->Set(key, value); }
void Preferences::SetString(std::string_view key, std::string_view value) {
    preferences->Set(key, std::string(value));
}
void Preferences::Delete(std::string_view key) { preferences->Delete(key); }
void Preferences::DeleteAll() { preferences->DeleteAll(); }
void Preferences::Save() { preferences->Save(); }
