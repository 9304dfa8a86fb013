#pragma once
#include "engine/data/Record.h"
#include "engine/storage/Preferences.h"

// Preferences that are bools or records. They are stored at once:
//     PlayerPrefsUtils::SetObject("window", place);
//     WindowPlace place = PlayerPrefsUtils::GetObject("window", WindowPlace());
class PlayerPrefsUtils {
public:
    static void SetBool(std::string_view key, bool value) {
        Preferences::SetInt(key, value ? 1 : 0);
        Preferences::Save();
    }
    static bool GetBool(std::string_view key, bool otherwise = false) {
        return Preferences::GetInt(key, otherwise ? 1 : 0) == 1;
    }

    template<IsRecord T> static void SetObject(std::string_view key, const T& value) {
        Preferences::SetString(key, WriteJson(value));
        Preferences::Save();
    }
    // Returns `otherwise` if nothing is stored, or if the stored text is damaged.
    template<IsRecord T> static T GetObject(std::string_view key, const T& otherwise) {
        Json json;
        T value;
        ReadContext context(std::string(key), false);
        bool isRead =
            Json::Parse(Preferences::GetString(key), json).empty() && T::TypeInfo.Read(&value, json, context);
        return isRead ? value : otherwise;
    }
};
