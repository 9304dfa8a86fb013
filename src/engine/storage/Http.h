#pragma once
#include "engine/core/Ref.h"
#include <functional>
#include <optional>
#include <string>
#include <string_view>

struct HttpRequest {
    std::string address;
    std::optional<std::string> content; // is posted
    std::string key;                    // proves who asks; never logged
};

struct HttpAnswer {
    std::string content;
    std::string problem; // "" when the server gave what it was asked for
};

struct HttpLimits {
    float seconds = 10;
    size_t bytes = 1 << 20;
};

// Asks servers, which takes some frames:
//     Http::Get("https://…/json", this, [this](const HttpAnswer& answer) { … });
// Nothing is called once the owner is gone.
class Http {
public:
    using OnAnswer = std::function<void(const HttpAnswer&)>;
    static void Get(std::string address, Ref<Tracked> owner, OnAnswer onAnswer, HttpLimits limits = {}) {
        Send({.address = std::move(address)}, owner, std::move(onAnswer), limits);
    }
    static void Send(HttpRequest request, Ref<Tracked> owner, OnAnswer onAnswer, HttpLimits limits = {});

    // Whether nobody on the way can read or change what is sent: "https://…", or a server on this device, like
    // "http://127.0.0.1:8000".
    static bool IsSafe(std::string_view address);
};
