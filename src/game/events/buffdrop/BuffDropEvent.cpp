/*
 * Turns spent stamina into timed rains during which dropped items are swapped for the next step of
 * their merge chain. Stamina reaches AddBuffDropCostTili, which adds it to tiliSum, and TakeLevels
 * trades that sum for rows of the level table and lengthens the buff. While buff time is left,
 * Better rewrites lists of drops and notes each swap in m_bettered, which ShowBettered uses up
 * when the items land. DryUp takes idle points back through the same AddBuffDropCostTili. The
 * handlers check IsOpen() before they touch run.
 */
#include "game/events/buffdrop/BuffDropEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/input/Collider.h"
#include "game/board/BaseItem.h"
#include "game/board/Goods.h"
#include "game/board/ItemSprite.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/Calendar.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/Weighted.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/net/Platfrom.h"
#include "game/ui/DialogManager.h"

static Table<BuffDropLevelInfo> s_levels("buffDropLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<BuffDropEvent>();

BuffDropEvent& BuffDropEvent::Instance() {
    static BuffDropEvent event;
    return event;
}

const std::vector<Rec<BuffDropLevelInfo>>& BuffDropEvent::Levels() { return s_levels.Rows(); }

// The server says for which players it is.
bool BuffDropEvent::IsForPlayer() {
    // Without a calendar entry the answer is no. Otherwise activity_param is a comma-separated
    // list, and the player's VipUser() value must equal one whole element: "1,12" lets in 1 and
    // 12, but not 2.
    Rec<ActivityServerInfo> entry = Calendar::Find(kId);
    return entry && Holds(Split(entry->activity_param, ','), ToText(Platfrom::Instance().VipUser()));
}

BuffDropEvent::BuffDropEvent()
    : EventOf({.order = 43, .ids = {kId}, .length = Clock::kDay, .window = 75600, .mayBegin = IsForPlayer, .dialog = "OpenBuffDropDlg",
               .popup = 40, .button = "buffDropbtn", .place = 43, .begins = EventType::OPENBUFFDROPEVENT,
               .ends = EventType::CLOSEBUFFDROPEVENT},
              "buffdropinfo", {62, "buffDropInfo"}) {
    Hooks::tiLiSpent.Add(MapKind::Main, [this](int stamina) { AddBuffDropCostTili(stamina); });
    EventItems::StaminaRises(43, "buffTili", MapKind::Main, [this] { return IsOpen() && !BuffDropIsMaxLevel(); });
    Hooks::eachSecond.Add([this] { DryUp(); });
    KanFaItem::rolled.Add(GetPlan().order, [this](const KanFaItem&, std::vector<std::string>& drops) { Better(drops); });
    Goods::eventBetters.Add([this](Goods::List& goods) { Better(goods); });
    ItemCreateManager::arrived.Add(Came::Dropped, [this](const ItemInfo&, Object* item) { ShowBettered(*item); });
}

void BuffDropEvent::Prepare(const ActivityServerInfo&) {
    run->curTime = Clock::Now();
    Store::SetInt("buffdroptime", 0);
}

const BuffDropLevelInfo& BuffDropEvent::Next() const {
    // Levels are taken in table order, so the number already taken is the index of the next one.
    // With all taken it stays on the last row, which keeps the index in range.
    return *Levels()[std::min(run->getLevelList.size(), Levels().size() - 1)];
}

int64_t BuffDropEvent::GetBuffLeftTime() const {
    // The clamp keeps a buff that has run out at 0 rather than below it, and no buff outlasts the
    // event.
    return run ? std::clamp<int64_t>(run->buffTime - Clock::Since(run->buffStartTime), 0, LeftTime()) : 0;
}

void BuffDropEvent::AddBuffDropCostTili(int stamina) {
    if (!IsOpen() || BuffDropIsMaxLevel())
        return;
    // DryUp passes negative amounts, so the sum is held at 0. Setting curTime restarts the idle
    // clock, whether points were gained or lost.
    run->tiliSum = std::max(0, run->tiliSum + stamina);
    run->curTime = Clock::Now();
    TakeLevels();
    run.Save();
    GiftTrack::changed();
}

std::pair<int, int> BuffDropEvent::Goal() const {
    return BuffDropIsMaxLevel() ? std::pair{0, 0} : std::pair{run->tiliSum, Next().needTili};
}

// More rain while it rains makes it last longer.
void BuffDropEvent::TakeLevels() {
    while (!BuffDropIsMaxLevel() && run->tiliSum >= Next().needTili) {
        // The row's values are read before push_back, because from then on Next() is the following
        // row. One large amount can take several levels: with needs of 10 and 15, a sum of 30
        // takes both and leaves 5.
        int seconds = Next().time * 60;
        run->tiliSum -= Next().needTili;
        // A rain that has ended starts afresh from now. One that still runs keeps its start and
        // gets a longer buffTime: 2 minutes left and a row of 5 make 7.
        if (GetBuffLeftTime() == 0) {
            run->buffStartTime = Clock::Now();
            run->buffTime = 0;
        }
        run->buffTime += seconds;
        run->getLevelList.push_back(Next().id);
        ShowNow();
    }
}

void BuffDropEvent::DryUp() {
    if (!IsOpen() || BuffDropIsMaxLevel() || run->tiliSum == 0 || Next().reduceTime == 0)
        return;
    // With a reduceTime of 5, 650 idle seconds cost 650 / 300 = 2 points, and never more than
    // there are. A reduceTime of 0 has been sorted out above, as it would divide by zero.
    if (int64_t lost = Clock::Since(run->curTime) / (Next().reduceTime * 60); lost > 0)
        AddBuffDropCostTili(-int(std::min<int64_t>(lost, run->tiliSum)));
}

int BuffDropEvent::GetBuffDropNum(const BuffDropLevelInfo& level) {
    std::vector<int> weights;
    for (const std::string& weight : Split(level.weight, ','))
        weights.push_back(ToInt(weight));
    // The two lists run in parallel: for upNum "1,2" and weight "70,30", place 1 gives 2. A upNum
    // list shorter than the weights makes at() throw when a place beyond it is drawn.
    return ToInt(Split(level.upNum, ',').at(size_t(Weighted::PickPlace(weights))));
}

// Only what can be merged has a next step.
void BuffDropEvent::Better(std::vector<std::string>& drops) {
    if (!IsOpen() || GetBuffLeftTime() == 0 || run->getLevelList.empty())
        return;
    std::vector<std::string> candidates;
    for (size_t i = 0; i < drops.size(); ++i)
        if (Rec<ItemInfo> item = ItemRows::GetItemInfoById(drops[i]); item && !item->composeId.empty())
            candidates.push_back(ToText(int(i)) + "," + ToText(item->weight));
    // The level last taken decides the number; the list isn't empty here, so the index can't fall
    // below 0. A picked candidate is struck off, so no drop moves up more than one step in a call.
    for (int left = GetBuffDropNum(*Levels()[std::min(run->getLevelList.size(), Levels().size()) - 1]); left > 0 && !candidates.empty(); --left) {
        std::string picked = Weighted::PickInOrder(candidates);
        std::string& drop = drops[size_t(ToInt(picked))];
        // The old id must be noted before drop is overwritten, since ShowBettered needs both.
        m_bettered.push_back({ItemRows::GetItemInfoById(drop)->composeId, drop});
        drop = m_bettered.back().now;
        std::erase_if(candidates, [&](const std::string& entry) { return Split(entry, ',')[0] == picked; });
    }
}

// It lands as it was, and the rain works before the player's eyes.
void BuffDropEvent::ShowBettered(Object& item) {
    constexpr float kFlight = 0.5f, kWorks = 1;
    auto look = item.Get<BaseItem>();
    auto entry = std::ranges::find(m_bettered, look->Info()->itemId, &Bettered::now);
    if (entry == m_bettered.end())
        return;
    std::string before = entry->before;
    // The entry goes even if the rain has just ended, or it would wait and match a later item of
    // the same id.
    m_bettered.erase(entry);
    if (!IsOpen() || GetBuffLeftTime() == 0)
        return;
    item.Get<ItemSprite>()->Show(*ItemRows::GetItemInfoById(before), false);
    // The collider stays off for 1.5 seconds, until the item looks like what it already is.
    item.Get<Collider>()->SetEnabled(false);
    After(&item, kFlight, [look] { look->PlayEffect("PlentyDrops"); });
    After(&item, kFlight + kWorks, [look, &item] {
        item.Get<ItemSprite>()->Show(*look->Info(), false);
        item.Get<Collider>()->SetEnabled(true);
        look->PlayComoseEffect();
    });
}
