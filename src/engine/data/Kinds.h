/*
 * Saves, reads and copies values of many types through one interface that knows them only as void
 * pointers. KindOf picks the class for a type through KindFor, and each class casts the pointer
 * back, so a value must be handed to the kind of its own type. Lists, maps and records call KindOf
 * again for what they hold, so nested types work themselves out down to the plain ones.
 */
#pragma once

// The kinds behind KindOf<T>(): plain values live in Record.cpp, the generic ones are here.

#include "engine/data/RecordType.h"

// These must be declared before anything uses them: otherwise the template at the end would be
// taken for plain values, and KindFor would ask them for a RECORD line.
template <>
const Kind& KindOf<bool>();
template <>
const Kind& KindOf<int>();
template <>
const Kind& KindOf<int64_t>();
template <>
const Kind& KindOf<float>();
template <>
const Kind& KindOf<double>();
template <>
const Kind& KindOf<std::string>();

// What lists, maps and nested records need of the JSON reader, so that the templates stay small.
namespace KindHelp {
void BeginArray(JsonWriter& json);
void EndArray(JsonWriter& json);
void BeginObject(JsonWriter& json);
void EndObject(JsonWriter& json);
void Key(JsonWriter& json, std::string_view name);
void Null(JsonWriter& json);
// Steps into an array, and on to its next element; false at its end. Anything else is passed over.
bool EnterArray(JsonReader& json);
bool NextElement(JsonReader& json);
bool IsNull(JsonReader& json);
bool CellToJson(std::string_view cell, const Kind& kind, void* value);
}

template <class T>
class ListKind final : public Kind {
public:
    void Write(JsonWriter& json, const void* value) const override {
        KindHelp::BeginArray(json);
        for (const T& element : *static_cast<const std::vector<T>*>(value))
            KindOf<T>().Write(json, &element);
        KindHelp::EndArray(json);
    }
    void Read(JsonReader& json, void* value) const override {
        auto& list = *static_cast<std::vector<T>*>(value);
        // Emptied before the first look at the JSON, so that anything but an array leaves an empty
        // list and not the old one.
        list.clear();
        if (!KindHelp::EnterArray(json))
            return;
        while (KindHelp::NextElement(json)) {
            T element{};
            KindOf<T>().Read(json, &element);
            // Where a null stood in a list of Rec, this puts a fresh record, so the code that
            // walks the list afterwards meets no empty pointer from here.
            KindOf<T>().Complete(&element);
            list.push_back(std::move(element));
        }
    }
    bool ReadCell(std::string_view text, void* value) const override { return KindHelp::CellToJson(text, *this, value); }
    void Copy(const void* from, void* to) const override {
        auto& list = *static_cast<std::vector<T>*>(to);
        // `from` and `to` must be different lists, since this would empty the source as well.
        list.clear();
        for (const T& element : *static_cast<const std::vector<T>*>(from)) {
            T copy{};
            KindOf<T>().Copy(&element, &copy);
            list.push_back(std::move(copy));
        }
    }
};

template <class T>
class RecKind final : public Kind {
public:
    void Write(JsonWriter& json, const void* value) const override {
        const auto& record = *static_cast<const Rec<T>*>(value);
        // An empty pointer is saved as null and comes back as one. The text from LaterFields goes
        // out again with the fields that T knows.
        if (record)
            T::Fields().Write(json, record.get(), LaterFields::Of(record));
        else
            KindHelp::Null(json);
    }
    void Read(JsonReader& json, void* value) const override {
        auto& record = *static_cast<Rec<T>*>(value);
        if (KindHelp::IsNull(json)) {
            record = nullptr;
            return;
        }
        // A new record is filled and then put in place, so others that share the old one don't see
        // it change. `later` gathers the text that LaterFields::Add ties to the record, where
        // Write finds it; with no such text the record stays as it is.
        auto known = std::make_shared<T>();
        std::string later;
        T::Fields().Read(json, known.get(), &later);
        record = LaterFields::Add(std::move(known), std::move(later));
    }
    bool ReadCell(std::string_view text, void* value) const override { return KindHelp::CellToJson(text, *this, value); }
    void Copy(const void* from, void* to) const override {
        *static_cast<Rec<T>*>(to) = Clone(*static_cast<const Rec<T>*>(from));
    }
    void Complete(void* value) const override {
        auto& record = *static_cast<Rec<T>*>(value);
        if (!record)
            record = std::make_shared<T>();
    }
};

// For records held by value. There is no shared pointer to tie later fields to, so none are asked
// for here, unlike in RecKind.
template <class T>
class StructKind final : public Kind {
public:
    void Write(JsonWriter& json, const void* value) const override { T::Fields().Write(json, value); }
    void Read(JsonReader& json, void* value) const override { T::Fields().Read(json, value); }
    bool ReadCell(std::string_view text, void* value) const override { return KindHelp::CellToJson(text, *this, value); }
    void Copy(const void* from, void* to) const override { T::Fields().Copy(from, to); }
};

// A map is saved as {"keys": [...], "values": [...]}, entries of the same index belonging together.
template <class K, class V>
class DictKind final : public Kind {
public:
    // Goes through the map twice, and both rounds must meet the entries in the same order. A map
    // from 1 to 5 and from 2 to 7 gives `{"keys":[1,2],"values":[5,7]}`.
    void Write(JsonWriter& json, const void* value) const override {
        const auto& map = *static_cast<const Dict<K, V>*>(value);
        KindHelp::BeginObject(json);
        KindHelp::Key(json, "keys");
        KindHelp::BeginArray(json);
        for (const auto& entry : map)
            KindOf<K>().Write(json, &entry.first);
        KindHelp::EndArray(json);
        KindHelp::Key(json, "values");
        KindHelp::BeginArray(json);
        for (const auto& entry : map)
            KindOf<V>().Write(json, &entry.second);
        KindHelp::EndArray(json);
        KindHelp::EndObject(json);
    }
    void Read(JsonReader& json, void* value) const override {
        auto& map = *static_cast<Dict<K, V>*>(value);
        Pairs pairs;
        Pairs::Fields().Read(json, &pairs);
        map.Clear();
        // Goes as far as the shorter list: of three keys and two values, two entries remain and
        // the third key is dropped.
        for (size_t i = 0; i < std::min(pairs.keys.size(), pairs.values.size()); ++i)
            map[pairs.keys[i]] = std::move(pairs.values[i]);
    }
    bool ReadCell(std::string_view text, void* value) const override { return KindHelp::CellToJson(text, *this, value); }
    void Copy(const void* from, void* to) const override {
        auto& map = *static_cast<Dict<K, V>*>(to);
        map.Clear();
        for (const auto& entry : *static_cast<const Dict<K, V>*>(from))
            KindOf<V>().Copy(&entry.second, &map[entry.first]);
    }

private:
    // Stands for the saved form while reading, so its field names must agree with the two names in
    // Write.
    struct Pairs {
        std::vector<K> keys;
        std::vector<V> values;
        RECORD(Pairs, keys, values);
    };
};

// Any type without a form of its own below is taken for a record by value. A new container needs a
// Kind class and another such form.
template <class T>
struct KindFor {
    static_assert(IsRecord<T>, "this type can't be saved: give it a RECORD line");
    using type = StructKind<T>;
};
template <class T>
struct KindFor<std::vector<T>> {
    using type = ListKind<T>;
};
template <class T>
struct KindFor<Rec<T>> {
    using type = RecKind<T>;
};
template <class K, class V>
struct KindFor<Dict<K, V>> {
    using type = DictKind<K, V>;
};

template <class T>
const Kind& KindOf() {
    if constexpr (std::is_enum_v<T>) {
        // An enum is read and written through a pointer to int, so it must have the same size.
        static_assert(sizeof(T) == sizeof(int));
        return KindOf<int>();
    } else {
        // One object for each type, made at the first call and kept, so the reference stays good
        // for as long as the program runs.
        static const typename KindFor<T>::type kind;
        return kind;
    }
}
