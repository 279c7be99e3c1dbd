/*
 * Holds the tables of expeditions and answers questions about them, unpacking the lists that rows
 * keep as text. Keyed tables are searched by an id, while the plain ones are walked through by
 * whoever needs a row. Some answers build on others: GetDropItemObj asks GetSameTypeItems for a
 * family, which in turn looks through the pages of GetAtlasTypeList. These are worked out anew on
 * each call, so a caller that needs one often should keep it.
 */
#include "game/maps/valley/ExplorTables.h"

#include <algorithm>
#include <map>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/Tables.h"
#include "game/ui/Rewards.h"

constexpr const char* kAsset = "explorexcle";

static KeyedTable s_tasks("explorTaskConfigs", &ExplorTaskConfig::taskid, kAsset);
static KeyedTable s_things("explorobjs", &ExplorItemConfig::objid, kAsset);
static KeyedTable s_drops("explordrops", &ExplorDropConfig::dropid, kAsset);
static Table<ExplorLevelConfig> s_levels("explorLevelConfigs", kAsset);
static Table<ExplorSprintConfig> s_sprint("explorSprintConfigs", kAsset);
static Table<ExplorTaskProgress> s_gifts("explortaskprogressconfig", kAsset);
static KeyedTable s_book("atlasconfigs", &ExplorAtlasConfig::itemid, kAsset);
static KeyedTable s_places("explorscene", &ExplorPlace::itemindex, kAsset);
static Table<ExplorBoxPlace> s_boxes("explorboxes", kAsset);
static Table<ExplorScenery> s_scenery("explorscenery", kAsset);
static Table<ExplorRest> s_rests("explorrests", kAsset);
static Table<ExplorGroundInfo> s_grounds("explorgrounds", kAsset);
static Table<StoryInfo> s_stories("storyList", kAsset);

using Config = ExplorConfigManager;

// Compares whole ids after the split, so 12 isn't found in "112,5" as it would be by a search in
// the text.
bool ExplorTaskConfig::Needs(int id) const { return Holds(Split(needitem, ','), ToText(id)); }

std::vector<ItemReawrdInfo> ExplorItemConfig::GetNeedItems() const { return Rewards::Read(needitems); }

std::vector<ExplorTaskProgress::Gift> ExplorTaskProgress::Gifts() const {
    std::vector<Gift> gifts;
    auto steps = Split(progress, ','), lists = Split(rewards, '~');
    // Pairs by position: "4,10" with "2091,2~1730,1;2092,1" gives one reward at 4 tasks and two at
    // 10. Whatever the longer list has beyond the shorter is dropped.
    for (size_t i = 0; i < std::min(steps.size(), lists.size()); ++i)
        gifts.push_back({ToInt(steps[i]), Rewards::Read(lists[i])});
    return gifts;
}

Rec<ExplorTaskConfig> Config::GetTaskConfig(int taskid) { return s_tasks.Find(taskid); }
int Config::CountTasks() { return int(s_tasks.Rows().size()); }
Rec<ExplorItemConfig> Config::GetExplorItemConfig(int objid) { return s_things.Find(objid); }
const Config::Rows<ExplorLevelConfig>& Config::GetExplorLevelConfigs() { return s_levels.Rows(); }
const Config::Rows<ExplorSprintConfig>& Config::GetExplorSprintConfigs() { return s_sprint.Rows(); }
const Config::Rows<ExplorPlace>& Config::Things() { return s_places.Rows(); }
const Config::Rows<ExplorBoxPlace>& Config::Boxes() { return s_boxes.Rows(); }
const Config::Rows<ExplorScenery>& Config::Scenery() { return s_scenery.Rows(); }
const Config::Rows<ExplorRest>& Config::Rests() { return s_rests.Rows(); }
const Config::Rows<StoryInfo>& Config::Stories() { return s_stories.Rows(); }

std::string Config::GroundAt(int part, float x, float y) {
    // The last row that fits wins, so a row for a whole part has to come before the patches that
    // lie on it. Without any row that fits it is grass.
    auto ground = s_grounds.Last([=](const ExplorGroundInfo& row) {
        // A patch is an ellipse with w and h as half its axes: for 100 and 50, a point 60 across
        // and 30 up gives 0.36 + 0.36 and lies inside, while 80 and 40 gives 1.28 and lies
        // outside. A w of 0 covers the whole part, and the lower bound of 1 keeps the division
        // valid for it.
        float across = (x - float(row.x)) / float(std::max(1, row.w)), up = (y - float(row.y)) / float(std::max(1, row.h));
        return row.arenaid == part && (!row.w || across * across + up * up < 1);
    });
    return ground ? ground->ground : "grass";
}

std::vector<ExplorTaskProgress::Gift> Config::GetExplorTaskProgress() {
    // Only the first row counts, whatever its explorid.
    return s_gifts.Rows().empty() ? std::vector<ExplorTaskProgress::Gift>() : s_gifts.Rows().front()->Gifts();
}

Config::Drop Config::GetDropItems(int dropid) {
    constexpr int kTiLi = 2101;
    Drop drop;
    auto row = s_drops.Find(dropid);
    // Stamina is summed up, while an item is repeated as often as its count, so a count of 3 adds
    // three entries. Counts must not be negative, since the cast would make them huge. An unknown
    // dropid gives an empty drop.
    for (const auto& [id, count] : row ? Rewards::Read(row->dropitems) : std::vector<ItemReawrdInfo>())
        if (id == kTiLi)
            drop.tili += count;
        else
            drop.items.insert(drop.items.end(), size_t(count), ToText(id));
    return drop;
}

std::vector<int> Config::GetDropItemObj(int itemid) {
    std::vector<int> things;
    auto family = GetSameTypeItems(itemid);
    for (const auto& row : s_things.Rows()) {
        auto items = GetDropItems(row->dropid).items;
        // The item itself is compared too, because one that isn't in the picture book has an empty
        // family and would otherwise match nothing.
        if (std::ranges::any_of(items, [&](const std::string& id) { return id == ToText(itemid) || Holds(family, id); }))
            things.push_back(row->objid);
    }
    return things;
}

Rec<ExplorAtlasConfig> Config::GetAtlasConfig(int itemid) { return s_book.Find(itemid); }

std::vector<Config::Rows<ExplorAtlasConfig>> Config::GetAtlasTypeList() {
    // The map puts the pages in rising order of type, whatever the order of the rows; sortid plays
    // no part in it.
    std::map<int, Rows<ExplorAtlasConfig>> pages;
    for (const auto& row : s_book.Rows())
        pages[row->type].push_back(row);
    std::vector<Rows<ExplorAtlasConfig>> book;
    for (auto& [type, rows] : pages) {
        std::ranges::sort(rows, {}, [](const auto& row) { return row->itemid; });
        book.push_back(rows);
    }
    return book;
}

// The ids of the whole page, the asked one among them, in rising order as GetAtlasTypeList sorted
// them. An item without a page gives an empty list.
std::vector<std::string> Config::GetSameTypeItems(int itemid) {
    for (const auto& page : GetAtlasTypeList())
        if (std::ranges::any_of(page, [=](const auto& row) { return row->itemid == itemid; })) {
            std::vector<std::string> ids;
            for (const auto& row : page)
                ids.push_back(ToText(row->itemid));
            return ids;
        }
    return {};
}
