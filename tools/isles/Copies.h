#pragma once

#include <map>

#include "Plan.h"

// The rows that an island takes over from the one it is like: in each list in which it has none of its own, and for each
// item that nobody has written.
class Copies {
public:
    Copies(std::string content, const std::vector<Plan>& plans);
    // A list for each that has grown; the game reads it after what designers wrote.
    bool Write(const std::string& folder);

private:
    using Row = std::vector<std::string>;
    struct Look {
        std::string picture, name;
        int item = 0;  // that has them too
    };

    void ReadLooks();
    std::string Made(const std::string& list);
    std::vector<Row> OfItems(const std::map<int, std::vector<Row>>& rows, const Row& names);
    void AddMotions(const std::map<int, std::vector<Row>>& rows, std::vector<Row>& made) const;
    std::string Stories(const std::map<int, std::vector<Row>>& written) const;
    std::vector<Row> OfIslands(std::map<int, std::vector<Row>>& rows, const Row& names);

    std::string m_content;
    const std::vector<Plan>& m_plans;
    std::map<int, std::map<int, Look>> m_looks;  // by island and item
};
