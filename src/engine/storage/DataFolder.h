#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// What the running game remembers, as files named from one folder: "Saves/存档1.txt".
//
// Writing doesn't wait for the disk: a thread stores one file after the other. Whatever happens meanwhile, be
// it a full disk or a power cut, a file has its old or its new content, whole. Everything else here waits for
// earlier writes and throws, with the file and the reason, when the disk refuses.
class DataFolder {
public:
    // Sets another folder than the user's, before the first use. Tests do.
    static void SetPath(std::string path);
    // Only one running game uses a folder. A second game for the same folder uses "PATH-2" instead, a third "PATH-3".
    static const std::string& Path();
    // 1 for the game that uses the folder itself, 2 for the game that uses "PATH-2".
    static int Window();

    // False when there is no such file. Throws when the file is damaged and has a good backup.
    static bool Read(std::string_view name, std::string& content);
    static bool Exists(std::string_view name);
    // The files of a folder, not of those below it, in byte order: List("Saves", ".txt") gives
    // "Saves/存档1.txt".
    static std::vector<std::string> List(std::string_view folder, std::string_view suffix);
    static void Delete(std::string_view name);
    static void Move(std::string_view from, std::string_view to);

    // Called in a later frame, with "" when the content is stored, else with the file and the reason. Failures without
    // a callback are logged.
    using OnDone = std::function<void(const std::string& problem)>;
    // Makes missing folders too. Of several writes to a file that wait, only the last is done.
    static void Write(std::string_view name, std::string content, OnDone onDone = {});
    // Adds a hash by which Read notices a damaged byte; a file without a hash is read as it is.
    // Keeps the previous content as "NAME.backup", or as "NAME.damaged" when `isValid` refuses it. Refused
    // new content replaces nothing. `isValid` runs on the writing thread.
    using IsValid = std::function<bool(const std::string& content)>;
    static void WriteWithBackup(std::string_view name, std::string content, IsValid isValid,
                                OnDone onDone = {});
    // Waits until everything is stored, and runs the callbacks. The end of the game does this too.
    static void Flush();

    // Whether what a player typed can be the name of a file, with a short suffix.
    static bool IsFileName(std::string_view typed);
};
