/*
 * Runs the bags that hold several things and drop them at a tap. What a bag holds lives in a saved
 * list, tied to the bag by its cell, and the bag on the map shares that record. updateItemSprite
 * finds or packs the record and keeps its cell up to date; ClickDressDrop empties it as far as
 * there is room; GoBackWork removes it from the list. A tap needs the record, so updateItemSprite
 * has to come first.
 */
#include "engine/core/Lists.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/Saved.h"
#include "game/core/Texts.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"

namespace {
struct DressDropInfo {
    std::string localPos;
    std::vector<std::string> dropItemList;
    RECORD(DressDropInfo, localPos, dropItemList);
    void AfterLoad() {
        // Things that the item table doesn't know are dropped at loading. A bag left with nothing
        // by this is then removed by s_read.
        std::erase_if(dropItemList, [](const std::string& thing) { return !ItemRows::GetItemInfoById(thing); });
    }
};

// A bag out of the tailor's wardrobe. Its bubble shows what comes first, so what is in it is settled when it arrives. A tap lets
// it fall onto free cells; what finds no room stays in the bag.
class DressBag : public ItemPrefaScript {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void GoBackWork() override;
    void ClickDressDrop();

private:
    void CreateDressDropInfo();

    Rec<DressDropInfo> m_dressDropInfo;
};
}
COMPONENT(DressBag, ItemPrefaScript);

constexpr int kBag = 14;

static Saved<std::vector<Rec<DressDropInfo>>> s_bags{"dressdropList", WhenMissing::CreateEmpty, {39, "dressDropList"}};

// A bag whose record tells of nothing in it is packed anew.
static const bool s_read = s_bags.onRead.Add([] {
    std::erase_if(s_bags, [](const auto& bag) { return !bag || bag->dropItemList.empty(); });
});

static const bool s_class = ItemCreateManager::items.OfKind(kBag, Use<DressBag>);
static const bool s_tap = ItemCreateManager::taps.OfKind(kBag, [](BaseItem& bag) {
    bag.Owner().Get<DressBag>()->ClickDressDrop();
    return true;
}, Texts::tapToCollect);

void DressBag::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    ItemPrefaScript::updateItemSprite(tileInfo);
    if (!m_dressDropInfo)
        CreateDressDropInfo();
    // The cell is the key by which the bag is found after loading, so a moved bag must be saved
    // under its new one.
    if (m_dressDropInfo->localPos != tileInfo->localPos) {
        m_dressDropInfo->localPos = tileInfo->localPos;
        s_bags.Save();
    }
    if (!tileInfo->limit && !m_dressDropInfo->dropItemList.empty())
        ShowItemTips(m_dressDropInfo->dropItemList.front());
}

void DressBag::CreateDressDropInfo() {
    // A saved record for this cell wins, so a reload doesn't draw the contents again. Only without
    // one are they drawn from dropId, and saved at once.
    m_dressDropInfo = First(s_bags, [this](const auto& bag) { return bag->localPos == m_tileInfo->localPos; });
    if (m_dressDropInfo)
        return;
    auto inside = CommonUtils::AddCreateItemToList(DropRows::GetDropItemList(m_itemInfo->dropId));
    m_dressDropInfo = std::make_shared<DressDropInfo>(DressDropInfo{m_tileInfo->localPos, inside});
    s_bags.push_back(m_dressDropInfo);
    s_bags.Save();
}

void DressBag::GoBackWork() {
    // The member is cleared in the same step, so an object used again for another bag packs or
    // finds a record of its own. Saving is skipped when nothing was removed.
    if (std::erase(s_bags, std::exchange(m_dressDropInfo, nullptr)))
        s_bags.Save();
    ItemPrefaScript::GoBackWork();
}

void DressBag::ClickDressDrop() {
    // This is a reference into the saved record: whatever the board takes off the list is gone
    // from the bag as well, and the Save below keeps the rest.
    auto& inside = m_dressDropInfo->dropItemList;
    if (!Board().CreateItemByList(inside, m_tileInfo->localPos, Owner().Position()))
        return;
    Sounds::Play("drop_object");
    if (inside.empty()) {
        PlayEffect("ItemBursts");
        Owner().Send("DestroyItem");
        return;
    }
    s_bags.Save();
    ShowItemTips(inside.front());
}
