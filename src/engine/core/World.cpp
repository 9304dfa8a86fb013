/*
 * Gives each running game its own set of the values behind Static objects. A static takes a place
 * number, the same in all worlds, on its first use; Data then finds or makes the value at that
 * place in the current World. Destroying a World runs the registered endings, then destroys its
 * values, newest first.
 */
#include "engine/core/World.h"
#include <stdexcept>

static World* current = nullptr;

static size_t places = 0;

static std::vector<void (*)()>& Endings() {
    static std::vector<void (*)()> endings;
    return endings;
}

AtWorldEnd::AtWorldEnd(void (*run)()) { Endings().push_back(run); }

World::World() { current = this; }

World::~World() {
    World* previous = current == this ? nullptr : current;
    current = this; // destructors may still read other values
    for (auto run : Endings()) run();
    while (!_created.empty()) {
        Value& value = _values[_created.back()];
        _created.pop_back();
        // The slot is emptied first: a destructor that reads this static again makes a new value,
        // which joins _created and is destroyed by this loop too.
        value.kind->destroy(std::exchange(value.data, nullptr));
    }
    current = previous;
}

World& World::Current() {
    if (!current) throw std::logic_error("No World exists: create one before using objects or statics");
    return *current;
}

void World::MakeCurrent() { current = this; }

void World::EndSession() {
    // Copied, and walked by index, because a reset may use further statics and so make _values
    // reallocate.
    for (size_t i = 0; i < _values.size(); i++)
        if (Value value = _values[i]; value.data && value.kind->reset)
            value.kind->reset(*value.owner, value.data);
}

void* StaticBase::Data(const StaticKind& kind) const {
    World& world = World::Current();
    if (!_place) _place = ++places;
    if (_place > world._values.size()) world._values.resize(places);
    if (!world._values[_place - 1].data) {
        void* data = kind.create(*this); // may itself use other statics
        world._values[_place - 1] = {data, this, &kind};
        world._created.push_back(_place - 1);
    }
    return world._values[_place - 1].data;
}
