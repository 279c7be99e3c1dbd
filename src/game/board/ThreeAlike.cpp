#include "game/board/ThreeAlike.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <ranges>
#include <tuple>
#include <unordered_map>
#include <utility>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/MergeRule.h"
#include "game/board/UseBaoshi.h"
#include "game/core/BoxModel.h"
#include "game/core/BuildModel.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"

namespace {
struct Shown {
    Ref<const Object> thing;
    bool comesBeside;  // no two lay side by side yet

    bool operator==(const Object* other) const { return thing.Get() == other; }
};
}
static std::vector<Shown> s_shown;  // since the last merge
constexpr size_t kLeads = 3;        // to one kind, and then come others

void ThreeAlike::BeginAnew(const Object* with) { s_shown = {{with, false}}; }
bool ThreeAlike::WasShown(const Object* thing) { return thing && Holds(s_shown, thing); }

static const bool s_hears = BaseMoveCtl::merged.Add({MapKind::Main, MapKind::Island, MapKind::Other},
                                                    [](const BaseMoveCtl::Merge&, ItemCreateFactory&) { ThreeAlike::BeginAnew(); });

struct ThreeAlike::Kind {
    const ItemInfo* item;
    int rank = 0;
    Vec2 view = {};  // so far apart may lie what it shows
    std::vector<Thing> things = {};
    std::vector<int> beside = {};  // how many lie beside each
    bool isTogether = false;       // three side by side
    std::vector<Step> steps = {};  // the best first; of those that lie together only when they are chosen
    Objects shown = {};

    void FindPlace();
    void FindSteps();
    void FindShown();
    std::optional<Step> StepOf(size_t one) const;
    bool IsInView(Vec2 way) const { return std::abs(way.x) < view.x && std::abs(way.y) < view.y; }
    bool Merges() const { return isTogether || !steps.empty(); }
    auto Order() const {
        const Step best = steps.empty() ? Step{} : steps.front();
        const bool needsWildcard = !things.empty() && things.back().isWild;
        return std::tuple(!Merges(), things.empty(), shown.size() >= kLeads, needsWildcard, best.isFar, rank, best.comesBeside, best.way);
    }
};

// Which ones the asker wants, with all that can merge just now. On a board that isn't shown that is told by what is saved of it; what
// is full or worked there turns out when the player comes.
std::vector<ThreeAlike::Kind> ThreeAlike::KindsOn(const GameMapInfoManager& map, const Rank& rank) {
    std::vector<Kind> kinds;
    std::unordered_map<const ItemInfo*, size_t> known;  // each kind has one row
    const auto kindOf = [&](const ItemInfo& item) {
        const auto [at, isNew] = known.try_emplace(&item, kinds.size());
        if (isNew)
            kinds.push_back({&item, MergeRule::MayMake(item.composeId) ? rank(item) : -1});
        return kinds[at->second].rank < 0 ? nullptr : &kinds[at->second];
    };
    std::vector<Thing> wildcards;
    const auto isWild = [](const ItemInfo& item) { return item.itemId == ItemIds::wildcard; };
    const auto counts = [&](const ItemInfo& item) { return isWild(item) || kindOf(item); };
    const auto add = [&](const ItemInfo& item, const MapTileInfo& tile, const Object* object) {
        const Cell cell = Cell::Of(tile.localPos);
        (isWild(item) ? wildcards : kindOf(item)->things).push_back({cell, Grid::ToWorld(cell).XY(), object, isWild(item)});
    };
    if (const auto board = ItemCreateFactory::Shown(); board && &board->Map() == &map) {
        for (const Object* object : board->Where([&](const MapTileInfo& tile, const ItemInfo& item) { return !tile.limit && counts(item); }))
            if (const auto thing = object->Get<BaseMoveCtl>(); thing->IscanCompos || isWild(*thing->Info()))
                add(*thing->Info(), *thing->Tile(), object);
    } else {
        for (const auto& [cell, tile] : map.m_openDic) {
            const Rec<ItemInfo> item = tile->IsOpen() && !tile->limit && !tile->Empty() ? ItemRows::GetItemInfoById(tile->itemId) : nullptr;
            if (item && counts(*item) && !BuildModel::Instance().GetBuildinfoByLocalPos(cell) && !BoxModel::Instance().GetBoxStateInfo(cell))
                add(*item, *tile, nullptr);
        }
    }
    for (Kind& kind : kinds)
        if (const std::string& made = kind.item->composeId;
            kind.things.size() == 2 && ItemRows::GetItemInfoById(made)->IsFriend() && !UseBaoshi::IsRefused(made))
            std::ranges::copy(wildcards, std::back_inserter(kind.things));
    return kinds;
}

static bool LieSideBySide(Cell a, Cell b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y) == 1; }

bool ThreeAlike::ArePair(const Thing& one, const Thing& other) {
    return LieSideBySide(one.cell, other.cell) && !one.isWild && !other.isWild;
}

// How far apart two may lie when the map is led to them and one sees both
static Vec2 BetweenRims() {
    constexpr Vec2 kWithoutRims{0.65f, 0.5f};  // wishes and buttons lie over the sides
    const Rect shown = View::ShownNow();
    return {shown.w * kWithoutRims.x, shown.h * kWithoutRims.y};
}

// Once it is taken away, it merges on all that still have another one beside them.
std::optional<ThreeAlike::Step> ThreeAlike::Kind::StepOf(size_t one) const {
    std::optional<Step> pair, single;
    int singlesInView = 0;
    for (size_t other = 0; other < things.size(); ++other) {
        if (other == one || things[other].isWild)
            continue;
        const Vec2 way = things[other].place - things[one].place;
        const bool isSingle = beside[other] == int(ArePair(things[one], things[other]));
        singlesInView += isSingle && IsInView(way);
        if (auto& nearest = isSingle ? single : pair; !nearest || way.Length() < nearest->way)
            nearest = {one, other, !IsInView(way), isSingle, false, way.Length()};
    }
    if (pair)
        pair->inVain = singlesInView > 0;
    if (single)
        single->isFar = singlesInView < 2;
    if (things[one].isWild && !pair && single)  // the two come together first
        single->isFar = single->inVain = true;
    const bool isAlone = beside[one] == 0;
    return isAlone && single && (!pair || (pair->isFar && !single->isFar)) ? single : pair;
}

void ThreeAlike::Kind::FindPlace() {
    if (things.size() < 3)
        return;
    for (const Thing& one : things)
        beside.push_back(int(std::ranges::count_if(things, [&](const Thing& other) { return ArePair(one, other); })));
    isTogether = std::ranges::max(beside) >= 2;
    if (!isTogether)
        FindSteps();
    FindShown();
}

// What was shown before two lay side by side says nothing of the third.
void ThreeAlike::Kind::FindShown() {
    const bool comesBeside = !steps.empty() && steps.front().comesBeside;
    for (const auto& [thing, cameBeside] : s_shown)
        if (thing && (comesBeside || !cameBeside) && std::ranges::find(things, thing.Get(), &Thing::object) != things.end())
            shown.push_back(thing.Get());
}

void ThreeAlike::Kind::FindSteps() {
    for (size_t one = 0; one < things.size(); ++one)
        if (const auto step = StepOf(one))
            steps.push_back(*step);
    std::ranges::reverse(steps);  // of equal ones players remember best where the last has come to lie
    std::ranges::stable_sort(steps, {}, [](const Step& step) { return std::pair(step.Order(), step.way); });
}

static bool IsWanted(const Object* thing) { return thing && thing->Get<BaseItem>()->IsWanted(); }

ThreeAlike::ThreeAlike(const GameMapInfoManager& map, const Rank& rank, Wanted wanted) {
    auto kinds = KindsOn(map, rank);
    const Vec2 view = BetweenRims();
    for (Kind& kind : kinds) {
        kind.view = view;
        kind.FindPlace();
    }
    std::ranges::stable_sort(kinds, {}, &Kind::Order);
    auto best = std::ranges::find_if(kinds, [](const Kind& kind) { return kind.Merges() && !IsWanted(kind.things.front().object); });
    if (best == kinds.end() && wanted == Wanted::Last)
        best = kinds.begin();
    if (best == kinds.end())
        return;
    if (best->isTogether)
        best->FindSteps();
    m_things = std::move(best->things);
    m_steps = std::move(best->steps);
    m_shown = std::move(best->shown);
}

ThreeAlike ThreeAlike::Like(const BaseItem& item) {
    return ThreeAlike(item.Board().Map(), [&](const ItemInfo& kind) { return kind.itemId == item.Info()->itemId ? 0 : -1; });
}

// Of those that weren't shown yet. What a finger gets takes long to find out, so only a few are asked.
const ThreeAlike::Step* ThreeAlike::Best(const Objects& shown) const {
    constexpr int kFew = 10;
    const Step* best = nullptr;
    int asked = 0;
    for (const Step& step : m_steps) {
        const Object* thing = m_things[step.thing].object;
        if (thing && Holds(shown, thing))
            continue;
        if (asked == kFew || (best && step.Order() != best->Order()))
            break;
        if (!thing || thing->Get<BaseItem>()->IsWithinReach())
            return &step;
        best = best ? best : &step;
        ++asked;
    }
    return best;
}

std::string ThreeAlike::First() const {
    const Step* best = Best({});
    return best ? m_things[best->thing].cell.Key() : "";
}

const ThreeAlike::Step* ThreeAlike::StepFrom(Cell cell) const {
    const auto step = std::ranges::find(m_steps, cell, [this](const Step& step) { return m_things[step.thing].cell; });
    return step == m_steps.end() ? nullptr : &*step;
}

// Where the last one goes, unless it lies there by now; then the next one, or the best once more
const ThreeAlike::Thing* ThreeAlike::AfterThese(const Objects& shown) const {
    const auto isLast = [&](const Step& step) { return !shown.empty() && m_things[step.thing].object == shown.back(); };
    if (const auto last = std::ranges::find_if(m_steps, isLast); last != m_steps.end())
        if (const Thing& goal = m_things[last->goal]; !LieSideBySide(m_things[last->thing].cell, goal.cell) && !Holds(shown, goal.object))
            return &goal;
    const Step* next = Best(shown);
    next = next ? next : Best({});
    return next ? &m_things[next->thing] : nullptr;
}

bool ThreeAlike::WasInVain() const { return m_shown.size() >= kLeads; }

std::string ThreeAlike::Next() const {
    if (WasInVain())  // and so were all others
        BeginAnew();
    const Thing* thing = AfterThese(WasInVain() ? Objects() : m_shown);
    if (!thing || !thing->object)
        return "";
    s_shown.push_back({thing->object, m_steps.front().comesBeside});
    return thing->cell.Key();
}

bool ThreeAlike::Merges(const std::string& cell) const {
    const Step* step = StepFrom(Cell::Of(cell));
    return step && !step->comesBeside;
}

bool ThreeAlike::LiesBesideAnother(const std::string& cell) const {
    return std::ranges::any_of(m_things, [own = Cell::Of(cell)](const Thing& thing) {
        return !thing.isWild && LieSideBySide(thing.cell, own);
    });
}

std::vector<std::string> ThreeAlike::With(const std::string& cell, int count) const {
    const Cell own = Cell::Of(cell);
    const Step* step = StepFrom(own);
    const Cell goal = step ? m_things[step->goal].cell : own;
    const Vec2 place = Grid::ToWorld(goal).XY();
    auto things = m_things;
    std::erase_if(things, &Thing::isWild);
    std::ranges::stable_sort(things, {}, [&](const Thing& thing) {
        const bool isApart = thing.cell != goal && !LieSideBySide(thing.cell, goal);
        return std::tuple(thing.cell != own, isApart, (thing.place - place).Length());
    });
    std::vector<std::string> cells;
    for (const Thing& thing : things | std::views::take(count))
        cells.push_back(thing.cell.Key());
    return cells;
}
