#include "engine/core/UserFolder.h"
#include <cstdlib>

std::string UserFolder(const char* variable, const char* insideHome) {
    const char* folder = std::getenv(variable);
    if (folder && *folder == '/') return folder; // relative ones are to be ignored, says the convention
    const char* home = std::getenv("HOME");
    return home && *home ? std::string(home) + "/" + insideHome : "";
}
