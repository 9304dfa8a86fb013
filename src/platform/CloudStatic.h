#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <map>

// What who publishes the game tells all players: texts by key, as one JSON record on a web server. He writes its address
// into the data file; without one nobody is asked. Nothing is ever sent there. Stands in the scene "Game".
class CloudStatic : public Component {
    COMPONENT(CloudStatic, Component)
public:
    static std::string GetTitleData(const std::string& key); // "" when it isn't there, or not yet
    static inline Static<Event<>> OnTitleData;

    static void ReceiveTitleData(const std::string& answer);

protected:
    void OnStart() override;

private:
    static inline Static<std::map<std::string, std::string>> titleDataDic;

    std::string _address;
};
