/*
 * Turns the text drawing of an island into tiles grouped by part, and into a list of sights.
 * ReadFile first gathers the legend, then the rows of the map, and places cells once the number of
 * rows is known, because the coordinates are counted from the middle. CellFrom builds each tile
 * with the help of the legend. Read keeps the result for each island, so the file is parsed once
 * while the program runs.
 */
#include "game/island/IsolaMapData.h"

#include <cctype>
#include <fstream>
#include <sstream>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"

namespace {
struct Legend {
    int island;
    std::map<int, std::string> grounds;  // by part; 0 for all others
    std::map<char, std::string> things;
    std::map<char, IsolaMapData::Sight> sights;

    // A part's own ground wins, then the one kept under 0, then grass. With "ground snow" and
    // "ground 3 ice", part 3 is ice and part 1 is snow.
    std::string GroundOf(int part) const {
        auto own = grounds.find(part);
        return own != grounds.end() ? own->second : grounds.contains(0) ? grounds.at(0) : "grass";
    }
};

// Digits give 0 to 9 and lower-case letters go on from there: a is 10, b is 11.
int PartOf(char sign) { return std::isdigit(static_cast<unsigned char>(sign)) ? sign - '0' : sign - 'a' + 10; }

Rec<MapTileInfo> CellFrom(const std::string& sign, Cell cell, const Legend& legend) {
    auto row = std::make_shared<MapTileInfo>();
    char thing = sign[1];
    row->localPos = cell.Key();
    row->tileType = PartOf(sign[0]);
    // A locked cell is marked here by "#" or a capital. The item is then looked up by the small
    // letter, so "2A" is a locked tile of part 2 with the item listed under a.
    row->isMove = thing == '#' || std::isupper(static_cast<unsigned char>(thing));
    if (auto known = legend.things.find(char(std::tolower(static_cast<unsigned char>(thing)))); known != legend.things.end())
        row->itemId = known->second;
    else if (thing != '.' && thing != '#' && !legend.sights.contains(thing))
        LogWarn("%s: nobody says what %c is", IsolaMapData::File(legend.island).c_str(), thing);
    row->openIcon = row->limitIcon = legend.GroundOf(row->tileType);
    return row;
}

}

IsolaMapData::Land IsolaMapData::ReadFile(int island) {
    std::ifstream file(File(island));
    Land land;
    Legend legend{island, {}, {}, {}};
    std::vector<std::vector<std::string>> rows;
    bool isMap = false;
    for (std::string line; std::getline(file, line);) {
        std::istringstream words(line);
        std::vector<std::string> signs;
        for (std::string word; words >> word;)
            signs.push_back(word);
        // Empty lines are skipped within the map too, so they do not count as rows and do not
        // shift the cells.
        if (signs.empty())
            continue;
        if (isMap)
            rows.push_back(signs);
        else if (signs[0] == "map")
            isMap = true;
        else if (signs[0] == "ground" && signs.size() > 1)
            legend.grounds[signs.size() > 2 ? PartOf(signs[1][0]) : 0] = signs.back();
        else if (signs.size() == 2 && signs[0].size() == 1)
            legend.things[signs[0][0]] = signs[1];
        else if (signs.size() > 2 && signs[0].size() == 1)
            legend.sights[signs[0][0]] = {{}, signs[1], float(ToInt(signs[2])), false, signs.back() == "harbour"};
    }
    int height = int(rows.size());
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < int(rows[size_t(y)].size()); ++x) {
            const std::string& sign = rows[size_t(y)][size_t(x)];
            if (sign.size() != 2 || sign == "..")
                continue;
            // The middle of each row is x 0 and the first row has the highest y. A row of seven
            // signs runs from -3 to 3, one of five from -2 to 2, so rows of different length are
            // each centred by themselves.
            Cell cell{x - int(rows[size_t(y)].size()) / 2, height / 2 - y};
            bool isSea = sign[0] == '.';
            if (auto sight = legend.sights.find(sign[1]); sight != legend.sights.end()) {
                // The legend's entry is copied for each place it is drawn, then given its own
                // cell. A sight on the sea stops there, while "0v" goes on to become a ground tile
                // as well.
                land.sights.push_back(sight->second);
                land.sights.back().cell = cell;
                land.sights.back().swims = isSea;
            }
            if (isSea)
                continue;
            auto row = CellFrom(sign, cell, legend);
            land.parts[row->tileType].push_back(row);
        }
    return land;
}

const IsolaMapData::Land& IsolaMapData::Read(int island) {
    // References into a std::map stay valid when other islands are added, so callers may keep what
    // they get. An island without a file is remembered as empty.
    static std::map<int, Land> read;
    auto known = read.find(island);
    return known != read.end() ? known->second : read.emplace(island, ReadFile(island)).first->second;
}

std::string IsolaMapData::File(int island) { return ContentFolder() + "/islands/" + ToText(island) + ".txt"; }
