#include "game/maps/island/TiLiSpringItem.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/Texts.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"

COMPONENT(TiLiSpringItem, IsolaItem);

static const bool s_class = IsolaItemCreateCtl::items.OfIds({"9200"}, Use<TiLiSpringItem>);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

constexpr int kTimes = 3;
constexpr const char* kGives = "2071";

void TiLiSpringItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    IsolaItem::updateItemSprite(tileInfo);
    if (tileInfo->limit)
        return;
    if (!m_tiliiteminfo) {
        Data().CreateTiLiItemInfo(tileInfo->localPos);
        m_tiliiteminfo = Data().GetTiliItemInfoByLocal(tileInfo->localPos);
    } else if (m_tiliiteminfo->localpos != tileInfo->localPos) {
        m_tiliiteminfo->localpos = tileInfo->localPos;
        Data().SaveIsolaStateInfo();
    }
    ShowState();
}

void TiLiSpringItem::ClickPrefaItem() {
    if (!m_tiliiteminfo)
        return IsolaItem::ClickPrefaItem();
    ClickAni();
    if (m_tiliiteminfo->GetIsCanCollect())
        CollectNow();
    else if (m_rest)
        m_rest->ClickForFree();
}

int TiLiSpringItem::TapHint() const { return m_tiliiteminfo ? Texts::tapToCollect : IsolaItem::TapHint(); }

void TiLiSpringItem::GoBackWork() {
    if (auto info = std::exchange(m_tiliiteminfo, nullptr))
        Data().RemoveTiliItemInfo(info);
    IsolaItem::GoBackWork();
}

// What finds no room stays in the spring, and doesn't count yet.
void TiLiSpringItem::CollectNow() {
    TiLiItemInfo& info = *m_tiliiteminfo;
    if (info.dropList.empty())
        info.dropList = {kGives, kGives};
    if (Board().CreateItemByList(info.dropList, m_tileInfo->localPos, Owner().Position()))
        Sounds::Play("drop_object");
    bool isEmpty = info.dropList.empty();
    if (isEmpty) {
        ++info.collecttime;
        info.lastcollecttime = Clock::Now();
    }
    Data().SaveIsolaStateInfo();
    if (isEmpty && info.collecttime >= kTimes) {
        PlayEffect("ItemBursts");
        return Owner().Send("DestroyItem");
    }
    ShowState();
}

void TiLiSpringItem::ShowState() {
    if (m_tiliiteminfo->GetIsCanCollect())
        return ShowItemTips(kGives);
    HideItemTips();
    if (!m_rest)
        ShowRest();
}

// The clock runs on into the second in which the spring gives again.
void TiLiSpringItem::ShowRest() {
    m_rest = CountTimeScript::Create(&Owner(), {
        .itemId = m_itemInfo->itemId,
        .left = [info = m_tiliiteminfo] { return info->GetLeftTime() + 1; },
        .hurry = [info = m_tiliiteminfo](int seconds) {
            info->lastcollecttime -= seconds;
            Data().SaveIsolaStateInfo();
        },
        .videos = std::make_shared<int>(0),
        .stop = {},
        .over = [this] {
            if (m_tiliiteminfo)
                ShowState();
        },
    });
    Object* times = Layouts::Create("springtimes", &m_rest->Owner());
    times->Find("num")->Get<Label>()->SetText(ToText(m_tiliiteminfo->collecttime) + "/" + ToText(kTimes));
}
