#pragma once
#include <concepts>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

// One running game. A process normally has one; tests run a host and its clients side by side and switch
// between them. Whatever belongs to a running game is a Static or a SessionStatic, never a plain static
// variable.
class World {
public:
    World();
    ~World();
    World(const World&) = delete;

    static World& Current();
    void MakeCurrent();

    // Puts every SessionStatic back to its initial value.
    void EndSession();

private:
    friend class StaticBase;
    struct Value {
        void* data = nullptr;
        const class StaticBase* owner = nullptr;
        const struct StaticKind* kind = nullptr;
    };
    std::vector<Value> _values;
    std::vector<size_t> _created; // indices in _values; the values are destroyed in the opposite order
};

// Registers a function that runs before a world's values are destroyed, while all of them can still be used.
class AtWorldEnd {
public:
    explicit AtWorldEnd(void (*run)());
};

struct StaticKind {
    void* (*create)(const class StaticBase&);
    void (*destroy)(void* data);
    void (*reset)(const StaticBase&, void* data); // null for values that outlive a session
};

class StaticBase {
protected:
    constexpr StaticBase() = default;
    void* Data(const StaticKind& kind) const;

private:
    friend class World;
    mutable size_t _place = 0; // 1 + index in each world's _values; 0 before the first use
};

// A value that each running game has once, made on first use. Reads and writes like a plain one:
//     static inline Static<int> Count{5};                 Count = Count + 1;
//     static inline Static<Ref<Server>> Instance;         if (Instance) Instance->Close();
// To the compiler, a Static is a constant: a header that has some costs nothing in sources that don't use them.
template<class T, bool EndsWithSession = false> class Static : StaticBase {
    static constexpr bool IsPlain = std::is_scalar_v<T>;
    using Initial = std::conditional_t<IsPlain, T, T (*)()>; // for other types, a function that makes the value

public:
    constexpr Static() = default;
    constexpr explicit Static(Initial initial) : _initial(initial) {}

    T& operator*() const { return *static_cast<T*>(Data(Kind)); }
    operator T&() const { return **this; }
    explicit operator bool() const requires std::constructible_from<bool, T&> {
        return static_cast<bool>(**this);
    }
    template<class U> bool operator==(const U& other) const { return **this == other; }
    T& operator=(T value) const { return **this = std::move(value); }
    Static& operator=(const Static&) = delete; // else `= {}` would replace the Static instead of its value
    // If the value is itself a reference, this leads to its target.
    decltype(auto) operator->() const {
        if constexpr (requires(T & value) { value.operator->(); })
            return **this;
        else
            return &**this;
    }

    template<class... Args>
    requires std::invocable<T&, Args...>
    decltype(auto) operator()(Args&&... args) const { return (**this)(std::forward<Args>(args)...); }

private:
    static void* Create(const StaticBase& self) {
        const Initial& initial = static_cast<const Static&>(self)._initial;
        if constexpr (IsPlain)
            return new T(initial);
        else
            return initial ? new T(initial()) : new T();
    }
    static void Destroy(void* data) { delete static_cast<T*>(data); }
    static void Reset(const StaticBase& self, void* data) {
        std::unique_ptr<T> fresh(static_cast<T*>(Create(self)));
        *static_cast<T*>(data) = std::move(*fresh);
    }
    static constexpr auto ResetOrNone() -> void (*)(const StaticBase&, void*) {
        if constexpr (EndsWithSession)
            return &Reset;
        else
            return nullptr;
    }
    static constexpr StaticKind Kind{&Create, &Destroy, ResetOrNone()};

    Initial _initial{};
};

// A Static that returns to its initial value when a network session ends, so that nothing leaks into the next one.
template<class T> using SessionStatic = Static<T, true>;
