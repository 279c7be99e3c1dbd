#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/Deliveries.h"
#include "game/core/Models.h"
#include "game/core/Saved.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"

constexpr const char* kSnow = "234";

namespace {
// What still waits over something of snow, found by its cell
struct ItemDropInfo {
    std::string itemId;
    std::string localPos;
    std::vector<std::string> ItemDropList;
    RECORD(ItemDropInfo, itemId, localPos, ItemDropList);
};

struct SnowDrops {
    static SnowDrops& Instance() {
        static SnowDrops drops;
        return drops;
    }
    Saved<std::vector<Rec<ItemDropInfo>>> list{"itemdropinfo", WhenMissing::Skip, {77, "itemDropInfoList", "", WhenAbsent::Clear}};
};

// Some of what is merged out of snow has had one more thing in it: the row's `dropId` is that thing. It falls out by itself,
// or waits in a bubble until there is room.
class SnowItem : public ItemPrefaScript {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    bool CanMerge() const override { return !m_drop && ItemPrefaScript::CanMerge(); }  // or it would be lost
    void ClickPrefaItem() override;
    int TapHint() const override { return m_drop ? Texts::tapToCollect : ItemPrefaScript::TapHint(); }
    void GoBackWork() override;
    void ItemOrtherDrop();

private:
    void Drop();
    void Forget();

    Rec<ItemDropInfo> m_drop;
};
}
COMPONENT(SnowItem, ItemPrefaScript);

static auto& Waiting() { return SnowDrops::Instance().list; }

static const bool s_model = Models::Add<SnowDrops>();
static const bool s_class = ItemCreateManager::items.OfFamily(kSnow, Use<SnowItem>);
static const bool s_merged = ItemCreateManager::arrived.Add({Came::Made}, [](const ItemInfo& info, Object* item) {
    if (info.itemType == kSnow && info.dropId)
        item->Get<SnowItem>()->ItemOrtherDrop();
});

void SnowItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    const bool isNew = !m_tileInfo;
    ItemPrefaScript::updateItemSprite(tileInfo);
    if (isNew) {
        m_drop = First(Waiting(), [&](const auto& drop) { return drop->localPos == tileInfo->localPos && drop->itemId == tileInfo->itemId; });
        if (m_drop && m_drop->ItemDropList.empty())
            Forget();
        if (m_drop)
            ShowItemTips(m_drop->ItemDropList.front());
    } else if (m_drop && m_drop->localPos != tileInfo->localPos) {
        m_drop->localPos = tileInfo->localPos;
        Waiting().Save();
    }
}

// It is the player's at once, and is seen half a second later.
void SnowItem::ItemOrtherDrop() {
    if (m_drop)
        return;
    m_drop = std::make_shared<ItemDropInfo>(ItemDropInfo{m_itemInfo->itemId, m_tileInfo->localPos, {ToText(m_itemInfo->dropId)}});
    Waiting().push_back(m_drop);
    Waiting().Save();
    updateCompose();
    After(&Owner(), 0.5f, [this] {
        if (m_drop)
            Drop();
    });
}

void SnowItem::ClickPrefaItem() {
    if (!m_drop)
        return ItemPrefaScript::ClickPrefaItem();
    ClickAni();
    Drop();
}

void SnowItem::Drop() {
    if (Board().CreateItemByList(m_drop->ItemDropList, m_tileInfo->localPos, Owner().Position()))
        Sounds::Play("drop_object");
    if (!m_drop->ItemDropList.empty())
        return ShowItemTips(m_drop->ItemDropList.front());
    Forget();
    HideItemTips();
    updateCompose();
}

void SnowItem::Forget() {
    std::erase(Waiting(), std::exchange(m_drop, nullptr));
    Waiting().Save();
}

// The snow melts, but what was in it comes by plane.
void SnowItem::GoBackWork() {
    if (m_drop) {
        for (const std::string& thing : m_drop->ItemDropList)
            Deliveries::Main().Await(thing);
        Forget();
    }
    ItemPrefaScript::GoBackWork();
}
