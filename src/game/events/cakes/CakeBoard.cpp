/*
 * Holds the rules of the merge table and changes the three lists that its caller owns: cakes, free
 * cells and known cakes. Between moves a cell either is the gezi of one cake or stands in m_free,
 * and every method that takes or frees a cell must keep both lists in step. LayOut sets this up
 * for a new table and Mend restores it for one that was read. Bake, PutDown and TakeAway make the
 * moves and note what follows in an Outcome, while Spill fills freed cells with cakes that waited
 * inside others.
 */
#include "game/events/cakes/CakeBoard.h"

#include <algorithm>
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/core/ItemIds.h"
#include "game/core/Tables.h"

static KeyedTable s_rows("mergeCakeItemList", &MergeCakeItemInfo::id, "acitivtyExcel");

// An unknown id gives a shared empty row instead of a null, so callers can read points, worth and
// drops as zero or empty. Mend tells such a row by its empty id.
const MergeCakeItemInfo& CakeBoard::RowOf(int id) {
    static const MergeCakeItemInfo none;
    Rec<MergeCakeItemInfo> row = s_rows.Find(ToText(id));
    return row ? *row : none;
}

bool CakeBoard::IsLast(int id) { return id == kTallest || id == 25 || id == 35 || id == 45; }

std::pair<int, int> CakeBoard::MiddleOf(int cell) {
    constexpr int kPitch = 92, kHalf = 45;
    // Rows go downwards, so y is negative: cell 9 is column 1, row 1, and its middle is (137,
    // -137).
    return {cell % kColumns * kPitch + kHalf, -(cell / kColumns * kPitch + kHalf)};
}

// gezi and post say the same thing twice, so a cake should change its cell through here.
static void Seat(CakeItemInfo& cake, int cell) {
    auto [x, y] = CakeBoard::MiddleOf(cell);
    cake.gezi = cell;
    cake.post = ToText(x) + "," + ToText(y);
}

static Rec<CakeItemInfo> NewCake(int id, int cell, int state) {
    auto cake = std::make_shared<CakeItemInfo>();
    cake->id = id;
    cake->statue = state;
    Seat(*cake, cell);
    return cake;
}

void CakeBoard::LayOut() {
    static constexpr int kStart[kCells] = {
        7, 3, 21, 9, 22, 3, 21, 11,
        5, 23, 7, 5, 23, 7, 22, 5,
        22, 3, 23, 22, 3, 22, 7, 23,
        7, 21, 5, 1, 1, 5, 3, 5,
        3, 5, 1, 0, 0, 1, 5, 3,
        2, 2, 0, 0, 0, 0, 2, 2,
    };
    m_cakes.clear();
    m_free.clear();
    // Cells are visited in order, so m_free begins with 35, which is where the first baked cake
    // lands. Ones start locked, the others boxed.
    for (int cell = 0; cell < kCells; ++cell)
        if (int id = kStart[cell])
            m_cakes.push_back(NewCake(id, cell, id == 1 ? Locked : Boxed));
        else
            m_free.push_back(cell);
}

void CakeBoard::Mend() {
    auto isUnknown = [](int id) { return RowOf(id).id.empty(); };
    std::set<int> seen;
    // Asking also claims the cell, so a second question about it gets a no.
    auto isNew = [&](int cell) { return cell >= 0 && cell < kCells && seen.insert(cell).second; };
    // Cakes go first, so they win over entries in m_free, and the first of two in one cell stays.
    // The unknown id is tested before isNew, or a cake that is thrown out would still claim its
    // cell.
    std::erase_if(m_cakes, [&](const auto& cake) { return !cake || isUnknown(cake->id) || !isNew(cake->gezi); });
    std::erase_if(m_free, [&](int cell) { return !isNew(cell); });
    for (int cell = 0; cell < kCells; ++cell)
        if (isNew(cell))
            m_free.push_back(cell);
    for (const Rec<CakeItemInfo>& cake : m_cakes)
        std::erase_if(cake->dropList, isUnknown);
}

Rec<CakeItemInfo> CakeBoard::At(int cell) const {
    return First(m_cakes, [=](const Rec<CakeItemInfo>& cake) { return cake->gezi == cell; });
}

int CakeBoard::Place(int id, std::vector<int> inside, Outcome& outcome) {
    // There must be a free cell, as front() of an empty list is undefined. The cell that has been
    // free longest is taken.
    int cell = m_free.front();
    m_free.erase(m_free.begin());
    m_cakes.push_back(NewCake(id, cell, Free));
    m_cakes.back()->dropList = std::move(inside);
    Meet(*m_cakes.back(), outcome);
    return cell;
}

void CakeBoard::Meet(const CakeItemInfo& cake, Outcome& outcome) {
    if (cake.id > kTallest || Holds(m_known, ToText(cake.id)))
        return;
    m_known.push_back(ToText(cake.id));
    outcome.found.push_back(cake.gezi);
}

int CakeBoard::Bake(Outcome& outcome) { return Place(1, {}, outcome); }

CakeBoard::Outcome CakeBoard::PutDown(int from, int to) {
    Rec<CakeItemInfo> cake = At(from), other = At(to);
    // A target beside the table, such as -1, ends here and gives Back. At() finds nothing there,
    // so other is null by then.
    if (!cake || cake->statue != Free || from == to || to < 0 || to >= kCells || (other && other->statue == Boxed))
        return {};
    // This comes before the test for Locked, because a locked cake may be merged into but not
    // swapped.
    if (other && other->id == cake->id && !IsLast(cake->id))
        return Merge(cake, other);
    if (other && other->statue == Locked)
        return {};
    if (other) {
        Seat(*other, from);
    } else {
        std::erase(m_free, to);
        m_free.push_back(from);
    }
    Seat(*cake, to);
    return {.put = other ? Swapped : Moved};
}

static std::vector<int> Beside(int cell) {
    std::vector<int> cells;
    int column = cell % CakeBoard::kColumns, row = cell / CakeBoard::kColumns;
    if (column < CakeBoard::kColumns - 1)
        cells.push_back(cell + 1);
    if (column > 0)
        cells.push_back(cell - 1);
    if (row < CakeBoard::kRows - 1)
        cells.push_back(cell + CakeBoard::kColumns);
    if (row > 0)
        cells.push_back(cell - CakeBoard::kColumns);
    return cells;
}

static std::vector<int> DropsOf(int id) {
    std::vector<int> drops;
    // "31,2;41,1" gives 31, 31, 41. Parts that aren't a pair are skipped, and a negative count
    // adds nothing.
    for (const std::string& pair : Split(CakeBoard::RowOf(id).drop, ';'))
        if (auto parts = Split(pair, ','); parts.size() == 2)
            drops.insert(drops.end(), size_t(std::max(0, ToInt(parts[1]))), ToInt(parts[0]));
    return drops;
}

// What still waited in either of them comes first.
CakeBoard::Outcome CakeBoard::Merge(const Rec<CakeItemInfo>& cake, const Rec<CakeItemInfo>& into) {
    Outcome outcome{.put = Merged};
    // Two 3s become a 4 in the target's cell, which is freed of its lock as well. RowOf and
    // DropsOf below must see the raised id.
    ++into->id;
    into->statue = Free;
    outcome.points = RowOf(into->id).jifen;
    std::ranges::copy(cake->dropList, std::back_inserter(into->dropList));
    std::ranges::copy(DropsOf(into->id), std::back_inserter(into->dropList));
    Meet(*into, outcome);
    for (int cell : Beside(into->gezi))
        if (Rec<CakeItemInfo> beside = At(cell); beside && beside->statue == Boxed) {
            // A box opens to a locked cake, not to a free one.
            beside->statue = Locked;
            outcome.opened.push_back(cell);
        }
    // Removing comes before Spill, so that the cell just left can take a waiting cake.
    Remove(cake);
    Spill(outcome);
    return outcome;
}

void CakeBoard::Remove(const Rec<CakeItemInfo>& cake) {
    int cell = cake->gezi;
    std::erase(m_cakes, Rec<CakeItemInfo>(cake));
    m_free.push_back(cell);
}

void CakeBoard::Spill(Outcome& outcome) {
    // Place appends to m_cakes and may move its storage, hence the index and the copied pointer
    // rather than iterators. What finds no room stays in its dropList for a later call.
    for (size_t i = 0; i < m_cakes.size() && !m_free.empty(); ++i) {
        Rec<CakeItemInfo> cake = m_cakes[i];
        while (!cake->dropList.empty() && !m_free.empty()) {
            int id = cake->dropList.front();
            cake->dropList.erase(cake->dropList.begin());
            outcome.dropped.emplace_back(cake->gezi, Place(id, {}, outcome));
        }
    }
}

constexpr int kPresents = 25;

bool CakeBoard::IsWorthMore(int id) { return id == kTallest || id == kPresents || RowOf(id).coin > 0 || RowOf(id).tili > 0; }

// A present is another one each time.
static ItemReawrdInfo Worth(int id) {
    constexpr int kPresent[] = {2149, 2147};
    if (!CakeBoard::IsWorthMore(id))
        return {};
    if (id == CakeBoard::kTallest)
        return {CakeBoard::kCastle, 1};
    // The draw is random, so a caller should ask once and keep the answer rather than ask again
    // when paying.
    if (id == kPresents)
        return {kPresent[Random::Range(0, 2)], 1};
    const MergeCakeItemInfo& row = CakeBoard::RowOf(id);
    return row.coin > 0 ? ItemReawrdInfo{ItemIds::kCoins, row.coin} : ItemReawrdInfo{ItemIds::kStamina, row.tili};
}

ItemReawrdInfo CakeBoard::WorthOf(int cell) const {
    Rec<CakeItemInfo> cake = At(cell);
    return cake && cake->statue == Free ? Worth(cake->id) : ItemReawrdInfo();
}

std::vector<ItemReawrdInfo> CakeBoard::WorthOfAll() const {
    std::vector<ItemReawrdInfo> all;
    for (const Rec<CakeItemInfo>& cake : m_cakes) {
        // WorthOf gives nothing for locked and boxed cakes, and the empty results are dropped
        // below.
        all.push_back(WorthOf(cake->gezi));
        std::ranges::transform(cake->dropList, std::back_inserter(all), Worth);
    }
    std::erase_if(all, [](const ItemReawrdInfo& worth) { return worth.itemNum < 1; });
    return all;
}

// What still waits in it takes its place; the first of these keeps the others.
CakeBoard::Outcome CakeBoard::TakeAway(int cell) {
    Outcome outcome;
    Rec<CakeItemInfo> cake = At(cell);
    // The cell must hold a cake. While something waits the table is normally full, so the cell
    // freed here is the one that Place takes.
    std::vector<int> inside = std::move(cake->dropList);
    Remove(cake);
    if (!inside.empty())
        outcome.dropped.emplace_back(cell, Place(inside.front(), {inside.begin() + 1, inside.end()}, outcome));
    Spill(outcome);
    return outcome;
}

std::pair<int, int> CakeBoard::Hint() const {
    for (const Rec<CakeItemInfo>& one : m_cakes)
        for (const Rec<CakeItemInfo>& other : m_cakes)
            if (one != other && one->id == other->id && one->statue == Free && other->statue == Free && !IsLast(one->id))
                return {one->gezi, other->gezi};
    // Both numbers are 0 here, which callers read as no pair, since a cake never pairs with
    // itself.
    return {};
}
