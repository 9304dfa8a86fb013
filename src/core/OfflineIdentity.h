#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Identifies the player of this device without an account. Worlds keep a record of each player under this id.
class OfflineIdentity {
public:
    static uint64_t UserId(); // never 0; stays the same as long as the data folder exists
    // The secret that this player shows to the host of a world, so that nobody else can take over the player's things
    // there. The same at each visit; empty for a world without a key.
    static std::string SecretFor(const std::string& worldId, const std::string& worldKey);
    // The name that the player has chosen; without one, the device's user name.
    static std::string DisplayName();
    static constexpr std::string_view NameKey = "Account.Name"; // the preference
    // Logs, once in a run, that a feature needs an online store, which isn't there.
    static void ReportUnavailable(std::string_view feature);
};
