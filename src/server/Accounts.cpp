/*
 * Keeps players, their sign-ins, ranks, received gifts and packed progress in the database.
 * SignIn() finds or makes the account, notes the token's digest with the number of the sign-in,
 * and reads the result back through Find(). SaveProgress() stores that number with each document,
 * so that old ones can be thinned by sign-in, and Progress() unpacks what Document has packed. The
 * newest progress is the one with the highest number; its size, its release and the repair of
 * damage go by that.
 */
#include "server/Accounts.h"

#include <zstd.h>

#include <iterator>
#include <memory>

#include "engine/data/Digest.h"
#include "server/Ranks.h"

constexpr int kKeptDocuments = 5;
constexpr int kKeptSignIns = 7;

constexpr int64_t kDay = 86400;

std::string Accounts::GuestOn(const std::string& device) { return std::string(kGuest) + Sha256(device); }

Accounts::User Accounts::SignIn(const std::string& identity, const std::string& nickname, const std::string& device,
                                const std::string& token, int64_t now) {
    if (!Query(m_database, "SELECT 1 FROM users WHERE platform = ?", identity).Next()) {
        // The counter is raised first and then read as the new id. Deleting an account doesn't
        // lower it, so a freed id isn't given again.
        Query(m_database, "UPDATE server SET players = players + 1").Run();
        Query(m_database,
              "INSERT INTO users (id, platform, nickname, born, since) SELECT players, ?1, substr(?2, 1, 40), ?3, ?3 FROM server",
              identity, nickname, now)
            .Run();
    }
    // The clock may have been ahead when they came first.
    if (!ClockIsBehind(now))
        Query(m_database, "UPDATE users SET born = ?1 WHERE platform = ?2 AND born > ?1", now, identity).Run();
    // The first ? is the guest of this device, the second the player. An account born at 500 on a
    // device whose guest began at 100 gets 100; without a guest, ifnull falls back on born.
    Query(m_database,
          "UPDATE users SET logins = logins + 1, since = min(since, born, ifnull((SELECT since FROM users WHERE platform = ?), born))"
          " WHERE platform = ?",
          GuestOn(device), identity)
        .Run();
    Query(m_database, "INSERT OR IGNORE INTO days (day) VALUES (?)", now / kDay).Run();
    // Comes after logins is raised above, so that the number counts this sign-in too.
    Query(m_database, "INSERT INTO sign_ins (token, user, number, time) SELECT ?, id, logins, ? FROM users WHERE platform = ?",
          Sha256(token), now, identity)
        .Run();
    User user = Find(token, now);
    // After sign-in 10 those up to 3 go, and 4 to 10 stay.
    Query(m_database, "DELETE FROM sign_ins WHERE user = ? AND number <= ?", user.id, user.logins - kKeptSignIns).Run();
    return user;
}

Accounts::User Accounts::Find(const std::string& token, int64_t now) {
    Query user(m_database,
               "SELECT id, platform, nickname, born, since, time, number FROM sign_ins JOIN users ON id = user"
               " WHERE token = ? AND time > ?",
               Sha256(token), now - kTokenSeconds);
    if (!user.Next())
        return {};
    return {int(user.Number(0)), user.Text(1), user.Text(2), user.Number(3), user.Number(4), user.Number(5), int(user.Number(6))};
}

void Accounts::Describe(int user, const std::string& nickname, const std::string& ranks) {
    Query(m_database, "UPDATE users SET nickname = substr(?, 1, 40), ranks = ? WHERE id = ?", nickname, ranks, user)
        .Run();
    // Ranks that can't be read are stored as text above but change no places.
    Rec<RankRow> row = FromJson<RankRow>(ranks);
    // The table stores the index in kRankings, so another order there would mix up the places
    // already written.
    for (size_t type = 0; row && type < std::size(kRankings); ++type)
        Query(m_database,
              "INSERT INTO places (user, type, value) VALUES (?, ?, ?)"
              " ON CONFLICT DO UPDATE SET value = excluded.value WHERE value != excluded.value",
              user, int(type), (*row).*kRankings[type].value)
            .Run();
}

void Accounts::Delete(int user) { Query(m_database, "DELETE FROM users WHERE id = ?", user).Run(); }

// The newest progress goes last, with the account itself.
bool Accounts::DeleteOne(int user) {
    // Run() gives the number of rows it changed, so the progress has its turn only when no picture
    // is left. OFFSET 1 passes over the newest: of 4, 7 and 9 first 7 goes, then 4, then the
    // answer is false.
    return Query(m_database, "DELETE FROM pictures WHERE rowid = (SELECT min(rowid) FROM pictures WHERE user = ?)", user).Run()
           || Query(m_database,
                    "DELETE FROM progress WHERE number = (SELECT number FROM progress WHERE user = ? ORDER BY number DESC LIMIT 1 OFFSET 1)",
                    user)
                  .Run();
}

bool Accounts::ClockIsBehind(int64_t now) {
    constexpr int kSeveral = 2;
    // If today is 100, days 105 and 107 lie 2 apart and are enough; 105 alone gives 0.
    Query later(m_database, "SELECT max(day) - min(day) FROM days WHERE day > ?", now / kDay);
    return later.Next() && later.Number(0) >= kSeveral;
}

Accounts::Document::Document(const std::string& text, int release) : size(int64_t(text.size())), release(release) {
    constexpr int kFast = 1;
    const std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> packing(ZSTD_createCCtx(), ZSTD_freeCCtx);
    ZSTD_CCtx_setParameter(packing.get(), ZSTD_c_compressionLevel, kFast);
    // With a checksum, unpacking also notices damage that leaves the length as it was.
    ZSTD_CCtx_setParameter(packing.get(), ZSTD_c_checksumFlag, 1);
    packed.resize(ZSTD_compressBound(text.size()));
    packed.resize(ZSTD_compress2(packing.get(), packed.data(), packed.size(), text.data(), text.size()));
}

void Accounts::SaveProgress(const User& user, const Document& document, int64_t now) {
    Query(m_database, "INSERT INTO progress (user, time, login, document, size, release) VALUES (?, ?, ?, ?, ?, ?)", user.id,
          now, user.logins, Bytes{document.packed}, document.size, document.release)
        .Run();
    // The one just stored comes on top of the five. If sign-in 1 saved 1 to 3 and sign-in 2 saved
    // 4 to 12, then 7 to 12 stay as the newest and 3 as the last of sign-in 1.
    Query(m_database,
          "DELETE FROM progress WHERE user = ?1"
          " AND number NOT IN (SELECT number FROM progress WHERE user = ?1 ORDER BY number DESC LIMIT ?2)"
          " AND number NOT IN"
          " (SELECT max(number) FROM progress WHERE user = ?1 GROUP BY login ORDER BY 1 DESC LIMIT ?3)",
          user.id, kKeptDocuments + 1, kKeptSignIns)
        .Run();
}

std::string Accounts::Progress(int user, int back) {
    Query document(m_database,
                   "SELECT document, size FROM progress WHERE number ="
                   " (SELECT number FROM progress WHERE user = ? ORDER BY number DESC LIMIT 1 OFFSET ?)",
                   user, back);
    if (!document.Next())
        return "";
    std::string stored = document.Text(0), text;
    const auto size = size_t(document.Number(1));
    // Only a frame that names the same size as the row gets room; otherwise text stays empty and
    // unpacking isn't tried.
    if (ZSTD_getFrameContentSize(stored.data(), stored.size()) == size)
        text.resize(size);
    if (text.empty() || ZSTD_decompress(text.data(), size, stored.data(), stored.size()) != size)
        throw Damaged("a progress of player " + std::to_string(user) + " is damaged: \"offer\" can bring back an older one");
    return text;
}

// With its own time: whoever still has the damaged one is asked.
bool Accounts::ReplaceDamaged(int user, int back) {
    try {
        Progress(user);
        return false;
    } catch (const Damaged&) {
        // If the older one is damaged too, this throws on to the caller before anything has been
        // written.
        const std::string digest = Md5(Progress(user, back));
        const int64_t newest = NewestProgress(user);
        // The row keeps its number, so the repaired progress is still the newest.
        Query(m_database,
              "UPDATE progress SET (time, document, size, release) = (SELECT time, document, size, release FROM progress"
              " WHERE user = ? ORDER BY number DESC LIMIT 1 OFFSET ?) WHERE number = ?",
              user, back, newest)
            .Run();
        // Reads the time that the update above has just put there, so it has to come second.
        Query(m_database,
              "UPDATE saves SET (digest, time, played) = (SELECT ?, time, time FROM progress WHERE number = ?)"
              " WHERE user = ? AND number = ?",
              digest, newest, user, newest)
            .Run();
        return true;
    }
}

int64_t Accounts::OfNewest(int user, const char* sql) {
    Query value(m_database, sql, NewestProgress(user));
    return value.Next() ? value.Number(0) : 0;
}

int64_t Accounts::ProgressSize(int user) {
    return OfNewest(user, "SELECT size FROM progress WHERE number = ?");
}

int Accounts::ProgressRelease(int user) { return int(OfNewest(user, "SELECT release FROM progress WHERE number = ?")); }

// The prefix marks it among the gift codes in the same table, and of the asker's secret only a
// digest is stored.
static std::string AnswerTo(const std::string& gift, const std::string& asker) { return "answer " + Sha256(gift + " " + asker); }

bool Accounts::Receive(int user, const std::string& gift, const std::string& asker, int64_t now) {
    auto note = [&](const std::string& code) {
        return Query(m_database, "INSERT OR IGNORE INTO received (user, code, time) VALUES (?, ?, ?)", user, code, now)
                   .Run() == 1;
    };
    const std::string answered = AnswerTo(gift, asker);
    // Asker A gets true, and true again on repeating; B gets false afterwards. Without an asker
    // only the first call gets true.
    bool first = note(gift);
    if (first && !asker.empty())
        note(answered);
    return first || (!asker.empty() && Query(m_database, "SELECT 1 FROM received WHERE user = ? AND code = ?", user, answered).Next());
}

void Accounts::TakeBack(int user, const std::string& gift, const std::string& asker) {
    // Only the asker whose answer is noted can free the gift. Both rows go, so the next Receive()
    // is a first one again.
    if (Query(m_database, "DELETE FROM received WHERE user = ? AND code = ?", user, AnswerTo(gift, asker)).Run() == 1)
        Query(m_database, "DELETE FROM received WHERE user = ? AND code = ?", user, gift).Run();
}

int64_t Accounts::NewestProgress(int user) {
    Query newest(m_database, "SELECT max(number) FROM progress WHERE user = ?", user);
    return newest.Next() ? newest.Number(0) : 0;
}
