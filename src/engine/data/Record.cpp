/*
 * Walks the field list of a type to read, write, remap and preload its records through untyped
 * pointers. Find ties a JSON member to its field, the field's address function gives the place
 * inside the object, and its ValueType does the work. ReadContext counts and logs the problems met
 * on the way.
 */
#include "engine/data/Record.h"
#include "engine/core/Log.h"
#include <algorithm>

const Field* RecordType::Find(std::string_view field) const {
    auto found = std::find_if(fields.begin(), fields.end(), [&](const Field& f) { return f.name == field; });
    return found == fields.end() ? nullptr : &*found;
}

bool RecordType::Read(void* record, const Json& json, ReadContext& context) const {
    if (!json.IsRecord()) return context.Report(json, "a record in braces was expected");
    for (const Json& member : json.Items()) {
        if (!member.Exists()) continue;
        // The field's own result is dropped: one bad member doesn't stop those after it, and the
        // record still counts as read.
        if (const Field* field = Find(member.Key()))
            field->type->read(field->address(record), member, context);
        else if (context.strict)
            context.Report(member, Format("{} has no such field", name));
    }
    return true;
}

void RecordType::Write(const void* record, JsonWriter& writer) const {
    writer.BeginRecord();
    for (const Field& field : fields) {
        writer.Key(field.name);
        // `address` takes a plain void*, hence the cast; `write` gets the place as const again.
        field.type->write(field.address(const_cast<void*>(record)), writer);
    }
    writer.EndRecord();
}

void RecordType::Remap(void* record, const CopyMap& copies) const {
    for (const Field& field : fields)
        if (field.type->remap) field.type->remap(field.address(record), copies);
}

void RecordType::Preload(const Json& json) const {
    for (const Json& member : json.Items())
        if (const Field* field = Find(member.Key()); field && field->type->preload) field->type->preload(member);
}

// The result is false so that a reader can log and fail in one return statement.
bool ReadContext::Report(const Json& at, std::string_view problem) {
    problems++;
    if (at.Key().empty())
        LogWarning("{}:{}: {}", file, at.Line(), problem);
    else
        LogWarning("{}:{}: {}: {}", file, at.Line(), at.Key(), problem);
    return false;
}

Tracked* ReadContext::Resolve(const Json& reference, const RecordType&) {
    Report(reference, "references have no meaning here");
    return nullptr;
}
