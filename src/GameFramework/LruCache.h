#pragma once
#include <algorithm>
#include <chrono>
#include <list>
#include <map>

// Keeps a limited number of values for a limited time. The one that hasn't been used for longest makes room.
template<class Key, class Value> class LruCache {
public:
    using Clock = std::chrono::steady_clock;

    explicit LruCache(size_t capacity) : _capacity(std::max<size_t>(8, capacity)) {}

    // None when it isn't there or has expired. Good until the next change.
    Value* TryGet(const Key& key) {
        auto found = _map.find(key);
        if (found == _map.end()) return nullptr;
        if (found->second->expiresAt < Clock::now()) {
            Remove(key);
            return nullptr;
        }
        Touch(found->second);
        return &found->second->value;
    }

    void Set(const Key& key, Value value, Clock::duration timeToLive) {
        Remove(key);
        _list.push_front({key, std::move(value), Clock::now() + timeToLive});
        _map[key] = _list.begin();
        if (_map.size() > _capacity) Remove(Key(_list.back().key));
    }

    void Remove(const Key& key) {
        auto found = _map.find(key);
        if (found == _map.end()) return;
        _list.erase(found->second);
        _map.erase(found);
    }

    void Clear() {
        _list.clear();
        _map.clear();
    }

private:
    struct Entry {
        Key key;
        Value value;
        Clock::time_point expiresAt;
    };
    using Place = typename std::list<Entry>::iterator;
    void Touch(Place place) { _list.splice(_list.begin(), _list, place); }

    size_t _capacity;
    std::list<Entry> _list; // the latest used first
    std::map<Key, Place> _map;
};
