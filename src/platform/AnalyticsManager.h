#pragma once
#include <string_view>

// What happens in the game, by names like "main_menu_open". They stay on this device, as lines of Analytics.txt.
class AnalyticsManager {
public:
    static void SendEventInternal(std::string_view eventName);
};
