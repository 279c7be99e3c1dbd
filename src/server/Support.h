#pragma once

#include <string>
#include <vector>

#include "server/Database.h"

// What people at the other end do for players: they answer questions and bring back an older progress.
class Support {
public:
    // The server may be running on the same file. One that is missing isn't made: it would belong to whoever asks.
    explicit Support(const std::string& file);

    struct Question {
        int id = 0, user = 0;
        std::string text, contact;
        std::vector<std::string> pictures;  // at "pictures/" and this name, the server shows them
    };
    std::vector<Question> Unanswered();
    bool Reply(int question, const std::string& text);
    // Offers the player the progress of so many uploads ago. The game asks them whether they want it. Where the newest one is
    // damaged, it takes its place.
    bool OfferProgress(int user, int back);

private:
    Database m_database;
};
