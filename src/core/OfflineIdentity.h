#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Who plays here, without any account. Worlds keep a record of each player under the id.
class OfflineIdentity {
public:
    static uint64_t UserId(); // the same as long as the data folder is; never 0
    // What this player shows to the host of a world, so that nobody else gets the things of this player there. The same at
    // each visit; none for a world without an id.
    static std::string SecretFor(const std::string& worldId);
    // As the player wants to be called, otherwise as the device calls its user.
    static std::string DisplayName();
    static constexpr std::string_view NameKey = "Account.Name"; // the preference
    // Says once in a run that something needs a store that isn't there.
    static void ReportUnavailable(std::string_view feature);
};
