/*
 * Lets broken things on an island be mended with the items they need. A broken thing may first be
 * blocked, which limit on its tile tells; once an obstacle is felled, Free clears it, and ShowNeed
 * puts up a bubble with the wanted item. The needed item finds its broken thing through FixItem
 * and hands itself to Fix, which uses it up. Whether something is mended is kept in the island's
 * list and not in the item, so IsFixed asks there each time.
 */
#include "game/maps/island/LandXiuFuItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/board/Feast.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemSceneTips.h"
#include "game/board/ItemSprite.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/IsolaMapCreateCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandDmapCtl.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Moment.h"
#include "game/ui/UITipsManager.h"

COMPONENT(LandXiuFuItem, BaseItem, ShowArrowPaths);
COMPONENT(LandXiufuNeedItem, IsolaItem, ClickFindBtnEvent, ClickAddBtnEvent, ClickRedPointEvent);

static const bool s_classes = IsolaItemCreateCtl::items.OfFamily(FamilyIds::ruins, Use<LandXiuFuItem>) &&
                              IsolaItemCreateCtl::items.OfFamily("2016", Use<LandXiufuNeedItem>);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

constexpr int kSomethingIsMissing = 97003;

void LandXiuFuItem::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::KANFAWANBIEVENT, &LandXiuFuItem::OnFelled},
        {EventType::UPDATEEMPTYTILE, &LandXiuFuItem::OnCells},
        {EventType::INITMAINITEMCOMPLETE, &LandXiuFuItem::OnCells},
    });
}

// A merge changes many, and is looked at once.
void LandXiuFuItem::OnCells(const EventData&) {
    // The first event starts a wait of one frame, and those that come meanwhile are dropped, since
    // ShowNeed looks at the board afresh anyway.
    if (!m_asking.Running())
        m_asking = Start([](LandXiuFuItem* self) -> Task {
            // The item comes in as a parameter because a coroutine keeps its parameters, while
            // what a lambda captures would be gone with the temporary lambda.
            co_await NextFrame();
            self->ShowNeed();
        }(this));
}

// Any one of the obstacles before it is enough.
void LandXiuFuItem::OnFelled(const EventData& event) {
    auto* cell = event.data.If<std::string>();
    if (cell && m_tileInfo->limit && Holds(IslandCells::BlocksOf(*m_tileInfo), *cell))
        Free();
}

// True if the cell belongs to a part of the island that isn't open yet.
static bool LiesUnderClouds(const std::string& cell) {
    return std::ranges::any_of(IsolaMapData::Of(Data().IslandId()), [&](const auto& part) {
        return !IslandCells::MaptypeIsOpen(part.first) &&
               std::ranges::any_of(part.second, [&](const auto& tile) { return tile->localPos == cell; });
    });
}

// The island may have been laid out anew since the player came: where nothing stands that could be felled, nothing is waited
// for.
void LandXiuFuItem::OnFirstFrame() {
    if (!m_tileInfo || !m_tileInfo->limit || !m_tileInfo->IsOpen())
        return;
    auto blocks = IslandCells::BlocksOf(*m_tileInfo);
    bool stands = std::ranges::any_of(blocks, [this](const std::string& cell) {
        auto tile = Board().Map().GetMapTileInfoByLocal(cell);
        auto item = tile ? ItemRows::GetItemInfoById(tile->itemId) : nullptr;
        // A cell with a tile blocks only if its item can be felled. One without a tile still
        // counts as blocking while its part is closed, as an obstacle may turn up there.
        return tile ? item && item->kindType == ItemInfo::Felling : LiesUnderClouds(cell);
    });
    // With no cells listed as blocking, nothing is concluded, and the limit stays.
    if (!blocks.empty() && !stands)
        Free();
}

void LandXiuFuItem::Free() {
    // Cleared before the map is updated and the event goes out, so that whoever listens finds the
    // tile free already.
    m_tileInfo->limit = false;
    Board().Map().UpdateOpenMapDic(m_tileInfo);
    EventManager::dispatchEvent(EventType::OPENLOCKTILE, m_tileInfo);
}

bool LandXiuFuItem::IsFixed() const {
    auto island = Data().Island();
    return island && island->FixItemIsFixed(m_tileInfo->itemId);
}

void LandXiuFuItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    // Looked up once and kept. Without a row it stays null, and the thing then shows no wish and
    // can't be mended.
    if (!_landFixinfo)
        _landFixinfo = IslandRows::GetFixInfo(tileInfo->itemId);
    BaseItem::updateItemSprite(tileInfo);
    ShowNeed();
}

// The bubble is only for what can be mended now: not while the thing is blocked, and not once it
// is whole. The tick depends on whether the board has such an item to give.
void LandXiuFuItem::ShowNeed() {
    if (!_landFixinfo || m_tileInfo->limit || IsFixed())
        return HideItemTips();
    const std::string needed = ToText(_landFixinfo->needId);
    ShowBubble("");
    auto& wish = At<ItemSceneTips>("ItemSceneTips");
    wish.UpdateIcon(needed, ItemSceneTips::Wish);
    Board().GetItemsToGive(needed).empty() ? wish.HideAll() : wish.ShowDone();
}

void LandXiuFuItem::ShowLook() {
    BaseItem::ShowLook();
    auto sprite = Owner().Get<ItemSprite>();
    if (!sprite || IsFixed())
        return;
    // The broken look is the item's picture with "_1" added. Once mended, the return above leaves
    // the look that the base class gave it.
    sprite->SetPicture(ItemRows::IconOf(m_itemInfo->itemId) + "_1");
    sprite->KeepStill();
}

int LandXiuFuItem::TapHint() const { return m_tileInfo->limit ? BaseItem::TapHint() : IsFixed() ? 0 : kSomethingIsMissing; }

void LandXiuFuItem::ClickPrefaItem() {
    ClickAni();
    if (m_tileInfo->limit)
        return ShowLimitOpenTips();
    if (!_landFixinfo || IsFixed())
        return Sounds::Play("object_tap");
    const std::string needed = ToText(_landFixinfo->needId);
    // Only the answer to the tap differs; the player is led to the needed item in both cases.
    if (Board().GetItemByItemId(needed))
        Sounds::Play("object_tap");
    else
        UITipsManager::ShowUiTips(Texts::Of(kSomethingIsMissing), Tone::No);
    IslandSources::LeadTo(needed);
}

void LandXiuFuItem::ShowArrowPaths() {
    if (auto land = Scene::Find<LandDmapCtl>())
        land->DrawArrowPaths(*this);
}

// It is mended before anything flies.
void LandXiuFuItem::Fix(Object& needed) {
    auto island = Data().Island();
    if (!island || !_landFixinfo || IsFixed())
        return;
    constexpr float kFlight = 0.5f, kJoy = 0.8f;
    LookOn(kFlight + kJoy);
    // The copy has to be made before the item is destroyed, and it hangs on the board, so it can
    // fly on without the original.
    Object* flying = needed.CopyLook(&Board().Owner());
    needed.Send("DestroyItem");
    // The repair is listed and saved ahead of the half second of flight, so leaving during it
    // can't cost the player the item without the repair.
    island->AddItemToFixedList(m_tileInfo->itemId);
    IslandTasks::UpdateFixItemTask(_landFixinfo->itemId);
    Data().SaveIsolaStateInfo();
    HideItemTips();
    JumpTo(flying, Owner().Position(), 1, 1, kFlight);
    flying->Destroy(kFlight);
    // By now IsFixed is true, so ShowLook gives the whole picture.
    After(&Owner(), kFlight, [this] {
        Sounds::Play("gnome_finish");
        ShowLook();
        Celebrate(*this);
    });
    auto land = Scene::Find<IsolaMapCreateCtl>();
    // An openyun of 0 opens nothing, and a part that is open already isn't revealed again.
    if (int part = _landFixinfo->openyun; part && land && !IslandCells::MaptypeIsOpen(part))
        land->Reveal(part);
    if (auto task = IslandTasks::GetTaskState(_landFixinfo->itemId))
        EventManager::dispatchEvent(EventType::UPDATELANDMAINTASKEVENT, task);
}

// What is needed

// The first that isn't mended yet
LandXiuFuItem* LandXiufuNeedItem::FixItem() const {
    // One item may serve several repairs; they are tried in the order of the rows, and those that
    // aren't on the board are passed over.
    for (const auto& row : IslandRows::GetFixItems(m_itemInfo->itemId))
        if (auto broken = PartOf<LandXiuFuItem>(Board().GetItemByItemId(ToText(row->itemId))); broken && !broken->IsFixed())
            return broken;
    return nullptr;
}

int LandXiufuNeedItem::TapHint() const {
    constexpr int kMends = 130702;
    return m_tileInfo->limit || !FixItem() ? IsolaItem::TapHint() : kMends;
}

void LandXiufuNeedItem::ClickPrefaItem() {
    if (m_tileInfo->limit)
        return IsolaItem::ClickPrefaItem();
    ClickAni();
    Sounds::Play("object_tap");
    constexpr int kNothingToMend = 97004;
    LandXiuFuItem* broken = FixItem();
    if (!broken)
        return Hooks::showTip(kNothingToMend);
    if (Object* panel = ItemPanel::Toggle("LandXiufuTips", &Owner())) {
        // Just one of the two buttons shows: the way there while the broken thing is blocked, the
        // repair once it is free.
        panel->Find("view/findbtn")->SetActive(broken->Tile()->limit);
        panel->Find("view/addbtn")->SetActive(!broken->Tile()->limit);
    }
}

void LandXiufuNeedItem::ClickFindBtnEvent() {
    DestroyPanel();
    if (auto* broken = FixItem())
        IslandSources::Show(&broken->Owner());
}

void LandXiufuNeedItem::ClickAddBtnEvent() {
    DestroyPanel();
    // Looked up again at the tap, as things may have changed while the panel was open.
    if (auto* broken = FixItem()) {
        EventManager::dispatchEvent(EventType::MOVECAMERA, broken->Owner().Position());
        // This must stay the last step, because Fix destroys the very item that this method runs
        // on.
        broken->Fix(Owner());
    }
}

// Before and after, and what makes the difference
void LandXiufuNeedItem::ClickRedPointEvent() {
    LandXiuFuItem* broken = FixItem();
    DestroyPanel();
    Object* dialog = broken ? DialogManager::Open("LandXiuFuShuoMing") : nullptr;
    if (!dialog)
        return;
    std::string whole = ItemRows::IconOf(broken->Info()->itemId);
    dialog->At<Image>("view/img1").SetPicture(whole + "_1");
    dialog->At<Image>("view/img2").SetPicture(whole);
    dialog->At<Image>("view/needIcon").SetPicture(ItemRows::IconOf(m_itemInfo->itemId));
}
