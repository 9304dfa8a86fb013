#pragma once
#include "engine/core/Event.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include <string>

// Messages about ads, for the log and for the ChannelSdkTestPanel, which shows them to developers.
class ChannelAdDiagnostics {
public:
    static inline Static<Event<const std::string&>> Error, StateChanged;
    static void ReportError(const std::string& message) {
        LogWarning("Channel ad: {}", message);
        Error(message);
    }
    static void ReportState(const std::string& state) {
        LogInfo("Channel ad state: {}", state);
        StateChanged(state);
    }
};
