#pragma once
#include <string>
#include <string_view>

// Small settings by name. They are kept in memory, so that anything may ask for one each frame. A value of
// another kind than asked for counts as none.
class Preferences {
public:
    static int GetInt(std::string_view key, int otherwise = 0);
    static float GetFloat(std::string_view key, float otherwise = 0);
    static std::string GetString(std::string_view key, std::string_view otherwise = {});
    static bool Has(std::string_view key);

    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetString(std::string_view key, std::string_view value);
    static void Delete(std::string_view key);
    static void DeleteAll();

    // Stores them, without waiting for the disk. The end of the game does it too.
    static void Save();
};
