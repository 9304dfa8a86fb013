#include "modes/arena/RivalArenaRecord.h"
#include "engine/core/Log.h"
#include "engine/storage/DataFolder.h"
#include "modes/arena/DurorOzudiMode.h"

FIELDS(RivalArenaRecord, matches, wins, kills, deaths)

static std::string File() { return std::string(DurorOzudiMode::SaveDirectory) + "/record.json"; }

static bool IsValid(const std::string& text) {
    Json json;
    return Json::Parse(text, json).empty() && json.IsRecord();
}

void RivalArenaRecord::Load() {
    Current = RivalArenaRecord();
    try {
        std::string text;
        if (!DataFolder::Read(File(), text)) return;
        Json json;
        std::string problem = Json::Parse(text, json);
        if (!problem.empty()) return LogWarning("Arena record: {0}", problem);
        ReadContext context(File(), false);
        TypeInfo.Read(&*Current, json, context);
    } catch (const std::exception& problem) {
        LogWarning("Arena record: {0}", problem.what());
    }
}

void RivalArenaRecord::Flush() { DataFolder::WriteWithBackup(File(), WriteJson(*Current), IsValid); }
