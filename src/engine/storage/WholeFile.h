#pragma once
// Files that are never half written. All throw with the file and the reason. For the sources of this folder
// only.

#include <chrono>
#include <functional>
#include <string>
#include <string_view>
#include <sys/types.h>

// False when there is none.
bool ReadFile(const std::string& path, std::string& content);
// Missing folders are made. With `isValid` the new content is read again and must please it before it
// replaces anything, and the previous content is kept beside it as ".backup", or as ".damaged" when it
// doesn't.
using ContentCheck = std::function<bool(const std::string&)>;
void ReplaceFile(const std::string& path, std::string_view content, const ContentCheck& isValid = {});
void MoveFile(const std::string& from, const std::string& to);
void DeleteFile(const std::string& path);

// Keeps other running games out of a folder, which is made if it is missing. The lock ends with the process, even if
// that is killed.
class FolderLock {
public:
    // Waits as long for a game that is about to end.
    explicit FolderLock(const std::string& folder, std::chrono::milliseconds patience = {});
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

    // True if another game holds the lock. False where the disk allows no locks.
    bool IsTaken() const { return _isTaken; }

private:
    bool Take();

    const int _folder;
    bool _isTaken = false;
};

// The calls that change the disk. Tests let them fail, or end the process, at every place.
struct DiskCalls {
    ssize_t (*write)(int file, const void* bytes, size_t size);
    int (*flush)(int file);
    int (*rename)(const char* from, const char* to);
};
extern DiskCalls diskCalls;
