#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemPanel.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"

// As long as the magnet is in use a tap does nothing else.
void ItemPrefaScript::ClickPrefaItem() {
    if (!CommondInfo::usemagent || m_tileInfo->limit)
        return OrdinaryItem::ClickPrefaItem();
    ClickAni();
    if (!m_buildInfo)
        ShowUseMagnet();
}

void ItemPrefaScript::ShowUseMagnet() {
    constexpr int kGatherAll = 8356;
    size_t others = Board().GetObjsWithOutSelf(m_itemInfo->itemId, &Owner()).size();
    Object* panel = others > 0 ? ItemPanel::Toggle("MagnetUI", &Owner()) : nullptr;
    if (panel)
        panel->Find("view/text")->Get<Label>()->SetText(
            Replace(Texts::Of(kGatherAll), "|param1|", ToText(int(others) + 1)));
}

// What stands there changes places with them. The cells are known before anything moves.
void ItemPrefaScript::GatherLikes() {
    DestroyPanel();
    auto likes = Board().GetObjsWithOutSelf(m_itemInfo->itemId, &Owner());
    auto around = Board().Map().GetRoundsItems(Cell::Of(m_tileInfo->localPos), int(likes.size()), true);
    for (size_t i = 0; i < std::min(likes.size(), around.size()); ++i) {
        auto* like = likes[i]->Get<BaseMoveCtl>();
        Rec<MapTileInfo> cell = Board().Map().GetMapTileInfoByLocal(around[i]->localPos);
        if (cell == like->Tile())
            continue;
        if (Object* occupant = Board().GetItemByLocal(cell->localPos))
            like->SwitchItem(*like, *occupant->Get<BaseMoveCtl>());
        else
            like->moveToEmpty(cell);
    }
    Sounds::Play("object_release");
    if (auto& magnet = GameData::Instance().magnetInfo)
        magnet->UseMagnet();
}
