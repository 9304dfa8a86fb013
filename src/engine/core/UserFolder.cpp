#include "engine/core/UserFolder.h"
#include <cstdlib>

std::string UserFolder(const char* variable, const char* insideHome) {
    const char* folder = std::getenv(variable);
    if (folder && *folder == '/') return folder; // the XDG convention says to ignore relative paths
    const char* home = std::getenv("HOME");
    return home && *home ? std::string(home) + "/" + insideHome : "";
}
