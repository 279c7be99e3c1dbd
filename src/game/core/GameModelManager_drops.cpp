/*
 * Works out what a drop id yields. GetDropItemList puts fixed, random, season, role and statue
 * drops into one dictionary of ids and counts, while DropAllItemType and DropRandomItemList only
 * list possible ids without drawing. In the row's texts '~' parts groups, ';' parts entries and
 * ',' parts an id from its number. Ids may be swapped on the way by the event's chapter or line,
 * by the picture book, or by the fairy town's current goods.
 */
#include <algorithm>
#include <array>
#include <set>

#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/GameModelManager.h"
#include "game/core/PlayerView.h"
#include "game/core/Weighted.h"

// Items that an event gives in another form in each of its chapters or lines. The first row is the form in the tables.
struct Forms {
    // Each row of later has the same order of columns as written, as InForm goes from one to the
    // other by column.
    std::array<const char*, 3> written;
    std::vector<std::array<const char*, 3>> later;
};
static const Forms kChapterItems{{"10811", "10812", "10813"}, {{"10821", "10822", "10823"}, {"10831", "10832", "10833"}}};
static const Forms kPumpkinItems{{"10921", "10922", "10923"},
                                 {{"10931", "10932", "10933"}, {"10941", "10942", "10943"}, {"10951", "10952", "10953"}}};

static bool IsOf(const Forms& forms, const std::string& id) {
    return std::find(forms.written.begin(), forms.written.end(), id) != forms.written.end();
}

// Step 1 is the first later form; any other step leaves the item as it is written.
static std::string InForm(const Forms& forms, const std::string& id, int step) {
    // The column is kept and the step picks the row: "10812" at step 2 becomes "10832".
    auto at = std::find(forms.written.begin(), forms.written.end(), id);
    if (at == forms.written.end() || step < 1 || step > int(forms.later.size()))
        return id;
    return forms.later[size_t(step - 1)][size_t(at - forms.written.begin())];
}

static std::string CurrentForm(const std::string& id) {
    // Chapters count from 1 and the first is the written form, hence the - 1: chapter 2 is step 1.
    // The pumpkin line is used as the step itself.
    std::string chapter = InForm(kChapterItems, id, PlayerView::Now().chapter() - 1);
    return InForm(kPumpkinItems, chapter, PlayerView::Now().pumpkinLine());
}

// How many fall of a group: both ends of its range included.
static int CountOf(const std::string& range) {
    // "2,5" draws from 2 to 5. A single "3" is both front and back, so it gives exactly 3.
    auto ends = Split(range, ',');
    return Random::Range(ToInt(ends[0]), ToInt(ends.back()) + 1);
}

// Calls back once for each thing that falls, with its group.
template <class F>
static void ForEachRandom(const std::string& ranges, const std::string& groups, F&& fall) {
    if (ranges.empty() || groups.empty())
        return;
    // Counts and groups pair up by place: "1,2~3" with "A~B" calls back once or twice with A, then
    // three times with B. What has no partner is ignored.
    auto counts = Split(ranges, '~'), lists = Split(groups, '~');
    for (size_t group = 0; group < std::min(counts.size(), lists.size()); ++group)
        for (int left = CountOf(counts[group]); left > 0; --left)
            fall(lists[group]);
}

std::string GameModelManager::GetByWeight(const std::string& entries) { return Weighted::PickEntry(entries); }

static void Add(GameModelManager::Drops& drops, const std::string& id) {
    if (!id.empty())
        ++drops[id];
}

// The golden frog comes once: later it turns into its prince, then into nothing.
void GameModelManager::AddRandom(const std::string& id, Drops& drops) {
    // An id that has already fallen in this draw is counted up as it is, without asking the
    // picture book again.
    if (drops.Has(id))
        return Add(drops, id);
    // Asked before "1029": once "1041" is in the book nothing falls, whatever the state of the
    // other.
    if (id == "1021" && PlayerView::Now().bookState("1041") != 0) {
        Store::SetInt("qingwaComp", 2);
        return;
    }
    if (id == "1021" && PlayerView::Now().bookState("1029") != 0) {
        Add(drops, "1031");
        Store::SetInt("qingwaComp", 1);
        return;
    }
    Add(drops, CurrentForm(id));
}

GameModelManager::Drops GameModelManager::GetDropItemList(int dropId) {
    Drops drops;
    Rec<DropInfo> info = GetDropInfo(dropId);
    if (!info)
        return drops;
    if (!info->fixedDrop.empty())
        for (const std::string& entry : Split(ChangDropStr(info->fixedDrop, dropId), ';')) {
            // Here the number after the comma is an amount, not a weight: "60,2" adds 2, and an id
            // written twice adds up.
            auto parts = Split(entry, ',');
            drops[parts[0]] += ToInt(parts.back());
        }
    // Places are replaced before the draw, because AddRandom receives just the id that was picked.
    ForEachRandom(info->randomDropNum, info->randomDrop,
                  [&](const std::string& group) { AddRandom(GetByWeight(ChangDropStr(group, dropId)), drops); });
    GetSeasonDrop(*info, drops);
    m_statueRoleLevel = PlayerView::Now().roleLevel();
    GetRoleDrop(*info, drops);
    GetStatueDrop(*info, drops, -1);
    return drops;
}

void GameModelManager::GetSeasonDrop(const DropInfo& info, Drops& drops) {
    // Season groups take their counts from the same ranges as the random drop, but these are drawn
    // anew. What falls is added directly, without the changes that AddRandom makes.
    if (!info.seasondropstr.empty())
        ForEachRandom(info.randomDropNum, info.GetSeasonDrops(PlayerView::Now().seasonStage()),
                      [&](const std::string& group) { Add(drops, GetByWeight(group)); });
}

void GameModelManager::GetRoleDrop(const DropInfo& info, Drops& drops) {
    // Set before the first return, since GetStatueDrop limits its weights by it even when the row
    // has no role drop.
    m_statueRoleLevel = PlayerView::Now().roleLevel();
    size_t level = size_t(std::max(0, m_statueRoleLevel));
    if (info.roleNum.empty())
        return;
    // The number of pieces is itself drawn by weight, once; then each piece is drawn on its own. A
    // role level without materials adds nothing.
    for (int left = ToInt(GetByWeight(info.roleNum)); left > 0; --left)
        if (level < info.roleCaiLiaos.size() && !info.roleCaiLiaos[level].empty())
            Add(drops, GetByWeight(info.roleCaiLiaos[level]));
}

// Some drops go by how far the statues have come instead of by chance.
static int StatueLevel(int dropId, int drawn) {
    // Both ends belong to a range: 2323 goes by the open level, 2836 by the active level, and an
    // id outside the ranges keeps the drawn one.
    auto within = [=](int from, int to) { return dropId >= from && dropId <= to; };
    if (within(2321, 2323))
        return PlayerView::Now().statueOpenLevel();
    if (within(2836, 2859) || within(2910, 2919) || within(2958, 2968))
        return PlayerView::Now().statueActiveLevel();
    return drawn;
}

void GameModelManager::GetStatueDrop(const DropInfo& info, Drops& drops, int statueLevel) {
    if (info.diaoXiangNum.empty() || info.diaoXiangCaiLiaos.empty())
        return;
    int count = ToInt(GetByWeight(info.diaoXiangNum));
    std::vector<int> weights;
    auto written = Split(info.diaoXiangWeight, ',');
    // Only as many weights take part as the role level allows: "5,3,2" at level 2 leaves 5 and 3,
    // so the third statue can't be drawn.
    for (size_t i = 0; i < std::min(written.size(), size_t(std::max(0, m_statueRoleLevel))); ++i)
        if (!written[i].empty())
            weights.push_back(ToInt(written[i]));
    for (; count > 0; --count) {
        int drawn = Weighted::PickPlace(weights);
        // -1 asks for the level to be chosen here; any other value is used for every piece.
        int level = statueLevel == -1 ? StatueLevel(info.dropId, drawn) : statueLevel;
        // With 5 lists of materials, level 7 becomes 4 and a negative one 0. The clamp needs at
        // least one list, which the return at the top ensures.
        level = std::clamp(level, 0, int(info.diaoXiangCaiLiaos.size()) - 1);
        Add(drops, GetByWeight(info.diaoXiangCaiLiaos[size_t(level)]));
    }
}

// The fairy town's drops name their goods by place; the part that is being built says what they are.
std::string GameModelManager::ChangDropStr(const std::string& entries, int dropId) {
    static const std::set<int> kFairytown{5502, 5503, 5504, 5505, 5506, 5507, 5727};
    static const std::vector<std::string> kPlaces{"20111", "20112", "20113"};
    if (!kFairytown.contains(dropId))
        return entries;
    auto goods = Split(PlayerView::Now().fairytownDrops(), ';');
    std::vector<std::string> changed;
    for (const std::string& entry : Split(entries, ';')) {
        auto parts = Split(entry, ',');
        // An id that isn't a place gives 3, the size of the list, and stays as written. With goods
        // "301;302", "20112,5" becomes "302,5", while "20113,5" stays because there is no third.
        size_t place = size_t(std::find(kPlaces.begin(), kPlaces.end(), parts[0]) - kPlaces.begin());
        if (place < kPlaces.size() && place < goods.size())
            parts[0] = goods[place];
        changed.push_back(Join(parts, ","));
    }
    return Join(changed, ";");
}

static void AddOnce(std::vector<std::string>& ids, const std::string& id) {
    if (std::find(ids.begin(), ids.end(), id) == ids.end())
        ids.push_back(id);
}

// Passes on the id of each entry in written order, without its number: "60,5;61,3~62,1" gives 60,
// 61, 62. An entry without a comma is taken whole.
template <class F>
static void ForEachId(const std::string& groups, F&& take) {
    for (const std::string& group : Split(groups, '~'))
        for (const std::string& entry : Split(group, ';'))
            take(entry.substr(0, entry.find(',')));
}

// Fixed ids come first and keep their repetitions; random ids follow in the form they have now.
// Season, role and statue drops aren't listed.
std::vector<std::string> GameModelManager::DropAllItemType(int dropId) {
    std::vector<std::string> ids;
    Rec<DropInfo> info = GetDropInfo(dropId);
    if (!info)
        return ids;
    if (!info->fixedDrop.empty())
        ForEachId(info->fixedDrop, [&](const std::string& id) { ids.push_back(id); });
    if (info->randomDropNum.empty() || info->randomDrop.empty())
        return ids;
    ForEachId(info->randomDrop, [&](const std::string& id) {
        std::string current = CurrentForm(id);
        // An event's item in its first form is told each time that it is written.
        bool first = current == id && (IsOf(kChapterItems, id) || IsOf(kPumpkinItems, id));
        // Pumpkin items are repeated in every form, chapter items only in their first: "10811"
        // written twice is listed twice in chapter 1, but in chapter 2 "10821" is listed once.
        if (first || IsOf(kPumpkinItems, id))
            ids.push_back(current);
        else
            AddOnce(ids, current);
    });
    return ids;
}

// Gives the ids as the table writes them, each once, without turning them into their current form.
std::vector<std::string> GameModelManager::DropRandomItemList(int dropId) {
    std::vector<std::string> ids;
    Rec<DropInfo> info = GetDropInfo(dropId);
    if (info && !info->randomDropNum.empty() && !info->randomDrop.empty())
        ForEachId(info->randomDrop, [&](const std::string& id) { AddOnce(ids, id); });
    return ids;
}
