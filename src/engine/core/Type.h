#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "engine/core/CodePlace.h"
#include "engine/core/ForEach.h"
#include "engine/core/Math.h"
#include "engine/core/Value.h"

class Component;
class Object;

// The component of class T on an object, or the object itself.
template <class T>
T* PartOf(Object* object);

// A layout's value for a field: references come as objects.
template <class T>
struct FieldValue {
    static T From(const Value& value) { return value.To<T>(); }
};
template <>
struct FieldValue<Color> {
    static Color From(const Value& value) { return Color::Hex(value.To<std::string>()); }
};
template <class T>
struct FieldValue<Ref<T>> {
    static Ref<T> From(const Value& value) { return PartOf<T>(value.To<Ref<Object>>()); }
};
template <class T>
struct FieldValue<std::vector<Ref<T>>> {
    static std::vector<Ref<T>> From(const Value& value) {
        std::vector<Ref<T>> parts;
        for (const Ref<Object>& object : value.To<std::vector<Ref<Object>>>())
            parts.emplace_back(PartOf<T>(object));
        return parts;
    }
};

// What the engine knows of a component class: its name, its base, how to make one, and the methods and fields that
// layouts, messages and device answers reach by name. An override answers in place of its base.
class Type {
public:
    using Method = std::function<void(Component&, const Value&)>;
    using Field = std::function<void(Component&, const Value&)>;

    std::string name;
    const std::type_info* base = nullptr;
    std::function<std::unique_ptr<Component>()> make;
    std::function<std::unique_ptr<Component>(const Component&)> copy;
    bool updates = false;      // has an OnUpdate of its own
    bool lateUpdates = false;  // has an OnLateUpdate of its own

    const Method* FindMethod(std::string_view method) const;
    const Field* FindField(std::string_view field) const;

    // Registered classes by name; none when unknown.
    static const Type* Find(std::string_view name);
    static const Type* Of(const std::type_info& info);
    static Type& Entry(const std::type_info& info);
    // Classes of one name are told apart by the files that describe them.
    static void Name(const std::type_info& info, std::string name, const char* file);

    std::unordered_map<std::string, Method> methods;
    std::unordered_map<std::string, Field> fields;
};

// Describes class C to the engine; see COMPONENT below. Overloaded operations are bound one by one with Method().
template <class C>
class Describe {
public:
    explicit Describe(const char* name, CodePlace code = CodePlace::Here())
        : m_type(Type::Entry(typeid(C))) {
        Type::Name(typeid(C), name, code.file);
        Traits(m_type);
    }
    template <class B>
    Describe& Base() {
        static_assert(std::is_base_of_v<B, C>);
        m_type.base = &typeid(B);
        return *this;
    }
    template <class R, class O>
    Describe& Method(const char* name, R (O::*method)()) {
        m_type.methods[name] = [method](Component& self, const Value&) { (dynamic_cast<C&>(self).*method)(); };
        return *this;
    }
    template <class R, class O, class A>
    Describe& Method(const char* name, R (O::*method)(A)) {
        m_type.methods[name] = [method](Component& self, const Value& argument) {
            (dynamic_cast<C&>(self).*method)(argument.To<std::decay_t<A>>());
        };
        return *this;
    }
    template <class O, class T>
    Describe& Field(const char* name, T O::*field) {
        m_type.fields[name] = [field](Component& self, const Value& value) {
            dynamic_cast<C&>(self).*field = FieldValue<T>::From(value);
        };
        return *this;
    }
    static void Traits(Type& type) {
        type.updates = !std::is_same_v<decltype(&C::OnUpdate), void (Component::*)()>;
        type.lateUpdates = !std::is_same_v<decltype(&C::OnLateUpdate), void (Component::*)()>;
        if constexpr (!std::is_abstract_v<C> && std::is_default_constructible_v<C>)
            type.make = [] { return std::make_unique<C>(); };
        if constexpr (!std::is_abstract_v<C> && std::is_copy_constructible_v<C>)
            type.copy = [](const Component& other) { return std::make_unique<C>(dynamic_cast<const C&>(other)); };
    }

private:
    Type& m_type;
};

// One line in a component's source file makes it known by name, with the operations that others call by name:
//     COMPONENT(MagnetDlg, BaseDialog, ClickBuy, ClickHelp);
// and, where layouts set fields of it:
//     SETTINGS(MagnetDlg, allTime, panelAni);
#define TYPE_METHOD(C, method) .Method(#method, &C::method)
#define TYPE_FIELD(C, field) .Field(#field, &C::field)
#define COMPONENT(C, B, ...) \
    [[maybe_unused]] static const auto s_type##C = Describe<C>(#C).Base<B>() FOR_EACH(TYPE_METHOD, C, __VA_ARGS__)
#define SETTINGS(C, ...) \
    [[maybe_unused]] static const auto s_fields##C = Describe<C>(#C) FOR_EACH(TYPE_FIELD, C, __VA_ARGS__)
