/*
 * Joins a value in memory with its slot: Saved is both the record, list or map itself and a
 * SaveSlot, and tells the slot when it is missing, how it starts and how it turns into text.
 * SavedShape says at compile time which of the three it is, and the methods pick their branches by
 * that. Records and lists take one member of the document; a map takes two, its keys and then its
 * elements, so ReadMember() must run for the keys first. Values read are built aside and replace
 * the old ones only on success.
 */
#pragma once

#include "game/core/SaveSlot.h"

namespace SaveHelp {
void Write(JsonWriter& json, const Kind& kind, const void* value);
// False when the member isn't a list, or isn't a record.
bool Read(JsonReader& json, const Kind& kind, void* value, bool isList);
std::string ToText(const Kind& kind, const void* value, bool isList);
bool FromText(const std::string& text, const Kind& kind, void* value, bool isList);
bool IsPlain(const std::string& key);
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

// A record, list or map that is saved whole under its key after each change. It is used like what it holds:
//     Saved<Rec<PlayInfo>> playInfo{"playInfo", WhenMissing::CreateEmpty, {12, "playInfo"}};
//     playInfo->gold += 5;
//     playInfo.Save();
template <class V>
class Saved : public V, public SaveSlot {
public:
    Saved(std::string key, WhenMissing whenMissing, Place place,
          CodePlace code = CodePlace::Here())
        : SaveSlot(std::move(key), whenMissing, std::move(place), code) {
        // Runs here and not in SaveSlot's constructor, where StartEmpty() is still pure virtual. V
        // is the first base, so it is already built.
        Saved::StartEmpty(whenMissing == WhenMissing::CreateEmpty);
    }
    using V::operator=;
    using SaveSlot::Clear;

    bool Missing() const override;
    void WriteMember(JsonWriter& json, bool second) const override;
    bool ReadMember(JsonReader& json, bool second) override;

protected:
    void StartEmpty(bool withRecord) override;
    std::string ToStored() const override;
    bool FromStored(const std::string& text) override;
};

template <class V>
bool Saved<V>::Missing() const {
    // Only a record can be null. An empty list or map counts as present, so Save() writes it
    // whatever its WhenMissing says.
    if constexpr (SavedShape<V>::kRecord)
        return !static_cast<const V&>(*this);
    else
        return false;
}

template <class V>
void Saved<V>::StartEmpty(bool withRecord) {
    static_cast<V&>(*this) = V();
    if constexpr (SavedShape<V>::kRecord)
        if (withRecord)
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
        KindHelp::BeginArray(json);
        // Both lists come from the same walk over the map, which is what lets them be paired again
        // on reading.
        for (const auto& [key, element] : value)
            second ? KindOf<typename SavedShape<V>::Element>().Write(json, &element)
                   : KindOf<typename SavedShape<V>::Key>().Write(json, &key);
        KindHelp::EndArray(json);
    } else {
        SaveHelp::Write(json, KindOf<V>(), &value);
    }
}

// A map's keys come first: entry i of the second list belongs to the i-th key of the first.
template <class V>
bool Saved<V>::ReadMember(JsonReader& json, bool second) {
    V& target = *this;
    if constexpr (SavedShape<V>::kMap) {
        if (second) {
            std::vector<typename SavedShape<V>::Element> values;
            if (!SaveHelp::Read(json, KindOf<decltype(values)>(), &values, true))
                return false;
            // Keys [a, b, c] with values [1, 2] give a=1 and b=2; c is dropped, and values beyond
            // the last key are ignored.
            V paired;
            size_t i = 0;
            for (const auto& entry : target)
                if (i < values.size())
                    paired[entry.first] = std::move(values[i++]);
            target = std::move(paired);
            return true;
        }
        std::vector<typename SavedShape<V>::Key> keys;
        if (!SaveHelp::Read(json, KindOf<decltype(keys)>(), &keys, true))
            return false;
        V keyed;
        for (const auto& key : keys) {
            if constexpr (std::is_same_v<std::decay_t<decltype(key)>, std::string>)
                if (!SaveHelp::IsPlain(key))
                    return false;
            // Makes an entry with a default element, to be filled by the second pass. Keys [a, a,
            // b] make two entries against three keys and are refused; otherwise values [1, 2, 3]
            // would give b the 2.
            keyed[key];
        }
        // A key that came twice would shift the values of all that follow.
        if (keyed.Count() != keys.size())
            return false;
        target = std::move(keyed);
        return true;
    } else {
        V value;
        if (!SaveHelp::Read(json, KindOf<V>(), &value, SavedShape<V>::kList))
            return false;
        target = std::move(value);
        return true;
    }
}
