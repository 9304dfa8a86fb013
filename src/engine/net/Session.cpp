#include "engine/net/Session.h"
#include "engine/core/Log.h"

static constexpr size_t MaxTold = 1000;

static Static<Session> session;

Session& Session::Get() { return *session; }

void Session::Tell(const std::string& problem) {
    if (told.size() < MaxTold && told.insert(problem).second) LogWarning("{}", problem);
}

void Session::ReadPacket(const uint8_t* data, size_t size, const std::function<void(MessageReader&)>& read) {
    MessageReader packet(data, size);
    while (packet.Left() > 0) {
        bool isFramed = false;
        try {
            MessageReader message = packet.Sized();
            isFramed = true;
            read(message);
        } catch (const BadMessage& problem) {
            Tell(Format("A message was dropped: {}", problem.what()));
        } catch (...) {
            ReportFailure(nullptr, "a message");
        }
        if (!isFramed) return; // where the next one begins can't be told
    }
}
