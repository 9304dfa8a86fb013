#include "core/Achievements.h"
#include "engine/storage/Preferences.h"

const std::string& Achievements::KeyOf(Achievement achievement) {
    static const std::vector<std::string> keys = [] {
        std::vector<std::string> all;
        for (int i = 0; i <= static_cast<int>(Achievement::A28_Boss5MeleeKill); i++)
            all.push_back("Achievement." + EnumName(static_cast<Achievement>(i)));
        return all;
    }();
    return keys[static_cast<size_t>(achievement)];
}

bool Achievements::HasAchievement(Achievement achievement) {
    return achievement != Achievement::None && Preferences::GetInt(KeyOf(achievement)) != 0;
}

void Achievements::SetAchievement(Achievement achievement, bool unlocked) {
    Preferences::SetInt(KeyOf(achievement), unlocked);
}
