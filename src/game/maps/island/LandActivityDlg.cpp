// An island's star track with the gifts of its levels, and the way to the island.

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Signal.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandActivityOpenCtl.h"
#include "game/net/AdManager.h"
#include "game/shop/goods/BuyLandStarTicketDlg.h"
#include "game/ui/Countdown.h"
#include "game/ui/RewardTrack.h"
#include "game/ui/Rewards.h"

constexpr int kFreeRow = 2;  // the level from which the first island gives its golden row away

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }
static IsolaStateInfo& Info() { return *Data().isolaStateInfo; }

namespace {
class LandActivityDlg : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    void ClickGoBtn();
    void ClickGetReward();
    void OpenBuyVou();
    void OpenJieshao() { DialogManager::Call("OpenLandDesc"); }
    void ClickTaiziFaDaJin();
    void ClickClose();

private:
    bool IsOver() const { return m_landInfo->GetInfoState() == LandActivityState::END; }
    bool IsPermanent() const { return m_landInfo->activityId == LandActivityInfo::kPermanent; }
    // On the island that stays the golden row is a gift, from the second level on.
    bool Opens() const { return !IsPermanent() || Info().starLevel >= kFreeRow; }
    RewardCell::State StateOf(int level, bool paid) const;
    void ShowGifts();
    void ShowPedestal();
    bool HasCostume() const;
    void Refresh();
    void TimeIsUp();
    void Unlock(const char* point);
    void OpenDiscountBuy();

    Rec<LandActivityInfo> m_landInfo = Data().Island();
    std::vector<Rec<LandStarLevelInfo>> m_starRewardList;
    bool m_isThere = Scene::Name().starts_with("LandActivity");
    Ref<RewardTrack> m_track = Child("view/track");
};

// The rest of a level, for gems, when time is up.
class LandDiscountBuy : public BaseDialog {
public:
    void CickBtnCloseEvent() {
        if (Closing())
            return;
        CloseAction();
        decided();
    }
    Signal<> decided;
};
}
COMPONENT(LandActivityDlg, BaseDialog, ClickGoBtn, ClickGetReward, OpenBuyVou, OpenJieshao, ClickTaiziFaDaJin, ClickClose);
COMPONENT(LandDiscountBuy, BaseDialog, CickBtnCloseEvent);

static const bool s_opener =
    DialogManager::Add("OpenLandStarDlg", {.layout = "LandActivityDlg", .again = DialogManager::Again::Nothing});

void LandActivityDlg::InitUI() {
    if (!m_landInfo)
        return CloseAction();
    TextAt("view/state/island")->SetText(Texts::Of(ToInt("104" + ToText(m_landInfo->activityId))));
    At<Image>("view/land").SetPicture(IsolaMapData::PictureOf(m_landInfo->activityId));
    m_starRewardList = IslandRows::GetLandStarLevelList(m_landInfo->activityId);
    m_track->state = [this](int step, bool paid) { return StateOf(step + 1, paid); };
    m_track->take = [this](int step, bool paid) {
        if (paid)
            IslandStars::AddGetBuyReward(step + 1);
        else
            IslandStars::AddGetNormalReward(step + 1);
        Data().SaveIsolaStateInfo();
        After(&Owner(), 0, [this] { Refresh(); });
    };
    if (Opens() && !IsOver())
        m_track->unlock = [this] { OpenBuyVou(); };
    ShowGifts();
    At<Object>("view/state/time").SetActive(m_landInfo->gameTime > 0);
    if (m_landInfo->gameTime)
        At<Countdown>("view/state/time").Until(m_landInfo->openTime + m_landInfo->gameTime, [this, wasOver = IsOver()] {
            if (!wasOver)
                TimeIsUp();
        });
    ShowPedestal();
    // Nobody leaves the last level of the first island without the golden row, which costs nothing there.
    if (IsPermanent() && Info().starLevel >= IsolaStateInfo::kLastLevel)
        OpenBuyVou();
    Refresh();
    if (IsPermanent() && !Info().isBuy && Info().starLevel >= kFreeRow) {
        Object* arrow = Layouts::Create("buttonArrow", &At<Object>("view/btns/buyBtn"));
        arrow->SetLocalRotation(180);  // from below: above lie the gifts
        arrow->Destroy(10);
    }
    // The bar goes on from where it was last seen.
    float part = IslandStars::LevelPart();
    m_track->SetProgress(float(Info().starLevel) + part, float(Info().starLevel) + std::min(part, Info().starLastPro));
    Info().starLastPro = part;
    Data().SaveIsolaStateInfo();
}

// Some of them become others when time is up.
void LandActivityDlg::ShowGifts() {
    std::vector<TrackStep> steps;
    for (const auto& row : m_starRewardList)
        steps.push_back({{IslandStars::StarGift(*row, false)}, {IslandStars::StarGift(*row, true)}});
    m_track->SetSteps(steps);
}

RewardCell::State LandActivityDlg::StateOf(int level, bool paid) const {
    if (paid && !Info().isBuy)
        return RewardCell::Locked;
    if (!IslandStars::StarGiftWaits(level, paid))
        return level <= Info().starLevel ? RewardCell::Taken : RewardCell::Waiting;
    return RewardCell::Ready;
}

// Islands with a costume show that instead, until the player has it.
void LandActivityDlg::ShowPedestal() {
    int item = IslandRows::PedestalOf(m_landInfo->activityId);
    bool costume = !item && HasCostume();
    At<Object>("view/taizi").SetActive(item || costume);
    At<Image>("view/taizi/item").SetPicture(costume ? "isle/dress" : ItemRows::IconOf(ToText(item)));
}

bool LandActivityDlg::HasCostume() const {
    auto config = IslandRows::GetLandActivityConfig(m_landInfo->activityId);
    return m_landInfo->typindex == LandActivityInfo::Costumes && config && config->GetDressId()
           && !GameData::Instance().playInfo->HasDressId(config->GetDressId());
}

void LandActivityDlg::ClickTaiziFaDaJin() {
    constexpr int kReachTheLastLevel = 7044;
    int item = IslandRows::PedestalOf(m_landInfo->activityId);
    if (!item)
        return void(DialogManager::Open("LandDressPanel"));
    DialogManager::Call("OpenLandHourRewardPanel", item);
    Hooks::showTip(kReachTheLastLevel);
}

void LandActivityDlg::Refresh() {
    constexpr int kFree = 430, kLocked = 450, kBuy = 591;
    bool opens = Opens();
    m_track->Refresh();
    m_track->SetProgress(float(Info().starLevel) + IslandStars::LevelPart());
    TextAt("view/state/points/num")->SetText(IslandStars::StarsText());
    At<Object>("view/btns/goBtn").SetActive(!m_isThere);
    At<Object>("view/btns/claimBtn").SetActive(m_track->AnyReady());
    At<Object>("view/btns/buyBtn").SetActive(!Info().isBuy && !IsOver());
    At<Button>("view/btns/buyBtn").SetInteractive(opens);
    TextAt("view/btns/buyBtn/row/text")->SetText(Texts::Of(!IsPermanent() ? kBuy : opens ? kFree : kLocked));
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
}

void LandActivityDlg::ClickGoBtn() {
    constexpr int kFinished = 5103;
    if (IsOver())
        Hooks::showTip(kFinished);
    else
        ChangToScene(IsolaDataCtl::SceneOf(*m_landInfo));
}

void LandActivityDlg::ClickGetReward() { m_track->TakeAll(); }

// Who closes it when the island is leaving has taken all that was left, and is led on.
void LandActivityDlg::ClickClose() {
    if (Closing())
        return;
    if (LandActivityOpenCtl::IsLeaving()) {
        m_track->TakeAll();
        Info().hasBuydisCount = true;
        Data().SaveIsolaStateInfo();
    }
    CloseAction([] {
        IslandStars::UpdateLevel();
        LandActivityOpenCtl::EachSecond();
    });
}

// The golden row

// When time is up it isn't worth its price any more.
void LandActivityDlg::OpenBuyVou() {
    constexpr int kPrice = 500;
    if (Closing() || Info().isBuy || IsOver())
        return;
    if (IsPermanent())
        return Opens() ? Unlock("20201") : void();
    std::vector<ItemReawrdInfo> goods;
    for (const auto& row : m_starRewardList)
        goods.push_back(IslandStars::StarGift(*row, true));
    auto* ticket = DialogManager::Open<BuyLandStarTicketDlg>("BuyLandTicket");
    ticket->InitItemList(goods);
    ticket->LastsWhile([self = Ref<LandActivityDlg>(this)] { return self && !self->IsOver(); });
    ticket->Price().SellFor({ItemIds::kGems, kPrice}, [this, ticket] {
        Unlock("20202");
        ticket->CloseAction();
    });
}

void LandActivityDlg::Unlock(const char* point) {
    Info().isBuy = true;
    Data().SaveIsolaStateInfo();
    AdManager::GameBuryingPoint(point);
    Refresh();
}

// The next level, when time is up

void LandActivityDlg::TimeIsUp() {
    IslandStars::ReachLastLevels();
    m_track->unlock = nullptr;
    ShowGifts();
    Refresh();
    PanelInit();
}

void LandActivityDlg::PanelInit() {
    if (m_landInfo && IsOver() && !Info().hasBuydisCount)
        After(&Owner(), 0.2f, [this] { OpenDiscountBuy(); });
}

// What helps only on the island has become a few coins by now. Nobody is asked to pay more than these cost in the shop.
static bool IsWorth(const std::vector<ItemReawrdInfo>& goods, int gems) {
    constexpr int kCoinsForGem = 5;
    int coins = 0;
    for (const ItemReawrdInfo& reward : goods) {
        if (reward.itemId != ItemIds::kCoins)
            return true;
        coins += reward.itemNum;
    }
    return coins >= gems * kCoinsForGem;
}

// A gem for five stars
void LandActivityDlg::OpenDiscountBuy() {
    constexpr int kStars = 5, kLeast = 10, kMost = 300;
    if (Info().starLevel >= int(m_starRewardList.size()) || DialogManager::IsOpen("LandDiscountBuy"))
        return;
    const LandStarLevelInfo& next = *m_starRewardList.at(size_t(Info().starLevel));
    std::vector<ItemReawrdInfo> goods{IslandStars::StarGift(next, false)};
    if (Info().isBuy)
        goods.push_back(IslandStars::StarGift(next, true));
    int missing = next.needStar - Info().starNum, price = std::clamp((missing + kStars - 1) / kStars, kLeast, kMost);
    if (!IsWorth(goods, price))
        return;
    auto* offer = DialogManager::Open<LandDiscountBuy>("LandDiscountBuy");
    Rewards::Show(offer->Owner().Find("view/goods"), goods, 0.3f);
    offer->Owner().Find("view/buyBtn")->Get<PayButton>()->SellFor(
        {ItemIds::kGems, price}, [self = Ref<LandActivityDlg>(this), offer] {
            ++Info().starLevel;
            Data().SaveIsolaStateInfo();
            if (self)
                self->Refresh();
            offer->CickBtnCloseEvent();
        });
    offer->decided.Listen(this, [this] { ClickClose(); });
}
