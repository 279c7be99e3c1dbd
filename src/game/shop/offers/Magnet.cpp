/*
 * Lets the player use a magnet on maps that have registered one, and sells more time with it. The
 * button follows the MagnetInfo of the current map: while the magnet is usable a click opens a
 * panel, which switches the map's use on when created and off when destroyed, and otherwise it
 * opens the pay dialog. Payments lengthen the time in that same record, found by the scene's name.
 * The main map's magnet is added here, along with the moments at which an offer pops up or an
 * arrow points at the button.
 */
#include "game/shop/offers/Magnet.h"

#include <algorithm>
#include <deque>

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "game/board/ItemPanel.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/land/MapVeil.h"
#include "game/land/MaxMineraItem.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"
#include "game/ui/UITipsManager.h"

constexpr int kPopup = 119, kFunction = 19;
constexpr int kHalfHour = 1800, kWeek = 7 * 86400;
constexpr const char* kWeekPack = "magnet";

namespace {
class MagnetBtn : public Component {
public:
    void UpdateView();
    void ClickBtnEvent();
};

// Stands for the display while the magnet is in hand.
class MagentPanel : public Component {
public:
    void OnCreate() override;
    void OnDestroy() override;
    void ClickCloseEvent() { Owner().Destroy(); }

private:
    void OnUsed(const EventData&) { ClickCloseEvent(); }
    std::string m_scene;
};

// Sells hours with the magnet: half of one for gems, or a week with gems on top.
class MagentPayPanel : public BaseDialog {
public:
    enum Page { Week, HalfHour };
    void InitUI() override;
    int page = Week;
};
}
COMPONENT(MagnetBtn, Component, UpdateView, ClickBtnEvent);
COMPONENT(MagentPanel, Component, ClickCloseEvent);
COMPONENT(MagentPayPanel, BaseDialog);

// The list is built on first use, so Add works from static initialisers in whatever order they
// run. A deque leaves its elements in place when more are pushed, so pointers from Of stay valid.
static std::deque<Magnet>& Known() {
    static std::deque<Magnet> magnets;
    return magnets;
}

bool Magnet::Add(Magnet magnet) {
    Known().push_back(std::move(magnet));
    return true;
}

const Magnet* Magnet::Of(const std::string& scene) {
    auto found = std::ranges::find(Known(), scene, &Magnet::scene);
    return found == Known().end() ? nullptr : &*found;
}

static MagnetInfo* InfoHere() {
    const Magnet* magnet = Magnet::Of(Scene::Name());
    return magnet ? magnet->info() : nullptr;
}

// The time that it can still be used, or until it can be again; nothing while the free use waits.
static void ShowTime(Countdown& time, MagnetInfo& magnet, std::function<void()> then) {
    int left = magnet.isfree ? 0 : magnet.GetUseState() ? magnet.GetLeftDuration() : magnet.GetCDTime();
    time.format = TimeUtil::FormaTimeToEntrance;
    time.over = Texts::free;
    // With nothing left no callback is passed on, so MagnetBtn::UpdateView, which comes back here,
    // isn't set off again for a time that is already over.
    time.Until(Clock::Now() + left, left ? std::move(then) : nullptr);
}

// What is left of an earlier payment isn't lost.
static void Pay(const std::string& scene, int seconds) {
    const Magnet* magnet = Magnet::Of(scene);
    if (!magnet)
        throw std::out_of_range("there is no magnet for " + scene);
    // The new time is put on top of what is left: 1800 seconds bought with 600 left make 2400.
    if (MagnetInfo* info = magnet->info())
        info->PayForSenvenDay(seconds + info->GetLeftDuration());
    SideButtons::Update();
}

static const bool s_goods = Purchases::AddOffer(kWeekPack, [](const std::string& scene) {
    // Pay throws for an unknown map, and as it comes first, no gems are given then.
    Pay(scene, kWeek);
    Sold::Give({{ItemIds::kGems, 100}});
});

static const bool s_opener = DialogManager::Add("OpenMagnetPay", {
    .layout = "MagnetPay", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& page) { dialog.Get<MagentPayPanel>()->page = page.To<int>(); }});

// The main map's

static const bool s_main = Magnet::Add({
    .scene = "MainScene",
    .info = [] {
        // The reference matters, as the first call creates the record in GameData itself. The
        // caller gets a plain pointer and doesn't own it.
        auto& info = GameData::Instance().magnetInfo;
        if (!info) {
            info = std::make_shared<MagnetInfo>();
            info->isfree = true;
            info->type = 1;
            info.Save();
        }
        return info.get();
    },
    .use = [](bool on) {
        CommondInfo::usemagent = on;  // the map itself may be gone
        if (auto* board = ItemCreateManager::Instance())
            on ? board->UseMagnetEvent() : board->EndUseMagnetEvent();
        MapVeil::ShowDisplay(!on);
    }});

static const bool s_button =
    SideButtons::Add({"btns", 2, "magnetbtn", [] { return GameData::Instance().playInfo->FunIsOpen(kFunction); }});

void Magnet::Offer() { TimedOffer::Show(kPopup); }

static const bool s_offers = [] {
    PopupQueue::AddOpener(kPopup, [](const DlgInfo&) {
        MagnetInfo* magnet = InfoHere();
        return magnet && !magnet->GetLeftDuration() ? DialogManager::Call("OpenMagnetPay", int{MagentPayPanel::HalfHour}) : nullptr;
    });
    KanFaItem::stepDone.Add([](const KanFaItem& item) {
        bool isBigMine = dynamic_cast<const MaxMineraItem*>(&item);  // there is nothing to gather around it
        if (!isBigMine && Scene::Find<PopupQueue>() && GameData::Instance().AutoPopMagnetBuy())
            Magnet::Offer();
    });
    UITipsManager::needsRoom.Add([] {
        if (MagnetInfo* magnet = InfoHere(); magnet && magnet->GetCDTime() == 0)
            PointAtButton(SideButtons::Of("magnetbtn"));
    });
    Hooks::eachSecond.Add([] {
        constexpr int kFirstLevel = 9;
        GameData& game = GameData::Instance();
        // Checked each second and not just on reaching the level, so players who are past 9
        // already get it too. FunIsOpen keeps it from being added again.
        if (game.playInfo->playerLevel >= kFirstLevel && !game.playInfo->FunIsOpen(kFunction))
            game.playInfoCtl.AddOpenFun(kFunction);
    });
    return true;
}();

void MagnetBtn::UpdateView() {
    MagnetInfo* magnet = InfoHere();
    if (!magnet)
        return;
    ShowTime(At<Countdown>("time"), *magnet, [this] { UpdateView(); });  // it may be free by now
    At<Image>("icon").SetLook(magnet->GetUseState() ? Look::Normal : Look::Grey);
}

// The button leads to the page with the week, while the popup above opens the one with the half
// hour.
void MagnetBtn::ClickBtnEvent() {
    if (MagnetInfo* magnet = InfoHere(); magnet && magnet->GetUseState())
        DialogManager::Open("MagentPanel", "remover_take");
    else
        DialogManager::Call("OpenMagnetPay", int{MagentPayPanel::Week});
}

static const bool s_covers = (PopupQueue::covers.Add([](const Object& part) { return part.Name() == "MagentPanel"; }), true);

void MagentPanel::OnCreate() {
    MagnetInfo* magnet = InfoHere();
    if (!magnet)
        return;
    // Kept for OnDestroy, when another scene may already be the current one: use(true) and
    // use(false) have to reach the same map.
    m_scene = Scene::Name();
    magnet->OnUseFreeTime.addListener({this, &MagentPanel::OnUsed});
    Magnet::Of(m_scene)->use(true);
    ShowTime(At<Countdown>("time"), *magnet, [this] { ClickCloseEvent(); });
}

// Switching off happens here because the close button, OnUsed and the countdown all end in
// Destroy, so none of them has to do it.
void MagentPanel::OnDestroy() {
    if (const Magnet* magnet = Magnet::Of(m_scene))
        magnet->use(false);
    ItemPanel::CloseAny();  // it may still ask what to gather
    SideButtons::Update();
}

// page has to be set before this runs, which is the task of pass in the opener.
void MagentPayPanel::InitUI() {
    constexpr int kPrice = 30;
    At<Object>("view/pay").SetActive(page == Week);
    At<Object>("view/buydiamond").SetActive(page == HalfHour);
    // The scene's name is the order's data, so the time goes to the map where the week was bought.
    At<PayButton>("view/pay/buyBtn").Sell("value_pack_1", kWeekPack, [this] { CloseAction(); }, Scene::Name());
    At<PayButton>("view/buydiamond/buyBtn").SellFor({ItemIds::kGems, kPrice}, [this] {
        Pay(Scene::Name(), kHalfHour);
        CloseAction();
    });
}
