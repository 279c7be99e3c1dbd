/*
 * Lets things on an island be felled in steps, with the progress kept in the island's record.
 * FellingItem runs the steps; this class feeds it the designers' rows through Steps(), lends it
 * the record's fields through RecordAt(), and decides in UsedUp() what stays at the end. Boulders
 * take a path of their own: a tap asks for a bomb, ClickCaijiTree looks for one, and Blast uses it
 * up and completes the step. Every change of progress goes through the record, so it outlasts the
 * object on the board.
 */
#include "game/maps/island/IsolaFelledItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/CollectUI.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandPopups.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/IsolaMapCreateCtl.h"
#include "game/shop/offers/OneAddOnePay.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/UITipsManager.h"

COMPONENT(IsolaFelledItem, FellingItem, ShowGuidArrowUI);

static const bool s_class = IsolaItemCreateCtl::items.OfKind(ItemInfo::Felling, Use<IsolaFelledItem>);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

static std::vector<Rec<IsolaFelledInfo>> RowsOf(const std::string& itemId) {
    auto rows = IsolaExcelData::isolaFelledList.All([id = ToInt(itemId)](const auto& row) { return row.itemId == id; });
    // The table's order is not relied on; steps have to come in ascending order because
    // FellingItem gets them as a plain list.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->step; });
    return rows;
}

std::vector<FellingItem::Step> IsolaFelledItem::Steps() const {
    std::vector<Step> steps;
    for (const auto& row : RowsOf(m_itemInfo->itemId))
        steps.push_back({row->needTiLi, row->needTime, row->dropId, 0, row->yuanDiItemId ? ToText(row->yuanDiItemId) : ""});
    return steps;
}

FellingItem::Progress IsolaFelledItem::RecordAt(const std::string& cell) {
    m_felledStateInfo = IslandCells::GetFelledStateInfo(cell);
    // The first look at a cell creates its record, so the fields handed out below have something
    // to point at.
    if (!m_felledStateInfo) {
        m_felledStateInfo = std::make_shared<IsolaFelledStateInfo>();
        m_felledStateInfo->itemId = ToInt(m_itemInfo->itemId);
        m_felledStateInfo->localplace = cell;
        IslandCells::AddFelledStateInfo(m_felledStateInfo);
    }
    const Rec<IsolaFelledStateInfo>& info = m_felledStateInfo;
    // Each pair joins ownership of the record with the address of one field. FellingItem therefore
    // writes straight into the record, and the record lives as long as one of these pointers does.
    return {.cell = {info, &info->localplace},
            .step = {info, &info->curStep},
            .state = {info, &info->state},
            .seconds = {info, &info->cdTime},
            .began = {info, &info->preTime},
            .videos = {info, &info->watchTvTime},
            .drops = {info, &info->dropList},
            .save = [] { Data().SaveIsolaStateInfo(); }};
}

// The member is emptied before the call, so nothing reached from there finds the old record
// through this object.
void IsolaFelledItem::RemoveRecord() { IslandCells::RemoveFelledStateInfo(std::exchange(m_felledStateInfo, nullptr)); }

// One time in five a pet finds some of the stamina again. Who has got a little way on an island may like some help.
void IsolaFelledItem::Begun(const Step& step) {
    constexpr int kFromStar = 3, kWithout = 300, kFinder = 12026;
    Sounds::Play("event_chop");
    // The fraction is cut off and 1 added, so a find is never empty: a buff of 0.2 on 8 stamina is
    // 1.6 and gives 2, and 0.1 on 5 gives 1. Steps without a cost bring nothing.
    if (float buff = Hooks::petBuff(kFinder); buff != 0 && step.stamina > 0 && Random::Range(0, 100) < 20)
        Data().AddTiLiNum(int(buff * float(step.stamina)) + 1, Owner().Position());
    auto island = Data().Island();
    if (island && island->activityId != kWithout && Data().isolaStateInfo->starLevel >= kFromStar)
        OneAddOnePayDataCtl::Instance().UpdateOneAddOnePayIsOpen();
}

// What hides bombs is of no more use when all boulders are gone. They follow it in the item table.
bool IsolaFelledItem::IsOfUse() const {
    std::string boulder = ToText(ToInt(m_itemInfo->itemId) + 1);
    // Only type 2022 can lose its use. For an item 1501 the boulder is 1502, and one on the board
    // or under clouds is enough.
    return m_itemInfo->itemType != "2022" || Board().GetItemByItemId(boulder) || IslandCells::WaitsUnderClouds(boulder);
}

// The last of a kind grows back, unless more of them wait under clouds that open without it
bool IsolaFelledItem::GrowsBack() const {
    const std::string& id = m_itemInfo->itemId;
    // This one is still on the board and counts itself, so more than 1 means that another is left.
    if (Board().GetItemListByItemId(id).size() > 1 || !IslandRows::MayGrowBack(id) || !IsOfUse())
        return false;
    // Others under clouds normally stop the regrowth. If those clouds need this very item, it must
    // come back, or they could never be opened.
    return !IslandCells::WaitsUnderClouds(id) || IslandCells::CloudsNeed(id);
}

static const bool s_marks = BaseItem::marks.Add(MapKind::Island, [](const BaseItem& item, std::vector<std::string>& pictures) {
    if (auto tree = PartOf<IsolaFelledItem>(&item.Owner()); tree && tree->GrowsBack())
        pictures.push_back("isle/regrows");
});

std::string IsolaFelledItem::UsedUp(const Step& last) {
    // Sent while the item still stands in its cell, so listeners can look it up there.
    EventManager::dispatchEvent(EventType::KANFAWANBIEVENT, m_tileInfo->localPos);
    return GrowsBack() ? m_itemInfo->itemId : last.leaves;
}

// Until the player has tapped one of those that can be felled, or was led to something
void IsolaFelledItem::ShowGuidArrowUI() { ShowJianTou(1000); }

void IsolaFelledItem::Hear(bool on) { EventManager::Hear(on, this, {{EventType::SHOWARROWGUIDEVENT, &IsolaFelledItem::EndArrow}}); }

void IsolaFelledItem::EndArrow(const EventData&) {
    if (auto arrow = Owner().Find("jianTou"))
        arrow->Destroy();
}

// The first two times an arrow shows that there is more to fell.
void IsolaFelledItem::YuanDifun() {
    constexpr int kTold = 2;
    ItemCreateFactory& board = Board();
    // Board and cell are fetched first, because the call to the base class puts something else in
    // this place and the members should not be used after it.
    std::string cell = m_tileInfo->localPos;
    if (auto land = Scene::Find<IsolaMapCreateCtl>())
        land->OpenBeside(Cell::Of(cell));
    FellingItem::YuanDifun();
    Object* next = board.GetItemByLocal(cell);
    // An empty cell has nothing to point at and doesn't use up one of the two hints.
    if (!next || Data().isolaStateInfo->fellGuidCount >= kTold)
        return;
    ++Data().isolaStateInfo->fellGuidCount;
    Data().SaveIsolaStateInfo();
    next->Send("ShowJianTou", 5.f);
}

// Boulders and bombs

constexpr int kUse = 660, kNoBomb = 97001;

static Object* Find(const ItemCreateFactory& board, const char* itemType, bool isFree) {
    return FellingItem::Soonest(board.Where([=](const MapTileInfo& tile, const ItemInfo& info) {
        // With isFree set, tiles under a limit are left out; without it they count as well.
        return info.itemType == itemType && !(isFree && tile.limit);
    }));
}

// The first bombs are explained.
void IsolaFelledItem::ExplainBombs() {
    auto island = Data().Island();
    // The exchange stands last on purpose: the flag is set only when all other conditions hold,
    // and its old value stops the panel from opening a second time.
    if (!island || m_itemInfo->itemType != "2022" || *Work().state != Progress::Done || std::exchange(island->isOpenShowPanel, true))
        return;
    Data().SaveIsolaStateInfo();
    PopupQueue::OpenDiaogByName("LandTypeThreeDesc", IslandPopups::Trade, [] { return DialogManager::Open("LandTypeThreeDesc"); });
}

void IsolaFelledItem::ClickPrefaItem() {
    ExplainBombs();
    if (!m_tileInfo->limit)
        EventManager::dispatchEvent(EventType::SHOWARROWGUIDEVENT);
    // The bomb is asked for only before work has begun on a free tile; in all other cases the
    // usual felling handles the tap.
    if (!NeedsBomb() || m_tileInfo->limit || *Work().state != Progress::Idle) {
        FellingItem::ClickPrefaItem();
        if (auto tips = Owner().Find("CaiJiTips"))
            tips->At<Image>("view/btn/row/icon").SetPicture(IsolaDataCtl::staminaIcon);
        return;
    }
    ClickAni();
    Sounds::Play("object_tap");
    Object* panel = ItemPanel::Toggle("CollectUI", &Owner());
    if (!panel)
        return;
    panel->At<Label>("view/collbtn/row/text").SetText(Texts::Of(kUse));
    auto question = panel->Get<CollectUI>();
    // The bomb's id lies two below the boulder's: 1500 for boulder 1502.
    question->UpdateCost(ToText(ToInt(m_itemInfo->itemId) - 2), "1");  // as the item table has them
    question->collectCallBack = [this] { ClickCaijiTree(); };
}

bool IsolaFelledItem::LacksBomb() const {
    return NeedsBomb() && !m_tileInfo->limit && *Work().state == Progress::Idle && !Find(Board(), "2020", true);
}

int IsolaFelledItem::TapHint() const { return LacksBomb() ? kNoBomb : FellingItem::TapHint(); }

// For the bomb, too, which may not come before the way to it is cleared
int IsolaFelledItem::Wait() const {
    constexpr int kTheLongest = 24 * 3600;
    if (!LacksBomb())
        return FellingItem::Wait();
    const auto shed = PartOf<FellingItem>(Find(Board(), "2022", true));
    // Both waits run side by side, so the longer one counts: 0 here and 120 seconds at the shed
    // make 120. Without a free shed the answer is a whole day, 86400 seconds.
    return shed ? std::max(FellingItem::Wait(), shed->Wait()) : kTheLongest;
}

// Who has no bomb is led to where they are.
void IsolaFelledItem::ClickCaijiTree() {
    DestroyPanel();
    // Looked up again at this moment, as the board may have changed while the panel was open.
    if (Object* bomb = Find(Board(), "2020", true))
        return Blast(*bomb);
    UITipsManager::ShowUiTips(Texts::Of(kNoBomb), Tone::No);
    // Sheds under a limit are included here, unlike in Wait(), since the player only needs to be
    // shown the place.
    IslandSources::Show(Find(Board(), "2022", false));
}

// The bomb is used up and the work begun before anything flies: whoever leaves meanwhile finds the boulder cleared.
void IsolaFelledItem::Blast(Object& bomb) {
    // The picture is copied before the bomb is destroyed, as there would be nothing left to copy
    // afterwards.
    Object* flying = bomb.CopyLook(&Board().Owner());
    bomb.Send("DestroyItem");
    *Work().seconds = 0;
    *Work().began = Clock::Now();
    *Work().state = Progress::Working;
    // Saved with a wait of 0 seconds from now, so the step has no time left to run.
    Work().save();
    // Both references are checked ones, because the boulder may be gone when the flight ends. The
    // flying picture belongs to the board and is removed in either case.
    JumpTo(flying, Owner().Position(), 1.2f, 1, 0.5f).OnEnd([self = Ref<IsolaFelledItem>(this), flying = Ref<Object>(flying)] {
        flying->Destroy();
        if (!self)
            return;
        Sounds::Play("dafuweng_zhadan11012");
        self->PlayEffect("ItemBursts");
        self->EndStep();
        After(&self->Owner(), 0.5f, [self] {
            // Calls the base class directly, past the question about the bomb and the explanation.
            // The state is read again after the pause, as only a finished item may be collected.
            if (*self->Work().state == Progress::Done)
                self->FellingItem::ClickPrefaItem();
        });
    });
}
