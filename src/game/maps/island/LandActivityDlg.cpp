// An island's star track with the gifts of its levels, and the way to the island.

#include <algorithm>
#include <cmath>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/Host.h"
#include "game/calendar/WindingTrack.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/SpeakerInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/maps/island/IslandPrize.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IslandView.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandActivityOpenCtl.h"
#include "game/maps/island/LandStatueItem.h"
#include "game/maps/island/LandTaskDialog.h"
#include "game/net/AdManager.h"
#include "game/shop/goods/BuyLandStarTicketDlg.h"
#include "game/ui/ActButton.h"
#include "game/ui/Countdown.h"
#include "game/ui/RewardTrack.h"
#include "game/ui/Rewards.h"

constexpr int kFreeRow = 2;  // the level from which the first island gives its golden row away
constexpr int kPrice = 500;  // of that of the others, in gems

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }
static IsolaStateInfo& Info() { return *Data().isolaStateInfo; }

namespace {
class LandActivityDlg : public BaseDialog {
public:
    void InitUI() override;
    void OnShow() override;
    void OnHide() override;
    void PanelInit() override;
    void ClickGoBtn();
    void ClickGetReward();
    void OpenBuyVou();
    void OpenJieshao() { DialogManager::Call("OpenLandDesc"); }
    void ClickShowBtn();
    void ClickTaiziFaDaJin();
    void ClickClose();

private:
    bool IsOver() const { return Data().State() == LandActivityState::END; }
    bool IsPermanent() const { return m_landInfo->activityId == LandActivityInfo::kPermanent; }
    // On the island that stays the golden row is a gift, from the second level on.
    bool Opens() const { return !IsPermanent() || Info().starLevel >= kFreeRow; }
    // Late, for the levels that were reached. When time is up it isn't worth its price any more.
    bool SellsRow() const { return !Info().isBuy && !IsOver() && (!m_landInfo->EndsSoon() || Info().starLevel > 0); }
    RewardCell::State StateOf(int level, bool paid) const;
    void ShowGifts();
    void ShowPrize();
    int Costume() const;
    void ShowHost();
    void ShowArrow();
    void Greet(bool isNew);
    void ShowNext();
    void ShowPass();
    void Refresh();
    void ShowState();
    void OnStars(const EventData&);
    void TimeIsUp();
    void Unlock(const char* point);
    void OpenDiscountBuy();

    Rec<LandActivityInfo> m_landInfo = Data().Island();
    std::vector<Rec<LandStarLevelInfo>> m_starRewardList;
    bool m_isThere = IsolaDataCtl::IsThere();
    bool m_sails = false;
    float m_done = -1;  // so many levels are shown
    Ref<RewardTrack> m_track = Child("view/track");
    Ref<IslandView> m_island = Child("view/island");
    Ref<Host> m_host = Child("view/shore/host");
};
}
COMPONENT(LandActivityDlg, BaseDialog, ClickGoBtn, ClickGetReward, OpenBuyVou, OpenJieshao, ClickShowBtn, ClickTaiziFaDaJin,
          ClickClose);

static const bool s_opener =
    DialogManager::Add("OpenLandStarDlg", {.layout = "LandActivityDlg", .again = DialogManager::Again::Nothing});

// The way keeps the boat clear of the steps at its sides.
static float Sailed(float done) {
    const float level = std::floor(done);
    return level < IsolaStateInfo::kLastLevel ? level + std::clamp(done - level, 0.15f, 0.85f) : done;
}

void LandActivityDlg::InitUI() {
    if (!m_landInfo || !IslandRows::GetLandActivityConfig(m_landInfo->activityId))
        return CloseAction();
    m_island->Show(m_landInfo->activityId);
    ShowHost();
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
    if (Opens() && SellsRow())
        m_track->unlock = [this] { OpenBuyVou(); };
    ShowGifts();
    const bool ends = m_landInfo->gameTime > 0;
    At<Object>("view/state/time").SetActive(ends);
    if (!ends)  // the name has the plate to itself
        At<Object>("view/state/caitiao/title").SetLocalPosition({28, 2});
    if (ends)
        At<Countdown>("view/state/time").Until(m_landInfo->openTime + m_landInfo->gameTime, [this, wasOver = IsOver()] {
            if (!wasOver)
                TimeIsUp();
        });
    ShowPrize();
    // Nobody leaves the last level of the first island without the golden row, which costs nothing there.
    if (IsPermanent() && Info().starLevel >= IsolaStateInfo::kLastLevel)
        OpenBuyVou();
    // The boat goes on from where it was last seen, and so does the mist. Less than then means another level.
    const float part = IslandStars::LevelPart(), last = Info().starLastPro, level = float(Info().starLevel);
    const float before = part >= last ? level + last : std::max(0.f, level - 1 + last);
    m_island->ShowLevel(before);
    ShowState();
    m_track->SetProgress(Sailed(level + part), Sailed(before));
    m_track->Celebrate(before, level + part);
    Info().starLastPro = part;
    Data().SaveIsolaStateInfo();
    if (IsPermanent() && !Info().isBuy && Info().starLevel >= kFreeRow)
        ShowArrow();
    After(&Owner(), 0.6f, [this, isNew = int(before) < Info().starLevel] { Greet(isNew); });
}

// From the left: above lie the gifts.
void LandActivityDlg::ShowArrow() {
    Object* arrow = Layouts::Create("buttonArrow", &At<Object>("view/buyBtn"));
    arrow->SetLocalRotation(90);
    arrow->SetLocalPosition({-84, 0});
    arrow->Destroy(10);
}

// Whoever speaks for the island waves from the jetty.
void LandActivityDlg::ShowHost() {
    const IslandLook& look = m_island->Look();
    At<Image>("view/ground").SetTint(Color::Hex(Split(look.sky, ' ')[0]));
    At<Image>("view/state/caitiao").SetPicture(look.tone);
    At<Image>("view/state/caitiao/icon").SetPicture(IsolaMapData::PictureOf(m_landInfo->activityId));
    At<Image>("view/shore/jetty").SetPicture(look.jetty);
    At<Image>("view/shore/pal").SetPicture(look.pal);
    At<Label>("view/state/caitiao/title").SetText(Texts::Of(ToInt("104" + ToText(m_landInfo->activityId))));
    if (auto speaker = StoryRows::GetSpeaker(m_landInfo->activityId * 10 + 1))
        At<Figure>("view/shore/host/figure").SetData(speaker->figure);
    const bool isClear = Info().starLevel >= IsolaStateInfo::kLastLevel;  // of all mist
    constexpr int kOthersWait = 150468;
    m_host->says = ToText(IsPermanent() && !isClear ? kOthersWait : look.says) + " 150462 " + (isClear ? "150464" : "150463") + " 0 150465";
}

void LandActivityDlg::Greet(bool isNew) {
    constexpr int kTimeIsUp = 150466;
    constexpr int64_t kHour = 3600;
    constexpr float kNearly = 0.75f;
    if (IsOver())
        return m_host->Say(Texts::Of(kTimeIsUp));
    m_host->React(Info().starLevel >= IsolaStateInfo::kLastLevel         ? Host::Joy
                  : m_landInfo->gameTime && m_landInfo->GetLeftTime() < kHour ? Host::LastHour
                  : isNew                                                ? Host::Joy
                  : IslandStars::LevelPart() > kNearly                   ? Host::Nearly
                                                                         : Host::Hello);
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

// On the highest step: the treasure for an hour, the costume that the player hasn't yet, or what the last level gives.
void LandActivityDlg::ShowPrize() {
    const int hours = IslandRows::PedestalOf(m_landInfo->activityId), dress = hours ? 0 : Costume();
    const int item = hours || m_starRewardList.empty() ? hours : IslandStars::StarGift(*m_starRewardList.back(), false).itemId;
    Object& prize = At<Object>("view/island/near/isle/taizi");
    prize.Find("item")->SetActive(!dress);
    prize.At<Image>("item").SetPicture(ItemRows::IconOf(ToText(item)));
    prize.Find("tag")->SetActive(dress);
    prize.Find("dress")->SetActive(dress);
    if (dress) {
        prize.At<Figure>("dress").SetData(Wardrobe::FigureOf(dress));
        prize.At<Figure>("dress").Play(0, "lookabout", true);
    }
}

int LandActivityDlg::Costume() const {
    auto config = IslandRows::GetLandActivityConfig(m_landInfo->activityId);
    const int dress = m_landInfo->typindex == LandActivityInfo::Costumes && config ? config->GetDressId() : 0;
    return GameData::Instance().playInfo->HasDressId(dress) ? 0 : dress;
}

void LandActivityDlg::ClickTaiziFaDaJin() {
    constexpr int kReachTheLastLevel = 7044;
    if (Costume())
        return void(DialogManager::Open("LandDressPanel"));
    if (int item = IslandRows::PedestalOf(m_landInfo->activityId))
        DialogManager::Call("OpenLandHourRewardPanel", item);
    Hooks::showTip(kReachTheLastLevel);
}

void LandActivityDlg::Refresh() {
    m_track->Refresh();
    ShowState();
}

// Workers may finish something on the island meanwhile.
void LandActivityDlg::OnShow() {
    BaseDialog::OnShow();
    EventManager::Hear(true, this, {{EventType::UPDATEPLAYLEVELEXP, &LandActivityDlg::OnStars}});
}

void LandActivityDlg::OnHide() { EventManager::Hear(false, this, {{EventType::UPDATEPLAYLEVELEXP, &LandActivityDlg::OnStars}}); }

static float Done() { return float(Info().starLevel) + IslandStars::LevelPart(); }

void LandActivityDlg::OnStars(const EventData&) {
    if (m_done >= 0 && m_done != Done() && !Closing())
        Refresh();
}

// Nobody is led to more work when the last star, all tasks, the whole book and the statue are done.
static bool HasMoreToWin(const LandActivityInfo& island) {
    const IslandPrize book(island.activityId);
    return Info().starLevel < IsolaStateInfo::kLastLevel || !island.mainTaskIds.empty() || book.found < book.all ||
           (LandStatueItem::Find() && island.headPieceNum < LandActivityInfo::kStatueParts);
}

void LandActivityDlg::ShowState() {
    const float done = m_done = Done();
    m_track->SetProgress(Sailed(done));
    m_island->ShowLevel(done);
    ShowNext();
    ShowPass();
    At<Object>("view/goBtn").SetActive(!m_isThere && !IsOver());
    At<Object>("view/showBtn").SetActive(m_isThere && !IsOver() && HasMoreToWin(*m_landInfo));
    const int ready = m_track->CountReady();
    At<Object>("view/claimBtn").SetActive(ready > 0);
    At<ActButton>("view/claimBtn").Show(Texts::claim, "tasks/gift", ready);
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
}

// How far it is to the next reward
void LandActivityDlg::ShowNext() {
    const size_t next = size_t(std::min(Info().starLevel, int(m_starRewardList.size()) - 1));
    const bool done = Info().starLevel > int(next);
    At<Label>("view/state/points/num").SetText(IslandStars::StarsText());
    At<Slider>("view/state/points/bar").SetValue(done ? 1 : IslandStars::LevelPart());
    At<RewardCell>("view/state/next").Show(IslandStars::StarGift(*m_starRewardList.at(next), false), done ? RewardCell::Taken : RewardCell::Waiting);
}

void LandActivityDlg::ShowPass() {
    constexpr int kLocked = 450;
    At<Object>("view/pass").SetActive(Info().isBuy);
    Object& button = At<Object>("view/buyBtn");
    button.SetActive(SellsRow());
    button.Get<Button>()->SetInteractive(Opens());
    button.Find("gem")->SetActive(!IsPermanent());
    button.At<Label>("price").SetText(!IsPermanent() ? ToText(kPrice) : Texts::Of(Opens() ? Texts::free : kLocked));
}

// The boat takes the player over to the landing stage.
void LandActivityDlg::ClickGoBtn() {
    constexpr float kSails = 0.45f;
    constexpr WindingTrack::Spot kStage{.place = {390, 132}, .size = 0.72f};
    if (IsOver())
        return Hooks::showTip(Texts::finished);
    if (Closing() || std::exchange(m_sails, true))
        return;
    Object* boat = &At<Object>("view/track/mover");
    boat->SetAlpha(1);
    ScaleTo(boat, kStage.size, kSails);
    MoveLocal(boat, kStage.place, kSails).SetEase(Ease::InOutSine);
    After(&Owner(), kSails, [this] {
        if (!Closing())
            ChangToScene(IsolaDataCtl::SceneOf(*m_landInfo));
    });
}

// On the island: where it goes on. The pages about it have a button of their own.
void LandActivityDlg::ClickShowBtn() {
    if (!Closing() && !IsOver() && !LandTaskDialog::LeadOn())
        return OpenJieshao();
    ClickClose();
}

void LandActivityDlg::ClickGetReward() { m_track->TakeAll(); }

// Who closes it when the island is leaving has taken all that was left, and is led on.
void LandActivityDlg::ClickClose() {
    if (Closing())
        return;
    if (Data().IsLeaving()) {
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

// Time may have run short since the button was shown.
void LandActivityDlg::OpenBuyVou() {
    constexpr int kThoseReached = 4013;
    if (Closing())
        return;
    if (!SellsRow())
        return ShowPass();
    if (IsPermanent())
        return Opens() ? Unlock("20201") : void();
    const bool late = m_landInfo->EndsSoon();
    std::vector<ItemReawrdInfo> goods;
    for (const auto& row : m_starRewardList)
        if (!late || row->level <= Info().starLevel)
            goods.push_back(IslandStars::StarGift(*row, true));
    auto ticket = DialogManager::Open<BuyLandStarTicketDlg>("BuyLandTicket");
    ticket->InitItemList(goods);
    if (late)
        ticket->At<Label>("view/desc").SetText(Texts::Of(kThoseReached));
    ticket->LastsWhile([self = Ref<LandActivityDlg>(this), late] {
        return self && !self->IsOver() && self->m_landInfo->EndsSoon() == late;
    });
    ticket->Price().AskFor(CostDiamond::GoldenPass(), kPrice, [this, ticket] {
        Unlock("20202");
        ticket->CloseAction();
    });
}

void LandActivityDlg::Unlock(const char* point) {
    Info().isBuy = true;
    Data().SaveIsolaStateInfo();
    AdManager::GameBuryingPoint(point);
    Refresh();
    m_track->CelebratePaid();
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

// What helps only on the island has become a few coins by now. Nobody is asked to pay more than these cost in the shop, nor
// more gems than come back.
static bool IsWorth(const std::vector<ItemReawrdInfo>& goods, int gems) {
    constexpr int kCoinsForGem = 5;
    int coins = 0;
    for (const ItemReawrdInfo& reward : goods) {
        if (reward.itemId != ItemIds::kCoins && reward.itemId != ItemIds::kGems)
            return true;
        coins += reward.itemNum * (reward.itemId == ItemIds::kGems ? kCoinsForGem : 1);
    }
    return coins >= gems * kCoinsForGem;
}

// The rest of it, a gem for five stars
void LandActivityDlg::OpenDiscountBuy() {
    constexpr int kStars = 5, kLeast = 10, kMost = 300;
    if (Closing() || Info().starLevel >= int(m_starRewardList.size()) || DialogManager::IsOpen("LandDiscountBuy"))
        return;
    const LandStarLevelInfo& next = *m_starRewardList.at(size_t(Info().starLevel));
    std::vector<ItemReawrdInfo> goods{IslandStars::StarGift(next, false)};
    if (Info().isBuy)
        goods.push_back(IslandStars::StarGift(next, true));
    int missing = next.needStar - Info().starNum, price = std::clamp((missing + kStars - 1) / kStars, kLeast, kMost);
    if (!IsWorth(goods, price))
        return;
    auto offer = DialogManager::Open<BaseDialog>("LandDiscountBuy");
    Rewards::Show(offer->Owner().Find("view/goods"), goods, 0.3f);
    offer->At<PayButton>("view/buyBtn").AskFor(CostDiamond::Gift(goods), price, [self = Ref<LandActivityDlg>(this), offer] {
        ++Info().starLevel;
        Data().SaveIsolaStateInfo();
        if (self)
            self->Refresh();
        offer->CloseAction();
    });
}
