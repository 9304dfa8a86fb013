#pragma once
#include <arpa/inet.h>
#include <cstdint>
#include <sys/socket.h>
#include <unistd.h>

// The first of four ports that no other test program uses at the same time. Programs would else join each other's games.
inline int OwnPorts() {
    static const int first = [] {
        for (int port = 20000;; port += 4) {
            // The game uses UDP. This TCP socket only marks the ports as taken, until the program ends.
            int mark = socket(AF_INET, SOCK_STREAM, 0);
            sockaddr_in address{.sin_family = AF_INET,
                                .sin_port = htons(static_cast<uint16_t>(port)),
                                .sin_addr = {htonl(INADDR_LOOPBACK)},
                                .sin_zero = {}};
            if (!bind(mark, reinterpret_cast<sockaddr*>(&address), sizeof address)) return port;
            close(mark);
        }
    }();
    return first;
}
