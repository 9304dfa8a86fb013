#pragma once
#include <concepts>
#include <memory>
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
    };
    std::vector<Value> _values;
    std::vector<size_t> _created; // destroyed in the opposite order
};

// Runs before a world's values are destroyed, while all of them can still be used.
class AtWorldEnd {
public:
    explicit AtWorldEnd(void (*run)());
};

class StaticBase {
protected:
    explicit StaticBase(bool endsWithSession);
    ~StaticBase() = default;
    void* Data() const;

private:
    friend class World;
    virtual void* Create() const = 0;
    virtual void Destroy(void* data) const = 0;
    virtual void Reset(void* data) const = 0;

    size_t _index;
    bool _endsWithSession;
};

// A value that each running game has once, made on first use. Reads and writes like a plain one:
//     static inline Static<int> Count{5};                 Count = Count + 1;
//     static inline Static<Ref<Server>> Instance;         if (Instance) Instance->Close();
template<class T, bool EndsWithSession = false> class Static : StaticBase {
public:
    Static() : StaticBase(EndsWithSession) {}
    explicit Static(T initial)
        : StaticBase(EndsWithSession), _initial(new T(std::move(initial))),
          _copy([](const T& value) { return new T(value); }) {}

    T& operator*() const { return *static_cast<T*>(Data()); }
    operator T&() const { return **this; }
    explicit operator bool() const requires std::constructible_from<bool, T&> {
        return static_cast<bool>(**this);
    }
    template<class U> bool operator==(const U& other) const { return **this == other; }
    T& operator=(T value) const { return **this = std::move(value); }
    // Through a reference to what it refers to.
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
    void* Create() const override { return _copy ? _copy(*_initial) : new T(); }
    void Destroy(void* data) const override { delete static_cast<T*>(data); }
    void Reset(void* data) const override {
        if constexpr (EndsWithSession)
            *static_cast<T*>(data) = std::move(*std::unique_ptr<T>(static_cast<T*>(Create())));
    }

    std::unique_ptr<const T> _initial;
    T* (*_copy)(const T&) = nullptr;
};

// The same, but it returns to its initial value when a network session ends, so nothing leaks into the next
// world.
template<class T> using SessionStatic = Static<T, true>;
