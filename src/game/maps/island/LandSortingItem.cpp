#include "game/maps/island/LandSortingItem.h"

#include <algorithm>
#include <cstdlib>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "engine/world/Grid.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemPanel.h"
#include "game/core/ItemIds.h"
#include "game/maps/island/IsolaItemCreateCtl.h"

COMPONENT(LandSortingItem, IsolaItem, ClickUseBtnEvent);

static const bool s_class = IsolaItemCreateCtl::items.OfIds({"9299"}, Use<LandSortingItem>);

void LandSortingItem::ClickPrefaItem() {
    if (m_tileInfo->limit)
        return IsolaItem::ClickPrefaItem();
    ClickAni();
    Sounds::Play("object_tap");
    ItemPanel::Toggle("LandSortingTips", &Owner());
}

// All but what belongs to its place, by kind and then as they were made.
std::vector<BaseMoveCtl*> LandSortingItem::GetAllCollectItems() const {
    static const std::string kStay[] = {FamilyIds::idols, "2008", FamilyIds::islanders, FamilyIds::ruins, FamilyIds::cliffs, FamilyIds::guides};
    std::vector<BaseMoveCtl*> items;
    for (Object* item : Board().Where([&](const MapTileInfo& tile, const ItemInfo& info) {
             return !tile.limit && &tile != m_tileInfo.get() && !info.IsObstacle() && !Holds(kStay, info.itemType);
         }))
        items.push_back(item->Get<BaseMoveCtl>());
    std::ranges::stable_sort(items, {}, [](const BaseMoveCtl* item) { return item->Info()->itemId; });
    return items;
}

// The nearest cells that are free or that one of them leaves, filled row by row from the back. Each step is a change of
// places like one that a finger makes, so the board is whole and saved at any moment.
void LandSortingItem::CollateItem(const std::vector<BaseMoveCtl*>& items, Cell centre, GameMapInfoManager& map) {
    std::map<std::string, BaseMoveCtl*> standsAt;
    std::vector<Cell> cells;
    for (BaseMoveCtl* item : items) {
        standsAt[item->Tile()->localPos] = item;
        cells.push_back(Cell::Of(item->Tile()->localPos));
    }
    for (const auto& tile : map.idleList)
        cells.push_back(Cell::Of(tile->localPos));
    std::ranges::stable_sort(cells, {}, [=](Cell cell) { return std::abs(cell.x - centre.x) + std::abs(cell.y - centre.y); });
    cells.resize(items.size());
    std::ranges::sort(cells, {}, [](Cell cell) { return std::pair(-cell.y, cell.x); });
    for (size_t i = 0; i < items.size(); ++i) {
        std::string from = items[i]->Tile()->localPos, to = cells[i].Key();
        if (from == to)
            continue;
        BaseMoveCtl* other = standsAt[to];
        if (other)
            items[i]->SwitchItem(*items[i], *other);
        else
            items[i]->moveToEmpty(map.GetMapTileInfoByLocal(to));
        standsAt[from] = other;
        standsAt[to] = items[i];
    }
}

// They are in order at once; what is seen is how they fly together and come out sorted.
void LandSortingItem::ClickUseBtnEvent() {
    constexpr float kTogether = 0.7f;
    DestroyPanel();
    auto items = GetAllCollectItems();
    Vec3 middle(View::Main()->Owner().Position().XY());
    for (BaseMoveCtl* item : items) {
        Object* flying = item->Owner().CopyLook(&Board().Owner());
        MoveTo(flying, middle, kTogether).SetEase(Ease::InOutQuad);
        ScaleTo(flying, 0.1f, kTogether).SetEase(Ease::InOutQuad);
        flying->Destroy(kTogether);
    }
    GameMapInfoManager& map = Board().Map();
    PlayEffect("ItemBursts");
    Sounds::Play("remover_use");
    Owner().Send("DestroyItem");
    CollateItem(items, Grid::At(middle), map);
    for (BaseMoveCtl* item : items) {
        item->Owner().SetLocalScale(0);
        After(&item->Owner(), kTogether, [=] { item->ComeOutOf(middle, false); });
    }
}
