/*
 * Keeps what is known of each class in one table by C++ type, and a second table that leads from a
 * name to the same entry. Describe fills both; FindMethod and FindField search a class first and
 * then its bases, one after another.
 */
#include "engine/core/Type.h"

#include <typeindex>

#include "engine/core/Registry.h"

namespace {
struct KnownTypes {
    std::unordered_map<std::type_index, Type> types;
    std::unordered_map<std::string, std::pair<const Type*, std::string>> names;  // with the file that describes each
};
}

// Made at first use, because descriptions run as static initialisers of several source files,
// whose order isn't fixed.
static KnownTypes& Types() {
    static KnownTypes types;
    return types;
}

// Makes an empty entry at the first call. References into an unordered_map outlast its growth, so
// the pointers kept in names stay good.
Type& Type::Entry(const std::type_info& info) { return Types().types[info]; }

void Type::Name(const std::type_info& info, std::string name, const char* file) {
    Type& type = Entry(info);
    auto [found, added] = Types().names.emplace(name, std::pair(&type, file));
    // COMPONENT and SETTINGS both name their class. The same type from the same file may come
    // twice; another type or file is a clash.
    if (!added && found->second != std::pair<const Type*, std::string>(&type, file))
        Clash("the component " + name, found->second.second, file);
    type.name = std::move(name);
}

const Type* Type::Find(std::string_view name) {
    auto found = Types().names.find(std::string(name));
    return found == Types().names.end() ? nullptr : found->second.first;
}

const Type* Type::Of(const std::type_info& info) {
    auto found = Types().types.find(info);
    return found == Types().types.end() ? nullptr : &found->second;
}

// The table of types hashes a class's whole name. A message to all items asks thousands of times.
static const Type* BaseOf(const Type& type) {
    static std::unordered_map<const std::type_info*, const Type*> s_known;
    if (!type.base)
        return nullptr;
    const Type*& known = s_known[type.base];
    // A base that isn't registered yet is looked up again next time, so a later description is
    // still found.
    if (!known)
        known = Type::Of(*type.base);
    return known;
}

template <class Map>
static const typename Map::mapped_type* FindUpwards(const Type* type, Map Type::*entries, std::string_view name) {
    for (std::string key(name); type; type = BaseOf(*type)) {
        auto found = (type->*entries).find(key);
        if (found != (type->*entries).end())
            return &found->second;
    }
    return nullptr;
}

const Type::Method* Type::FindMethod(std::string_view method) const {
    return FindUpwards(this, &Type::methods, method);
}

const Type::Field* Type::FindField(std::string_view field) const {
    return FindUpwards(this, &Type::fields, field);
}
