#include "game/board/Likes.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/land/ItemPrefaScript.h"

// As long as the magnet is in use a tap does nothing else.
void ItemPrefaScript::ClickPrefaItem() {
    if (!CommondInfo::usemagent || m_tileInfo->limit)
        return OrdinaryItem::ClickPrefaItem();
    ClickAni();
    Likes::Ask(*this);
}

void ItemPrefaScript::GatherLikes() {
    Likes::Gather(*this);
    if (auto& magnet = GameData::Instance().magnetInfo)
        magnet->UseMagnet();
}
