#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

// Who plays, and how far they have come: the server's memory on the disk. Tokens are kept as digests only.
class Accounts {
public:
    Accounts();
    ~Accounts();
    bool Open(const std::string& file);

    struct User {
        int id = 0;
        std::string platformId, nickname;
        int64_t lastLogin = 0;
    };
    // The account of a platform identity, made when new, with a fresh token.
    User SignIn(const std::string& platformId, const std::string& nickname, const std::string& token);
    // Whose token it is; id 0 when nobody's.
    User Find(const std::string& token);
    void Delete(int user);

    // The documents that came before are kept, the last few of them.
    bool SaveProgress(int user, const std::string& document);
    std::string Progress(int user);
    std::vector<std::string> OlderProgress(int user);

private:
    struct Impl;
    std::unique_ptr<Impl> m_impl;
    std::mutex m_mutex;  // requests come on several threads
};
