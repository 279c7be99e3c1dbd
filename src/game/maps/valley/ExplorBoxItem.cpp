/*
 * Puts a box in the valley and carries it from the first tap to its contents. Init places it and
 * shows it open if the model says so. A tap leads a sold box to a gem offer and then to HandOver,
 * which throws the wares on the blanket; other boxes show a panel whose button leads through keys
 * or a video to Open, which pays the rewards. The model's list of opened boxes is the shared
 * truth: both ends write to it before anything else, and the steps that may run late ask it again.
 */
#include "game/maps/valley/ExplorBoxItem.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/anim/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/valley/ExplorGround.h"
#include "game/maps/valley/ExplorItemCreate.h"
#include "game/maps/valley/ExplorModel.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/maps/valley/ShinesMeanwhile.h"
#include "game/net/AdManager.h"
#include "game/ui/CostDiamond.h"
#include "game/ui/Rewards.h"

COMPONENT(ExplorBoxItem, Component, Tell, OnClickBoxTips, ClickCollectTips);

constexpr int kTiLi = 2101;

static ExplorModel& Model() { return ExplorModel::Instance(); }

namespace {
struct Ware {
    int count, gems;
};
}
// Keyed by boxid, which is also the id of the item sold: box 50014 gives 10 pieces of item 50014
// for 75 gems. HandOver reads it with at(), so an id without a row must not get that far.
static const std::map<int, Ware> kWares{{50001, {30, 30}}, {50005, {30, 24}}, {50008, {20, 18}},
                                        {50011, {20, 18}}, {50014, {10, 75}}, {50017, {5, 75}}};

void ExplorBoxItem::Init(Rec<ExplorBoxPlace> box) {
    constexpr float kHeight = 66;
    m_box = std::move(box);
    Owner().SetPivot({0.5f, 0});
    auto& sprite = Owner().Add<Sprite>();
    sprite.SetHeight(kHeight);
    sprite.SetShadow(true);
    sprite.SetPicture(m_box->IsSold() ? "explortaskIcon/" + ToText(m_box->boxid) : "valley/box" + ToText(m_box->boxindex));
    Owner().SetPosition(ExplorGround::ToWorld(m_box->arenaid, m_box->x, m_box->y));
    // What stands lower gets the higher order: y 1 gives -10, y 2.5 gives -25. The pivot at the
    // foot makes this compare where boxes touch the ground.
    sprite.SetOrder(int(std::lrint(-10 * Owner().Position().y)));
    Vec2 size = Owner().Size();
    Owner().Add<Collider>().SetBox({-size.x / 2, 0, size.x, size.y});
    if (Model().BoxIsOpen(*m_box))
        StandOpen();
}

void ExplorBoxItem::StandOpen() {
    Owner().Get<Sprite>()->SetPicture("valley/box" + ToText(m_box->boxindex) + "_open");
    // An open box takes no more taps.
    Owner().Get<Collider>()->SetEnabled(false);
}

void ExplorBoxItem::OnClick(const Touch&) {
    if (!Model().IsOn() || !Model().AreaIsOpen(m_box->arenaid))
        return;
    Sounds::Play("object_tap");
    PunchScale(&Owner(), 0.15f, 0.3f);
    if (m_box->IsSold())
        return BuyBox();
    Object* panel = ItemPanel::Toggle("boxtips", &Owner());
    // Toggle gives no panel when the tap has closed it, so there is nothing to fill.
    if (!panel)
        return;
    panel->Add<ShinesMeanwhile>();
    panel->Find("view/video")->SetActive(m_box->boxtype == Video);
    panel->Find("view/keyicon")->SetActive(Keys() > 0);
    panel->At<Label>("view/keyicon/Text").SetText(ToText(Keys()));
    // Exactly one of the three signs shows: video for type 4, keys for types 9 and 10, the gift
    // for the rest.
    panel->Find("view/gift")->SetActive(m_box->boxtype != Video && !Keys());
}

void ExplorBoxItem::Tell() {
    // OnClick toggles, so calling it with the panel open would close what the player was led to.
    if (!ItemPanel::IsOpen(&Owner()))
        OnClick({});
}

// Two fingers may have asked for it.
bool ExplorBoxItem::IsToBeHad() const { return ExplorOpenCtl::Instance().IsOpen() && Model().IsOn() && !Model().BoxIsOpen(*m_box); }

void ExplorBoxItem::BuyBox() {
    auto ware = kWares.find(m_box->boxid);
    if (ware == kWares.end())
        return;
    auto [count, gems] = ware->second;
    CostDiamond::Show({ItemRows::IconOf(ToText(m_box->boxid)), "×" + ToText(count)}, gems, this, [this] { HandOver(); })
        ->LastsWhile([this] { return IsToBeHad(); });
}

void ExplorBoxItem::ClickCollectTips() {
    if (Model().IsOn() && !Model().BoxIsOpen(*m_box))
        HandOver();
}

void ExplorBoxItem::HandOver() {
    // Noted as opened before the wares are thrown, so a second request finds it gone. The vector
    // holds one entry per piece, all with the same id.
    Model().AddBoxToOpen(*m_box);
    ExplorItemCreate::Blanket().Throw(std::vector(size_t(kWares.at(m_box->boxid).count), ToText(m_box->boxid)), Owner().Position());
    Owner().Destroy();
}

void ExplorBoxItem::ShowCollectTips() {
    constexpr float kSeconds = 3;
    auto ware = kWares.find(m_box->boxid);
    Object* panel = ware == kWares.end() ? nullptr : ItemPanel::Toggle("collecttips", &Owner());
    if (!panel)
        return;
    panel->At<Image>("view/icon").SetPicture(ItemRows::IconOf(ToText(m_box->boxid)));
    panel->At<Label>("view/numtf").SetText("×" + ToText(ware->second.count));
    panel->Destroy(kSeconds);
}

// Missing keys are bought and used in one step.
void ExplorBoxItem::OnClickBoxTips() {
    constexpr int kGemsForAKey = 100, kAlsoAsGifts = 146005;
    ItemPanel::Close(&Owner());
    if (!Model().IsOn() || Model().BoxIsOpen(*m_box))
        return;
    // A box for two keys and a player with one: one is missing and costs 100 gems, and UseKeys(1)
    // then takes 2 - 1 = 1 from the purse, leaving 0. Bought keys never enter the purse.
    int missing = std::max(0, Keys() - GameData::Instance().playInfo->explorkey);
    if (missing)
        return CostDiamond::Show({"itemIcon/50000", "×" + ToText(missing), Texts::Of(kAlsoAsGifts)}, missing * kGemsForAKey, this,
                                 [this, missing] { UseKeys(missing); })
            ->LastsWhile([this] { return IsToBeHad(); });
    if (m_box->boxtype != Video)
        return UseKeys(0);
    // The box may be gone by the time the video ends, hence the Ref that is tested first.
    AdManager::playRewardAds([self = Ref<ExplorBoxItem>(this)] {
        if (self)
            self->Open();
    }, {});
}

void ExplorBoxItem::UseKeys(int bought) {
    auto& player = GameData::Instance().playInfo;
    player->explorkey -= Keys() - bought;
    player.Save();
    Open();
}

// It is the player's before it flies.
void ExplorBoxItem::Open() {
    // Keyed by boxtype. A type without a row, such as TwoKeys, adds nothing here and may still
    // open an area.
    static const std::map<int, ItemReawrdInfo> kInside{{1, {kTiLi, 5}}, {2, {kTiLi, 10}}, {3, {kTiLi, 20}}, {Video, {kTiLi, 20}},
                                                       {5, {kTiLi, 25}}, {6, {kTiLi, 30}}, {7, {ItemIds::kGems, 2}},
                                                       {8, {ItemIds::kGems, 5}}, {Key, {ItemIds::kCoins, 200}}};
    static constexpr int kSurprises[] = {ItemIds::kLuckyChest, 2143, 2147};
    // Asked again because a purchase or a video may lie between the tap and this.
    if (!Model().IsOn() || Model().BoxIsOpen(*m_box))
        return;
    Model().AddBoxToOpen(*m_box);
    std::vector<ItemReawrdInfo> rewards;
    if (auto inside = kInside.find(m_box->boxtype); inside != kInside.end())
        rewards.push_back(inside->second);
    // One surprise on top of the 200 coins from the table.
    if (m_box->boxtype == Key)
        rewards.push_back({kSurprises[Random::Range(0, 3)], 1});
    Rewards::Grant(rewards);
    Rewards::Fly(rewards, Owner().Position());
    Sounds::Play("chest_open");
    // An openareaid of 0 opens no area.
    if (m_box->openareaid) {
        Model().OpenArea(m_box->openareaid);
        Owner().SendUp("OpenClound", m_box->openareaid);
    }
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    if (Stays(*m_box)) {
        StandOpen();
        PunchScale(&Owner(), 0.2f, 0.4f);
        return;
    }
    ScaleTo(&Owner(), 0, 0.3f).SetEase(Ease::InBack).OnEnd([self = Ref<ExplorBoxItem>(this)] { self->Owner().Destroy(); });
}
