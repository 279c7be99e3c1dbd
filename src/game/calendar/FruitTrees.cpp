/*
 * Remembers which merged trees have been partly shaken, and drops their fruit onto the board. Each
 * FruitTrees enters its tree ids in a shared list, through which an item on the map finds its
 * owner. An untouched tree has no record: its fruit is grown at the tap, and a record is kept if
 * some of it finds no room.
 */
#include "game/calendar/FruitTrees.h"

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"

namespace {
class FruitTreeItem : public ItemPrefaScript {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void GoBackWork() override;
    void Shake();

private:
    FruitTrees& Trees() const { return FruitTrees::Of(m_tileInfo->itemId); }

    Rec<FruitTrees::Shaken> m_shaken;
};
}
COMPONENT(FruitTreeItem, ItemPrefaScript);

static std::vector<std::pair<std::string, FruitTrees*>>& Known() {
    static std::vector<std::pair<std::string, FruitTrees*>> known;
    return known;
}

FruitTrees::FruitTrees(std::vector<std::string> trees, const std::string& key, DocumentMember::Place place, Grow grow)
    : shaken(key, WhenMissing::CreateEmpty, std::move(place)), m_trees(std::move(trees)), m_grow(std::move(grow)) {
    // The list holds bare pointers and nothing takes them out, so a FruitTrees must live as long
    // as its trees can ask for it.
    for (const std::string& tree : m_trees)
        Known().emplace_back(tree, this);
    ItemCreateManager::items.OfIds(m_trees, Use<FruitTreeItem>);
    ItemCreateManager::taps.OfIds(m_trees, [](BaseItem& tree) {
        tree.Owner().Get<FruitTreeItem>()->Shake();
        return true;
    }, Texts::tapToCollect);
}

FruitTrees& FruitTrees::Of(const std::string& tree) {
    return *First(Known(), [&](const auto& known) { return known.first == tree; }).second;
}

// Tree 12105 bears fruit 12106.
std::string FruitTrees::FruitOf(const std::string& tree) { return ToText(ToInt(tree) + 1); }

Rec<FruitTrees::Shaken> FruitTrees::Full(const std::string& tree, const std::string& place) const {
    return std::make_shared<Shaken>(Shaken{tree, place, FruitOf(tree), m_grow(FruitOf(tree))});
}

void FruitTreeItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    auto& all = FruitTrees::Of(tileInfo->itemId).shaken;
    // The place finds the record only while m_tileInfo is unset. After that the item holds its
    // record, and a place that differs from it means that the tree was moved.
    if (!m_tileInfo)
        m_shaken = First(all, [&](const auto& tree) { return tree->localPos == tileInfo->localPos && tree->itemId == tileInfo->itemId; });
    ItemPrefaScript::updateItemSprite(tileInfo);
    if (m_shaken && m_shaken->localPos != tileInfo->localPos) {
        m_shaken->localPos = tileInfo->localPos;
        all.Save();
    }
    if (!tileInfo->limit)
        ShowItemTips(FruitTrees::FruitOf(tileInfo->itemId));
}

void FruitTreeItem::GoBackWork() {
    // The item lets go of its record in the same step. An untouched tree has none, so nothing is
    // saved.
    if (std::erase(Trees().shaken, std::exchange(m_shaken, nullptr)))
        Trees().shaken.Save();
    ItemPrefaScript::GoBackWork();
}

void FruitTreeItem::Shake() {
    auto tree = m_shaken ? m_shaken : Trees().Full(m_tileInfo->itemId, m_tileInfo->localPos);
    if (!Board().CreateItemByList(tree->dropList, tree->localPos, Owner().Position()))
        return;
    Sounds::Play("drop_object");
    if (tree->dropList.empty()) {
        PlayEffect("ItemBursts");
        Owner().Send("DestroyItem");
        return;
    }
    // The first shake that leaves fruit adds the record. Later ones change that same record, so
    // saving is enough.
    if (!std::exchange(m_shaken, tree))
        Trees().shaken.push_back(tree);
    Trees().shaken.Save();
}
