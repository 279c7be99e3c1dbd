#pragma once

// How records, lists and maps are stored. Included by SaveSlot.h.

#include "game/core/SaveSlot.h"

namespace SaveHelp {
void Write(JsonWriter& json, const Kind& kind, const void* value);
void Read(JsonReader& json, const Kind& kind, void* value);
std::string ToText(const Kind& kind, const void* value, bool isList);
bool FromText(const std::string& text, const Kind& kind, void* value, bool isList);
}

template <class V>
struct SavedShape {
    static constexpr bool kRecord = false, kList = false, kMap = false;
};
template <class T>
struct SavedShape<Rec<T>> {
    static constexpr bool kRecord = true, kList = false, kMap = false;
};
template <class T>
struct SavedShape<std::vector<T>> {
    static constexpr bool kRecord = false, kList = true, kMap = false;
};
template <class K, class T>
struct SavedShape<Dict<K, T>> {
    static constexpr bool kRecord = false, kList = false, kMap = true;
    using Key = K;
    using Element = T;
};

template <class V>
bool Saved<V>::Missing() const {
    if constexpr (SavedShape<V>::kRecord)
        return !static_cast<const V&>(*this);
    else
        return false;
}

template <class V>
void Saved<V>::MakeEmpty() {
    if constexpr (SavedShape<V>::kRecord)
        static_cast<V&>(*this) = std::make_shared<typename V::element_type>();
}

template <class V>
std::string Saved<V>::ToStored() const {
    return SaveHelp::ToText(KindOf<V>(), static_cast<const V*>(this), SavedShape<V>::kList);
}

template <class V>
bool Saved<V>::FromStored(const std::string& text) {
    V value;
    if (!SaveHelp::FromText(text, KindOf<V>(), &value, SavedShape<V>::kList))
        return false;
    static_cast<V&>(*this) = std::move(value);
    return true;
}

template <class V>
void Saved<V>::WriteMember(JsonWriter& json, bool second) const {
    const V& value = *this;
    if constexpr (SavedShape<V>::kMap) {
        if (second) {
            std::vector<typename SavedShape<V>::Element> values;
            for (const auto& entry : value)
                values.push_back(entry.second);
            SaveHelp::Write(json, KindOf<decltype(values)>(), &values);
        } else {
            std::vector<typename SavedShape<V>::Key> keys;
            for (const auto& entry : value)
                keys.push_back(entry.first);
            SaveHelp::Write(json, KindOf<decltype(keys)>(), &keys);
        }
    } else {
        SaveHelp::Write(json, KindOf<V>(), &value);
    }
}

// The values follow their keys in the document, so entry i of the second list belongs to the i-th key of the first.
template <class V>
void Saved<V>::ReadMember(JsonReader& json, bool second) {
    V& value = *this;
    if constexpr (SavedShape<V>::kMap) {
        if (second) {
            std::vector<typename SavedShape<V>::Element> values;
            SaveHelp::Read(json, KindOf<decltype(values)>(), &values);
            V paired;
            size_t i = 0;
            for (const auto& entry : value)
                if (i < values.size())
                    paired[entry.first] = values[i++];
            value = std::move(paired);
        } else {
            std::vector<typename SavedShape<V>::Key> keys;
            SaveHelp::Read(json, KindOf<decltype(keys)>(), &keys);
            value.Clear();
            for (const auto& key : keys)
                value[key];
        }
    } else {
        SaveHelp::Read(json, KindOf<V>(), &value);
    }
}
