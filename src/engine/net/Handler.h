#pragma once
#include <cstring>
#include <type_traits>

template<class Method> inline constexpr size_t ParameterCount = 0;
template<class Result, class... Args>
inline constexpr size_t ParameterCount<Result (*)(Args...)> = sizeof...(Args);
template<class Owner, class Result, class... Args>
inline constexpr size_t ParameterCount<Result (Owner::*)(Args...)> = sizeof...(Args);

// Holds a method or function without its type, which the reader has to know. Two words, no allocation.
class Handler {
public:
    Handler() = default;
    template<class Method> explicit Handler(Method method) {
        static_assert(sizeof method <= sizeof _bytes && std::is_trivially_copyable_v<Method>,
                      "a handler is a method or function, not a lambda with captures");
        std::memcpy(_bytes, &method, sizeof method);
    }
    template<class Method> Method As() const {
        Method method;
        std::memcpy(&method, _bytes, sizeof method);
        return method;
    }

private:
    alignas(void*) unsigned char _bytes[2 * sizeof(void*)] = {};
};
