#include "server/Accounts.h"

#include "engine/data/Digest.h"

constexpr int kKeptDocuments = 5;
constexpr int kKeptSignIns = 7;

Accounts::User Accounts::Read(const char* condition, const std::string& value) {
    std::string sql = std::string("SELECT id, nickname, born, login, logins FROM users WHERE ") + condition;
    Query user(m_database, sql.c_str(), value);
    if (!user.Next())
        return {};
    return {int(user.Number(0)), user.Text(1), user.Number(2), user.Number(3), int(user.Number(4))};
}

Accounts::User Accounts::SignIn(const std::string& identity, const std::string& nickname, const std::string& token,
                                int64_t now) {
    // A player number looks like one from the first account on.
    Query(m_database,
          "INSERT INTO users (id, platform, nickname, token, born, login, logins)"
          " SELECT max(100000, ifnull(max(id), 0)) + 1, ?1, substr(?2, 1, 40), ?3, ?4, ?4, 1 FROM users WHERE true"
          " ON CONFLICT (platform) DO UPDATE SET token = excluded.token, login = excluded.login, logins = logins + 1",
          identity, nickname, Sha256(token), now)
        .Run();
    return Read("platform = ?", identity);
}

Accounts::User Accounts::Find(const std::string& token, int64_t now) {
    User user = token.empty() ? User() : Read("token = ?", Sha256(token));
    return now < user.login + kTokenSeconds ? user : User();
}

void Accounts::Describe(int user, const std::string& nickname, const std::string& ranks) {
    Query(m_database, "UPDATE users SET nickname = substr(?, 1, 40), ranks = ? WHERE id = ?", nickname, ranks, user)
        .Run();
}

void Accounts::Delete(int user) { Query(m_database, "DELETE FROM users WHERE id = ?", user).Run(); }

void Accounts::SaveProgress(const User& user, const std::string& document, int64_t now) {
    Query(m_database, "INSERT INTO progress (user, time, login, document) VALUES (?, ?, ?, ?)", user.id, now, user.logins,
          document)
        .Run();
    Query(m_database,
          "DELETE FROM progress WHERE user = ?1"
          " AND number NOT IN (SELECT number FROM progress WHERE user = ?1 ORDER BY number DESC LIMIT ?2)"
          " AND number NOT IN"
          " (SELECT max(number) FROM progress WHERE user = ?1 GROUP BY login ORDER BY 1 DESC LIMIT ?3)",
          user.id, kKeptDocuments + 1, kKeptSignIns)
        .Run();
}

std::string Accounts::Progress(int user, int back) {
    Query document(m_database, "SELECT document FROM progress WHERE user = ? ORDER BY number DESC LIMIT 1 OFFSET ?",
                   user, back);
    return document.Next() ? document.Text(0) : "";
}
