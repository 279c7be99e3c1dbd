/*
 * Writes JSON straight into a buffer and reads it from a flat row of tokens, with no tree on
 * either side. A writer's calls must come in the order of the text, since one flag, `follows`,
 * decides whether a comma goes first. A reader parses its whole text in the constructor; the other
 * methods only step along the pieces or convert the one they stand on, so a mistake is known
 * before the first token is used. JsonMembers works apart from both and cuts the top level of a
 * sound text into views.
 */
#include "engine/data/Json.h"

#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <vector>

#include "engine/core/Strings.h"
#include "engine/core/Written.h"

// Most texts hold no sign that must be escaped. They are copied whole: a large map has 20,000 with every save.
static constexpr std::string_view kKnown = "\b\f\n\r\t\"\\";
static constexpr auto kEscaped = [] {
    std::array<bool, 256> escaped{};
    std::fill_n(escaped.begin(), ' ', true);
    escaped['"'] = escaped['\\'] = true;
    return escaped;
}();

static bool NeedsEscape(std::string_view text) {
    bool needs = false;
    for (char sign : text)
        needs |= kEscaped[static_cast<unsigned char>(sign)];
    return needs;
}

// The place in kKnown is also the place of the letter after the backslash, so both rows must keep
// the same order: a line feed is third in one, and `n` is third in the other. What remains lies
// below 32, so its first hex digit is 0 or 1: sign 31 ends in `1F`.
static std::string Escaped(std::string_view text) {
    std::string escaped;
    for (char sign : text)
        if (!kEscaped[static_cast<unsigned char>(sign)])
            escaped += sign;
        else if (const size_t known = kKnown.find(sign); known != std::string_view::npos)
            escaped += {'\\', "bfnrt\"\\"[known]};
        else
            escaped += {'\\', 'u', '0', '0', "01"[sign / 16], "0123456789ABCDEF"[sign % 16]};
    return escaped;
}

struct JsonWriter::Impl {
    rapidjson::StringBuffer buffer;
    bool follows = false;  // on something that a comma parts it from

    // Room for what comes next
    char* Next(size_t size) {
        // The comma is counted in the room. The caller must fill all that it asked for, since the
        // buffer already counts it as written.
        char* to = buffer.Push(size + follows);
        if (follows)
            *to++ = ',';
        follows = true;
        return to;
    }
    void Put(std::string_view plain) { std::copy(plain.begin(), plain.end(), Next(plain.size())); }
    void Begin(char bracket) {
        *Next(1) = bracket;
        follows = false;
    }
    void End(char bracket) {
        buffer.Put(bracket);
        follows = true;
    }
    void Quote(std::string_view text) {
        if (NeedsEscape(text))
            return Put('"' + Escaped(text) + '"');
        char* to = Next(text.size() + 2);
        *to = '"';
        *std::copy(text.begin(), text.end(), to + 1) = '"';
    }
    // JSON has no word for infinity.
    void Number(double value, const std::string& text) { Put(std::isfinite(value) ? text : "0"); }
};

// The last writer's memory serves the next one: a large map is written with every merge.
static thread_local std::unique_ptr<JsonWriter::Impl> s_spare;

JsonWriter::JsonWriter() : m_impl(s_spare ? std::move(s_spare) : std::make_unique<Impl>()) {}

// Clear keeps the buffer's memory, and `follows` must go back too, or the next writer could begin
// with a comma. A second writer alive on the same thread finds no spare and makes its own;
// whichever ends last leaves its memory here.
JsonWriter::~JsonWriter() {
    m_impl->buffer.Clear();
    m_impl->follows = false;
    s_spare = std::move(m_impl);
}

void JsonWriter::BeginObject() { m_impl->Begin('{'); }
// The name takes the comma, if one is due; without the reset, the value would get another after
// the colon.
void JsonWriter::Key(std::string_view name) {
    m_impl->Quote(name);
    m_impl->buffer.Put(':');
    m_impl->follows = false;
}
void JsonWriter::PlainKey(std::string_view written) {
    m_impl->Put(written);
    m_impl->follows = false;
}
void JsonWriter::EndObject() { m_impl->End('}'); }
void JsonWriter::BeginArray() { m_impl->Begin('['); }
void JsonWriter::EndArray() { m_impl->End(']'); }
void JsonWriter::Null() { m_impl->Put("null"); }
void JsonWriter::Put(bool value) { m_impl->Put(value ? "true" : "false"); }
void JsonWriter::Put(int64_t value) {
    // The longest is -9223372036854775808 with 20 signs, and to_chars adds no zero at the end.
    char digits[20];
    m_impl->Put({digits, std::to_chars(digits, std::end(digits), value).ptr});
}
void JsonWriter::Put(double value) { m_impl->Number(value, ToText(value)); }
void JsonWriter::Put(float value) { m_impl->Number(value, ToText(value)); }
void JsonWriter::Put(std::string_view value) { m_impl->Quote(value); }
void JsonWriter::PutWritten(std::string_view json) { m_impl->Put(json); }
void JsonWriter::Copy(JsonReader& from) {
    // Counts open brackets: a plain value ends the loop after one round, and `[1,2]` after its
    // fourth token, when the depth is 0 again.
    int depth = 0;
    do {
        switch (from.Peek()) {
            case JsonReader::Null: Null(); break;
            case JsonReader::Bool: Put(from.ToBool()); break;
            case JsonReader::Int: Put(from.ToInt()); break;
            case JsonReader::Real: Put(from.ToReal()); break;
            case JsonReader::String: Put(from.ToString()); break;
            case JsonReader::Key: Key(from.ToString()); break;
            case JsonReader::BeginObject: BeginObject(), ++depth; break;
            case JsonReader::EndObject: EndObject(), --depth; break;
            case JsonReader::BeginArray: BeginArray(), ++depth; break;
            case JsonReader::EndArray: EndArray(), --depth; break;
            case JsonReader::End: return;
        }
        from.Next();
    } while (depth > 0);
}
std::string JsonWriter::Text() const { return {m_impl->buffer.GetString(), m_impl->buffer.GetSize()}; }

namespace {
// Small, since a text has many.
struct Piece {
    JsonReader::Token token = JsonReader::End;
    unsigned size = 0;  // of the text
    union {
        int64_t whole = 0;  // also truth
        double real;
        const char* text;
    };
    std::string_view Text() const {
        return token == JsonReader::String || token == JsonReader::Key ? std::string_view(text, size) : "";
    }
};
}

// Gathers the whole text as a flat row of pieces. Texts stay where they are: the parser unescapes them in place.
struct JsonReader::Impl {
    std::string source;
    std::vector<Piece> pieces;
    size_t at = 0;
    int depth = 0;

    bool Add(Token token, int64_t whole = 0) {
        pieces.push_back({.token = token, .whole = whole});
        return true;
    }
    bool AddText(Token token, const char* text, unsigned size) {
        pieces.push_back({.token = token, .size = size, .text = text});
        return true;
    }
    // From here to EndArray the parser calls these by their names, one for each thing it finds; a
    // false stops it and fails the whole text.
    bool Null() { return Add(JsonReader::Null); }
    bool Bool(bool value) { return Add(JsonReader::Bool, value); }
    bool Int(int value) { return Add(JsonReader::Int, value); }
    bool Uint(unsigned value) { return Add(JsonReader::Int, value); }
    bool Int64(int64_t value) { return Add(JsonReader::Int, value); }
    bool Uint64(uint64_t value) { return Double(double(value)); }
    bool Double(double value) {
        pieces.push_back({.token = JsonReader::Real, .real = value});
        return true;
    }
    bool RawNumber(const char*, unsigned, bool) { return false; }
    bool String(const char* value, unsigned size, bool) { return AddText(JsonReader::String, value, size); }
    bool Key(const char* value, unsigned size, bool) { return AddText(JsonReader::Key, value, size); }
    bool StartObject() { return Begin(JsonReader::BeginObject); }
    bool EndObject(unsigned) { return End(JsonReader::EndObject); }
    bool StartArray() { return Begin(JsonReader::BeginArray); }
    bool EndArray(unsigned) { return End(JsonReader::EndArray); }
    // Nothing that anybody means goes deeper. Brackets alone would keep the parser busy for long.
    bool Begin(Token token) {
        constexpr int kDeepest = 200;
        return ++depth <= kDeepest && Add(token);
    }
    bool End(Token token) {
        --depth;
        return Add(token);
    }
};

// Parsing in place writes the unescaped texts over `source`, where they fit, since an escape is
// never shorter than its sign. The iterative flag keeps deep nesting off the call stack.
JsonReader::JsonReader(std::string text) : m_impl(std::make_unique<Impl>()) {
    m_impl->source = std::move(text);
    constexpr size_t kUsualLength = 6;
    m_impl->pieces.reserve(m_impl->source.size() / kUsualLength);
    rapidjson::InsituStringStream stream(m_impl->source.data());
    rapidjson::Reader reader;
    constexpr unsigned kFlags = rapidjson::kParseInsituFlag | rapidjson::kParseIterativeFlag | rapidjson::kParseFullPrecisionFlag;
    m_failed = !reader.Parse<kFlags>(stream, *m_impl);
    if (m_failed) {
        m_failedAt = reader.GetErrorOffset();
        m_impl->pieces.clear();
    }
    // An End closes the row, so pieces[0] exists even after a failure, and Next has a last piece
    // to stop at.
    m_impl->pieces.emplace_back();
    m_token = m_impl->pieces[0].token;
}

JsonReader::~JsonReader() = default;

void JsonReader::Next() {
    if (m_token != End)
        m_token = m_impl->pieces[++m_impl->at].token;
}

// For `{"a":[1]}` the depth goes 1, 1, 2, 2, 1, 0, and the reader then stands behind the closing
// brace. A plain value takes one round.
void JsonReader::Skip() {
    int depth = 0;
    do {
        if (m_token == BeginObject || m_token == BeginArray)
            ++depth;
        else if (m_token == EndObject || m_token == EndArray)
            --depth;
        Next();
    } while (depth > 0 && m_token != End);
}

// Texts stay where they are, so the name still stands where it did.
void JsonReader::SkipUnknown(const std::string& name) {
    // The reader must stand on the value, just after its key: the piece before is then the key,
    // whose distance from the start of `source` is the place.
    if (slips)
        slips->push_back({"nothing is called \"" + name + "\" here", size_t(m_impl->pieces[m_impl->at - 1].text - m_impl->source.data())});
    Skip();
}

void JsonReader::WantsNumber() const {
    if (!slips || m_token != String)
        return;
    const Piece& piece = m_impl->pieces[m_impl->at];
    if (piece.size > 0 && !IsNumber(piece.Text()))
        slips->push_back({"\"" + ToString() + "\" is no number", size_t(piece.text - m_impl->source.data())});
}

// A real loses its fraction, so 2.9 gives 2. From 9e18 on it gives 0, since int64_t ends near
// 9.22e18 and a cast beyond that is undefined. For null and brackets `whole` is still 0.
int64_t JsonReader::ToInt() const {
    const Piece& piece = m_impl->pieces[m_impl->at];
    switch (m_token) {
        case Real: return std::abs(piece.real) < 9e18 ? int64_t(piece.real) : 0;
        case Key:
        case String: return ToInt64(piece.Text());
        default: return piece.whole;
    }
}

double JsonReader::ToReal() const {
    const Piece& piece = m_impl->pieces[m_impl->at];
    switch (m_token) {
        case Real: return piece.real;
        case Key:
        case String: return ToDouble(piece.Text());
        default: return double(piece.whole);
    }
}

bool JsonReader::ToBool() const {
    // The word `true` in quotes counts, and so does a number other than 0; null is false.
    return (m_token == String && m_impl->pieces[m_impl->at].Text() == "true") || ToReal() != 0;
}

std::string JsonReader::ToString() const {
    const Piece& piece = m_impl->pieces[m_impl->at];
    switch (m_token) {
        case Int: return ToText(piece.whole);
        case Real: return ToText(piece.real);
        case Bool: return piece.whole ? "true" : "false";
        default: return std::string(piece.Text());
    }
}

static constexpr auto kDeeper = [] {
    std::array<int8_t, 256> deeper{};
    deeper['{'] = deeper['['] = 1;
    deeper['}'] = deeper[']'] = -1;
    return deeper;
}();

// Where the object or list ends that begins there. Most of a progress is passed over here, so nothing branches but the end.
static size_t EndOf(std::string_view text, size_t at) {
    unsigned isText = 0, isEscaped = 0;
    for (int depth = 0; at < text.size(); ++at) {
        const char c = text[at];
        // The quote is judged by the sign before it, and only then is `isEscaped` set for the sign
        // after. In `"a\"}"` the backslash marks the second quote, so the text goes on and the
        // brace within it isn't counted.
        const unsigned isQuote = (c == '"') & ~isEscaped;
        isEscaped = (c == '\\') & isText & ~isEscaped;
        isText ^= isQuote;
        // The mask is -1 outside a text, which keeps the step, and 0 within one, which drops it.
        depth += kDeeper[static_cast<unsigned char>(c)] & (int(isText) - 1);
        if (depth == 0)
            break;
    }
    return at;
}

// The views point into `whole`, whose text must outlive them, and names stay escaped. `value` is 0
// while a name is awaited. In `{"a":1,"b":[2]}` the colon at 4 sets it to 5, the comma at 6 ends
// the text `1` and sets it back to 0, and the brace at 14 ends `[2]`, which began at 11.
std::vector<std::pair<std::string_view, std::string_view>> JsonMembers(std::string_view whole) {
    std::vector<std::pair<std::string_view, std::string_view>> members;
    whole = Trim(whole);
    const bool isList = whole.starts_with('[');
    std::string_view name;
    size_t value = isList;  // where the one that is passed over begins
    for (size_t i = 1; i < whole.size(); ++i) {
        const char c = whole[i];
        if (c == '"') {
            size_t begin = i + 1;
            for (++i; i < whole.size() && whole[i] != '"'; ++i)
                i += whole[i] == '\\';
            if (value == 0)
                name = whole.substr(begin, i - begin);
        } else if (c == '{' || c == '[') {
            // Lands on the closing bracket, so the commas and colons within never reach the
            // branches below.
            i = EndOf(whole, i);
        } else if (c == ':') {
            value = i + 1;
        } else if (value > 0 && (c == ',' || c == '}' || c == ']')) {
            // An empty list comes here with nothing between its brackets and adds no element.
            if (std::string_view text = Trim(whole.substr(value, i - value)); !text.empty())
                members.emplace_back(name, text);
            value = isList ? i + 1 : 0;
        }
    }
    return members;
}
