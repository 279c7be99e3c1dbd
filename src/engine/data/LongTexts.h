#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// Long texts in the store's file, such as the record of a large map. Each lies there in pieces: when a little of it has
// changed, only the pieces around that are written again.
class LongTexts {
public:
    // Also where there was no room for the table when the file was made.
    bool Prepare(sqlite3* file);
    void Close();

    // The text whose pieces have these numbers. Gives the database's complaint, if any.
    int Read(sqlite3* file, const std::string& key, const std::string& numbers, std::string& text);

    // Within a transaction; Settle says whether it holds. False when the disk refuses. What stood there before is replaced;
    // a short text has no pieces, and none is written.
    bool Write(const std::string& key, std::string_view text);
    void Settle(bool written);
    // Of the pieces that stand for it now, or will; "" for none.
    std::string NumbersOf(const std::string& key) const;

private:
    struct Piece {
        int64_t number = 0;  // none yet
        std::string text;
    };
    using Pieces = std::vector<Piece>;
    static Pieces Cut(const Pieces& before, std::string_view text);
    bool Put(const Piece& piece);
    bool Remove(int64_t number);

    std::map<std::string, Pieces> m_written, m_onTheirWay;
    int64_t m_last = 0;  // number
    sqlite3_stmt* m_put = nullptr;
    sqlite3_stmt* m_remove = nullptr;
};
