/*
 * Adapts the general felling of board items to islands: the steps come from the island tables and
 * the progress lives in a record per cell in the island's save. Items that need a bomb take
 * another way. A tap on an idle one asks first, ClickCaijiTree looks for a bomb, and Blast uses it
 * up, marks the work as begun and saves before the animation ends the step. Without a bomb the
 * camera goes to where bombs come from.
 */
#include "game/island/IsolaFelledItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/CollectUI.h"
#include "game/board/ItemPanel.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/island/IsolaDataCtl.h"
#include "game/island/IsolaItemCreateCtl.h"
#include "game/island/LandDialogs.h"
#include "game/offers/OneAddOnePay.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"

COMPONENT(IsolaFelledItem, FellingItem);

// The value itself isn't needed: initialising it registers this class for felling items before the
// board creates any.
static const bool s_class = IsolaItemCreateCtl::items.OfKind(ItemInfo::Felling, Use<IsolaFelledItem>);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

// Sorted by step, because Steps hands them on in this order and UsedUp takes the last row for the
// final step.
static std::vector<Rec<IsolaFelledInfo>> RowsOf(const std::string& itemId) {
    auto rows = IsolaExcelData::isolaFelledList.All([id = ToInt(itemId)](const auto& row) { return row.itemId == id; });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->step; });
    return rows;
}

std::vector<FellingItem::Step> IsolaFelledItem::Steps() const {
    std::vector<Step> steps;
    // A yuanDiItemId of 0 becomes an empty text, not "0", which would pass for an item.
    for (const auto& row : RowsOf(m_itemInfo->itemId))
        steps.push_back({row->needTiLi, row->needTime, row->dropId, 0, row->yuanDiItemId ? ToText(row->yuanDiItemId) : ""});
    return steps;
}

// Finds the record of this cell or adds a fresh one, so there is always something to write to.
FellingItem::Progress IsolaFelledItem::RecordAt(const std::string& cell) {
    m_felledStateInfo = Data().GetFelledStateInfo(cell);
    if (!m_felledStateInfo) {
        m_felledStateInfo = std::make_shared<IsolaFelledStateInfo>();
        m_felledStateInfo->itemId = ToInt(m_itemInfo->itemId);
        m_felledStateInfo->localplace = cell;
        Data().AddFelledStateInfo(m_felledStateInfo);
    }
    const Rec<IsolaFelledStateInfo>& info = m_felledStateInfo;
    // Each pointer leads to one field but shares ownership of the whole record, so the record
    // lives as long as the Progress does. Writing through them changes the island's state at once,
    // but only save stores it.
    return {.cell = {info, &info->localplace},
            .step = {info, &info->curStep},
            .state = {info, &info->state},
            .seconds = {info, &info->cdTime},
            .began = {info, &info->preTime},
            .videos = {info, &info->watchTvTime},
            .drops = {info, &info->dropList},
            .save = [] { Data().SaveIsolaStateInfo(); }};
}

void IsolaFelledItem::RemoveRecord() { Data().RemoveFelledStateInfo(std::exchange(m_felledStateInfo, nullptr)); }

// Who has got a little way on an island may like some help.
void IsolaFelledItem::Begun(const Step&) {
    constexpr int kFromStar = 3, kWithout = 300;
    auto island = Data().Island();
    if (island && island->activityId != kWithout && Data().isolaStateInfo->starLevel >= kFromStar)
        OneAddOnePayDataCtl::Instance().UpdateOneAddOnePayIsOpen();
}

std::string IsolaFelledItem::UsedUp(const Step& last) {
    auto rows = RowsOf(m_itemInfo->itemId);
    // It grows back if its last row has kid 1, WaitsUnderClouds denies it and the board lists
    // fewer than two of it. With two there, the cell gets what the last step leaves instead.
    bool growsBack = !rows.empty() && rows.back()->kid == 1 && !Data().WaitsUnderClouds(m_itemInfo->itemId) &&
                     Board().GetItemListByItemId(m_itemInfo->itemId).size() < 2;
    EventManager::dispatchEvent(EventType::KANFAWANBIEVENT, m_tileInfo->localPos);
    return growsBack ? m_itemInfo->itemId : last.leaves;
}

// Boulders and bombs

constexpr int kUse = 660, kNoBomb = 97001;

// With isFree, items on a limited tile are passed over. The first match is taken, and null means
// there is none.
static Object* Find(const ItemCreateFactory& board, const char* itemType, bool isFree) {
    auto found = board.Where([=](const MapTileInfo& tile, const ItemInfo& info) {
        return info.itemType == itemType && !(isFree && tile.limit);
    });
    return found.empty() ? nullptr : found.front();
}

// The first bombs are explained.
void IsolaFelledItem::ExplainBombs() {
    auto island = Data().Island();
    // The exchange has to stay last: it sets the mark only when all the other conditions hold, so
    // a tap on another item doesn't use up the explanation.
    if (!island || m_itemInfo->itemType != "2022" || *Work().state != Progress::Done || std::exchange(island->isOpenShowPanel, true))
        return;
    Data().SaveIsolaStateInfo();
    PopupQueue::OpenDiaogByName("LandTypeThreeDesc", LandDialogs::Trade, [] { return DialogManager::Open("LandTypeThreeDesc"); });
}

void IsolaFelledItem::ClickPrefaItem() {
    ExplainBombs();
    // Only an idle item on an unlimited tile asks for a bomb. Work that is running or done goes
    // the usual way.
    if (!NeedsBomb() || m_tileInfo->limit || *Work().state != Progress::Idle)
        return FellingItem::ClickPrefaItem();
    ClickAni();
    Sounds::Play("object_tap");
    Object* panel = ItemPanel::Toggle("CollectUI", &Owner());
    if (!panel)
        return;
    panel->Find("view/collbtn/row/text")->Get<Label>()->SetText(CommonUtils::SetLanguageText(kUse));
    auto* question = panel->Get<CollectUI>();
    // The bomb's picture is found by number: an itemId of 5012 shows item 5010, with a cost of 1.
    question->UpdateCost(ToText(ToInt(m_itemInfo->itemId) - 2), "1");  // as the item table has them
    question->collectCallBack = [this] { ClickCaijiTree(); };
}

int IsolaFelledItem::TapHint() const {
    // These are the conditions under which ClickPrefaItem asks for a bomb, so the two have to
    // change together.
    return NeedsBomb() && !m_tileInfo->limit && *Work().state == Progress::Idle ? kNoBomb : FellingItem::TapHint();
}

// Who has no bomb is led to where they are.
void IsolaFelledItem::ClickCaijiTree() {
    DestroyPanel();
    // A bomb has to lie on an unlimited tile to be used, whereas the place to look for one may be
    // limited.
    if (Object* bomb = Find(Board(), "2020", true))
        return Blast(*bomb);
    Hooks::showTip(kNoBomb);
    if (Object* store = Find(Board(), "2022", false)) {
        EventManager::dispatchEvent(EventType::MOVECAMERA, store->Position());
        store->Send("ShowJianTou", 3.f);
    }
}

// The bomb is used up and the work begun before anything flies: whoever leaves meanwhile finds the boulder cleared.
void IsolaFelledItem::Blast(Object& bomb) {
    // The look is copied first, since the bomb itself is destroyed in the next step and something
    // still has to fly.
    Object* flying = bomb.CopyLook(&Board().Owner());
    bomb.Send("DestroyItem");
    *Work().seconds = 0;
    *Work().began = Clock::Now();
    *Work().state = Progress::Working;
    Work().save();
    // The boulder may be gone when the bomb lands, so the flying copy is destroyed before self is
    // tested; otherwise it would stay on the board.
    JumpTo(flying, Owner().Position(), 1.2f, 1, 0.5f).OnEnd([self = Ref<IsolaFelledItem>(this), flying = Ref<Object>(flying)] {
        flying->Destroy();
        if (!self)
            return;
        Sounds::Play("dafuweng_zhadan11012");
        self->PlayEffect("ItemBursts");
        self->EndStep();
        // The state is read again after the half second, as a tap may have collected the result by
        // then. The base method is called directly to skip the bomb question and the explanation.
        After(&self->Owner(), 0.5f, [self] {
            if (*self->Work().state == Progress::Done)
                self->FellingItem::ClickPrefaItem();
        });
    });
}
