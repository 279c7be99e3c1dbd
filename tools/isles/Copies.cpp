/*
 * Writes additional rows for islands that are modelled on others. The constructor collects in
 * m_looks how items of each island are drawn and called; Write then goes through the CSV lists,
 * and Made finds the column that tells whose a row is and groups the rows by it. Depending on that
 * column the copies come from OfItems, OfIslands or Stories. Rows already written for an item or
 * island win over copies. The plans are held by reference and have to outlive the object.
 */
#include "Copies.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <set>

#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "game/maps/island/OwnItems.h"

using Row = std::vector<std::string>;

// Past the end of a row when the list has no such column.
static size_t Column(const Row& names, std::string_view name) { return size_t(std::ranges::find(names, name) - names.begin()); }

// Each number that is an item of the one island becomes that of the other.
static std::string Moved(const std::string& text, int from, int to) {
    std::string result;
    // Each round takes a run of digits, perhaps an empty one, and the one character after it, so
    // it moves on even where no digit stands. "a12,b" goes as "a", "12,", "b".
    for (size_t at = 0; at < text.size();) {
        size_t end = at;
        // isdigit is undefined for negative values, which bytes beyond ASCII can be as plain char.
        while (end < text.size() && std::isdigit(static_cast<unsigned char>(text[end])))
            ++end;
        std::string number = text.substr(at, end - at);
        // Runs of more than six digits are copied as they are and don't reach ToInt.
        result += number.empty() || number.size() > 6 ? number : ToText(OwnItems::Moved(ToInt(number), from, to));
        if (end < text.size())
            result += text[end++];
        at = end;
    }
    return result;
}

static Row Moved(Row row, int from, int to) {
    for (std::string& cell : row)
        cell = Moved(cell, from, to);
    return row;
}

static std::string Line(const Row& row) {
    std::string line;
    for (const std::string& cell : row) {
        // A cell with a comma, quote or line break is put in quotes and its own quotes are
        // doubled: 5" pot, red becomes "5"" pot, red".
        bool isPlain = cell.find_first_of(",\"\n") == std::string::npos;
        line += (&cell == &row.front() ? "" : ",") + (isPlain ? cell : "\"" + Replace(cell, "\"", "\"\"") + "\"");
    }
    return line + "\n";
}

// What stands in all files of a list, under one header.
static std::vector<Row> ReadList(const std::string& file, Row& names) {
    std::vector<Row> rows;
    for (const std::string& part : ListFiles(file)) {
        std::string text;
        ReadFile(part, text);
        CsvReader csv(std::move(text));
        Row own, cells;
        csv.Next(own);
        std::vector<size_t> columns;
        for (const std::string& name : own) {
            // columns maps this file's columns to the shared ones. If names is id,pic and this
            // file has id,clip, it becomes 0,2: Column gives 2, the size, for the unknown clip,
            // and that is just where push_back puts it.
            columns.push_back(Column(names, name));
            if (columns.back() == names.size())
                names.push_back(name);
        }
        while (csv.Next(cells)) {
            Row& row = rows.emplace_back(names.size());
            // Cells beyond the header are dropped, and those a short row lacks stay empty.
            for (size_t i = 0; i < std::min(cells.size(), columns.size()); ++i)
                row[columns[i]] = cells[i];
        }
    }
    // Rows of earlier files are shorter if a later file brought new columns; from here on every
    // row can be indexed by any column in names.
    for (Row& row : rows)
        row.resize(names.size());
    return rows;
}

Copies::Copies(std::string content, const std::vector<Plan>& plans) : m_content(std::move(content)), m_plans(plans) {
    ReadLooks();
}

// On islands things lie on the ground: without what carries them on the main map.
static std::set<std::string> Uncarried(const std::string& content) {
    std::set<std::string> pictures;
    std::ifstream list(content + "/pictures/bare.csv");
    // Only the first field counts. A line without a comma is taken whole, and a missing file
    // leaves the set empty.
    for (std::string line; std::getline(list, line);)
        pictures.insert(line.substr(0, line.find(',')));
    return pictures;
}

// A chain looks like those of the main map that its plan names; the rest as its theme says.
void Copies::ReadLooks() {
    // Where each of the three chains begins, counted from the island's first item, and how many
    // steps it has: 1 to 8, 11 to 18 and 21 to 26.
    constexpr int chains[] = {1, 11, 21}, lengths[] = {8, 8, 6};
    std::map<int, Row> rows;
    Row names;
    for (const Row& row : ReadList(m_content + "/tables/ItemExcel/itemList.csv", names))
        rows[ToInt(row[0])] = row;
    size_t picture = Column(names, "pic"), name = Column(names, "itemName"), next = Column(names, "composeId");
    const std::set<std::string> uncarried = Uncarried(m_content);
    auto pictureOf = [&](const Row& row) {
        // Picture x becomes x_bare if bare.csv lists itemIcon/x_bare.
        return row[picture] + (uncarried.contains("itemIcon/" + row[picture] + "_bare") ? "_bare" : "");
    };
    for (const Plan& plan : m_plans) {
        auto& looks = m_looks[plan.island];
        std::ifstream theme(m_content + "/islands/themes/" + plan.theme + ".txt");
        for (std::string word; theme >> word;)
            if (int item; word == "look" && theme >> item) {
                Look& look = looks[OwnItems::Moved(item, OwnItems::home, plan.island)];
                theme >> look.picture >> look.name;
            }
        const std::string* likes[] = {&plan.first, &plan.second, &plan.third};
        for (int chain = 0; chain < 3; ++chain) {
            int step = 0;
            // Follows composeId from each start and goes on with the next start where a chain
            // ends. For "2315;2487", if five items hang on 2315, 2487 becomes the sixth step. step
            // runs on across the starts, and its limit also ends a chain that leads back to
            // itself. These looks replace those of the theme.
            for (const std::string& start : Split(*likes[chain], ';'))
                for (int item = ToInt(start); step < lengths[chain] && rows.contains(item); item = ToInt(rows[item][next]))
                    looks[OwnItems::FirstOf(plan.island) + chains[chain] + step++] = {pictureOf(rows[item]), rows[item][name], item};
        }
    }
}

bool Copies::Write(const std::string& folder) {
    for (const char* asset : {"ItemExcel", "IsolaExcel"}) {
        std::filesystem::create_directories(folder + "/" + asset);
        for (const auto& file : std::filesystem::directory_iterator(m_content + "/tables/" + asset)) {
            if (file.path().extension() != ".csv")
                continue;
            std::string list = std::string(asset) + "/" + file.path().filename().string(), made = Made(list);
            // An empty text means there is nothing to add. Removing a file that isn't there is no
            // error.
            if (made.empty())
                std::filesystem::remove(folder + "/" + list);  // of an earlier build
            else if (!WriteFile(folder + "/" + list, made))
                return false;
        }
    }
    return true;
}

std::string Copies::Made(const std::string& list) {
    Row names;
    std::vector<Row> written = ReadList(m_content + "/tables/" + list, names);
    bool isIslands = list.starts_with("IsolaExcel");
    // The names a column may have that tells which island a row belongs to. In the two lists below
    // another column does that.
    Row owners = isIslands ? Row{"activityId", "activityid", "landId"} : Row{};
    if (list.ends_with("activityShopList.csv"))
        owners = {"type"};
    if (list.ends_with("sunShineList.csv"))
        owners = {"sceneType"};
    auto isOwner = [&](const std::string& name) { return std::ranges::find(owners, name) != owners.end(); };
    // A list without such a column is taken as one of items, even in IsolaExcel. This has to be
    // settled before owners is replaced, as isOwner looks at whatever owners holds at the time.
    bool ofItems = std::ranges::none_of(names, isOwner);
    if (ofItems)
        owners = {"itemId", "oItemId", "dropId", "baoxiangId", "boxId"};
    if (list == "ItemExcel/storyList.csv")
        owners = {"id"};
    // The first match in the order of the list's own columns counts, not in the order of owners.
    auto owner = std::ranges::find_if(names, isOwner);
    if (owner == names.end())
        return "";
    std::map<int, std::vector<Row>> rows;
    for (const Row& row : written)
        rows[ToInt(row[size_t(owner - names.begin())])].push_back(row);
    // Stories have their own way of being made, and this list is written even if there are none,
    // with just its header.
    if (list == "ItemExcel/storyList.csv")
        return Line(names) + Stories(rows);
    std::string made;
    for (const Row& copy : ofItems ? OfItems(rows, names) : OfIslands(rows, names))
        made += Line(copy);
    return made.empty() ? "" : Line(names) + made;
}

std::vector<Row> Copies::OfItems(const std::map<int, std::vector<Row>>& rows, const Row& names) {
    std::vector<Row> made;
    size_t picture = Column(names, "pic"), name = Column(names, "itemName");
    bool isMotion = Column(names, "clip") < names.size();
    // The map is sorted, so these two bounds enclose exactly the home island's own items.
    auto begin = rows.lower_bound(OwnItems::homeItems), end = rows.lower_bound(OwnItems::homeItems + OwnItems::most);
    for (const Plan& plan : m_plans)
        for (auto old = begin; old != end; ++old) {
            int item = OwnItems::Moved(old->first, OwnItems::home, plan.island);
            auto look = m_looks[plan.island].find(item);
            bool hasLook = look != m_looks[plan.island].end();
            // Motions of items that look like one of the main map are left to AddMotions, which
            // takes those of the model instead of the home item's.
            if (rows.contains(item) || (isMotion && hasLook && look->second.item))
                continue;
            for (const Row& row : old->second) {
                Row& copy = made.emplace_back(Moved(row, OwnItems::home, plan.island));
                if (picture == names.size())
                    continue;
                // Moved also changes digits inside a picture's name, so the original name is put
                // back before a look may replace it.
                copy[picture] = row[picture];
                if (hasLook) {
                    copy[picture] = look->second.picture;
                    copy[name] = look->second.name;
                }
            }
        }
    if (isMotion)
        AddMotions(rows, made);
    return made;
}

// What looks like a frog hops like one.
void Copies::AddMotions(const std::map<int, std::vector<Row>>& rows, std::vector<Row>& made) const {
    for (const auto& [island, looks] : m_looks)
        for (const auto& [item, look] : looks)
            if (auto old = rows.find(look.item); look.item && old != rows.end() && !rows.contains(item)) {
                Row& copy = made.emplace_back(old->second.front());
                copy[0] = ToText(item);
            }
}

// Whoever sets foot on an island without a story of its own hears that of its theme: "tell 12 99282", who speaks and what. On
// the wide islands the people who live there greet.
std::string Copies::Stories(const std::map<int, std::vector<Row>>& written) const {
    constexpr int firstWithStory = 500, firstWide = 700;
    std::string made;
    for (const Plan& plan : m_plans) {
        int story = plan.island * 100, line = 0;
        // Island 512 has story 51200. Islands outside 500 to 699 get nothing here, nor do those
        // whose story is already written.
        if (plan.island < firstWithStory || plan.island >= firstWide || written.contains(story))
            continue;
        std::ifstream theme(m_content + "/islands/themes/" + plan.theme + ".txt");
        for (std::string word, speaker, text; theme >> word;)
            if (word == "tell" && theme >> speaker >> text) {
                ++line;
                // The cells go by position, not by name, so they have to match the twelve columns
                // of storyList.csv. The fourth alternates between 1 and 2 from line to line.
                made += ToText(story) + "," + ToText(line) + "," + speaker + "," + (line % 2 ? "1" : "2") + "," + text + ",0,,,0.85,1,0,0\n";
            }
    }
    return made;
}

std::vector<Row> Copies::OfIslands(std::map<int, std::vector<Row>>& rows, const Row& names) {
    std::vector<Row> made;
    for (const Plan& plan : m_plans) {
        // An island with rows of its own, or one that is like no other, gets no copies.
        if (rows.contains(plan.island) || !plan.like)
            continue;
        for (const Row& row : std::vector<Row>(rows[plan.like])) {
            Row copy = Moved(row, plan.like, plan.island);
            // These cells change only where they hold the model's own number, since a type, for
            // instance, can also mean something else. Column gives a place past the end for a
            // missing name, which the size check catches.
            for (std::string_view name : {"activityId", "activityid", "landId", "type", "sceneId", "sceneType"})
                if (size_t cell = Column(names, name); cell < copy.size() && copy[cell] == ToText(plan.like))
                    copy[cell] = ToText(plan.island);
            // The plan's reward types replace whatever was copied, even if they are empty.
            for (const auto& [name, value] : {std::pair{"rewardTypeA", plan.rewardTypeA}, {"rewardTypeB", plan.rewardTypeB},
                                              {"rewardTypeC", plan.rewardTypeC}})
                if (size_t cell = Column(names, name); cell < copy.size())
                    copy[cell] = value;
            // Added to rows as well, so that a later plan can be like this island. With 502 like
            // 501 and 501 like 500, the plan for 501 has to come first.
            rows[plan.island].push_back(copy);
            made.push_back(copy);
        }
    }
    return made;
}
