#include "engine/core/World.h"
#include <stdexcept>

static World* current = nullptr;

static std::vector<StaticBase*>& Statics() {
    static std::vector<StaticBase*> statics;
    return statics;
}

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
        value.owner->Destroy(std::exchange(value.data, nullptr));
    }
    current = previous;
}

World& World::Current() {
    if (!current) throw std::logic_error("No World exists: create one before using objects or statics");
    return *current;
}

void World::MakeCurrent() { current = this; }

void World::EndSession() {
    for (size_t i = 0; i < _values.size(); i++)
        if (_values[i].data && _values[i].owner->_endsWithSession) _values[i].owner->Reset(_values[i].data);
}

StaticBase::StaticBase(bool endsWithSession) : _index(Statics().size()), _endsWithSession(endsWithSession) {
    Statics().push_back(this);
}

void* StaticBase::Data() const {
    World& world = World::Current();
    if (_index >= world._values.size()) world._values.resize(Statics().size());
    if (!world._values[_index].data) {
        void* data = Create(); // may itself use other statics
        world._values[_index] = {data, this};
        world._created.push_back(_index);
    }
    return world._values[_index].data;
}
