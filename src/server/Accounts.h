#pragma once

#include <cstdint>
#include <string>

#include "server/Database.h"

// Who plays, and how far they have come. Tokens are kept as digests only. All of it belongs inside a transaction.
class Accounts {
public:
    explicit Accounts(Database& database) : m_database(database) {}

    struct User {
        int id = 0;
        std::string nickname;
        int64_t born = 0;   // first sign-in, Unix seconds
        int64_t login = 0;  // the last one
        int logins = 0;
    };
    // The account of a proven identity, made when new. The token is good until the next sign-in, or for 30 days.
    User SignIn(const std::string& identity, const std::string& nickname, const std::string& token, int64_t now);
    // Whose token it is; id 0 when nobody's.
    User Find(const std::string& token, int64_t now);
    // What other players may see: a name of 40 letters at most, and a RankRow.
    void Describe(int user, const std::string& nickname, const std::string& ranks);
    void Delete(int user);

    // Of the documents that came before, the last five are kept, and the last one of each of the latest sign-ins.
    void SaveProgress(const User& user, const std::string& document, int64_t now);
    // So many documents back; empty when there is none.
    std::string Progress(int user, int back = 0);

    static constexpr int64_t kTokenSeconds = 30 * 86400;

private:
    User Read(const char* condition, const std::string& value);

    Database& m_database;
};
