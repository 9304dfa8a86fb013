#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Results of slow recipes, kept between starts in the user's cache folder. Safe from any thread and from
// several processes at once. The key holds all that the result depends on, the version of the code included:
//     uint64_t key = HashBytes(file.text, MeshVersion);
//     if (!ReadCache("mesh", key, bytes)) WriteCache("mesh", key, bytes = Build(file));
bool ReadCache(std::string_view kind, uint64_t key, std::string& bytes);
// Does nothing where there is no room or no right to write.
void WriteCache(std::string_view kind, uint64_t key, std::string_view bytes);

// Deletes what no game has used for a month: results of older recipes and older versions of the code.
void TidyCache();

// The hash is the same on every start. It isn't safe against attackers, who can make two texts with the same hash.
uint64_t HashBytes(std::string_view bytes, uint64_t seed = 0);
