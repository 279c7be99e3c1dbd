#include "game/land/SeeThrough.h"

#include <algorithm>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/JustCome.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemInfoBar.h"

COMPONENT(SeeThrough, Component);

void SeeThrough::Begin(Cell own, bool isLandmark) {
    m_isLandmark = isLandmark;
    m_cameAt = Clock::Time();
    FindHidden(own);
    if (!m_hidden.empty())
        Hooks::eachSecondAnywhere.Add(this, [this] { LetThrough(); });
}

// What stands there has its middle behind the picture, or right at a tree's top.
void SeeThrough::FindHidden(Cell own) {
    const Vec2 size = Owner().Size();
    constexpr float kHalfThing = 0.2f;
    Rect covered{-size.x * 0.36f, size.y * 0.2f, size.x * 0.72f, size.y * 0.65f + kHalfThing};
    const int far = int(2 * size.y / Grid::height);
    for (int x = 0; x <= far; ++x)
        for (int y = 0; y <= far; ++y)
            if (Cell behind = own + Cell{x, y}; x + y > 0 && covered.Holds((Grid::Stand(behind) - Owner().Position()).XY()))
                m_hidden.push_back(behind.Key());
}

std::set<std::string> SeeThrough::AllHidden() {
    std::set<std::string> hidden;
    for (const SeeThrough* sight : Scene::FindAll<SeeThrough>())
        hidden.insert(sight->m_hidden.begin(), sight->m_hidden.end());
    return hidden;
}

// What the player can use there, or none
static Rec<ItemInfo> ThingAt(const std::string& cell) {
    auto tile = ItemCreateFactory::Shown()->Map().GetMapTileInfoByLocal(cell);
    return tile && !tile->limit && !tile->Empty() ? ItemRows::GetItemInfoById(tile->itemId) : nullptr;
}

static bool HasSomethingToMerge(const std::string& cell) {
    Rec<ItemInfo> info = ThingAt(cell);
    return info && !info->composeId.empty() && !info->IsObstacle();
}

// A meal, a chest, what somebody has ready, or what has come since the landmark; but no coins and crops, which lie everywhere
bool SeeThrough::HasNews(const std::string& cell) const {
    static const std::set<int> kEveryday{ItemInfo::Pickup, ItemInfo::Crop, ItemInfo::FarmGood};
    Rec<ItemInfo> info = ThingAt(cell);
    if (!info || kEveryday.contains(info->kindType))
        return false;
    if (info->kindType == ItemInfo::Chest)
        return true;
    const Object* item = ItemCreateFactory::Shown()->GetItemByLocal(cell);
    if (!item)
        return false;
    const auto news = item->Get<JustCome>();
    const bool isNew = news && news->cell == cell && news->at > m_cameAt && !info->IsObstacle();
    return isNew || item->Get<BaseItem>()->TapHint() == Texts::tapToCollect;
}

static bool IsAnything(const Object&) { return true; }

// The cell of what the player is led to, or has touched
static std::string CellSpokenOf() {
    auto bar = Scene::Find<ItemInfoBar>();
    const BaseItem* item = bar ? bar->Item() : nullptr;
    return item ? item->Tile()->localPos : "";
}

// Landmarks are no obstacle: players know what lies about them, but not what has just come, nor what they are looking for.
void SeeThrough::LetThrough() {
    constexpr float kClear = 0.45f;
    const float high = Owner().Size().y;
    if (!ItemCreateFactory::Shown() || !View::ShownNow().Grown(high, high).Holds(Owner().Position().XY()))
        return;
    const bool through = std::ranges::any_of(m_hidden, [this, spokenOf = CellSpokenOf()](const std::string& cell) {
        return cell == spokenOf || (m_isLandmark ? HasNews(cell) : HasSomethingToMerge(cell));
    });
    if (std::exchange(m_isSeenThrough, through) == through)
        return;
    if (auto collider = PartOf<Collider>(&Owner()))
        collider->GiveWayTo(through ? IsAnything : nullptr);
    for (Sprite* part : Owner().AllDown<Sprite>()) {
        const float own = float(part->Tint().a) / 255;  // soft lights stay soft
        TintTo(part, part->Tint().WithAlpha(through ? own * kClear : own / kClear), 0.4f);
    }
}
