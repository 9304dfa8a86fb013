#pragma once
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>

// Base of everything that can be referred to across frames: objects and components.
class Tracked {
public:
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;

protected:
    Tracked();
    ~Tracked();
    // From now on every reference to this object reads as none. The destructor does the same, but the parts of an
    // object must all disappear at the same moment.
    void Forget();

private:
    template<class> friend class Ref;
    friend struct RefTable;
    uint32_t _slot, _sequence;
};

// The slots that references point at. A slot's sequence number changes when its target goes, so a reference
// to something destroyed fails safely, even when the slot serves another thing by then.
struct RefTable {
    struct Slot {
        Tracked* target;
        uint32_t sequence;
    };
    static constexpr uint32_t PageSize = 4096, MaxPages = 1024;
    static Slot* pages[MaxPages];

    static Tracked* Find(uint32_t slot, uint32_t sequence) {
        const Slot& s = pages[slot / PageSize][slot % PageSize];
        return s.sequence == sequence ? s.target : nullptr;
    }
    [[noreturn]] static void ThrowMissing();
};

// Refers to an object or component without keeping it: reads as none once the target is destroyed.
// Fields and whatever waits for later (callbacks, routines) hold a Ref; plain pointers live within one call.
template<class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        if (!target) return;
        const Tracked* tracked = target;
        _slot = tracked->_slot;
        _sequence = tracked->_sequence;
    }
    template<class U>
    requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : Ref(other.Get()) {}

    T* Get() const { return static_cast<T*>(Untyped()); }
    // For sources in which T is only declared.
    Tracked* Untyped() const { return _sequence ? RefTable::Find(_slot, _sequence) : nullptr; }
    // The caller knows that the target is a T.
    static Ref OfUntyped(Tracked* target) {
        Ref ref;
        if (target) {
            ref._slot = target->_slot;
            ref._sequence = target->_sequence;
        }
        return ref;
    }
    // Using a reference without a target ends the running callback with an error, never the game.
    T* operator->() const {
        T* target = Get();
        if (!target) RefTable::ThrowMissing();
        return target;
    }
    T& operator*() const { return *operator->(); }
    // Comparisons use this too, so a reference that was never set equals one whose target is destroyed.
    operator T*() const { return Get(); }

    // Unique for each thing that ever existed; for keys of containers.
    uint64_t Key() const { return uint64_t{_sequence} << 32 | _slot; }

private:
    uint32_t _slot = 0, _sequence = 0;
};

template<class T> struct std::hash<Ref<T>> {
    size_t operator()(const Ref<T>& ref) const { return std::hash<uint64_t>()(ref.Key()); }
};
