#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class JsonReader;

// Writes JSON text piece by piece.
class JsonWriter {
public:
    JsonWriter();
    ~JsonWriter();
    void BeginObject();
    void Key(std::string_view name);
    void PlainKey(std::string_view written);  // as it is written, such as "\"id\":"
    void EndObject();
    void BeginArray();
    void EndArray();
    void Null();
    void Put(bool value);
    void Put(int64_t value);
    void Put(double value);
    void Put(float value);
    void Put(std::string_view value);
    void PutWritten(std::string_view json);  // what is JSON already, such as "\"id\":1,\"name\":\"Ann\""
    void Copy(JsonReader& from);             // the value that begins there, and passes over it
    std::string Text() const;

    struct Impl;

private:
    std::unique_ptr<Impl> m_impl;
};

// The members of an object, or the elements of a list without names, in their order; each with its text as it stands
// there. The whole must be sound.
std::vector<std::pair<std::string_view, std::string_view>> JsonMembers(std::string_view whole);

// Reads JSON text piece by piece, without building a tree. A text with a mistake anywhere gives nothing but End.
class JsonReader {
public:
    enum Token { Null, Bool, Int, Real, String, BeginObject, Key, EndObject, BeginArray, EndArray, End };

    explicit JsonReader(std::string text);
    ~JsonReader();

    Token Peek() const { return m_token; }
    void Next();
    // Passes over the value that begins here, whatever it holds.
    void Skip();
    bool Failed() const { return m_failed; }
    size_t FailedAt() const { return m_failedAt; }  // how far into the text it makes sense

    // For a text that people write: members that no record has, and texts where a number belongs, with their places in it.
    // Records tell them here.
    struct Slip {
        std::string what;
        size_t at;
    };
    std::vector<Slip>* slips = nullptr;
    void SkipUnknown(const std::string& name);
    void WantsNumber() const;
    bool keepsUnknown = false;  // members that a record doesn't have, for a version that knows them
    int64_t mostInt = int64_t(1) << 31;  // what an `int` takes from here, above and below 0

    // Of the current token. A number in quotes is read as that number, and the other way round.
    bool ToBool() const;
    int64_t ToInt() const;
    double ToReal() const;
    std::string ToString() const;

private:
    struct Impl;
    std::unique_ptr<Impl> m_impl;
    Token m_token = End;
    bool m_failed = false;
    size_t m_failedAt = 0;
};
