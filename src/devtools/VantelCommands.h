#pragma once
#include <string>

// Lines that begin with a slash are commands for developers: "/spawn Old Boot". GMCommandCatalog lists them.
class VantelCommands {
public:
    // Carries out what one may say with `ClientSettings::CheatsEnabled` on the host; the chat window tells why not. False
    // for what is no command but meant for others.
    static bool IsServerCommand(const std::string& line);
};
