#pragma once
#include <cstdint>
#include <string>

// Why a client is no longer connected, as the host has told it.
enum class Farewell : uint8_t { LineBroke, HostLeft, GameIsFull, OtherVersion, NoGuests };

// One client of the session, or none. The host knows all of them, a client only itself and the host's own.
struct Connection {
    uint32_t id = 0;

    explicit operator bool() const { return id != 0; }
    bool operator==(const Connection&) const = default;

    bool IsActive() const;
    bool IsHost() const { return id == 1; } // the host's own client
    std::string Address() const;            // "127.0.0.1:51234"; only the host can tell
};
