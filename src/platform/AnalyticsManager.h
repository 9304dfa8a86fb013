#pragma once
#include <string_view>

// Writes down what happens in the game, like "main_menu_open". The lines stay on this device, in Analytics.txt.
class AnalyticsManager {
public:
    static void SendEventInternal(std::string_view eventName);
};
