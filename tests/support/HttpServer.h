#pragma once
#include <arpa/inet.h>
#include <functional>
#include <optional>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

// A web server for this device only, on a thread of its own.
class HttpServer {
public:
    struct Request {
        std::string path, head, content;
    };
    struct Answer {
        std::string content, status = "200 OK"; // the status may be followed by more header lines
    };
    // Returns none to give no answer at all.
    using Answerer = std::function<std::optional<Answer>(const Request&)>;

    explicit HttpServer(Answerer answerer) : _answerer(std::move(answerer)) {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof place;
        bind(_socket, reinterpret_cast<sockaddr*>(&place), size);
        listen(_socket, 10);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&place), &size);
        address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
        setenv("no_proxy", "*", true);
        _thread = std::thread([this] {
            for (int client; (client = accept(_socket, nullptr, nullptr)) >= 0;) Serve(client);
        });
    }
    ~HttpServer() {
        shutdown(_socket, SHUT_RDWR);
        _thread.join();
        for (int client : _waiting) close(client);
        close(_socket);
    }

    std::string address;

private:
    static Request Receive(int client) {
        std::string text;
        size_t head = text.npos, length = 0;
        char part[4096];
        for (ssize_t size; head == text.npos || text.size() < head + 4 + length; text.append(part, size)) {
            if ((size = recv(client, part, sizeof part, 0)) <= 0) break;
            if (head != text.npos) continue;
            std::string all = text + std::string(part, size);
            if ((head = all.find("\r\n\r\n")) == all.npos) continue;
            size_t at = all.find("Content-Length: ");
            if (at < head) length = std::stoul(all.substr(at + 16));
        }
        if (head == text.npos) return {};
        size_t path = text.find(' ') + 1;
        return {text.substr(path, text.find(' ', path) - path), text.substr(0, head), text.substr(head + 4)};
    }

    void Serve(int client) {
        auto answer = _answerer(Receive(client));
        if (!answer) return _waiting.push_back(client);
        std::string text = "HTTP/1.1 " + answer->status + "\r\nConnection: close\r\n\r\n" + answer->content;
        send(client, text.data(), text.size(), MSG_NOSIGNAL);
        close(client);
    }

    Answerer _answerer;
    int _socket = socket(AF_INET, SOCK_STREAM, 0);
    std::vector<int> _waiting;
    std::thread _thread;
};
