#include "engine/net/Session.h"
#include "engine/core/Log.h"

static constexpr size_t MaxTold = 1000;

static Static<Session> session;

Session& Session::Get() { return *session; }

void Session::Tell(const std::string& problem) {
    if (told.size() < MaxTold && told.insert(problem).second) LogWarning("{}", problem);
}
