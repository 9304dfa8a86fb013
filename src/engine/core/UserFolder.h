#pragma once
#include <string>

// Where this user's files of one sort belong: UserFolder("XDG_CACHE_HOME", ".cache") is "/home/me/.cache"
// unless the environment says otherwise. "" when the user has no home.
std::string UserFolder(const char* variable, const char* insideHome);
