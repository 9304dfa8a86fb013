#pragma once
// Remote calls; NetComponent.h shows them in use. A handler is a method or a function. It takes the arguments, or the
// sender's connection and the arguments.

#include "engine/net/Handler.h"
#include "engine/net/NetComponent.h"
#include "engine/net/Wire.h"

// Who may send a call to the host. A rule is an empty class that answers this for the called component, the sender and
// the arguments; the handler doesn't run when the answer is no. The game adds rules of its own.
namespace From {
struct AnyClient {
    bool operator()(const NetComponent&, Connection, const auto&...) const { return true; }
};
struct OwnerOfObject {
    bool operator()(const NetComponent& called, Connection sender, const auto&...) const {
        return called.Owner() == sender;
    }
};
inline constexpr AnyClient Anyone;
inline constexpr OwnerOfObject ItsOwner;
} // namespace From

template<class Rule, class Called, class... Args>
concept SenderRule = std::is_empty_v<Rule> && std::predicate<Rule, const Called&, Connection, const Args&...>;

struct ObserverOptions {
    bool skipOwner = false;
    bool skipHost = false; // the host's own client
    bool unreliable = false;
};

// Reliable calls of one peer arrive in the order in which they were made, also between objects, spawns and value
// changes. Unreliable ones may be lost, or overtaken and then dropped.
class CallBase {
public:
    CallBase(const CallBase&) = delete;
    CallBase& operator=(const CallBase&) = delete;

    enum class Direction : uint8_t { ToServer, ToObservers, ToTarget };

    // ---- For the network
    static const CallBase* Find(const NetComponent& component, uint8_t id, bool toServer);
    void Receive(Connection sender, MessageReader& message) const { _kind.receive(*this, sender, message); }
    const CallBase* Next() const { return _next; }
    std::string Shape() const; // number, direction and arguments

protected:
    // What all calls with the same arguments and handler share.
    struct Kind {
        void (*receive)(const CallBase&, Connection sender, MessageReader& message);
        std::string (*shape)();
    };

    CallBase(NetComponent* owner, int id, Direction direction, const Kind& kind);
    ~CallBase() = default;

    // The message that the arguments go into; none, with a line in the log, where the call can't be made.
    MessageWriter* Begin() const;
    static void SendToServer(bool reliable);
    void SendToObservers(const ObserverOptions& options) const;
    static void SendToTarget(Connection target, bool reliable);
    static void CountRefusal();

    NetComponent* const _owner;

private:
    friend struct NumberedList;
    CallBase* _next = nullptr;
    const Kind& _kind;
    uint8_t _id;
    Direction _direction;
    bool _isUsable = false;
};

template<class... Args> class RemoteCall : public CallBase {
protected:
    template<class Owner, class Method, class Rule = From::AnyClient>
    RemoteCall(Owner* owner, int id, Direction direction, Method method, Rule = {})
        : CallBase(owner, id, direction, KindOf<Owner, Method, Rule>), _method(method) {}

    bool Write(const Args&... args) const {
        MessageWriter* message = Begin();
        if (message) (WriteWire(*message, args), ...);
        return message;
    }

private:
    template<class Owner, class Method, class Rule>
    static void Receive(const CallBase& call, Connection sender, MessageReader& message) {
        struct Run {
            Run(const RemoteCall& self, Connection from, MessageReader& read, Args... args) {
                read.End();
                if (!Rule()(*static_cast<const Owner*>(self._owner), from, std::as_const(args)...)) {
                    CountRefusal();
                    return;
                }
                auto handle = [&](auto&&... given) {
                    auto method = self._method.template As<Method>();
                    if constexpr (std::is_member_function_pointer_v<Method>)
                        (static_cast<Owner*>(self._owner)->*method)(std::forward<decltype(given)>(given)...);
                    else
                        method(std::forward<decltype(given)>(given)...);
                };
                if constexpr (ParameterCount < Method >> sizeof...(Args))
                    handle(from, std::move(args)...);
                else
                    handle(std::move(args)...);
            }
        };
        // Braces evaluate their arguments from left to right, in the order in which they were written.
        Run{static_cast<const RemoteCall&>(call), sender, message, ReadWire<Args>(message)...};
    }

    template<class Owner, class Method, class Rule>
    static constexpr Kind KindOf{&Receive<Owner, Method, Rule>, &ShapeOf<Args...>};

    Handler _method;
};

// Client -> host.
template<class... Args> class ServerCall : public RemoteCall<Args...> {
public:
    template<class Owner, SenderRule<Owner, Args...> Rule, class Method>
    ServerCall(Owner* owner, int id, Rule rule, Method method)
        : RemoteCall<Args...>(owner, id, CallBase::Direction::ToServer, method, rule) {}

    void operator()(const Args&... args) const {
        if (this->Write(args...)) this->SendToServer(true);
    }
    void Unreliable(const Args&... args) const {
        if (this->Write(args...)) this->SendToServer(false);
    }
};

// Host -> all clients, its own among them.
template<class... Args> class ObserverCall : public RemoteCall<Args...> {
public:
    template<class Owner, class Method>
    ObserverCall(Owner* owner, int id, Method method, ObserverOptions options = {})
        : RemoteCall<Args...>(owner, id, CallBase::Direction::ToObservers, method), _options(options) {}

    void operator()(const Args&... args) const {
        if (this->Write(args...)) this->SendToObservers(_options);
    }
    void Unreliable(const Args&... args) const {
        if (this->Write(args...)) this->SendToObservers({_options.skipOwner, _options.skipHost, true});
    }

private:
    ObserverOptions _options;
};

// Host -> one client.
template<class... Args> class TargetCall : public RemoteCall<Args...> {
public:
    template<class Owner, class Method> TargetCall(Owner* owner, int id, Method method)
        : RemoteCall<Args...>(owner, id, CallBase::Direction::ToTarget, method) {}

    void operator()(Connection target, const Args&... args) const {
        if (this->Write(args...)) this->SendToTarget(target, true);
    }
    void Unreliable(Connection target, const Args&... args) const {
        if (this->Write(args...)) this->SendToTarget(target, false);
    }
};
