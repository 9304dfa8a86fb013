/*
 * Replaces a file by writing the new content beside it, flushing that, renaming it over the old
 * name and flushing the folder, so that a reader finds the old content or the new, not a mixture.
 * With a check, the previous content is put aside before the rename. Failed system calls become
 * exceptions with the path and the system's message. A folder can also be locked against other
 * processes.
 */
#include "engine/storage/WholeFile.h"
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>
#include <system_error>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

DiskCalls diskCalls = {::write, ::fsync, ::rename};

// Reads errno, so it must be called before anything else can change it.
[[noreturn]] static void Fail(const std::string& path) {
    throw std::runtime_error(path + ": " + std::generic_category().message(errno));
}

namespace {
class OpenFile {
public:
    // Keeps a reference to the path, which must therefore outlive the object. A failed open leaves
    // a negative number for the caller to check.
    OpenFile(const std::string& path, int flags)
        : path(path), number(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
    ~OpenFile() {
        if (number >= 0) close(number);
    }
    OpenFile(const OpenFile&) = delete;

    void Flush() const {
        if (diskCalls.flush(number) != 0) Fail(path);
    }

    const std::string& path;
    const int number;
};
} // namespace

// Names become durable with their folder.
static void FlushFolder(const fs::path& path) {
    std::string folder = path.empty() ? "." : path.string();
    OpenFile file(folder, O_RDONLY | O_DIRECTORY);
    if (file.number < 0) Fail(folder);
    file.Flush();
}

// Parents come first, and each new name is flushed in its parent. For a/b/c where a exists, it
// makes a/b, flushes a, makes a/b/c and flushes a/b.
static void MakeFolder(const fs::path& folder) {
    if (folder.empty() || fs::exists(folder)) return;
    MakeFolder(folder.parent_path());
    // Another process may have made the folder since the check above, which is just as good.
    if (mkdir(folder.c_str(), 0700) != 0 && errno != EEXIST) Fail(folder);
    FlushFolder(folder.parent_path());
}

static int OpenFolder(const std::string& folder) {
    try {
        MakeFolder(folder);
    } catch (const std::exception&) { // the first write will report the problem
    }
    return open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
}

FolderLock::FolderLock(const std::string& folder, std::chrono::milliseconds patience)
    : _folder(OpenFolder(folder)) {
    auto end = std::chrono::steady_clock::now() + patience;
    // Tries at least once, even with no patience. With 25 ms it tries at about 0, 10, 20 and 30
    // ms.
    while (!Take() && std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
}

bool FolderLock::Take() {
    // One error alone means that somebody else holds the lock. Others, such as a folder that
    // couldn't be opened, count as not taken and end the waiting.
    _isTaken = flock(_folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    return !_isTaken;
}

FolderLock::~FolderLock() {
    if (_folder >= 0) close(_folder);
}

bool ReadFile(const std::string& path, std::string& content) {
    OpenFile file(path, O_RDONLY | O_NONBLOCK); // a pipe would let the game wait for ever
    if (file.number < 0 && (errno == ENOENT || errno == ENOTDIR)) return false;
    struct stat kind {};
    // After a failed open, fstat is skipped, so errno still tells why the open failed.
    if (file.number < 0 || fstat(file.number, &kind) != 0) Fail(path);
    if (!S_ISREG(kind.st_mode)) throw std::runtime_error(path + ": it isn't a file");
    char buffer[65536];
    ssize_t size;
    content.clear();
    while ((size = read(file.number, buffer, sizeof buffer)) > 0)
        content.append(buffer, static_cast<size_t>(size));
    if (size < 0) Fail(path);
    return true;
}

static void WriteNewFile(const std::string& path, std::string_view content) {
    // O_EXCL below would refuse a name that exists.
    unlink(path.c_str()); // what an interrupted write left
    OpenFile file(path, O_WRONLY | O_CREAT | O_EXCL);
    if (file.number < 0) Fail(path);
    while (!content.empty()) {
        // The system may take fewer bytes than offered, or be interrupted before taking any. The
        // loop goes on with what is left.
        ssize_t size = diskCalls.write(file.number, content.data(), content.size());
        if (size < 0 && errno != EINTR) Fail(path);
        if (size > 0) content.remove_prefix(static_cast<size_t>(size));
    }
    // Must come before the rename, or a power cut could leave the final name on content that never
    // reached the disk.
    file.Flush();
}

static void KeepPrevious(const std::string& path, const ContentCheck& isValid) {
    std::string previous;
    try {
        if (!ReadFile(path, previous)) return;
    } catch (const std::exception&) { // a file that can't be read can still be moved
        MoveFile(path, path + ".damaged");
        return;
    }
    // Writes a copy instead of moving the file, so the path keeps its content until the last
    // rename. No check is passed on, which ends the recursion.
    ReplaceFile(path + (isValid(previous) ? ".backup" : ".damaged"), previous);
}

void ReplaceFile(const std::string& path, std::string_view content, const ContentCheck& isValid) {
    fs::path folder = fs::path(path).parent_path();
    std::string temporary = path + ".tmp", stored;
    MakeFolder(folder);
    try {
        WriteNewFile(temporary, content);
        if (isValid) {
            if (!ReadFile(temporary, stored) || !isValid(stored))
                throw std::runtime_error("Temporary local save failed validation: " + path + " is damaged");
            KeepPrevious(path, isValid);
        }
        if (diskCalls.rename(temporary.c_str(), path.c_str()) != 0) Fail(path);
    } catch (...) {
        unlink(temporary.c_str());
        throw;
    }
    // Outside the try block, because the temporary name is gone by now and the new content is in
    // place.
    FlushFolder(folder);
}

void MoveFile(const std::string& from, const std::string& to) {
    if (diskCalls.rename(from.c_str(), to.c_str()) != 0) Fail(from);
    FlushFolder(fs::path(to).parent_path());
}

void DeleteFile(const std::string& path) {
    // A file that doesn't exist counts as deleted.
    if (unlink(path.c_str()) == 0)
        FlushFolder(fs::path(path).parent_path());
    else if (errno != ENOENT && errno != ENOTDIR)
        Fail(path);
}
