/*
 * Shows the stamina, money and stars of an island and leads its buttons to their dialogs. The
 * numbers come from the state that IsolaDataCtl holds; UpdateCounters writes them out, while
 * EachSecond lets stamina recover and runs the countdown. Events are heard only between OnShow and
 * OnHide. Two static registrations also tell the hooks when an island's scene is gone, and the
 * stamina shop how to sell here.
 */
#include "game/maps/island/IsolaMapUI.h"

#include <set>

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/ShownMoney.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/land/PointAt.h"
#include "game/maps/island/IslandBook.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandActivityOpenCtl.h"
#include "game/maps/island/LandStateDlg.h"
#include "game/maps/island/LandStories.h"
#include "game/maps/island/LandTiliBag.h"
#include "game/shop/goods/ShopModel.h"
#include "game/shop/goods/TiLiShop.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Purse.h"
#include "game/ui/UITipsManager.h"

COMPONENT(IsolaMapUI, BaseMainUI, ClickAddTiLi, ClickJumpBtn, OpenLandStarDlg, OpenSettingDlg);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

// An island that has ended meanwhile, or another player's
static const bool s_gone = Hooks::mapIsGone.Add([](const std::string& scene) {
    // The island is only dereferenced after IsolaIsOpen() has said yes, so the order of the two
    // questions matters.
    return scene.starts_with("LandActivity") && (!Data().IsolaIsOpen() || scene != IsolaDataCtl::SceneOf(*Data().Island()));
});

// The functions ask for the data anew at each call, so one entry serves whichever island is there.
static const bool s_shop = TiLiShop::Add({
    .isHere = [] { return IsolaDataCtl::IsThere() && Data().GoesOn(); },
    .cells = []() -> std::vector<Rec<BuyTiLiInfo>>& { return Data().isolaStateInfo->GetBuyTiLiList(); },
    .save = [] { Data().SaveIsolaStateInfo(); },
    .give = [](int amount, Vec3 from) {
        Data().isolaStateInfo->boughtTili += amount;
        Data().AddTiLiNum(amount, from);
    },
    .icon = std::string("itemIcon/") + ItemIds::islandSpark,
    .packPause = 43200});

void IsolaMapUI::OnFirstFrame() {
    nextGift->wait = [this] { OpenLandStarDlg(); };
    auto island = Data().Island();
    // std::exchange sets the mark and returns what it was before, so this saves on the first visit
    // only.
    if (island && !std::exchange(island->enterred, true))
        Data().SaveIsolaStateInfo();
    if (island)
        At<Label>("place").SetText(Texts::Of(IsolaAtlasPanel::NameOf(island->activityId)));
    LandStories::Begin();
    Sounds::PlayMusic(island ? IsolaMapData::LookOf(island->activityId).tune : "bgm");
    IslandStars::inLevelState = false;  // whoever left before the last level's dialog was closed
    IslandStars::UpdateLevel();
}

void IsolaMapUI::OnShow() {
    Hear(true);
    UpdateCounters();
    BaseMainUI::OnShow();
}

// Its suns rest from now on.
void IsolaMapUI::OnHide() {
    // Undoes the Hear(true) of OnShow, so that a hidden display doesn't answer events.
    Hear(false);
    BaseMainUI::OnHide();
    // The visit's record was taken when this display was made. If the data holds another one by
    // now, or none, the visit is over and there is no time to note.
    if (!m_landInfo || m_landInfo != Data().Island())
        return;
    m_landInfo->sunNengliangTime = App::LastSeen();
    Data().SaveIsolaStateInfo();
}

// One table serves for both directions, so whatever is added here is also taken away again.
void IsolaMapUI::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::OPENTILISHOP, &IsolaMapUI::OnTooLittleTiLi},
        {EventType::LANDLEVELUP, &IsolaMapUI::OnLevelUpEvent},
        {EventType::LANDACTIVITYISEND, &IsolaMapUI::OnAddRewardEvent},
    });
}

void IsolaMapUI::OnTooLittleTiLi(const EventData&) {
    Sounds::Play("gold_shortage");
    // The bag's offer goes first; the shop is called only when there is none. Either way
    // LeadToStamina waits for the dialog that came up.
    Object* offer = LandTiliBag::OfferNew();
    Start(LeadToStamina(offer ? offer : DialogManager::Call("OpenStrengthShop")));
}

static bool IsStamina(const std::string& itemId) {
    static const std::set<std::string> kBolts{ItemIds::islandSpark, "2072", "2073", "2074"};
    return kBolts.contains(itemId);
}

// Whoever doesn't buy any is shown what lies there for free.
Task IsolaMapUI::LeadToStamina(Ref<Object> offer) {
    // Noted before the wait, to be compared after it: with 3 before and 8 after, nothing is
    // pointed at. Points that grew by the clock meanwhile count just as bought ones do.
    const int had = Data().isolaStateInfo->tiLiNum;
    // The reference turns empty when the dialog is destroyed. If none was opened, it is empty from
    // the start.
    co_await Until([offer] { return !offer; });
    // Asked for after the wait, because the board may have gone while the dialog was open.
    auto board = ItemCreateFactory::Shown();
    if (!board || Data().isolaStateInfo->tiLiNum > had)
        co_return;
    // What lies on a locked cell is left out, as the player can't take it yet.
    auto lying = board->Where([](const MapTileInfo& tile, const ItemInfo& item) { return !tile.limit && IsStamina(item.itemId); });
    if (!lying.empty())
        PointAt(*lying.front());
}

void IsolaMapUI::OnLevelUpEvent(const EventData& event) { LandStateDlg::LevelReached(event.data.To<int>()); }

// The island is gone: nothing on it can be touched any more while coins and gems fly.
void IsolaMapUI::OnAddRewardEvent(const EventData&) {
    showTopMask(false, 0);
    After(&Owner(), 1, [] { BaseDialog::ChangToScene("MainScene"); });
}

void IsolaMapUI::UpdateCounters() {
    const IsolaStateInfo& info = *Data().isolaStateInfo;
    auto island = Data().Island();
    // The row of the level after the present one. It is null when there is none, and then the gift
    // is hidden and the bar stays full.
    auto level = IslandRows::GetLandStarLevelInfo(info.starLevel + 1, island ? island->activityId : 0);
    std::string stamina = ToText(info.tiLiNum);
    // Only what is above the limit is coloured: 80/75 is green, 75/75 is not.
    if (info.tiLiNum > info.GetIsolaMaxTili())
        stamina = "<color=#3A8A1B>" + stamina + "</color>";
    tiliTf->SetText(stamina + "/" + ToText(info.GetIsolaMaxTili()));
    // Grey is only a look. The button can still be clicked, and ClickAddTiLi then shows a tip.
    At<Image>("tilibox/add").SetLook(info.tiLiShopIsOpen ? Look::Normal : Look::Grey);
    goldTf->SetText(Grouped(ShownMoney::Coins()));
    zuanShiTf->SetText(Grouped(ShownMoney::Gems()));
    nextGift->Owner().SetActive(level != nullptr);
    if (level)
        nextGift->Show(IslandStars::StarGift(*level, false));
    stars->SetValue(level ? IslandStars::LevelPart() : 1);
    stars->At<Label>("text").SetText(IslandStars::StarsText());
}

void IsolaMapUI::ClickAddTiLi() {
    constexpr int kOpensLater = 360;
    if (Data().isolaStateInfo->tiLiShopIsOpen)
        OpenStrengthShop();
    else
        UITipsManager::ShowUiTips(Texts::Of(kOpensLater), Tone::Locked);
}

void IsolaMapUI::OpenLandStarDlg() { LandActivityOpenCtl::Open(); }

void IsolaMapUI::OpenSettingDlg() { DialogManager::Open("SettingDlg"); }

void IsolaMapUI::ClickJumpBtn() { DialogManager::Call("OpenJumpPanel"); }

void IsolaMapUI::EachSecond() {
    constexpr int kWindBuff = 12023;  // stamina comes faster
    // Once the island of this visit is closed, neither stamina nor shop is counted any further.
    if (m_landInfo && m_landInfo->isColse)
        return;
    LandActivityOpenCtl::EachSecond();
    // GetBuyTiLiList fills an empty list and puts the pack first, so front() always has an entry
    // here. The point shows as long as the pack's buyTime is 0.
    const bool shopIsOpen = Data().isolaStateInfo->tiLiShopIsOpen;
    // The shop's first pack costs nothing.
    Owner().Find("tilibox/redPoint")->SetActive(shopIsOpen && Data().isolaStateInfo->GetBuyTiLiList().front()->buyTime == 0);
    // Stamina is brought up to date first; what comes back is the time shown below, and the
    // countdown is hidden when it isn't above 0.
    int next = Data().UpdateRecoverTiLi();
    ShopModel::Instance().FreshTime();
    if (const TiLiShop* shop = TiLiShop::Here())
        shop->UpdateBuyTiLiList();
    // The label sits inside the box that is switched, so both vanish together.
    Object* countdown = countTiLiTf->Owner().Parent();
    countdown->SetActive(next > 0);
    // The same buff shortens the pause between points in IsolaStateInfo::TiLi, so blue means that
    // they come faster.
    countdown->Get<Image>()->SetPicture(Hooks::petBuff(kWindBuff) != 0 ? "skin/pill_blue" : "skin/pill_dark");
    countTiLiTf->SetText(TimeUtil::FormatTime(next));
}
