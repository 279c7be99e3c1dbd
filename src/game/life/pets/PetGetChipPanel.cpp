// The pet fair: a machine full of surprises, and the booth that sells tickets for it.

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/pets/PetConfig.h"
#include "game/life/pets/PetFair.h"
#include "game/life/pets/PetLook.h"
#include "game/life/pets/PetNews.h"
#include "game/net/AdManager.h"
#include "game/ui/Countdown.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

namespace {
// m_prizes tells where the panel stands. While it is empty, the next tap draws. Filled with
// view/prizes hidden, the machine is still playing; filled with it shown, the prizes wait for
// CloseTips, which empties the list again.
class PetGetChipPanel : public BaseDialog {
public:
    void InitUI() override;
    void ClickOneTime() { Draw(1); }
    void ClickTenTime() { Draw(10); }
    void CloseTips();
    void ClickGetChip();
    // Whoever doesn't wait for the tent sees the prizes at once.
    void CickBtnCloseEvent();

private:
    bool ShowsPrizes() const { return At<Object>("view/prizes").Active(); }
    void Draw(int draws);
    void ShowPrizes();
    void ShowTickets(const EventData&);
    void TellAbout(const PetPrize& prize);
    void PlayEndAni() const;

    std::vector<PetPrize> m_prizes;  // the player's already
};

// Tickets come from two offers for gems, each with its own limit, and from a video with a wait
// after it. While the booth is there they all end in Gain, which calls ShowOffers, so that limits
// and wait are read anew from the record.
class PetBuyChips : public BaseDialog {
public:
    void InitUI() override;
    void ClickVideo();

private:
    void ShowTickets(const EventData&);
    void ShowOffers();
    void Gain(int tickets, const std::string& offer);
};
}
COMPONENT(PetGetChipPanel, BaseDialog, ClickOneTime, ClickTenTime, CloseTips, ClickGetChip, CickBtnCloseEvent);
COMPONENT(PetBuyChips, BaseDialog, ClickVideo);

static Saved<Rec<PetSystemData>>& Data() { return PetSystemCtl::Instance().data; }

void PetGetChipPanel::InitUI() {
    if (!Data())
        return CloseAction();
    EventManager::addEventListener(EventType::UPDATEPETPANEL, {this, &PetGetChipPanel::ShowTickets});
    ShowTickets({});
    // The end of any clip comes here, also of one that plays without a draw; ShowPrizes does
    // nothing while m_prizes is empty or the prizes are shown.
    At<Figure>("view/fair/machine").OnClipEnd(this, [this](const std::string&) { ShowPrizes(); });
}

void PetGetChipPanel::ShowTickets(const EventData&) { At<Label>("view/chips/num").SetText(ToText(Data()->raffleTickets)); }

// One draw after the other: a tap that doesn't wait for the tent shows the prizes, too.
void PetGetChipPanel::Draw(int draws) {
    if (Closing())
        return;
    // Prizes not yet put away are shown instead of drawing again: a second draw would replace the
    // list before the player has seen it.
    if (!m_prizes.empty())
        return ShowPrizes();
    m_prizes = PetFair::Draw(draws);
    if (m_prizes.empty())
        return ClickGetChip();
    At<Figure>("view/fair/machine").Play(0, "stand1", false);
}

void PetGetChipPanel::CickBtnCloseEvent() {
    // During the clip the first tap just reveals the prizes and the next one closes. Stamina flies
    // only if the panel isn't closing yet, or another tap would send it twice.
    if (!m_prizes.empty() && !ShowsPrizes())
        return ShowPrizes();
    if (!Closing())
        PlayEndAni();
    CloseAction();
}

void PetGetChipPanel::ShowPrizes() {
    // The clip's end and an impatient tap both lead here. Whichever comes second must do nothing,
    // or TellAbout would open its dialogs again.
    if (m_prizes.empty() || ShowsPrizes())
        return;
    At<Object>("view/fair").SetActive(false);
    At<Object>("view/prizes").SetActive(true);
    float delay = 0;
    FillRow(At<Object>("view/prizes/list"), m_prizes, [&](Object& cell, const PetPrize& prize) {
        cell.At<Image>("icon").SetPicture(PetLook::PictureOf(prize));
        cell.At<Label>("num").SetText("x" + ToText(prize.count));
        cell.Find("light")->SetActive(prize.what == PetPrize::Pet);
        Tweens::Kill(&cell);
        cell.SetLocalScale(0);
        // The delay grows before it is used: the first cell pops up after 0.08 s, the second after
        // 0.16 s, the tenth after 0.8 s.
        ScaleTo(&cell, 1, 0.3f).SetEase(Ease::OutBack).SetDelay(delay += 0.08f);
        TellAbout(prize);
    });
}

// The last pet that has come stands in front.
void PetGetChipPanel::TellAbout(const PetPrize& prize) {
    if (prize.movesIn) {
        DialogManager::Open<PetGetDlg>("PetGetDlg", "popup_open")->ShowPanelPetid(prize.id);
    } else if (prize.what == PetPrize::Pet) {
        auto news = DialogManager::Open<PetAddStarSuccess>("PetAddStarSuccess", "popup_open");
        news->petId = prize.id;
        news->isAddstar = false;
    }
}

// Stamina flies to its counter, which has counted it already.
void PetGetChipPanel::PlayEndAni() const {
    constexpr int kMostIcons = 5;
    constexpr float kFlight = 0.6f, kBetween = 0.08f;
    const std::string stamina = ToText(ItemIds::kStamina);
    const Object &row = At<Object>("view/prizes/list"), *counter = FlyingReward::GetTagetIcon(stamina);
    // Prize i takes its place from child i of the row, so list and row must still match. Without a
    // counter the loop ends at once and nothing flies.
    for (int i = 0; counter && i < int(m_prizes.size()); ++i) {
        const PetPrize& prize = m_prizes[size_t(i)];
        // One icon for each stamina, five at most: a prize of 3 sends 3, one of 20 sends 5. Other
        // prizes send none.
        const int icons = prize.what == PetPrize::Goods && prize.id == ItemIds::kStamina ? std::min(prize.count, kMostIcons) : 0;
        for (int flies = 0; flies < icons; ++flies) {
            Object* icon = FlyingReward::Create(stamina, 0, Scene::Find("Canvas"), row.ChildAt(i)->Position());
            MoveTo(icon, counter->Position(), kFlight).SetDelay(kBetween * float(flies)).SetEase(Ease::InQuad).OnEnd([icon] { icon->Destroy(); });
        }
    }
}

void PetGetChipPanel::CloseTips() {
    // The icons are counted from m_prizes and start at the cells, so this comes before the list is
    // emptied and hidden.
    PlayEndAni();
    m_prizes.clear();
    At<Object>("view/fair").SetActive(true);
    At<Object>("view/prizes").SetActive(false);
}

void PetGetChipPanel::ClickGetChip() { DialogManager::Call("OpenPetSystemDlg", "PetGetChips"); }

// The booth

void PetBuyChips::InitUI() {
    if (!Data())
        return CloseAction();
    EventManager::addEventListener(EventType::UPDATEPETPANEL, {this, &PetBuyChips::ShowTickets});
    ShowTickets({});
    // PetSystemCtl sets the bought counts to 0 on the same hook; heard before that, this would
    // show yesterday's.
    Hooks::newDay.Add(Heard::Last, this, [this] { ShowOffers(); });  // when today's can be bought again
    ShowOffers();
}

void PetBuyChips::ShowTickets(const EventData&) { At<Label>("view/chips/num").SetText(ToText(Data()->raffleTickets)); }

static CostDiamond::Ware TicketsOf(int count) {
    const std::string ticket = ToText(PetSystemCtl::Ticket);
    return {ItemRows::IconOf(ticket), "x" + ToText(count), Texts::Of(ToInt(ItemRows::GetItemInfoById(ticket)->itemName))};
}

void PetBuyChips::ShowOffers() {
    struct Offer {
        const char* place;
        int tickets, gems;
        int PetSystemData::*bought;
        int PetSystemData::*most;
    };
    // Static, because the buttons' callbacks keep a reference to their offer after this method has
    // returned.
    static constexpr Offer kOffers[] = {{"view/one", 1, 150, &PetSystemData::oneBuyTime, &PetSystemData::oneMaxBuy},
                                        {"view/five", 5, 700, &PetSystemData::fifBuyTime, &PetSystemData::fifMaxBuy}};
    constexpr int kBoughtToday = 8250, kSoldOut = 480;
    for (const Offer& offer : kOffers) {
        int bought = (*Data()).*offer.bought, most = (*Data()).*offer.most;
        std::string place = offer.place;
        At<Label>(place + "/limit").SetText(Texts::Of(kBoughtToday) + ToText(bought) + "/" + ToText(most));
        auto& pay = At<PayButton>(place + "/buyBtn");
        if (bought >= most)
            pay.SetSold(kSoldOut);
        else
            pay.AskFor(TicketsOf(offer.tickets), offer.gems, [this, &offer] {
                // Raised before Gain, whose ShowOffers already prints the new count: 2/5 becomes
                // 3/5, and at the limit the button turns to sold.
                ++((*Data()).*offer.bought);
                Gain(offer.tickets, offer.place);
            });
    }
    int64_t wait = Data()->GetCdLeftTime();
    // The wait is a whole number, so either the button or the countdown is shown, not both. When
    // the countdown runs out, this method runs again and swaps them.
    At<Object>("view/video/btn").SetActive(wait < 1);
    At<Object>("view/video/time").SetActive(wait > 0);
    if (wait > 0)
        At<Countdown>("view/video/time").Until(Clock::Now() + wait, [this] { ShowOffers(); });
}

void PetBuyChips::Gain(int tickets, const std::string& offer) {
    Rewards::Give({{PetSystemCtl::Ticket, tickets}}, At<Object>(offer).Position());
    ShowOffers();
}

// The ticket is the player's also when the booth has closed meanwhile.
void PetBuyChips::ClickVideo() {
    if (Closing() || Data()->GetCdLeftTime() > 0)
        return;
    AdManager::playRewardAds([booth = Ref<PetBuyChips>(this)] {
        // Noted in the callback rather than at the tap, and before the ticket, so that the record
        // holds it when the Ticket currency saves it.
        Data()->playAdTime = Clock::Now();
        if (booth)
            booth->Gain(1, "view/video");
        else
            Rewards::Grant({{PetSystemCtl::Ticket, 1}});
    }, {});
}
