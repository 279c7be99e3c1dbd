/*
 * Turns the text files of an island into the cells, sights and look of its land. Lines that hold
 * for all islands are read first, then those of its theme, then its own, so that a later line with
 * the same key replaces an earlier one. All of them fill one legend, and only then are the rows
 * after "map" turned into cells with its help. An island is read once, when it is first asked for,
 * and is kept from then on.
 */
#include "game/maps/island/IsolaMapData.h"

#include <algorithm>
#include <cctype>
#include <climits>
#include <set>
#include <sstream>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/OwnItems.h"

namespace {
struct Legend {
    int island;
    std::map<int, std::string> grounds;  // by part; 0 for all others
    std::string thicket = "bramble";     // the ground of what is locked
    std::map<char, std::string> things;
    std::map<char, std::string> paving;
    std::map<char, IsolaMapData::Sight> sights;

    // With "ground 3 ice" and "ground sand", part 3 gets ice and part 5 gets sand; without the
    // second line part 5 gets grass.
    std::string GroundOf(int part) const {
        auto own = grounds.find(part);
        return own != grounds.end() ? own->second : grounds.contains(0) ? grounds.at(0) : "grass";
    }
};

// "0" to "9" are parts 0 to 9, "a" is 10 and "b" 11. A letter has to be small: "A" would give -22.
// The cast is needed because isdigit is undefined for negative characters.
int PartOf(char sign) { return std::isdigit(static_cast<unsigned char>(sign)) ? sign - '0' : sign - 'a' + 10; }

// Needs a sign of two characters. "2A" becomes a locked cell of part 2 with the thing that "a"
// stands for, "2#" a locked one without a thing.
Rec<MapTileInfo> CellFrom(const std::string& sign, Cell cell, const Legend& legend) {
    auto row = std::make_shared<MapTileInfo>();
    char thing = sign[1];
    row->localPos = cell.Key();
    row->tileType = PartOf(sign[0]);
    row->isMove = thing == '#' || std::isupper(static_cast<unsigned char>(thing));
    // Things are looked up in lower case, so a legend has to name them by small letters. The
    // number there is that of the home island and is moved to this one's.
    if (auto known = legend.things.find(char(std::tolower(static_cast<unsigned char>(thing)))); known != legend.things.end())
        row->itemId = ToText(OwnItems::Moved(ToInt(known->second), OwnItems::home, legend.island));
    else if (thing != '.' && thing != '#' && !legend.sights.contains(thing) && !legend.paving.contains(thing))
        LogWarn("island %d: nobody says what %c is", legend.island, thing);
    // Paving is looked up by the sign just as it is drawn, and goes before the ground of the part.
    auto paved = legend.paving.find(thing);
    row->openIcon = paved != legend.paving.end() ? paved->second : legend.GroundOf(row->tileType);
    row->limitIcon = legend.thicket;
    return row;
}

}

// Needs at least three words: sign, picture, height. A word that isn't a known one names the
// layout, and the last such word counts. ReadLand fills in the cell and whether it swims.
static IsolaMapData::Sight SightFrom(const std::vector<std::string>& words) {
    IsolaMapData::Sight sight{{}, words[1], float(ToInt(words[2]))};
    for (size_t i = 3; i < words.size(); ++i)
        if (words[i] == "harbour")
            sight.isHarbour = true;
        else if (words[i] == "shines")
            sight.shines = true;
        else if (words[i] == "turns")
            sight.turns = true;
        else
            sight.around = "sight_" + words[i];
    return sight;
}

// What nobody plays on belongs to the part that is nearest.
static void JoinSights(LandAreas::Areas& parts, const Legend& legend) {
    if (!parts.contains(0))
        return;
    for (const auto& row : parts.at(0)) {
        Cell cell = Cell::Of(row->localPos);
        // Distances are squared, which is enough to compare them: (2, 1) away is 5 and (0, 2) away
        // is 4, so the second wins. Parts come in rising order and only a smaller distance
        // replaces another, so the lower number wins a tie.
        int nearest = INT_MAX;
        for (const auto& [part, cells] : parts)
            for (const auto& other : cells) {
                Cell there = Cell::Of(other->localPos);
                int x = there.x - cell.x, y = there.y - cell.y;
                if (int away = x * x + y * y; part > 0 && away < nearest) {
                    nearest = away;
                    row->tileSubType = part;
                }
            }
        // Only the common ground of part 0 gives way to that of the neighbour; a path laid by a
        // sign stays.
        if (row->openIcon == legend.GroundOf(0))
            row->openIcon = legend.GroundOf(row->tileSubType);
    }
}

// What designers have drawn goes before what the build has made.
static std::string TextOf(const std::string& name) {
    std::string text;
    std::string file = "/islands/" + name + ".txt";
    if (!ReadFile(ContentFolder() + file, text))
        ReadFile(AssetFolder() + file, text);
    return text;
}

// The words of each line of a file; its theme's lines come first.
static std::vector<std::vector<std::string>> LinesOf(const std::string& name) {
    std::vector<std::vector<std::string>> lines;
    for (const std::string& line : Split(TextOf(name), '\n')) {
        // Reading by words drops blank lines and any spaces at the ends. A remark needs "#" as a
        // word of its own, so a map row that begins with "2#" is kept.
        std::istringstream words(line);
        std::vector<std::string> signs;
        for (std::string word; words >> word;)
            signs.push_back(word);
        // The theme's lines replace whatever was gathered so far, so this line has to come before
        // the island's others.
        if (signs.size() == 2 && signs[0] == "theme")
            lines = LinesOf("themes/" + signs[1]);
        else if (!signs.empty() && signs[0] != "#")
            lines.push_back(signs);
    }
    return lines;
}

// What the island's people want is never scenery, too: nobody can pick that up.
static void ReplaceLookalikes(Legend& legend) {
    // A line of the list holds a picture, the things it resembles, split by commas, and the
    // picture to use instead. Lines work in order, so a later one can replace what an earlier one
    // has put in.
    std::set<int> wanted;
    for (int item = 1; item < OwnItems::mostWanted; ++item)
        wanted.insert(ToInt(ItemRows::GetPicByItemId(ToText(OwnItems::FirstOf(legend.island) + item))));
    for (const auto& words : LinesOf("lookalikes"))
        if (std::ranges::any_of(Split(words.at(1), ','), [&](const std::string& thing) { return wanted.contains(ToInt(thing)); }))
            for (auto& [sign, sight] : legend.sights)
                if (sight.picture == words[0])
                    sight.picture = words.at(2);
}

IsolaMapData::Land IsolaMapData::ReadLand(int island) {
    Land land;
    Legend legend{.island = island};
    auto lines = LinesOf("signs");
    auto own = LinesOf(ToText(island));
    lines.insert(lines.end(), own.begin(), own.end());
    std::vector<std::vector<std::string>> rows;
    bool isMap = false;
    // Nothing ends the map once it has begun, so the legend has to stand above it. "lays" is asked
    // for before sights because both have three words: "- lays path" would otherwise be a sight
    // with the picture "lays".
    for (const auto& signs : lines) {
        if (isMap)
            rows.push_back(signs);
        else if (signs[0] == "map")
            isMap = true;
        else if (signs[0] == "sea" && signs.size() == 2)
            land.look.sea = signs[1];
        else if (signs[0] == "thicket" && signs.size() == 2)
            legend.thicket = signs[1];
        else if (signs[0] == "weather" && signs.size() == 2)
            land.look.weather = signs[1];
        else if (signs[0] == "clouds" && signs.size() == 2)
            land.look.clouds = signs[1];
        else if (signs[0] == "tune" && signs.size() == 2)
            land.look.tune = signs[1];
        else if (signs[0] == "talks" && signs.size() == 2)
            land.look.talks = ToInt(signs[1]);
        else if (signs[0] == "ground" && signs.size() > 1)
            legend.grounds[signs.size() > 2 ? PartOf(signs[1][0]) : 0] = signs.back();
        else if (signs.size() == 2 && signs[0].size() == 1)
            legend.things[signs[0][0]] = signs[1];
        else if (signs.size() == 3 && signs[0].size() == 1 && signs[1] == "lays")
            legend.paving[signs[0][0]] = signs[2];
        else if (signs.size() > 2 && signs[0].size() == 1)
            legend.sights[signs[0][0]] = SightFrom(signs);
    }
    // Has to come before the cells are read, as each sight on the map is a copy of the legend's.
    ReplaceLookalikes(legend);
    int height = int(rows.size());
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < int(rows[size_t(y)].size()); ++x) {
            const std::string& sign = rows[size_t(y)][size_t(x)];
            if (sign.size() != 2 || sign == "..")
                continue;
            // The middle of the map is the origin and y grows upwards: in 6 rows of 8 signs, x
            // runs from -4 to 3 and y from 3 down to -2. Each row is centred by its own width, so
            // a row of 6 signs would begin at -3.
            Cell cell{x - int(rows[size_t(y)].size()) / 2, height / 2 - y};
            bool isSea = sign[0] == '.';
            // On land the cell is still made below, as a sight needs ground under it; in the sea
            // there is only the sight.
            if (auto sight = legend.sights.find(sign[1]); sight != legend.sights.end()) {
                land.sights.push_back(sight->second);
                land.sights.back().cell = cell;
                land.sights.back().swims = isSea;
            }
            if (isSea)
                continue;
            auto row = CellFrom(sign, cell, legend);
            land.parts[row->tileType].push_back(row);
        }
    JoinSights(land.parts, legend);
    return land;
}

// A std::map doesn't move its entries when others are added, so the references handed out stay
// valid.
const IsolaMapData::Land& IsolaMapData::Read(int island) {
    static std::map<int, Land> read;
    auto known = read.find(island);
    return known != read.end() ? known->second : read.emplace(island, ReadLand(island)).first->second;
}

// Looks at the first two words only, so a remark above the theme would hide it here, though
// LinesOf would still find it.
std::string IsolaMapData::ThemeOf(int island) {
    std::string word, theme;
    std::istringstream(TextOf(ToText(island))) >> word >> theme;
    return word == "theme" ? theme : "";
}

std::string IsolaMapData::PictureOf(int island) { return "UIIcon/land_icon_" + ToText(island); }
