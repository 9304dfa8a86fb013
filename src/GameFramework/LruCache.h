#pragma once
#include "engine/scene/Time.h"
#include <algorithm>
#include <list>
#include <map>

// Keeps a limited number of values, each for a limited time. When it is full, the value that was unused for the longest
// time is removed.
template<class Key, class Value> class LruCache {
public:
    explicit LruCache(size_t capacity = 64) : _capacity(std::max<size_t>(8, capacity)) {}

    // None if the key is unknown or its value has expired. The pointer is valid until the next change.
    template<class Like> Value* TryGet(const Like& key) {
        auto found = _map.find(key);
        if (found == _map.end()) return nullptr;
        Place place = found->second;
        if (place->expiresAt < Time::Real()) {
            _map.erase(found);
            _list.erase(place);
            return nullptr;
        }
        _list.splice(_list.begin(), _list, place);
        return &place->value;
    }

    void Set(const Key& key, Value value, float seconds) {
        Remove(key);
        _list.push_front({key, std::move(value), Time::Real() + seconds});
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
        double expiresAt;
    };
    using Place = typename std::list<Entry>::iterator;

    size_t _capacity;
    std::list<Entry> _list; // the last used one first
    std::map<Key, Place, std::less<>> _map;
};
