#include "game/land/DailyItem.h"

#include "engine/sound/Sounds.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/SpentItem.h"

COMPONENT(DailyItem, ItemPrefaScript);

void DailyItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    ItemPrefaScript::updateItemSprite(tileInfo);
    if (tileInfo->limit || Site())
        return;
    Remember();
    ShowPresent();
}

void DailyItem::Built() {
    ItemPrefaScript::Built();
    Remember();
    ShowPresent();
}

Task DailyItem::WatchTheDay() {
    for (;;) {
        co_await Seconds(1);
        if (Remembers() && !HasItemTips())
            ShowPresent();
    }
}

void DailyItem::ShowPresent() {
    std::string present = Remembers() ? Present() : "";
    if (present.empty())
        HideItemTips();
    else
        ShowItemTips(present);
}

int DailyItem::TapHint() const {
    return Remembers() && !Present().empty() ? Texts::tapToCollect : ItemPrefaScript::TapHint();
}

void DailyItem::ClickPrefaItem() {
    if (!Remembers())
        return ItemPrefaScript::ClickPrefaItem();
    ClickAni();
    if (std::string present = Present(); !present.empty())
        Take(present);
    else if (IsSpent())
        SpentItem::Offer(*this, [this] { ShowPresents(); });
    else
        ShowPresents();
}

// Without a free cell it stays chosen.
void DailyItem::Take(const std::string& present) {
    std::vector<std::string> presents{present};
    if (!Board().CreateItemByList(presents, m_tileInfo->localPos, Owner().Position()))
        return;
    Sounds::Play("drop_object");
    Taken();
    ShowPresent();
}
