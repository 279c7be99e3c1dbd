/*
 * Writes records as JSON text, reads them back, copies them field by field and parses table cells
 * into plain values. A RecordType walks its field list and hands each member's address to that
 * field's Kind, which alone knows the C++ type behind the pointer. One reader or writer is passed
 * along by reference, so each read has to leave the reader just past its value for the next to
 * start right. A number that doesn't fit leaves its field alone, so what the record held before
 * reading stays.
 */
#include "engine/data/Record.h"

#include <cxxabi.h>

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <memory>
#include <utility>

#include "engine/core/Ref.h"
#include "engine/core/Strings.h"
#include "engine/data/Json.h"

// Demangling gives a buffer from malloc, hence std::free, or null when it fails; then the raw type
// name goes into the message.
void ThrowNoRecord(const std::type_info& wanted) {
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(wanted.name(), nullptr, nullptr, nullptr), std::free);
    throw GoneError(std::string("used a record that isn't there: ") + (name ? name.get() : wanted.name()));
}

// A number that the field can't hold would turn into another one, so the field stays as it is.
template <class T, class Number>
static bool Take(Number number, T& to) {
    // Whole numbers are compared by value across signs and widths: 3000000000 is refused for an
    // int. The test for reals is negated so that NaN, which fails every comparison, is refused
    // along with infinity.
    if constexpr (std::is_integral_v<T>) {
        if (!std::in_range<T>(number))
            return false;
    } else if (!(std::abs(number) <= std::numeric_limits<T>::max())) {
        return false;
    }
    to = T(number);
    return true;
}

static void TakeInt(const JsonReader& json, int& to) {
    const int64_t number = json.ToInt();
    if (number >= -json.mostInt && number <= json.mostInt)
        Take(number, to);
}

// To its very end: "3.350" is no whole number, and not 3 either.
template <class T>
static bool ReadNumber(std::string_view text, T& to) {
    // from_chars accepts a minus but no plus, so "+7" has to lose its sign first.
    if (text.starts_with('+'))
        text.remove_prefix(1);
    T number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() && Take(number, to);
}

namespace {
template <class T>
class PlainKind final : public Kind {
public:
    void Write(JsonWriter& json, const void* value) const override {
        if constexpr (std::is_same_v<T, int>)
            json.Put(int64_t(*static_cast<const int*>(value)));
        else
            json.Put(*static_cast<const T*>(value));
    }
    void Read(JsonReader& json, void* value) const override {
        T& to = *static_cast<T*>(value);
        // A nested value where a plain one belongs is passed over whole; the field keeps what it
        // had.
        if (json.Peek() == JsonReader::BeginObject || json.Peek() == JsonReader::BeginArray) {
            json.Skip();
            return;
        }
        if constexpr (!std::is_same_v<T, std::string> && !std::is_same_v<T, bool>)
            json.WantsNumber();
        if constexpr (std::is_same_v<T, std::string>)
            to = json.ToString();
        else if constexpr (std::is_same_v<T, bool>)
            to = json.ToBool();
        else if constexpr (std::is_same_v<T, int>)
            TakeInt(json, to);
        else if constexpr (std::is_integral_v<T>)
            Take(json.ToInt(), to);
        else
            Take(json.ToReal(), to);
        json.Next();
    }
    bool ReadCell(std::string_view text, void* value) const override {
        T& to = *static_cast<T*>(value);
        if constexpr (std::is_same_v<T, std::string>) {
            to = text;
            return true;
        } else {
            // Only text keeps its outer blanks. For the other types a blank cell fits and leaves
            // the value as it was.
            text = Trim(text);
            if (text.empty())
                return true;
            if constexpr (std::is_same_v<T, bool>) {
                to = text == "1" || text == "true" || text == "TRUE";
                // Any other text, such as "yes", sets false and is reported as not fitting.
                return to || text == "0" || text == "false" || text == "FALSE";
            } else {
                return ReadNumber(text, to);
            }
        }
    }
    void Copy(const void* from, void* to) const override { *static_cast<T*>(to) = *static_cast<const T*>(from); }
};
}

template <class T>
static const Kind& Plain() {
    // One object for each type, living until the program ends, since field lists keep its address.
    static const PlainKind<T> kind;
    return kind;
}
template <>
const Kind& KindOf<bool>() { return Plain<bool>(); }
template <>
const Kind& KindOf<int>() { return Plain<int>(); }
template <>
const Kind& KindOf<int64_t>() { return Plain<int64_t>(); }
template <>
const Kind& KindOf<float>() { return Plain<float>(); }
template <>
const Kind& KindOf<double>() { return Plain<double>(); }
template <>
const Kind& KindOf<std::string>() { return Plain<std::string>(); }

const RecordField* RecordType::Find(std::string_view field) const {
    for (const RecordField& candidate : fields)
        if (field == candidate.name)
            return &candidate;
    return nullptr;
}

void RecordType::Write(JsonWriter& json, const void* record, std::string_view later) const {
    // The hook gets a record it may change, even though saving takes it as const, and runs before
    // the first field is written.
    if (beforeSave)
        beforeSave(const_cast<void*>(record));
    json.BeginObject();
    for (const RecordField& field : fields) {
        json.PlainKey(field.key);
        field.kind->Write(json, field.In(record));
    }
    if (!later.empty())
        json.PutWritten(later);
    json.EndObject();
}

// Gathers unknown members as bare text without braces, joined by commas: "a":1 and then "b":2
// become "a":1,"b":2. Write can put that in just before the closing brace.
static void Keep(const std::string& name, JsonReader& json, std::string& later) {
    JsonWriter member;
    member.Key(name);
    member.Copy(json);
    later += (later.empty() ? "" : ",") + member.Text();
}

void RecordType::Read(JsonReader& json, void* record, std::string* later) const {
    // Anything but an object, null included, is skipped, and neither Complete nor the hook runs.
    if (json.Peek() != JsonReader::BeginObject) {
        json.Skip();
        return;
    }
    json.Next();
    size_t expected = 0;
    while (json.Peek() == JsonReader::Key) {
        std::string name = json.ToString();
        json.Next();
        // Saved texts keep the declared order, so the next field is nearly always the one.
        const RecordField* field = expected < fields.size() && name == fields[expected].name ? &fields[expected]
                                                                                              : Find(name);
        if (!field) {
            later && json.keepsUnknown ? Keep(name, json, *later) : json.SkipUnknown(name);
            continue;
        }
        // Counted from the field found, so one missing member costs a single search: with a, b, c
        // declared and b absent, c is found by Find and expected becomes 3. The size check above
        // covers that end.
        expected = size_t(field - fields.data()) + 1;
        field->kind->Read(json, field->In(record));
    }
    json.Next();
    // Comes after all members are read and before the hook, which can then rely on completed
    // fields.
    for (const RecordField& field : fields)
        field.kind->Complete(field.In(record));
    if (afterLoad)
        afterLoad(record);
}

// Members outside the field list keep what the target already had.
void RecordType::Copy(const void* from, void* to) const {
    for (const RecordField& field : fields)
        field.kind->Copy(field.In(from), field.In(to));
}

std::string WriteRecord(const RecordType& type, const void* record) {
    JsonWriter json;
    type.Write(json, record);
    return json.Text();
}

// Text that doesn't start with an object leaves the record untouched; a failure further on may
// leave it partly filled.
bool ReadRecord(const RecordType& type, const std::string& text, void* record) {
    JsonReader json(text);
    if (json.Peek() != JsonReader::BeginObject)
        return false;
    type.Read(json, record);
    return !json.Failed();
}

void KindHelp::BeginArray(JsonWriter& json) { json.BeginArray(); }
void KindHelp::EndArray(JsonWriter& json) { json.EndArray(); }
void KindHelp::BeginObject(JsonWriter& json) { json.BeginObject(); }
void KindHelp::EndObject(JsonWriter& json) { json.EndObject(); }
void KindHelp::Key(JsonWriter& json, std::string_view name) { json.Key(name); }
void KindHelp::Null(JsonWriter& json) { json.Null(); }

// On false the value has already been skipped, so the caller must not ask for elements.
bool KindHelp::EnterArray(JsonReader& json) {
    if (json.Peek() != JsonReader::BeginArray) {
        json.Skip();
        return false;
    }
    json.Next();
    return true;
}

// True leaves the reader on the element, which the caller must read before asking again. The
// closing bracket is consumed here, and the end of the text also stops the loop when that bracket
// is missing.
bool KindHelp::NextElement(JsonReader& json) {
    if (json.Peek() != JsonReader::EndArray)
        return json.Peek() != JsonReader::End;
    json.Next();
    return false;
}

// Consumes the null only when there is one; otherwise the value is still there to be read.
bool KindHelp::IsNull(JsonReader& json) {
    if (json.Peek() != JsonReader::Null)
        return false;
    json.Next();
    return true;
}

bool KindHelp::CellToJson(std::string_view cell, const Kind& kind, void* value) {
    if (Trim(cell).empty())
        return true;
    JsonReader json{std::string(cell)};
    kind.Read(json, value);
    return !json.Failed();
}
