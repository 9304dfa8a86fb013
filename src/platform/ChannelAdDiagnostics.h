#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include <string>

// Messages about ads, which the ChannelSdkTestPanel shows to developers.
class ChannelAdDiagnostics {
public:
    static inline Static<Event<const std::string&>> Error, StateChanged;
    static void ReportError(const std::string& message) { Error(message); }
    static void ReportState(const std::string& state) { StateChanged(state); }
};
