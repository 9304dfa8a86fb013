#include "engine/net/NetSession.h"
#include "engine/core/Log.h"

static constexpr size_t MaxTold = 1000;

static Static<NetSession> session;

NetSession& NetSession::Get() { return *session; }

void NetSession::Tell(const std::string& problem) {
    if (told.size() < MaxTold && told.insert(problem).second) LogWarning("{}", problem);
}
