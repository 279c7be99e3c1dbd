/*
 * Rolls what falls from a drop row and adds it up in one dictionary of item ids and counts. A full
 * roll goes from the fixed things through the random groups and the season's to the materials for
 * roles and statues, each part adding to what is there. That order matters, since the random part
 * looks at what has dropped already and the statue part uses the role level that the role part
 * stored. OnAverage and DropMaterials read the same rows without rolling, and the zoo has a
 * shorter roll of its own.
 */
#include <algorithm>

#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/CommonUtils.h"
#include "game/core/ItemIds.h"
#include "game/core/PlayerView.h"
#include "game/core/StepItems.h"
#include "game/core/Weighted.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ZooDropInfo.h"
#include "game/core/rows/ZooRows.h"
#include "game/core/rows/ZooZooInfo.h"

using Drops = DropRows::Drops;

static KeyedTable s_drops("dropList", &DropInfo::dropId);
// GetRoleDrop writes it and GetStatueDrop reads it, so the role part has to run first.
static int s_roleLevel = 1;  // as the last roll found it

const Dict<int, Rec<DropInfo>>& DropRows::dropDic() { return s_drops.ByKey(); }
Rec<DropInfo> DropRows::GetDropInfo(int dropId) { return dropDic().Get(dropId); }
std::string DropRows::GetByWeight(const std::string& str) { return Weighted::PickEntry(str); }

// "2,5": both ends can come up.
static int CountOf(const std::string& range) {
    // Range leaves its upper end out, hence the + 1. A single number is both first and last entry:
    // "3" always gives 3.
    auto ends = Split(range, ',');
    return Random::Range(ToInt(ends[0]), ToInt(ends.back()) + 1);
}

// Calls back once for each thing that falls, with the group that it comes from.
template <class F>
static void ForEachRandom(const std::string& ranges, const std::string& groups, F&& fall) {
    if (ranges.empty() || groups.empty())
        return;
    // Counts and groups are paired by place; a group without a count, or a count without a group,
    // is passed over.
    auto counts = Split(ranges, '~'), lists = Split(groups, '~');
    for (size_t group = 0; group < std::min(counts.size(), lists.size()); ++group)
        for (int left = CountOf(counts[group]); left > 0; --left)
            fall(lists[group]);
}

// A pick that finds no winner gives "", which must not become an entry.
static void Add(Drops& drops, const std::string& id) {
    if (!id.empty())
        ++drops[id];
}

static void AddFixed(Drops& drops, const std::string& entries) {
    // An id named twice adds up: "7,2;7,1" gives 3 of 7. An entry without a count is skipped.
    for (const std::string& entry : Split(entries, ';'))
        if (auto parts = Split(entry, ','); parts.size() > 1)
            drops[parts[0]] += ToInt(parts[1]);
}

// The golden frog comes once: later it turns into its prince, then into nothing.
static void AddRandom(const std::string& id, Drops& drops) {
    // What this roll already holds is counted up under the same id, past the frog's rules and the
    // change to the current step.
    if (drops.Has(id))
        return Add(drops, id);
    // The snail is asked about before the frog: with both in the book nothing falls, and the other
    // order would give the prince again.
    if (id == "1021" && PlayerView::Now().bookState(ItemIds::snail) != 0) {
        Store::SetInt("qingwaComp", 2);
        return;
    }
    if (id == "1021" && PlayerView::Now().bookState(ItemIds::frog) != 0) {
        Add(drops, "1031");
        Store::SetInt("qingwaComp", 1);
        return;
    }
    Add(drops, StepItems::Current(id));
}

Drops DropRows::GetDropItemList(int dropId) {
    Drops drops;
    Rec<DropInfo> info = GetDropInfo(dropId);
    if (!info)
        return drops;
    AddFixed(drops, ChangDropStr(info->fixedDrop, dropId));
    // Goods are put in before the draw, so that the winning id is already the real one.
    ForEachRandom(info->randomDropNum, info->randomDrop,
                  [&](const std::string& group) { AddRandom(GetByWeight(ChangDropStr(group, dropId)), drops); });
    GetSeasonDrop(*info, drops);
    GetRoleDrop(*info, drops);
    // The -1 leaves the statue level to the draw or to the player's progress.
    GetStatueDrop(*info, drops, -1);
    return drops;
}

// Counts each entry by its plain share of the group's weight. A range of "2,5" with weights 1 and
// 3 gives (2 + 5) * 1 / (2 * 4) = 0.875 and 2.625, together the mean of 3.5. Season groups and the
// replacing of ids are left out.
Dict<std::string, float> DropRows::OnAverage(int dropId) {
    Dict<std::string, float> average;
    const Rec<DropInfo> info = GetDropInfo(dropId);
    if (!info)
        return average;
    Drops fixed;
    AddFixed(fixed, info->fixedDrop);
    for (const auto& [id, count] : fixed)
        average[id] += float(count);
    const auto counts = Split(info->randomDropNum, '~'), groups = Split(info->randomDrop, '~');
    for (size_t group = 0; group < std::min(counts.size(), groups.size()); ++group) {
        const auto ends = Split(counts[group], ',');
        Drops weights;
        AddFixed(weights, groups[group]);
        int all = 0;
        for (const auto& [id, weight] : weights)
            all += weight;
        // The 2 halves the sum of both ends. The max keeps a group whose weights are all 0 from
        // dividing by zero.
        for (const auto& [id, weight] : weights)
            average[id] += float((ToInt(ends.front()) + ToInt(ends.back())) * weight) / float(2 * std::max(1, all));
    }
    return average;
}

void DropRows::GetSeasonDrop(const DropInfo& dropInfo, Drops& dropListDic) {
    // The season's groups use the counts of the random groups, but draw them afresh.
    ForEachRandom(dropInfo.randomDropNum, dropInfo.GetSeasonDrops(PlayerView::Now().seasonStage()),
                  [&](const std::string& group) { Add(dropListDic, GetByWeight(group)); });
}

void DropRows::GetRoleDrop(const DropInfo& dropInfo, Drops& dropListDic) {
    s_roleLevel = std::max(0, PlayerView::Now().roleLevel());
    size_t level = size_t(s_roleLevel);
    // The number of things is itself drawn by weight: in "1,30;2,70" the winning id, 1 or 2, is
    // the count. A level beyond the list drops nothing.
    for (int left = ToInt(GetByWeight(dropInfo.roleNum)); left > 0; --left)
        if (level < dropInfo.roleCaiLiaos.size())
            Add(dropListDic, GetByWeight(dropInfo.roleCaiLiaos[level]));
}

// What is for a statue that needs a higher level would be left out: until then that of the one before has its turn.
static int LastOfUse(const DropInfo& drops, int statue) {
    // Only the first entry of a statue's list is judged. The walk down ends at statue 0 or at an
    // item without a row.
    const std::string first = Split(EntryAt(drops.diaoXiangCaiLiaos, statue), ',')[0];
    const Rec<ItemInfo> part = ItemRows::GetItemInfoById(first);
    return statue > 0 && part && !CommonUtils::IsOfUse(*part) ? LastOfUse(drops, statue - 1) : statue;
}

// Some drops go by how far the statues have come instead of by chance.
static int StatueLevel(const DropInfo& drops, int drawn) {
    // Both ends of a range belong to it.
    auto within = [id = drops.dropId](int from, int to) { return id >= from && id <= to; };
    if (within(2321, 2323))
        return PlayerView::Now().statueOpenLevel();
    if (within(2836, 2859) || within(2910, 2919) || within(2958, 2968))
        return LastOfUse(drops, PlayerView::Now().statueActiveLevel());
    return drawn;
}

// As many statues take part as there are friends.
static std::vector<int> StatueWeights(const DropInfo& dropInfo, int friends) {
    // The caller must not pass a negative number: as size_t it would be huge and let all the
    // weights in. Empty entries take no place, so a comma at the end adds no weight.
    std::vector<int> weights;
    auto written = Split(dropInfo.diaoXiangWeight, ',');
    for (size_t i = 0; i < std::min(written.size(), size_t(friends)); ++i)
        if (!written[i].empty())
            weights.push_back(ToInt(written[i]));
    return weights;
}

void DropRows::GetStatueDrop(const DropInfo& dropInfo, Drops& dropListDic, int statueLevel) {
    if (dropInfo.diaoXiangCaiLiaos.empty())
        return;
    const std::vector<int> weights = StatueWeights(dropInfo, s_roleLevel);
    for (int count = ToInt(GetByWeight(dropInfo.diaoXiangNum)); count > 0; --count) {
        // Drawn even when the level is given or goes by progress, so each round uses up the same
        // draws.
        int drawn = Weighted::PickPlace(weights);
        int level = statueLevel == -1 ? StatueLevel(dropInfo, drawn) : statueLevel;
        Add(dropListDic, GetByWeight(EntryAt(dropInfo.diaoXiangCaiLiaos, level)));
    }
}

std::vector<std::string> DropRows::DropMaterials(int dropId) {
    std::vector<std::string> ids;
    Rec<DropInfo> info = GetDropInfo(dropId);
    if (!info)
        return ids;
    const int friends = std::max(0, PlayerView::Now().roleLevel());
    std::vector<std::string> lists{EntryAt(info->roleCaiLiaos, friends)};
    // Goes through each place that a roll could draw, from the last to 0, and through place 0 when
    // there are no weights, as PickPlace would. Where progress decides the level, the same list
    // comes again and its ids repeat.
    for (int drawn = std::max(1, int(StatueWeights(*info, friends).size())); drawn-- > 0;)
        lists.push_back(EntryAt(info->diaoXiangCaiLiaos, StatueLevel(*info, drawn)));
    for (const std::string& entry : Split(Join(lists, ";"), ';'))
        ids.push_back(entry.substr(0, entry.find(',')));
    return ids;
}

Drops DropRows::GetZooDropListById(int dropId) {
    Drops drops;
    Rec<ZooDropInfo> info = ZooRows::GetZooDropInfo(dropId);
    if (!info)
        return drops;
    AddFixed(drops, info->fixedDrop);
    // Ids go in as written, without the frog's rules or the current step.
    ForEachRandom(info->randomDropNum, info->randomDrop,
                  [&](const std::string& group) { Add(drops, GetByWeight(group)); });
    AddColorDrop(info->greenDrop, 1, drops);
    AddColorDrop(info->blueDrop, 2, drops);
    AddColorDrop(info->redDrop, 3, drops);
    return drops;
}

// Young animals of one colour, of the kinds that live in the player's zoo.
void DropRows::AddColorDrop(const std::string& colorstr, int quality, Drops& dic) {
    if (colorstr.empty())
        return;
    std::vector<int> young;
    // A kind without a row for this quality is left out.
    for (int type : PlayerView::Now().zooAnimals())
        if (auto animal = ZooRows::GetZooZooInfoByQuality(1, quality, type))
            young.push_back(animal->itemId);
    // Animals are drawn with repetition. The check for an empty list also guards the index, as
    // Range would have nothing to choose from.
    for (int left = CountOf(colorstr); left > 0 && !young.empty(); --left)
        Add(dic, ToText(young[size_t(Random::Range(0, int(young.size())))]));
}
