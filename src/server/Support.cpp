/*
 * Works on the server's own database file for those who help players: it lists open questions,
 * stores replies and offers an older progress. A reply_time of 0 marks a question as open, so
 * Reply takes it off the list of Unanswered by setting the time. Each method does its work in one
 * transaction.
 */
#include "server/Support.h"

#include <ctime>
#include <filesystem>
#include <stdexcept>

#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "server/Accounts.h"

Support::Support(const std::string& file) {
    if (!std::filesystem::exists(file))
        throw std::runtime_error(file + " is missing");
    m_database.Open(file);
}

std::vector<Support::Question> Support::Unanswered() {
    std::vector<Question> questions;
    m_database.Transaction([&] {
        Query row(m_database,
                  "SELECT id, user, question, contact, pictures FROM questions WHERE reply_time = 0 ORDER BY id");
        while (row.Next()) {
            std::vector<std::string> pictures = Split(row.Text(4), '\n');
            std::erase(pictures, "");
            questions.push_back({int(row.Number(0)), int(row.Number(1)), row.Text(2), row.Text(3), std::move(pictures)});
        }
    });
    return questions;
}

bool Support::Reply(int question, const std::string& text) {
    bool found = false;
    m_database.Transaction([&] {
        // One changed row means that the question exists. A second reply replaces the first and
        // counts as unread again.
        found = Query(m_database, "UPDATE questions SET reply = ?, reply_time = ?, is_read = 0 WHERE id = ?", text,
                      int64_t(std::time(nullptr)), question)
                    .Run() == 1;
    });
    return found;
}

bool Support::OfferProgress(int user, int back) {
    std::string document;
    m_database.Transaction([&] {
        Accounts accounts(m_database);
        document = accounts.Progress(user, back);
        // An offer is made only where ReplaceDamaged hasn't already put the old progress in place.
        // Without such a progress nothing is written, and the answer is false.
        if (!document.empty() && !accounts.ReplaceDamaged(user, back))
            Query(m_database, "INSERT INTO offers (code, user, document) VALUES (?, ?, ?)", RandomHex(8), user,
                  document)
                .Run();
    });
    return !document.empty();
}
