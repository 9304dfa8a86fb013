#include "core/OfflineIdentity.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Cache.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Secret.h"
#include "engine/storage/SecretFile.h"
#include <charconv>
#include <fstream>
#include <pwd.h>
#include <unistd.h>

static constexpr const char* UserIdKey = "Offline.UserId";
static Static<bool> reportedUnavailable{false};

static std::string UserName() {
    const passwd* user = getpwuid(geteuid());
    return user ? user->pw_name : "";
}

// When several players share a device, each has a data folder of their own.
static uint64_t ComputeId() {
    std::string device;
    std::getline(std::ifstream("/etc/machine-id"), device);
    return (HashBytes(device + UserName() + DataFolder::Path()) >> 33) + 1;
}

uint64_t OfflineIdentity::UserId() {
    std::string stored = Preferences::GetString(UserIdKey);
    uint64_t id = 0;
    const char* end = stored.data() + stored.size();
    if (auto read = std::from_chars(stored.data(), end, id);
        read.ec == std::errc() && read.ptr == end && id != 0)
        return id;
    id = ComputeId();
    Preferences::SetString(UserIdKey, std::to_string(id));
    Preferences::Save();
    return id;
}

namespace {
struct VisitsFile : SecretFile {
    VisitsFile() : SecretFile("visits") {}
};
} // namespace
static Static<VisitsFile> visits; // for each world's key, the secret that the player shows there

std::string OfflineIdentity::SecretFor(const std::string& worldId, const std::string& worldKey) {
    static constexpr size_t KeyLength = 64; // a host could send a longer one, to fill the disk
    std::string secret;
    if (worldKey.size() != KeyLength || visits->Read(worldKey, secret)) return secret;
    // Worlds had no keys in older versions. The first key that comes with a world's id is taken for the true one.
    if (!visits->Read(worldId, secret)) secret = MakeSecret();
    visits->Delete(worldId);
    visits->Write(worldKey, secret);
    return secret;
}

std::string OfflineIdentity::DisplayName() {
    std::string name = Preferences::GetString(NameKey, UserName());
    return name.find_first_not_of(' ') == std::string::npos ? "Player" : name;
}

void OfflineIdentity::ReportUnavailable(std::string_view feature) {
    if (std::exchange(*reportedUnavailable, true)) return;
    LogInfo("{} is unavailable in the Steam-free build.", feature);
}
