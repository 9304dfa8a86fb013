#include "engine/storage/Http.h"
#include "engine/core/World.h"
#include "engine/scene/Frame.h"
#include <arpa/inet.h>
#include <chrono>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using testing::HasSubstr;
using Clock = std::chrono::steady_clock;

namespace {
// Answers on the loopback device, by path.
class Server {
public:
    Server() {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof place;
        bind(_socket, reinterpret_cast<sockaddr*>(&place), size);
        listen(_socket, 10);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&place), &size);
        address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
        _thread = std::thread([this] {
            for (int client; (client = accept(_socket, nullptr, nullptr)) >= 0;) Answer(client);
        });
    }
    ~Server() {
        shutdown(_socket, SHUT_RDWR);
        _thread.join();
        for (int client : _waiting) close(client);
        close(_socket);
    }

    std::string address;

private:
    void Answer(int client) {
        char asked[4096] = {};
        recv(client, asked, sizeof asked - 1, 0);
        auto path = std::string_view(asked).substr(4);
        path = path.substr(0, path.find(' '));
        if (path == "/slow") return _waiting.push_back(client);
        std::string head = "200 OK", body;
        if (path == "/json") body = R"({"status":"success"})";
        if (path == "/big") body.assign(1001, 'x');
        if (path == "/none") head = "404 Not Found";
        if (path == "/moved") head = "302 Found\r\nLocation: /json";
        if (path == "/circle") head = "302 Found\r\nLocation: /circle";
        if (path == "/file") head = "302 Found\r\nLocation: file:///etc/hostname";
        std::string answer = "HTTP/1.1 " + head + "\r\nConnection: close\r\n\r\n" + body;
        send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
        close(client);
    }

    int _socket = socket(AF_INET, SOCK_STREAM, 0);
    std::vector<int> _waiting;
    std::thread _thread;
};

struct Asker : Tracked {};

class HttpTest : public testing::Test {
protected:
    HttpTest() { setenv("no_proxy", "*", true); }

    // Runs frames until it holds, or for some seconds.
    static bool Until(const std::function<bool()>& holds) {
        for (auto end = Clock::now() + std::chrono::seconds(5); !holds() && Clock::now() < end;) {
            FrameLoop::Run(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return holds();
    }

    Server server;
    World world;
};
} // namespace

TEST_F(HttpTest, GivesTheAnswerOrWhatWentWrong) {
    struct {
        std::string address, content, problem;
    } cases[] = {
        {server.address + "/json", R"({"status":"success"})", ""},
        {server.address + "/moved", R"({"status":"success"})", ""},
        {server.address + "/none", "", "404"},
        {server.address + "/big", "", "larger than 1000 bytes"},
        {server.address + "/slow", "", "timed out"},
        {server.address + "/circle", "", "redirects"},
        {server.address + "/file", "", "not supported"},
        {"file:///etc/hostname", "", "not supported"},
        {"http://127.0.0.1:1/", "", "connect"},
    };
    Asker asker;
    size_t answered = 0;
    for (const auto& expected : cases)
        Http::Get(expected.address, &asker,
                  [&](const HttpAnswer& answer) {
                      answered++;
                      EXPECT_EQ(answer.content, expected.content) << expected.address;
                      EXPECT_THAT(answer.problem, HasSubstr(expected.problem)) << expected.address;
                      EXPECT_EQ(answer.problem.empty(), expected.problem.empty()) << answer.problem;
                  },
                  {0.5f, 1000});
    EXPECT_TRUE(Until([&] { return answered == std::size(cases); }));
}

TEST_F(HttpTest, ForgetsWhoIsGone) {
    Asker asker;
    auto gone = std::make_unique<Asker>();
    bool toGone = false, toAsker = false;
    Http::Get(server.address + "/json", gone.get(), [&](const HttpAnswer&) { toGone = true; });
    gone = nullptr;
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    Http::Get(server.address + "/json", &asker, [&](const HttpAnswer&) { toAsker = true; });
    EXPECT_TRUE(Until([&] { return toAsker; }));
    EXPECT_FALSE(toGone);
}

TEST_F(HttpTest, TheGameEndsWithoutWaiting) {
    Asker asker;
    auto start = Clock::now();
    {
        World other;
        Http::Get(server.address + "/slow", &asker, [](const HttpAnswer&) {});
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    EXPECT_LT(Clock::now() - start, std::chrono::seconds(2));
}
