#include "devtools/VantelCommands.h"
#include "core/ClientSettings.h"
#include "core/GameInfo.h"
#include "core/Server.h"
#include "devtools/GMCommandCatalog.h"
#include "engine/core/Words.h"
#include "engine/text/Markup.h"
#include "hud/ChatManager.h"

// Returns why the command was refused; empty if it has run.
static std::string Run(std::string_view line) {
    if (!ClientSettings::CheatsEnabled) return "Only dev is allowed to type commands";
    if (!Server::Instance || !Server::Instance->IsServer()) return "Only host is allowed to type commands";
    std::string_view rest = line.substr(1);
    std::string key = GameInfo::ToSpawnKey(TakeWord(rest));
    GMCommandCatalog::Words words;
    for (std::string_view word = TakeWord(rest); !word.empty(); word = TakeWord(rest))
        words.emplace_back(word);
    for (const GMCommandCatalog::Entry& entry : GMCommandCatalog::All()) {
        if (entry.CommandKey != key || (entry.Mode != ArgMode::None && words.empty())) continue;
        entry.Run(words);
        return "";
    }
    return "Couldn't find command called <b>" + EscapeMarkup(line) + "</b>";
}

bool VantelCommands::IsServerCommand(const std::string& line) {
    if (!line.starts_with('/')) return false;
    std::string problem = Run(line);
    if (!problem.empty()) ChatManager::ChatMessage(problem);
    return true;
}
