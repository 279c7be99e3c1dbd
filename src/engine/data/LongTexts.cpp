/*
 * Keeps long texts as numbered rows of an SQLite table and remembers which pieces each key has.
 * Write compares a new text with the remembered pieces, stores only what differs and notes the
 * outcome in m_onTheirWay; Settle moves it to m_written or drops it. NumbersOf gives the list that
 * Read needs to put the text together again. Prepare must come before the first Write, and so must
 * a Read of each text already stored, since new numbers are counted on from the highest one seen.
 */
#include "engine/data/LongTexts.h"

#include <sqlite3.h>

#include <algorithm>
#include <set>
#include <utility>

#include "engine/core/Strings.h"

// From this size on a text gets pieces; one that shrinks below it loses those it had.
constexpr size_t kLong = 9000;
constexpr size_t kPiece = 3000;  // fits into a page of the file, and may grow a little

bool LongTexts::Prepare(sqlite3* file) {
    constexpr const char* kTable = "CREATE TABLE IF NOT EXISTS pieces (number INTEGER PRIMARY KEY, text)";
    // m_put is prepared last, so once it is set the rest has worked too, and later calls return at
    // once.
    return m_put || (sqlite3_exec(file, kTable, nullptr, nullptr, nullptr) == SQLITE_OK &&
                     sqlite3_prepare_v2(file, "DELETE FROM pieces WHERE number = ?", -1, &m_remove, nullptr) == SQLITE_OK &&
                     sqlite3_prepare_v2(file, "INSERT OR REPLACE INTO pieces (number, text) VALUES (?, ?)", -1, &m_put, nullptr) == SQLITE_OK);
}

// Statements must be finalized before the database can be closed; for a null one this does
// nothing. All remembered pieces and numbers go as well.
void LongTexts::Close() {
    sqlite3_finalize(m_put);
    sqlite3_finalize(m_remove);
    *this = {};
}

int LongTexts::Read(sqlite3* file, const std::string& key, const std::string& numbers, std::string& text) {
    sqlite3_stmt* find = nullptr;
    int result = sqlite3_prepare_v2(file, "SELECT text FROM pieces WHERE number = ?", -1, &find, nullptr);
    Pieces pieces;
    for (const std::string& number : Split(numbers, ' ')) {
        if (result != SQLITE_OK)
            break;
        Piece piece{ToInt64(number), ""};
        sqlite3_bind_int64(find, 1, piece.number);
        const int step = sqlite3_step(find);
        // Taken as bytes with their count, so a zero within the text doesn't end it.
        if (step == SQLITE_ROW)
            piece.text.assign(static_cast<const char*>(sqlite3_column_blob(find, 0)), size_t(sqlite3_column_bytes(find, 0)));
        else
            result = step == SQLITE_DONE ? SQLITE_CORRUPT : step;
        sqlite3_reset(find);
        // Keeps the next new number above all that were read: Put replaces a row of the same
        // number without complaint.
        m_last = std::max(m_last, piece.number);
        text += piece.text;
        pieces.push_back(std::move(piece));
    }
    sqlite3_finalize(find);
    m_written[key] = std::move(pieces);
    return result == SQLITE_ERROR ? SQLITE_CORRUPT : result;  // the table itself is gone
}

// Short pieces, which might stand in many places, are only looked for where they were.
static size_t PlaceOf(std::string_view piece, std::string_view text, size_t from) {
    if (text.substr(from).starts_with(piece))
        return from;
    return piece.size() < kPiece / 2 ? std::string_view::npos : text.find(piece, from);
}

// What is there still keeps its pieces, and what lies between them is cut anew.
LongTexts::Pieces LongTexts::Cut(const Pieces& before, std::string_view text) {
    Pieces pieces;
    size_t done = 0;
    auto cutUpTo = [&](size_t end) {
        // Rounds the number of parts up and shares the length evenly: 7000 gives three parts of
        // 2333, 2333 and 2334, not two full ones and a small rest. With nothing to cut there are
        // no parts.
        for (size_t parts = (end - done + kPiece - 1) / kPiece; parts > 0; --parts) {
            const size_t size = (end - done) / parts;
            pieces.push_back({0, std::string(text.substr(done, size))});
            done += size;
        }
    };
    for (const Piece& piece : before) {
        const size_t place = PlaceOf(piece.text, text, done);
        if (place == std::string_view::npos)
            continue;
        // Say the middle one of three pieces of 3000 has grown by 10: the first and the last are
        // kept, and the 3010 between them become two new pieces of 1505.
        cutUpTo(place);
        pieces.push_back(piece);
        done += piece.text.size();
    }
    cutUpTo(text.size());
    return pieces;
}

bool LongTexts::Write(const std::string& key, std::string_view text) {
    auto before = m_written.find(key);
    if (before == m_written.end() && text.size() < kLong)
        return true;
    const Pieces none, &old = before == m_written.end() ? none : before->second;
    // A short text is cut as an empty one: no piece is kept, so all the old numbers become free
    // and their rows are removed below.
    Pieces pieces = Cut(old, text.size() < kLong ? "" : text);

    // New ones take the places of those that are gone.
    std::set<int64_t> free;
    for (const Piece& piece : old)
        free.insert(piece.number);
    for (const Piece& piece : pieces)
        free.erase(piece.number);
    bool good = true;
    for (Piece& piece : pieces)
        if (piece.number == 0) {
            // The lowest free number goes first. Its row is overwritten, and being taken out of
            // `free` keeps it from the removal below.
            piece.number = free.empty() ? ++m_last : free.extract(free.begin()).value();
            good = good && Put(piece);
        }
    for (int64_t number : free)
        good = good && Remove(number);
    m_onTheirWay[key] = std::move(pieces);
    return good;
}

// The notes are emptied either way. After a failure m_written still tells what stood in the file
// before the transaction, and the next Write compares with that.
void LongTexts::Settle(bool written) {
    for (auto& [key, pieces] : std::exchange(m_onTheirWay, {}))
        if (written && pieces.empty())
            m_written.erase(key);
        else if (written)
            m_written[key] = std::move(pieces);
}

// What is on its way comes first, so the new numbers can be saved within the same transaction.
// They stand in the order of the text, not sorted.
std::string LongTexts::NumbersOf(const std::string& key) const {
    auto found = m_onTheirWay.find(key);
    if (found == m_onTheirWay.end() && (found = m_written.find(key)) == m_written.end())
        return "";
    std::string numbers;
    for (const Piece& piece : found->second)
        numbers += (numbers.empty() ? "" : " ") + ToText(piece.number);
    return numbers;
}

bool LongTexts::Put(const Piece& piece) {
    sqlite3_bind_int64(m_put, 1, piece.number);
    // SQLITE_STATIC means that SQLite makes no copy, so the piece must stay unchanged until the
    // step is done.
    sqlite3_bind_text(m_put, 2, piece.text.data(), int(piece.text.size()), SQLITE_STATIC);
    const bool done = sqlite3_step(m_put) == SQLITE_DONE;
    sqlite3_reset(m_put);
    return done;
}

// A number without a row counts as removed, since the step ends in SQLITE_DONE all the same.
bool LongTexts::Remove(int64_t number) {
    sqlite3_bind_int64(m_remove, 1, number);
    const bool done = sqlite3_step(m_remove) == SQLITE_DONE;
    sqlite3_reset(m_remove);
    return done;
}
