#include "BadLink.h"
#include <arpa/inet.h>
#include <netinet/in.h>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>

static sockaddr_in Address(const std::string& host, uint16_t port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    inet_pton(AF_INET, host.c_str(), &address.sin_addr);
    return address;
}

static int Open(const std::string& host) {
    int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
    sockaddr_in address = Address(host, 0);
    if (bind(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
        throw std::runtime_error("no socket at " + host);
    return socket;
}

BadLink::BadLink(uint16_t hostPort, Weather weather, uint64_t seed, const std::string& from)
    : weather(weather), _toClient(Open("127.0.0.1")), _toHost(Open(from)), _random(seed) {
    sockaddr_in host = Address("127.0.0.1", hostPort);
    connect(_toHost, reinterpret_cast<sockaddr*>(&host), sizeof host);
}

BadLink::~BadLink() {
    close(_toClient);
    close(_toHost);
}

uint16_t BadLink::Port() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(_toClient, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

void BadLink::Pass() {
    Take(_toClient, _toHost);
    Take(_toHost, _toClient);
    std::erase_if(_underway, [](Datagram& datagram) {
        if (datagram.passes-- > 0) return false;
        send(datagram.to, datagram.bytes.data(), datagram.bytes.size(), 0);
        return true;
    });
}

void BadLink::Take(int from, int to) {
    char buffer[5000];
    sockaddr_in sender{};
    socklen_t size = sizeof sender;
    for (ssize_t length; (length = recvfrom(from, buffer, sizeof buffer, 0,
                                            reinterpret_cast<sockaddr*>(&sender), &size)) >= 0;) {
        if (from == _toClient) connect(_toClient, reinterpret_cast<sockaddr*>(&sender), size);
        if (_burst == 0 && _random.Chance(weather.loss))
            _burst = _random.Chance(0.2f) ? _random.Int(2, 6) : 1;
        if (_burst > 0) {
            _burst--;
            continue;
        }
        for (int copies = _random.Chance(weather.echo) ? 2 : 1; copies > 0; copies--)
            _underway.push_back({to, _random.Int(0, weather.maxDelay + 1), {buffer, buffer + length}});
    }
}
