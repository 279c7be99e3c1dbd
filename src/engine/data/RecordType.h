#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/core/ForEach.h"
#include "engine/data/Dict.h"
#include "engine/data/LaterFields.h"

class JsonReader;
class JsonWriter;

[[noreturn]] void ThrowNoRecord(const std::type_info& wanted);

// A shared record: a dialog, a list and the save hold the very same one. Whoever uses one that isn't there, as where a table has
// no such row, ends with an error that names its class.
template <class T>
class Rec : public std::shared_ptr<T> {
public:
    using std::shared_ptr<T>::shared_ptr;
    Rec(std::shared_ptr<T> record) : std::shared_ptr<T>(std::move(record)) {}

    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!this->get())
            ThrowNoRecord(typeid(T));
        return *this->get();
    }
};

// How values of one C++ type are written, read and copied.
class Kind {
public:
    virtual ~Kind() = default;
    virtual void Write(JsonWriter& json, const void* value) const = 0;
    virtual void Read(JsonReader& json, void* value) const = 0;
    // A table's cell. False when the text doesn't fit.
    virtual bool ReadCell(std::string_view text, void* value) const = 0;
    // A copy that shares no record with the original.
    virtual void Copy(const void* from, void* to) const = 0;
    // Fills what reading left out: a missing nested record becomes a default one.
    virtual void Complete(void*) const {}
};

struct RecordField {
    const char* name;
    std::string_view key;  // as it stands in a JSON text
    const Kind* kind;
    size_t offset;

    void* In(void* record) const { return static_cast<char*>(record) + offset; }
    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
};

// A record's one field list, from which come its JSON text, copies and table rows.
struct RecordType {
    const char* name;
    std::vector<RecordField> fields;
    void (*beforeSave)(void*) = nullptr;
    void (*afterLoad)(void*) = nullptr;

    const RecordField* Find(std::string_view field) const;
    // `later` is the text of those fields that only a newer version knows; it comes where the reader keeps them.
    void Write(JsonWriter& json, const void* record, std::string_view later = "") const;
    void Read(JsonReader& json, void* record, std::string* later = nullptr) const;
    void Copy(const void* from, void* to) const;
};

template <class T>
const Kind& KindOf();

// Stands for a member of any type, to count them.
struct AnyMember {
    template <class T>
    operator T() const;
};

template <class T, size_t... I>
constexpr bool TakesMembers(std::index_sequence<I...>) {
    return requires { T{(void(I), AnyMember())...}; };
}

// Those that a record doesn't save, of which it tells the number.
template <class T>
constexpr size_t UnsavedOf() {
    if constexpr (requires { T::kUnsaved; })
        return T::kUnsaved;
    else
        return 0;
}

template <class T, size_t N>
RecordType MakeRecordType(const char* name, const RecordField (&fields)[N]) {
    if constexpr (std::is_aggregate_v<T>)
        static_assert(!TakesMembers<T>(std::make_index_sequence<N + UnsavedOf<T>() + 1>()),
                      "a member isn't saved: name it in RECORD, or count it in kUnsaved");
    RecordType type{name, {fields, fields + N}};
    if constexpr (requires(T& record) { record.BeforeSave(); })
        type.beforeSave = [](void* record) { static_cast<T*>(record)->BeforeSave(); };
    if constexpr (requires(T& record) { record.AfterLoad(); })
        type.afterLoad = [](void* record) { static_cast<T*>(record)->AfterLoad(); };
    return type;
}

// The last line of every record, naming its saved fields in their order:
//     struct GuestInfo { int id = 0; std::string name; RECORD(GuestInfo, id, name); };
// A member that isn't named there doesn't compile, unless the record says how many it leaves out, as in
//     static constexpr int kUnsaved = 1;
// Those with private members or a base can't be counted.
// A record that wants work around saving has operations BeforeSave() and AfterLoad(). The list is a template, so that only
// sources that read or write the record compile how; so a record can't stand inside a function.
#define RECORD_FIELD(T, field) RecordField{#field, "\"" #field "\":", &KindOf<decltype(T::field)>(), offsetof(T, field)},
#define RECORD(T, ...)                                                                               \
    template <class = void>                                                                          \
    static const RecordType& Fields() {                                                              \
        _Pragma("GCC diagnostic push") _Pragma("GCC diagnostic ignored \"-Winvalid-offsetof\"")      \
        static const RecordType type = MakeRecordType<T>(#T, {FOR_EACH(RECORD_FIELD, T, __VA_ARGS__)}); \
        _Pragma("GCC diagnostic pop") return type;                                                   \
    }

template <class T>
concept IsRecord = requires { T::Fields(); };

template <IsRecord T>
Rec<T> Clone(const Rec<T>& record) {
    if (!record)
        return nullptr;
    auto copy = std::make_shared<T>();
    T::Fields().Copy(record.get(), copy.get());
    return LaterFields::Add(copy, std::string(LaterFields::Of(record)));
}
