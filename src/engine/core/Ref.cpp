#include "engine/core/Ref.h"
#include <stdexcept>
#include <vector>

RefTable::Slot* RefTable::pages[RefTable::MaxPages];

static std::vector<uint32_t>& FreeSlots() {
    static std::vector<uint32_t> slots;
    return slots;
}

static void AddPage() {
    static uint32_t count = 0;
    if (count == RefTable::MaxPages) throw std::length_error("Too many objects and components exist at once");
    RefTable::pages[count] = new RefTable::Slot[RefTable::PageSize]{}; // lives as long as the process
    uint32_t first = count++ * RefTable::PageSize;
    for (uint32_t i = RefTable::PageSize; i-- > 0;) {
        RefTable::pages[first / RefTable::PageSize][i].sequence = 1;
        FreeSlots().push_back(first + i);
    }
}

Tracked::Tracked() {
    if (FreeSlots().empty()) AddPage();
    _slot = FreeSlots().back();
    FreeSlots().pop_back();
    RefTable::Slot& slot = RefTable::pages[_slot / RefTable::PageSize][_slot % RefTable::PageSize];
    slot.target = this;
    _sequence = slot.sequence;
}

void Tracked::Forget() {
    RefTable::Slot& slot = RefTable::pages[_slot / RefTable::PageSize][_slot % RefTable::PageSize];
    if (slot.sequence != _sequence) return;
    slot.target = nullptr;
    if (++slot.sequence != 0)
        FreeSlots().push_back(_slot); // a slot whose sequence numbers are used up is never used again
}

Tracked::~Tracked() { Forget(); }

void RefTable::ThrowMissing() { throw std::logic_error("a reference was used whose target is gone"); }
