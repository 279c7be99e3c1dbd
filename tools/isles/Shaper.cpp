/*
 * Builds the text of an island's map in m_signs, which gives a cell two characters: its part, then
 * what stands there. The part is '0' for ground under a sight and '.' for a sight at sea, and a
 * cell without an entry is plain sea. The constructor gathers the letters for each part from the
 * home map into m_things; Draw then lays land, sights and things in steps that read what earlier
 * ones wrote. Choices come from one generator seeded with the island's number, so one draw more or
 * less changes whatever follows. Draw starts from empty signs, so a Shaper serves for one drawing.
 */
#include "Shaper.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <set>
#include <sstream>
#include <utility>

#include "engine/data/Files.h"
#include "game/maps/island/OwnItems.h"

static constexpr int kWide = 8, kMiddling = 6, kSmall = 5;  // parts
// To be found in a thicket: a coin, and some of the stamina that it took.
static constexpr char kFinds[] = {'M', 'Y'};

// Islands below 500 get 5 parts, those from 500 to 699 get 6, and those from 700 on get 8. Only a
// reference to the plan is kept, so the plan must outlive the Shaper.
Shaper::Shaper(const std::string& content, const Plan& plan)
    : m_plan(plan), m_parts(plan.island >= 700 ? kWide : plan.island < 500 ? kSmall : kMiddling), m_random(unsigned(plan.island)) {
    // A shape needs more room: island 600 is 25 by 24 cells without one, 31 by 30 with one.
    m_width = (m_parts == kWide ? 29 : m_parts == kMiddling ? 25 : 23) + (plan.shape.empty() ? 0 : 6);
    m_height = m_width - 1;
    std::string text;
    ReadFile(LandFile(content, OwnItems::home), text);
    // Starts after the line "map", whose five characters include both line breaks. Upper case is
    // how GrowThickets marks a thing inside a thicket, so lower case makes it a plain thing again.
    // The finds are left out because GrowThickets adds its own.
    std::istringstream signs(text.substr(text.find("\nmap\n") + 5));
    for (std::string sign; signs >> sign;)
        if (std::isdigit(static_cast<unsigned char>(sign[0])) && std::isalpha(static_cast<unsigned char>(sign[1])) &&
            std::ranges::find(kFinds, sign[1]) == std::end(kFinds))
            m_things[sign[0]] += char(std::tolower(static_cast<unsigned char>(sign[1])));
    if (m_parts == kWide) {
        // The first character names the part, the second is what goes there: "26" and "29" add '6'
        // and '9' to part 2. The return below keeps the letters v, d, i and u, which smaller
        // islands lose; PutBridge depends on that 'v'.
        for (const char* sign : {"18", "26", "29", "45", "77"})  // its people, and a treasure
            m_things[sign[0]] += sign[1];
        return;
    }
    for (auto& [part, things] : m_things)  // nothing to be mended, and nobody who asks for it
        std::erase_if(things, [](char thing) { return std::string_view("vdiu").find(thing) != std::string_view::npos; });
    m_things['1'] += m_parts == kSmall ? "1" : "23";  // the statue, or two who trade
    if (m_parts == kSmall)
        for (char part : {'2', '3', '4', '5'})
            m_things[part] += "44";  // its eight pieces
}

// The order matters. The path needs the landmark's place and the houses need the path. The bridge
// takes its 'v' out of m_things before PutThings would place it anywhere. Thickets close around
// things already lying there, people then move with the thickets in view, and chests come last
// because whether they are hidden depends on where people ended up.
std::string Shaper::Draw() {
    LayLand();
    PutSights();
    LayPath();
    PutScenery();
    PutBridge();
    PutThings();
    GrowThickets();
    ShowPeople();
    ShowChests();
    std::string text = "theme " + m_plan.theme + "\n";
    if (!m_plan.sight.empty())
        text += "> " + m_plan.sight + " 130\n";
    text += "map\n";
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            auto sign = m_signs.find({x, y});
            text += (x ? " " : "") + (sign == m_signs.end() ? ".." : sign->second);
        }
        text += "\n";
    }
    return text;
}

template <class Fits>
std::vector<Cell> Shaper::Where(Fits fits) const {
    // Cells come row by row from the top, which settles ties in min_element and decides which cell
    // a draw in AnyOf picks. Tests passed in should check contains() before using m_signs[cell],
    // since that operator would add an empty sign and so turn sea into land.
    std::vector<Cell> cells;
    for (int y = 0; y < m_height; ++y)
        for (int x = 0; x < m_width; ++x)
            if (Cell cell{x, y}; fits(cell))
                cells.push_back(cell);
    return cells;
}

// Path cells carry '-' and ground under sights carries '0', so neither counts as free and nothing
// is put there later.
bool Shaper::IsFree(Cell cell) const {
    auto sign = m_signs.find(cell);
    return sign != m_signs.end() && sign->second[1] == '.' && sign->second[0] != '0';
}

// The nearer ones come first.
static constexpr Cell kBefore[] = {{-1, 1}, {-2, 2}, {-1, 2}, {-2, 1}, {-3, 3}, {-3, 2}, {-2, 3}};
// A step of {-1, 1} goes straight down the screen, towards the viewer. Callers take the first one,
// two or four of these steps for things that hide less than a landmark does.
static constexpr std::span kShortlyBefore(kBefore, 4);

bool Shaper::HasBefore(Cell cell, std::span<const Cell> places, std::string_view things) const {
    return std::ranges::any_of(places, [&](Cell before) {
        auto sign = m_signs.find(cell + before);
        return sign != m_signs.end() && things.find(sign->second[1]) != things.npos;
    });
}

// Behind the harbour or a landmark
bool Shaper::IsHidden(Cell cell) const { return HasBefore(cell, kBefore, "^!>"); }

// In the units of a canvas; y grows upwards there.
static Vec2 OnScreen(Cell cell) { return Grid::ToWorld({cell.x, -cell.y}).XY() * (1 / View::unit); }

static const Cell kSides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

// Sights at sea have signs too and would count as land here. PutSights keeps them off cells beside
// land, so the coast is still recognised after they are placed.
bool Shaper::HasSea(Cell cell) const {
    return std::ranges::any_of(kSides, [&](Cell side) { return !m_signs.contains(cell + side); });
}

// Players arrive at the near end of the screen, which is the lower left here, and work their way up.
void Shaper::LayLand() {
    std::vector<Middle> middles{{'1', 0.30f, 0.73f, 0.25f}, {'2', 0.18f, 0.44f, 0.21f}, {'3', 0.62f, 0.74f, 0.21f},
                                {'4', 0.48f, 0.46f, 0.2f},  {'5', 0.27f, 0.17f, 0.19f}, {'6', 0.78f, 0.47f, 0.2f},
                                {'7', 0.66f, 0.18f, 0.22f}, {'8', 0.89f, 0.9f, 0.1f}};
    middles.resize(size_t(m_parts));
    if (!m_plan.shape.empty())
        return LayShape(middles);
    // Middles and sizes are fractions of the map. Each middle but the islet's moves towards the
    // centre and then a little at random: x = 0.30 becomes 0.5 - 0.2 * 0.86 = 0.328, give or take
    // 0.04. Values in braces are evaluated from left to right, so the draws keep their order with
    // every compiler.
    float more = m_parts == kWide ? 0.9f : 1;
    bool hasLake = m_random() % 2;
    for (Middle& middle : middles)
        if (middle.part != '8')
            middle = {middle.part, 0.5f + (middle.x - 0.5f) * 0.86f + Chance(-0.04f, 0.04f),
                      0.5f + (middle.y - 0.5f) * 0.86f + Chance(-0.04f, 0.04f), middle.size * more * Chance(0.9f, 1.06f)};
    float turns[] = {Chance(0, 6), Chance(0, 6), Chance(0, 6)};
    const Middle& heart = middles[3];
    // The outermost rows and columns are left out, so that sea surrounds the land.
    for (int y = 1; y < m_height - 1; ++y)
        for (int x = 1; x < m_width - 1; ++x) {
            float u = (float(x) + 0.5f) / float(m_width), v = (float(y) + 0.5f) / float(m_height);
            // Three sines add up to between -3 and 3. Dividing by the part's size below cancels
            // the division in away(), so the coast shifts by at most 0.054 of the map, whether the
            // part is large or small.
            float waves = std::sin(u * 19 + turns[0]) + std::sin(v * 23 + turns[1]) + std::sin((u + v) * 31 + turns[2]);
            auto away = [=](const Middle& middle) { return std::hypot(u - middle.x, v - middle.y) / middle.size; };
            auto nearest = std::ranges::min_element(middles, {}, away);
            // Lake cells simply get no sign, which makes them sea to every later step. The radius
            // is about 1.4 cells on a map 25 wide.
            bool isLake = hasLake && std::hypot(u - heart.x, v - heart.y) < 0.055f;
            if (away(*nearest) + 0.018f * waves / nearest->size < 1 && !isLake)
                m_signs[{x, y}] = {nearest->part, '.'};
        }
}

// As one sees it on the screen, where right is x and up is y, from -1 to 1.
static bool IsIn(const std::string& shape, float x, float y) {
    // The turn is measured from straight up, so one point of a star points upwards. Its edge
    // swings between 0.72 at the points and 0.32 between them.
    float away = std::hypot(x, y), turn = std::atan2(x, y), side = std::abs(x);
    auto disc = [](float from, float to, float size) { return std::hypot(from, to) < size; };
    if (shape == "heart") {
        float a = x * 1.75f, b = y * 1.75f + 0.12f, c = a * a + b * b - 1;
        return c * c * c < a * a * b * b * b;
    }
    if (shape == "moon")
        return away < 0.68f && !disc(x - 0.32f, y - 0.2f, 0.42f);
    if (shape == "ring")
        return away < 0.68f && away > 0.26f;
    if (shape == "drop")
        return disc(x, y + 0.14f, 0.5f) || (y > 0 && side < (0.72f - y) * 0.72f);
    if (shape == "cloud")
        return disc(x, y - 0.12f, 0.44f) || disc(side - 0.44f, y + 0.06f, 0.32f) || (side < 0.5f && y < 0 && y > -0.36f);
    if (shape == "turtle")
        return disc(x, y * 1.15f, 0.5f) || disc(x - 0.6f, y - 0.06f, 0.17f) || disc(side - 0.36f, std::abs(y) - 0.42f, 0.17f);
    if (shape == "wings")
        return disc(side - 0.38f, y - 0.2f, 0.34f) || disc(side - 0.3f, y + 0.3f, 0.26f) || (side < 0.09f && std::abs(y) < 0.62f);
    // A name that matches nothing above still gives land: six points, with the deeper notches of
    // the star.
    int points = shape == "star" ? 5 : shape == "clover" ? 4 : 6;
    return away < 0.52f + (shape == "flower" ? 0.14f : 0.2f) * std::cos(float(points) * turn);
}

// Its parts move until each has its share.
void Shaper::LayShape(std::vector<Middle> middles) {
    // The centre of a cell as fractions of the map. On the screen, right is u + v and up is u - v,
    // which is how the call of IsIn below turns the map.
    auto at = [this](Cell cell) {
        return std::pair((float(cell.x) + 0.5f) / float(m_width), (float(cell.y) + 0.5f) / float(m_height));
    };
    auto cells = Where([&](Cell cell) {
        auto [u, v] = at(cell);
        return IsIn(m_plan.shape, (u + v - 1) * 1.25f, u - v);
    });
    auto islet = Where([&](Cell cell) {
        auto [u, v] = at(cell);
        return m_parts == kWide && std::hypot(u - 0.9f, v - 0.9f) < 0.09f;
    });
    // The islet lies apart from the shape, so part 8 takes no share in dividing it. Its cells are
    // written last and win where both overlap.
    middles.resize(std::min<size_t>(middles.size(), kWide - 1));
    auto nearest = [&](Cell cell) {
        auto [u, v] = at(cell);
        return std::ranges::min_element(middles, {}, [=](const Middle& middle) {
            // A smaller factor lets part 1 reach further: 0.20 away counts as 0.164 and beats
            // another middle at 0.17.
            return std::hypot(u - middle.x, v - middle.y) * (middle.part == '1' ? 0.82f : 1);  // the beach needs most room
        });
    };
    // Each round gives every cell to its nearest middle, then moves each middle to the average of
    // its cells. Sums start at zero, and their size field serves as the count. A part that won no
    // cell stays where it is rather than dividing by zero.
    for (int round = 0; round < 6; ++round) {
        std::map<char, Middle> sums;
        for (Cell cell : cells) {
            Middle& sum = sums[nearest(cell)->part];
            sum.x += at(cell).first, sum.y += at(cell).second, ++sum.size;
        }
        for (Middle& middle : middles)
            if (const Middle& sum = sums[middle.part]; sum.size > 0)
                middle.x = sum.x / sum.size, middle.y = sum.y / sum.size;
    }
    for (Cell cell : cells)
        m_signs[cell] = {nearest(cell)->part, '.'};
    for (Cell cell : islet)
        m_signs[cell] = "8.";
}

// The island's landmark stands far up, its harbour near the beach where players arrive; smaller sights stand on the coast.
void Shaper::PutSights() {
    auto nearest = [&](float u, float v) {
        auto cells = Where([&](Cell cell) { return m_signs.contains(cell) && m_signs.contains(cell + Cell{1, 1}); });
        return *std::ranges::min_element(cells, {}, [&](Cell cell) {
            return std::hypot(float(cell.x) - u * float(m_width), float(cell.y) - v * float(m_height));
        });
    };
    // Clears a square that reaches right and down from the given cell. The sight's sign goes to
    // the lower left corner, the one nearest the viewer, and is written even if that corner was
    // sea.
    auto clear = [&](Cell at, int size, char sight) {
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x)
                if (m_signs.contains(at + Cell{x, y}))
                    m_signs[at + Cell{x, y}] = "0.";
        m_signs[at + Cell{0, size - 1}] = {'0', sight};
    };
    m_landmark = nearest(0.48f, m_parts == kWide ? 0.2f : 0.32f);
    clear(m_landmark, 3, '^');
    // The landmark's ground is already '0' here, so Harbour treats it like a foreign part and
    // keeps its distance where it can.
    clear(Harbour(), 2, '!');
    if (!m_plan.sight.empty())
        clear(nearest(0.2f, 0.42f), 2, '>');
    for (char swims : std::string("@~&=+?$~+=")) {
        // Only sea with nothing on its four sides will do, which also keeps these sights from
        // touching each other. AnyOf divides by the number of cells, hence the check for an empty
        // list.
        auto sea = Where([&](Cell cell) {
            auto isLand = [&](Cell side) { return m_signs.contains(cell + side); };
            return !isLand({}) && std::ranges::none_of(kSides, isLand);
        });
        if (!sea.empty())
            m_signs[AnyOf(sea)] = {'.', swims};
    }
}

// Where no clouds hide it on arrival
Cell Shaper::Harbour() const {
    // Looks at the 2 by 2 block and a margin around it, 8 by 8 cells for a margin of 3. Sea is
    // allowed there, land of any part but 1 is not.
    auto isInOpen = [this](Cell corner, int margin) {
        for (int y = -margin; y < 2 + margin; ++y)
            for (int x = -margin; x < 2 + margin; ++x)
                if (auto sign = m_signs.find(corner + Cell{x, y}); sign != m_signs.end() && sign->second[0] != '1')
                    return false;
        return m_signs.contains(corner) && m_signs.contains(corner + Cell{0, 1}) && m_signs.contains(corner + Cell{1, 1});
    };
    std::vector<Cell> cells;
    // The margin shrinks only while no place is found. Among the places left, the largest x + y is
    // the one furthest right on the screen.
    for (int margin = 3; cells.empty() && margin >= 0; --margin)
        cells = Where([&](Cell cell) { return isInOpen(cell, margin); });
    return *std::ranges::max_element(cells, {}, [](Cell cell) { return cell.x + cell.y; });
}

// From where players land, past the middle, to the foot of the landmark; each step goes over a cell's side.
void Shaper::LayPath() {
    Cell foot = m_landmark + Cell{0, 3};
    for (Cell at{int(0.27f * float(m_width)), int(0.86f * float(m_height))}; at != foot;) {
        int x = foot.x - at.x, y = foot.y - at.y;
        // The longer way usually goes first, and the random 0 to 4 only decides when both are
        // equal: with 3 and 3 left, 15 + r > 15 holds in four cases of five. A direction with
        // nothing left is not chosen, so each step comes closer and the loop ends.
        bool goesAside = std::abs(x) * 5 + int(m_random() % 5) > std::abs(y) * 5;
        (goesAside ? at.x : at.y) += (goesAside ? x : y) > 0 ? 1 : -1;
        // The path may cross sea or a sight's ground; such cells stay as they are and leave a gap.
        if (IsFree(at))
            m_signs[at][1] = '-';
    }
}

// Trees and the like stand at the coast, houses and lamps by the path, where a part has more room than players need.
void Shaper::PutScenery() {
    constexpr size_t kRoom = 18;
    auto isPath = [&](Cell cell) { return m_signs.contains(cell) && m_signs[cell][1] == '-'; };
    auto put = [&](char sight, auto fits) {
        auto isSight = [&](Cell cell) { return m_signs.contains(cell) && m_signs[cell][0] == '0'; };
        // Sights keep clear of each other on all four sides and straight up and down the screen.
        // The ground of landmark and harbour counts as well.
        auto hasSight = [&](Cell cell) {
            return isSight(cell + Cell{-1, 1}) || isSight(cell + Cell{1, -1}) ||
                   std::ranges::any_of(kSides, [&](Cell side) { return isSight(cell + side); });
        };
        // Counted anew for each sight, because every one placed takes a cell from its part. A part
        // with 10 things must have at least 29 free cells to get another.
        std::set<char> roomy;
        for (const auto& [part, things] : m_things)
            if (Where([&, part = part](Cell cell) { return IsFree(cell) && m_signs[cell][0] == part; }).size() > things.size() + kRoom)
                roomy.insert(part);
        auto cells = Where([&](Cell cell) { return IsFree(cell) && roomy.contains(m_signs[cell][0]) && fits(cell) && !hasSight(cell); });
        if (!cells.empty())
            m_signs[AnyOf(cells)] = {'0', sight};
    };
    for (char sight : std::string_view(";;;;;;;;%*%*%*"))
        put(sight, [&](Cell cell) { return HasSea(cell) && (sight != ';' || m_signs[cell][0] != '1'); });
    // The path then runs just behind the house or lamp as seen on the screen.
    for (char sight : std::string_view("``|`|"))
        put(sight, [&](Cell cell) { return isPath(cell + Cell{1, 0}) || isPath(cell + Cell{0, -1}); });
}

// What belongs together lies together, so that there is something to merge at first sight.
static const std::map<char, std::vector<std::vector<std::string>>> kScenes{
    {'1', {{"bbb", "beb", "b.b"}, {".pp", "pkp", "pp."}, {"ss", "sr"}, {"ww", ".o"}}},
    {'2', {{"bb.", "bcc"}, {"wo"}}},
    {'3', {{"tt", "tx"}, {"qq"}, {"rw"}}},
    {'4', {{"pp", "pk"}, {"wr"}}},
    {'5', {{"ss", "sk"}, {"wo"}, {"mm"}}},
    {'6', {{"bb", "be"}, {"xx", "x."}}},
    {'7', {{"qq", "q."}, {"rr", "ro"}}},
    {'8', {{"gg", "ln"}}},
};

// A quarter turn clockwise: each column, read from the bottom up, becomes a row, so {"bb.", "bcc"}
// becomes {"bb", "cb", "c."}. Rows must be equally long.
static std::vector<std::string> Turned(const std::vector<std::string>& scene) {
    std::vector<std::string> turned(scene[0].size());
    for (size_t x = 0; x < turned.size(); ++x)
        for (size_t y = scene.size(); y-- > 0;)
            turned[x] += scene[y][x];
    return turned;
}

// How much stands around, before a cell or over it.
int Shaper::CrowdAt(Cell cell) const {
    int crowd = IsHidden(cell) ? 4 : 0;
    for (Cell side : kSides)
        if (auto near = m_signs.find(cell + side); near != m_signs.end()) {
            // A tree in the same part adds 3, empty ground of another part 1, and a sight 4. Sea
            // adds nothing, so the coast counts as free. The cell itself must have a sign, or at()
            // throws.
            bool isEmpty = near->second[1] == '.' || near->second[1] == '-', isClouded = near->second[0] != m_signs.at(cell)[0];
            crowd += (isEmpty ? 0 : 3) + (isClouded ? 1 : 0);
        }
    return crowd;
}

// Turned as it fits, and where it stands most freely.
bool Shaper::PutScene(char part, const std::vector<std::string>& scene) {
    using Things = std::vector<std::pair<Cell, char>>;
    Things best;
    int least = INT_MAX;
    auto turned = scene;
    for (int turn = 0; turn < 4; ++turn, turned = Turned(turned))
        for (Cell corner : Where([](Cell) { return true; })) {
            Things things;
            // Up to 3 points of chance vary the choice among places that are about equally free.
            // The draw is made for every corner, fitting or not.
            int crowd = int(m_random() % 4);
            bool fits = true;
            for (size_t y = 0; y < turned.size(); ++y)
                for (size_t x = 0; x < turned[y].size(); ++x)
                    if (Cell cell = corner + Cell{int(x), int(y)}; turned[y][x] != '.') {
                        // The order guards the lookups: once a cell fails, CrowdAt is no longer
                        // called, since it would throw for a cell at sea. Dots in a scene ask
                        // nothing of their cell.
                        fits = fits && IsFree(cell) && m_signs[cell][0] == part;
                        crowd += fits ? CrowdAt(cell) : 0;
                        things.emplace_back(cell, turned[y][x]);
                    }
            if (fits && crowd < least) {
                least = crowd;
                best = things;
            }
        }
    for (auto [cell, thing] : best)
        m_signs[cell][1] = thing;
    return !best.empty();
}

static bool IsDigit(char thing) { return std::isdigit(static_cast<unsigned char>(thing)); }
static bool IsPerson(char thing) { return IsDigit(thing) && thing != '4'; }  // that is a piece of the statue

// Beside, before or behind another person, with a wish over each of them
bool Shaper::IsBySomebody(Cell cell) const {
    // The steps are also taken in reverse, so people count whether they stand before or behind.
    // The cell itself is not looked at.
    auto isTaken = [this](Cell near) { return m_signs.contains(near) && IsPerson(m_signs.at(near)[1]); };
    return std::ranges::any_of(kSides, [&](Cell side) { return isTaken(cell + side); }) ||
           std::ranges::any_of(kBefore, [&](Cell before) { return isTaken(cell + before) || isTaken(cell + Cell{-before.x, -before.y}); });
}

// No cloud over the next part covers it.
bool Shaper::IsOpen(Cell cell) const {
    auto isPart = [&](Cell way) {
        auto near = m_signs.find(cell + way);
        return near != m_signs.end() && near->second[0] == m_signs.at(cell)[0];
    };
    return isPart({-1, 1}) && isPart({1, -1}) && std::ranges::all_of(kSides, isPart);
}

// People stand in the open, and nobody else hides them. What belongs to no scene has room around it.
void Shaper::PutOne(char part, char thing) {
    auto free = [&](Cell cell) { return IsFree(cell) && m_signs[cell][0] == part; };
    // Sea beside the cell counts as room, but a path does not.
    auto hasRoom = [&](Cell cell) {
        auto isEmpty = [&](Cell side) { return IsFree(cell + side) || !m_signs.contains(cell + side); };
        return free(cell) && std::ranges::all_of(kSides, isEmpty);
    };
    std::vector<Cell> cells;
    // The wishes are dropped one by one: open ground for digits, then room on all sides, then any
    // free cell of the part. With none left, the thing is silently left out.
    if (IsDigit(thing))
        cells = Where([&](Cell cell) { return free(cell) && IsOpen(cell); });
    if (cells.empty())
        cells = Where(hasRoom);
    if (cells.empty())
        cells = Where(free);
    if (cells.empty())
        return;
    Cell chosen = AnyOf(cells);
    // Another draw is made only if the first lands by somebody. If every candidate does, the first
    // choice stands.
    if (IsPerson(thing) && IsBySomebody(chosen)) {
        std::erase_if(cells, [this](Cell cell) { return IsBySomebody(cell); });
        chosen = cells.empty() ? chosen : AnyOf(cells);
    }
    m_signs[chosen][1] = thing;
}

// Where the sign hangs that tells what the clouds over a part wait for: where they are nearest to the part before it.
static Vec2 SignOver(std::vector<Cell> clouds, const std::vector<Cell>& before) {
    auto middle = [](const std::vector<Cell>& cells) {
        Vec2 sum;
        for (Cell cell : cells)
            sum = sum + OnScreen(cell);
        return sum * (1 / float(cells.size()));
    };
    // Sorts by distance on the screen and averages the nearer half, rounded up: 3 of 5 cells.
    // Neither list may be empty.
    const Vec2 from = middle(before);
    std::ranges::sort(clouds, {}, [=](Cell cell) { return (OnScreen(cell) - from).Length(); });
    clouds.resize((clouds.size() + 1) / 2);
    return middle(clouds);
}

// A wish hangs over each of them, and covers things or such a sign.
int Shaper::CoveredFrom(Cell cell) const {
    constexpr Vec2 kWish{0, 95}, kRoom{94, 76};
    constexpr int kThing = 2, kRightBehind = 4, kSign = 6;
    int covered = 0;
    for (Cell before : kShortlyBefore) {
        auto behind = m_signs.find(cell + Cell{-before.x, -before.y});
        // A thing straight behind counts 4, each of the three others behind 2. With something
        // straight behind, one more thing and one covered sign, the sum is 4 + 2 + 6 = 12.
        if (behind != m_signs.end() && behind->second[1] != '.' && behind->second[1] != '-')
            covered += before == kBefore[0] ? kRightBehind : kThing;
    }
    std::map<char, std::vector<Cell>> parts;
    for (const auto& [at, sign] : m_signs)
        parts[sign[0]].push_back(at);
    const char part = m_signs.at(cell)[0];
    for (const auto& [next, clouds] : parts)
        if (next != part && next != '0') {
            const Vec2 away = OnScreen(cell) + kWish - SignOver(clouds, parts.at(part));
            covered += std::abs(away.x) < kRoom.x && std::abs(away.y) < kRoom.y ? kSign : 0;
        }
    return covered;
}

// Whoever has ended up behind a house, a tree or the bubble of a spring goes to the nearest place where they are seen, and so
// does whoever hides with a wish what the player would fell.
void Shaper::ShowPeople() {
    auto isTree = [this](Cell cell) { return m_signs.contains(cell) && std::string_view("wxro").find(m_signs[cell][1]) != std::string_view::npos; };
    auto hidesTrees = [&](Cell cell) {
        // One tree behind is accepted, two or more are not.
        return std::ranges::count_if(kShortlyBefore, [&](Cell before) { return isTree(cell + Cell{-before.x, -before.y}); }) > 1;
    };
    auto isUnseen = [&](Cell cell) {
        return hidesTrees(cell) || IsHidden(cell) || HasBefore(cell, kShortlyBefore, "e") || HasBefore(cell, {kBefore, 2}, "`;%wx") ||
               HasBefore(cell, {kBefore, 1}, "*|");
    };
    for (Cell from : Where([&](Cell cell) { return m_signs.contains(cell) && IsPerson(m_signs[cell][1]) && isUnseen(cell); })) {
        // The person is lifted off first, so that they don't count as their own neighbour when
        // places are tried.
        const char part = m_signs[from][0], person = std::exchange(m_signs[from][1], '.');
        auto cells = Where([&](Cell cell) { return IsFree(cell) && m_signs[cell][0] == part && !isUnseen(cell) && !IsBySomebody(cell); });
        const Cell to = cells.empty() ? from : *std::ranges::min_element(cells, {}, [&](Cell cell) {
            const int away = std::abs(cell.x - from.x) + std::abs(cell.y - from.y);
            // Covering weighs most: a place 1 step away with a thing straight behind costs 1 + 4 *
            // 4 = 17, while one 3 steps away beside a single thing costs 3 + 2 * 3 = 9 and wins,
            // if both are open.
            return away + 2 * CrowdAt(cell) + 4 * CoveredFrom(cell) + (IsOpen(cell) ? 0 : 8);
        });
        m_signs[to][1] = person;
    }
}

// A chest behind the harbour, or behind somebody's wish or name, changes places with something beside it.
void Shaper::ShowChests() {
    auto isHidden = [this](Cell cell) { return HasBefore(cell, kBefore, "^!>2356789") || HasBefore(cell, kShortlyBefore, "1"); };
    for (Cell chest : Where([&](Cell cell) { return m_signs.contains(cell) && m_signs[cell][1] == 'k' && isHidden(cell); })) {
        // Only lower case letters match, so thickets stay untouched. Both cells belong to the same
        // part, so swapping whole signs leaves the land as it was. A chest with no suitable
        // neighbour stays hidden.
        auto others = Where([&](Cell cell) {
            return std::abs(cell.x - chest.x) <= 1 && std::abs(cell.y - chest.y) <= 1 && m_signs.contains(cell) && !isHidden(cell) &&
                   m_signs[cell][0] == m_signs[chest][0] && std::string_view("bcpqst").find(m_signs[cell][1]) != std::string_view::npos;
        });
        if (!others.empty())
            std::swap(m_signs[chest], m_signs[*std::ranges::min_element(others, {}, [this](Cell cell) { return CrowdAt(cell); })]);
    }
}

// Takes what a scene needs, if all of it is there.
static bool Take(std::string& things, const std::vector<std::string>& scene) {
    // Works on a copy, so a scene that lacks one letter takes nothing: "bbbc" is unchanged by a
    // scene that needs two c.
    std::string left = things;
    for (const std::string& row : scene)
        for (char thing : row) {
            size_t at = left.find(thing);
            if (thing != '.' && at == left.npos)
                return false;
            if (thing != '.')
                left.erase(at, 1);
        }
    things = left;
    return true;
}

// It stands where the islet is nearest. What leads on from there comes out of the mist together with the islet.
void Shaper::PutBridge() {
    size_t bridge = m_things['3'].find('v');
    auto isPart = [this](Cell cell, char part) { return m_signs.contains(cell) && m_signs[cell][0] == part; };
    auto islet = Where([&](Cell cell) { return isPart(cell, '8'); });
    auto shore = Where([&](Cell cell) { return isPart(cell, '3') && IsFree(cell) && HasSea(cell); });
    // Without a 'v', an islet or a free shore nothing is changed, and a 'v' still in the list is
    // left to PutThings.
    if (bridge == std::string::npos || islet.empty() || shore.empty())
        return;
    auto away = [](Cell a, Cell b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); };
    auto nearest = [&](Cell from) { return *std::ranges::min_element(islet, {}, [&](Cell cell) { return away(from, cell); }); };
    Cell at = *std::ranges::min_element(shore, {}, [&](Cell cell) { return away(cell, nearest(cell)); });
    m_things['3'].erase(bridge, 1);
    m_signs[at][1] = 'v';
    for (Cell end = nearest(at); at != end;) {
        if (at.y != end.y)  // away from the other shores first
            at.y += at.y < end.y ? 1 : -1;
        else
            at.x += at.x < end.x ? 1 : -1;
        // Land on the way keeps its sign, while a sight at sea gives way. The ':' keeps these
        // cells from being free, so nothing is put on them.
        if (!m_signs.contains(at) || m_signs[at][0] == '.')
            m_signs[at] = "8:";
    }
}

void Shaper::PutThings() {
    for (auto& [part, things] : m_things) {
        std::ranges::sort(things);
        // Digits sort before letters, so people come first and choose while there is still open
        // ground.
        size_t people = things.find_first_not_of("0123456789");
        for (char person : things.substr(0, people))
            PutOne(part, person);
        std::string rest = things.substr(people);
        // Each scene is tried once. If its letters are there but no place fits, they go back and
        // are put down singly. A part other than 1 to 8 would make at() throw.
        for (const auto& scene : kScenes.at(part))
            if (std::string before = rest; Take(rest, scene) && !PutScene(part, scene))
                rest = before;
        for (char thing : rest)
            PutOne(part, thing);
    }
}

// Further up, some of it stands in a thicket around a tree or a rock, and is free when that is felled.
void Shaper::GrowThickets() {
    constexpr std::string_view kFelled = "wxro", kHidden = ".bcpqstgmkly";
    constexpr size_t kCells = 9;
    for (char part = '3'; part < '8'; ++part) {
        auto isPart = [&](Cell cell, std::string_view signs) {
            auto sign = m_signs.find(cell);
            return sign != m_signs.end() && sign->second[0] == part && signs.find(sign->second[1]) != signs.npos;
        };
        auto felled = Where([&](Cell cell) { return isPart(cell, kFelled); });
        if (felled.empty())
            continue;
        std::vector<Cell> thicket{AnyOf(felled)};
        // Grows outwards from the tree, side by side, to at most 9 cells. A cell taken in no
        // longer matches kHidden, so it can't be added twice. People and paths don't match either
        // and stay outside.
        for (size_t i = 0; i < thicket.size(); ++i)
            for (Cell side : kSides)
                if (Cell cell = thicket[i] + side; thicket.size() < kCells && isPart(cell, kHidden)) {
                    char& sign = m_signs[cell][1];
                    sign = sign == '.' ? '#' : char(std::toupper(static_cast<unsigned char>(sign)));
                    thicket.push_back(cell);
                }
        for (size_t i = 0; i < std::size(kFinds); ++i)
            if (char& sign = m_signs[thicket[thicket.size() - 1 - 3 * i % thicket.size()]][1]; sign == '#')
                sign = kFinds[i];
    }
}
