#pragma once

#include <any>
#include <charconv>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/core/Ref.h"

class Object;

struct ValueError : std::runtime_error {
    ValueError() : std::runtime_error("the argument is of another kind") {}
};

// The one optional argument of a message, a layout binding, a device answer or a bus event: anything at all.
// Numbers, truths and texts turn into one another where that makes sense; everything else must fit exactly.
class Value {
public:
    Value() = default;
    Value(const char* text) : m_any(std::string(text)) {}
    Value(std::string_view text) : m_any(std::string(text)) {}
    template <class T>
    Value(Sought<T> found) : m_any(found.Get()) {}
    template <class T>
        requires(!std::is_same_v<std::decay_t<T>, Value>)
    Value(T&& value) : m_any(std::forward<T>(value)) {}

    bool Empty() const { return !m_any.has_value(); }
    template <class T>
    bool Is() const { return m_any.type() == typeid(T); }
    // The held value as it stands, or none.
    template <class T>
    const T* If() const { return std::any_cast<T>(&m_any); }
    template <class T>
    T To() const;

private:
    double Number() const;
    std::string Text() const;

    std::any m_any;
};

template <class T>
T Value::To() const {
    if (const T* exact = std::any_cast<T>(&m_any))
        return *exact;
    if constexpr (std::is_same_v<T, std::string>)
        return Text();
    else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>)
        return T(Number());
    else
        throw ValueError();
}
