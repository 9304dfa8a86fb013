#pragma once
#include <string>

// Lines that begin with a slash are commands for developers: "/spawn Old Boot". GMCommandCatalog lists them.
class VantelCommands {
public:
    // Runs the command. That needs `ClientSettings::CheatsEnabled` and the host; otherwise the chat tells what is
    // missing. Returns false if the line is no command but a message to the other players.
    static bool IsServerCommand(const std::string& line);
};
