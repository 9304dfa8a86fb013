#include "GameFramework/UI/PropertyReference.h"
#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "engine/scene/Methods.h"

namespace GameFramework {

FIELDS(PropertyReference, target, name)

const Field* PropertyReference::Find() const { return target ? target->GetType().FindField(name) : nullptr; }

bool PropertyReference::HasTypeOf(const PropertyReference& other) const {
    const Field *mine = Find(), *theirs = other.Find();
    return mine && theirs && mine->type == theirs->type;
}

std::string PropertyReference::ToString() const {
    return target ? Format("{}.{}", target->GetType().name, name) : "";
}

std::string PropertyReference::Get() const {
    const Field* field = Find();
    if (!field) return {};
    JsonWriter writer;
    field->type->write(field->address(target), writer);
    return writer.Take();
}

// Converts a value to the example's type. Returns a missing value if that is impossible.
static Json ConvertLike(const Json& example, bool isWhole, const std::string& value) {
    using enum Json::Kind;
    Json json;
    Json::Parse(value, json);
    std::string converted;
    if (example.GetKind() == Text && json.GetKind() != Text) {
        JsonWriter writer;
        writer.Text(value);
        converted = writer.Take();
    } else if (example.GetKind() == Number && json.GetKind() == Text) {
        converted = json.Text();
    } else if (isWhole && json.GetKind() == Number) {
        converted = std::to_string(ToInt(std::nearbyint(json.Number())));
    }
    if (!converted.empty()) Json::Parse(converted, json);
    return json.GetKind() == example.GetKind() ? json : Json();
}

// For "_fill", this is the method "SetFill".
static const Method* FindSetter(const Component& target, std::string_view field) {
    if (field.starts_with('_')) field.remove_prefix(1);
    std::string name = "Set" + std::string(field);
    name[3] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[3])));
    return MethodList::Find(target.GetType(), name);
}

bool PropertyReference::Set(const std::string& value) const {
    const Field* field = Find();
    if (!field) return false;
    Json now;
    Json::Parse(Get(), now);
    Json json = ConvertLike(now, field->type->type() == typeid(int), value);
    if (!json.Exists()) {
        LogError("Unable to convert {} to {}", value, ToString());
        return false;
    }
    if (const Method* setter = FindSetter(*target, name)) {
        setter->Call(*target, json);
        return true;
    }
    ReadContext context(ToString());
    return field->type->read(field->address(target), json, context);
}

} // namespace GameFramework
