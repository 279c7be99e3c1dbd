// What earns stars, and the marks by which one sees it beforehand.

#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/StarRows.h"
#include "game/events/WorkStars.h"
#include "game/events/stars/BuildActOverItem.h"
#include "game/events/stars/StarEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/life/people/Orders.h"
#include "game/life/producers/ProducerItem.h"

constexpr const char* kStar = "buildActStar";

static bool Runs(int id) { return StarEvent::Of(id).run->actState == BuildActStateInfo::Running; }

// Nothing happens for less than one star or while the event is not running, so callers can pass on
// what the tables give without a check.
static void Give(int id, BaseItem& item, int stars) {
    if (stars < 1 || !Runs(id))
        return;
    StarEvent::Of(id).Add(stars, item.Owner().Position());
    item.ShowAddItem(kStar, stars);
}

// Unlike Give, this adds nothing to the event itself; it hands the stars to BuildActOverItem, a
// little above the item.
static void DropOver(const BaseItem& item, int stars) {
    constexpr float kAbove = 0.47f;
    if (stars > 0 && Runs(StarEvent::Build))
        BuildActOverItem::Drop(stars, item.Owner().Position() + Vec3(0, kAbove));
}

// One made item can earn for both events, as each call checks its own.
static void ForMerge(const ItemInfo& info, Object* made) {
    auto& item = *made->Get<BaseItem>();
    Give(StarEvent::Merge, item, StarRows::GetMergeActStarById(ToInt(info.itemId)));
    Give(StarEvent::Chest, item, WorkStars::OfChest(info));
}

static void Mark(const BaseItem& item, std::vector<std::string>& pictures) {
    const int id = ToInt(item.Info()->itemId);
    // Several reasons still give a single star, because they are joined before the picture is
    // added.
    bool chest = Runs(StarEvent::Chest) && StarRows::GetBoxActStarById(id, 1) > 0;
    bool site = Runs(StarEvent::Build) && WorkStars::IsToBuild(item);
    bool work = Runs(StarEvent::Stamina) && WorkStars::AsksForStamina(item);
    bool meal = Runs(StarEvent::Order) && StarRows::GetOrderActStarById(id) > 0;
    if (chest || site || work || meal)
        pictures.push_back(ItemRows::IconOf(kStar));
}

// The hooks are registered during static initialisation; the events are looked up only when a hook
// is called.
static const bool s_sources = [] {
    ItemCreateManager::arrived.Add(Came::Built, [](const ItemInfo& info, Object* site) {
        DropOver(*site->Get<BaseItem>(), WorkStars::OfSite(info, info.needTime));
    });
    // This one only answers with a number and adds nothing; it is 0 while Build is not running.
    CountTimeScript::stars.Add(MapKind::Main, [](const ItemInfo& info, int seconds) {
        return Runs(StarEvent::Build) ? WorkStars::OfSite(info, seconds) : 0;
    });
    ProducerItem::built.Add([](ProducerItem& item, int seconds) { DropOver(item, StarRows::GetBuildActStarByTime(seconds)); });
    ItemCreateManager::arrived.Add({Came::Made, Came::Begun}, ForMerge);
    ItemPrefaScript::emptied.Add([](const ItemPrefaScript& chest) {
        int stars = StarRows::GetBoxActStarById(ToInt(chest.Info()->itemId), 1);
        StarEvent::Of(StarEvent::Chest).Add(stars, chest.Owner().Position());
    });
    Orders::stars.Add([](int stars, Vec3 from) { StarEvent::Of(StarEvent::Order).Add(stars, from); });
    // Each point of stamina counts as one star: using 5 gives 5, provided that the event runs.
    BaseItem::tiLiUsed.Add(MapKind::Main, [](BaseItem& item, int stamina) { Give(StarEvent::Stamina, item, stamina); });
    BaseItem::marks.Add(MapKind::Main, Mark);
    return true;
}();
