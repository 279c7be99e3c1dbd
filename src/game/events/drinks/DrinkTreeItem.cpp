// Fruit trees of the juice bar. A tap shakes the fruit onto free cells; what finds no room stays on the tree, wherever it
// is moved.

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/Models.h"
#include "game/core/SaveSlot.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"

namespace {
struct DrinkDropInfo {
    std::string itemId;
    std::string localPos;
    std::string nextId;
    std::vector<std::string> dropList;
    RECORD(DrinkDropInfo, itemId, localPos, nextId, dropList);
};

// A tree without a record here counts as untouched; Full() makes up its content when it is needed.
struct DrinkTrees {
    static DrinkTrees& Instance() {
        static DrinkTrees trees;
        return trees;
    }
    // Those that have given a part of their fruit
    Saved<std::vector<Rec<DrinkDropInfo>>> shaken{"makedrinkdropinfo", WhenMissing::CreateEmpty, {60, "makeDrinkDropList"}};
};

class DrinkTreeItem : public ItemPrefaScript {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void GoBackWork() override;
    void DropDrinkYuanliao();

private:
    // Null while the tree is untouched. Otherwise it is the very record that stands in Shaken(),
    // so a change to it needs only a Save.
    Rec<DrinkDropInfo> m_drinkDropInfo;
};
}
COMPONENT(DrinkTreeItem, ItemPrefaScript);

static const bool s_model = Models::Add<DrinkTrees>(42);
static const bool s_class = ItemCreateManager::items.OfIds({"10624", "10634", "10644"}, Use<DrinkTreeItem>);
static const bool s_tap = ItemCreateManager::taps.OfIds({"10624", "10634", "10644"}, [](BaseItem& tree) {
    tree.Owner().Get<DrinkTreeItem>()->DropDrinkYuanliao();
    return true;
}, Texts::tapToCollect);

static auto& Shaken() { return DrinkTrees::Instance().shaken; }

static Rec<DrinkDropInfo> Full(const MapTileInfo& tile) {
    constexpr size_t kFruit = 10;
    // The fruit's id follows the tree's: 10624 bears ten of 10625.
    std::string fruit = ToText(ToInt(tile.itemId) + 1);
    return std::make_shared<DrinkDropInfo>(
        DrinkDropInfo{tile.itemId, tile.localPos, fruit, std::vector<std::string>(kFruit, fruit)});
}

void DrinkTreeItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    // Only the first call looks for a record, and it must do so before the base takes over the
    // tile, after which m_tileInfo is set.
    if (!m_tileInfo)
        m_drinkDropInfo = First(Shaken(), [&](const auto& tree) {
            return tree->localPos == tileInfo->localPos && tree->itemId == tileInfo->itemId;
        });
    ItemPrefaScript::updateItemSprite(tileInfo);
    // Records are found by position and id. One that kept the old position would be missed at the
    // next load, and the tree would be full again.
    if (m_drinkDropInfo && m_drinkDropInfo->localPos != tileInfo->localPos) {
        m_drinkDropInfo->localPos = tileInfo->localPos;
        Shaken().Save();
    }
    if (!tileInfo->limit)
        ShowItemTips(Full(*tileInfo)->nextId);
}

void DrinkTreeItem::GoBackWork() {
    // With no record nothing is erased and nothing saved.
    if (std::erase(Shaken(), std::exchange(m_drinkDropInfo, nullptr)))
        Shaken().Save();
    ItemPrefaScript::GoBackWork();
}

void DrinkTreeItem::DropDrinkYuanliao() {
    auto tree = m_drinkDropInfo ? m_drinkDropInfo : Full(*m_tileInfo);
    // What was placed leaves dropList, so the rest is what still hangs on the tree. On failure the
    // tree stays as it was, without sound or record.
    if (!Board().CreateItemByList(tree->dropList, tree->localPos, Owner().Position()))
        return;
    Sounds::Play("drop_object");
    if (tree->dropList.empty()) {
        PlayEffect("ItemBursts");
        Owner().Send("DestroyItem");
        return;
    }
    // The old value is null only at the first partial shake, so the record enters the list once;
    // later shakes just save it.
    if (!std::exchange(m_drinkDropInfo, tree))
        Shaken().push_back(tree);
    Shaken().Save();
}
