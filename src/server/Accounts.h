#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

#include "server/Database.h"

// Who plays, and how far they have come. Tokens are kept as digests only. All of it belongs inside a transaction.
class Accounts {
public:
    explicit Accounts(Database& database) : m_database(database) {}

    // A player as they have signed in.
    struct User {
        int id = 0;
        std::string identity, nickname;
        int64_t born = 0;   // first sign-in, Unix seconds
        int64_t since = 0;  // when they began to play, perhaps as a guest on the same device
        int64_t login = 0;  // this one
        int logins = 0;     // how many there have been with it
        bool IsGuest() const { return identity.starts_with(kGuest); }
    };
    static constexpr std::string_view kGuest = "visitor-";  // begins a guest's identity
    // Who isn't signed in plays as this one.
    static std::string GuestOn(const std::string& device);
    // The account of a proven identity, made when new. The token is good for 30 days, beside those of the player's
    // latest sign-ins: they may play on several devices.
    User SignIn(const std::string& identity, const std::string& nickname, const std::string& device, const std::string& token,
                int64_t now);
    // Whose token it is; id 0 when nobody's.
    User Find(const std::string& token, int64_t now);
    // What other players may see: a name of 40 letters at most, and a RankRow.
    void Describe(int user, const std::string& nickname, const std::string& ranks);
    void Delete(int user);
    // Takes away one of the large things that are kept for a player. False when none is left: the rest goes at once.
    bool DeleteOne(int user);
    // Players have been here on several days that are still to come. A single one tells of a clock that was ahead then.
    bool ClockIsBehind(int64_t now);

    // A progress as it lies in the file. Packing takes a while: it is done before the transaction begins.
    struct Document {
        Document() = default;
        Document(const std::string& text, int release);
        std::string packed;
        int64_t size = 0;  // unpacked
        int release = 0;   // of the game that has saved it
    };
    // Of the documents that came before, the last five are kept, and the last one of each of the latest sign-ins.
    void SaveProgress(const User& user, const Document& document, int64_t now);
    // So many documents back; empty when there is none.
    std::string Progress(int user, int back = 0);
    struct Damaged : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    // Nobody can look at a damaged one, or go on from it: an older one takes its place. False when the newest is sound.
    bool ReplaceDamaged(int user, int back);
    int64_t ProgressSize(int user);
    int ProgressRelease(int user);
    // Grows with each document; 0 when there is none.
    int64_t NewestProgress(int user);

    // Notes a gift as the player's. True once, and again for whoever asks with the same secret: the first answer may have
    // been lost.
    bool Receive(int user, const std::string& gift, const std::string& asker, int64_t now);
    // Whoever has asked with this secret couldn't use it yet: it may be received again.
    void TakeBack(int user, const std::string& gift, const std::string& asker);

    static constexpr int64_t kTokenSeconds = 30 * 86400;

private:
    int64_t OfNewest(int user, const char* sql);

    Database& m_database;
};
