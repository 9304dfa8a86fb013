#pragma once
#include "engine/core/Ref.h"
#include <algorithm>
#include <exception>
#include <functional>
#include <memory>
#include <vector>

// A list of callbacks, each of which is dropped when its owner is destroyed.
//     OnDied.Add(this, &Hud::ShowDeath);      OnDied.Add(this, [this] { … });      OnDied();
// Handlers may change the list while the event is raised: a new handler runs from the next time on, a removed one still
// runs this time, one whose owner is destroyed doesn't. When a handler throws, the others still run; then the exception
// reaches the caller.
template<class... Args> class Event {
public:
    using Handler = std::function<void(Args...)>;

    template<class Owner> void Add(Owner* owner, Handler handler) {
        auto next = std::make_shared<List>();
        if (_list)
            for (const Entry& entry : *_list)
                if (entry.owner) next->push_back(entry);
        next->push_back({Ref<Tracked>(owner), std::move(handler)});
        _list = std::move(next);
    }
    template<class Owner, class Base> void Add(Owner* owner, void (Base::*method)(Args...)) {
        Add(owner, Handler([owner, method](Args... args) { (owner->*method)(args...); }));
    }

    void Remove(const Tracked* owner) {
        if (!_list) return;
        auto next = std::make_shared<List>();
        for (const Entry& entry : *_list)
            if (entry.owner && entry.owner.Get() != owner) next->push_back(entry);
        _list = std::move(next);
    }
    void Clear() { _list = nullptr; }
    bool HasListeners() const {
        return _list &&
               std::any_of(_list->begin(), _list->end(), [](const Entry& entry) { return entry.owner; });
    }

    void operator()(Args... args) const {
        auto list = _list; // handlers may change the event or destroy what holds it
        if (!list) return;
        std::exception_ptr failure;
        for (const Entry& entry : *list) {
            if (!entry.owner) continue;
            try {
                entry.handler(args...);
            } catch (...) {
                if (!failure) failure = std::current_exception();
            }
        }
        if (failure) std::rethrow_exception(failure);
    }

private:
    struct Entry {
        Ref<Tracked> owner;
        Handler handler;
    };
    using List = std::vector<Entry>;
    std::shared_ptr<const List> _list;
};
