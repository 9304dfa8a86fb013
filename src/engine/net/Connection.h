#pragma once
#include <cstdint>
#include <string>

// One client of the session, as the host knows it, or none.
struct Connection {
    uint32_t id = 0;

    explicit operator bool() const { return id != 0; }
    bool operator==(const Connection&) const = default;

    bool IsActive() const;
    bool IsHost() const; // the host's own client
    std::string Address() const;
};
