/*
 * Shows the open gift tracks as tabs, with the steps, price and time of the chosen one, and lets
 * the player buy it or claim from it. giftStateInfo points to the record that StatueGifts changes,
 * so after a purchase or a claim it is enough to draw again with SetCurrItem. Below stand the two
 * ways in, a side button and a popup asked for when a gift is earned. Both use
 * "OpenStatueGiftPanel" with a statue's id, or 0 for the first open track.
 */
#include "game/life/producers/StatueLevelUpGiftPanel.h"

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Toggle.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardCell.h"
#include "game/ui/SideButtons.h"

COMPONENT(StatueLevelUpGiftPanel, BaseDialog, OnValueChanged, ClickItem, ClickBuyBtn);

static StatueGifts& Gifts() { return StatueGifts::Instance(); }

constexpr int kPopup = 5010;

static const bool s_opener = DialogManager::Add("OpenStatueGiftPanel", {
    .layout = "StatueLevelUpGift", .again = DialogManager::Again::Nothing,
    .pass = [](Object& dialog, const Value& page) { dialog.Get<StatueLevelUpGiftPanel>()->curStatueId = page.To<int>(); }});

void StatueLevelUpGiftPanel::InitUI() {
    PopupQueue::DropFromList(kPopup);  // they may have opened it by its button
    auto isOpen = [](const auto& track) { return track->openState == StatueGiftStateInfo::Open; };
    giftStateInfo = Gifts().GetGiftStatueState(curStatueId);
    // The id 0 finds no track, and one asked for by a popup may have closed since; either way the
    // first open track is taken. With none open the panel closes before anything is drawn, as the
    // code below needs a track.
    if (!giftStateInfo || !isOpen(giftStateInfo))
        giftStateInfo = First(Gifts().Tracks(), isOpen);
    if (!giftStateInfo)
        return CloseAction();
    for (const auto& track : Gifts().Tracks()) {
        // The layout needs a toggle named after each statue, also for those whose track isn't
        // open: they are hidden, not left out.
        Object& tab = At<Toggle>("view/tabs/row/" + ToText(track->statueId)).Owner();
        tab.SetActive(isOpen(track));
        tab.Get<Toggle>()->SetQuietly(track == giftStateInfo);
    }
    SetCurrItem();
}

void StatueLevelUpGiftPanel::OnValueChanged(int statueId) {
    // A toggle that reports the statue already shown would only draw the same again.
    if (giftStateInfo->statueId == statueId)
        return;
    giftStateInfo = Gifts().GetGiftStatueState(statueId);
    SetCurrItem();
}

void StatueLevelUpGiftPanel::SetCurrItem() {
    auto& time = At<Countdown>("view/time");
    // A bought track no longer runs out, so its clock is hidden.
    time.Owner().SetActive(!giftStateInfo->isbuy);
    time.Until(giftStateInfo->EndTime(), [this] { CloseAction(); });
    constexpr int kBought = 458;
    At<Button>("view/buyBtn").SetInteractive(!giftStateInfo->isbuy);
    At<Label>("view/buyBtn/row/text").SetText(giftStateInfo->isbuy ? Texts::Of(kBought) : PayButton::PriceOf(StatueGifts::price));
    FillRow(At<Object>("view/steps"), giftStateInfo->giftStates, [this](Object& card, const auto& step) { Fill(card, step); });
}

void StatueLevelUpGiftPanel::Fill(Object& card, const Rec<StatueGiftState>& step) {
    constexpr int kMerged = 971;
    // The texts come from the saved step and the rewards from the table. A step without a row
    // still shows its count, but both reward cells are hidden.
    Rec<StatueLevelGiftInfo> row = StatueGifts::GetStatueLevelGiftInfo(giftStateInfo->statueId, step->id);
    card.At<Image>("icon").SetPicture(ItemRows::IconOf(ToText(step->needitemId)));
    card.At<Button>("icon").argument = ToText(step->needitemId);
    // The levels shown run two ahead of the ids: step 1 is called level 3.
    card.At<Label>("desc").SetText(Texts::Of(Texts::level) + ToText(step->id + 2));
    // Two merges of five are put into the text as "2/5".
    const std::string merged = ToText(step->curitemnum) + "/" + ToText(step->totalitem);
    card.At<Label>("num").SetText(Replace(Texts::Of(kMerged), "|param1|", merged));
    // The order of the tests matters. What is claimed stays Taken; after that a missing purchase
    // locks even a finished step, which turns Ready once the track is bought.
    RewardCell::State state = step->state == StatueGiftState::Claimed ? RewardCell::Taken
                            : !giftStateInfo->isbuy                   ? RewardCell::Locked
                            : step->state == StatueGiftState::Done    ? RewardCell::Ready
                                                                      : RewardCell::Waiting;
    auto rewards = row ? StatueGifts::RewardsOf(*row) : std::vector<ItemReawrdInfo>();
    for (size_t i = 0; i < 2; ++i) {
        auto cell = card.Find("reward" + ToText(int(i) + 1));
        cell->SetActive(i < rewards.size());
        if (i >= rewards.size())
            continue;
        auto reward = cell->Get<RewardCell>();
        reward->Show(rewards[i], state);
        // Either cell claims the whole step, so one tap gives both rewards. The position is read
        // at the tap, as the card may have been scrolled since it was filled.
        reward->take = [this, step, cell] { Claim(step, cell->Position()); };
        reward->unlock = [this] { ClickBuyBtn(); };
    }
}

void StatueLevelUpGiftPanel::ClickBuyBtn() {
    auto list = DialogManager::Open<BaseDialog>("StatueGiftBuy");
    // The id is fixed here and travels with the sale to StatueGifts::Buy, so another tab chosen
    // before the payment arrives doesn't change what is bought.
    std::string statue = ToText(giftStateInfo->statueId);
    FillRow(list->At<Object>("view/goods"), Gifts().GetStatueGiftRewards(giftStateInfo->statueId),
            [](Object& cell, const ItemReawrdInfo& reward) { cell.Get<RewardCell>()->Show(reward); });
    // The payment may arrive after either dialog is gone, so both are held as references and
    // tested first.
    auto bought = [self = Ref<StatueLevelUpGiftPanel>(this), list = Ref<BaseDialog>(list)] {
        if (list)
            list->CloseAction();
        if (self)
            self->SetCurrItem();
    };
    list->At<PayButton>("view/buyBtn").Sell(StatueGifts::price, "statueGifts", bought, statue);
}

void StatueLevelUpGiftPanel::ClickItem(int itemId) { ClickDescPage(ItemRows::GetItemInfoById(ToText(itemId)), &Owner()); }

void StatueLevelUpGiftPanel::Claim(const Rec<StatueGiftState>& step, Vec3 from) {
    Rec<StatueLevelGiftInfo> row = StatueGifts::GetStatueLevelGiftInfo(giftStateInfo->statueId, step->id);
    // The row is looked up before the step is marked. The other way round, a step without a row
    // would be claimed and pay nothing.
    if (!row || !Gifts().Claim(giftStateInfo, step))
        return;
    for (const ItemReawrdInfo& reward : StatueGifts::RewardsOf(*row))
        Give(reward, from);
    // The last claim closes the track, but the panel still holds its record and shows all as
    // taken.
    SetCurrItem();
}

// The way there

namespace {
// The button beside the map, with a thing of the statue whose gifts are open.
class StatueLevelBtn : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    void UpdateView();
    void ClickStatueLevelGiftBtn() { DialogManager::Call("OpenStatueGiftPanel", 0); }

private:
    void Hear(bool on) {
        // The red point depends on finished and claimed steps, so both events lead to a fresh
        // view. They are heard only while the button is shown.
        EventManager::Hear(on, this, {{EventType::COMPLETESTATELEVELGIFTEVENT, &StatueLevelBtn::OnGifts},
                                      {EventType::UPDATESTATUEGIFTLEVELEVENT, &StatueLevelBtn::OnGifts}});
    }
    void OnGifts(const EventData&) { UpdateView(); }
};
}
COMPONENT(StatueLevelBtn, Component, UpdateView, ClickStatueLevelGiftBtn);

void StatueLevelBtn::UpdateView() {
    // The point looks at all bought tracks, while the icon is that of the first open one. Its
    // track needs at least one step; with none open the icon stays as it was.
    Owner().Find("redPoint")->SetActive(Gifts().HasReward());
    auto open = First(Gifts().Tracks(), [](const auto& track) { return track->openState == StatueGiftStateInfo::Open; });
    if (open)
        At<Image>("icon").SetPicture(ItemRows::IconOf(ToText(open->giftStates[0]->needitemId)));
}

static const bool s_button = SideButtons::Add({"serverbtn", 3, "statuelevel", [] { return Gifts().StatueLevelGiftIsOpen(); }});

// What is paid for comes at once. Those who haven't bought them are told at most every half hour, as of any price.
static void Tell(const StatueGiftStateInfo& track) {
    constexpr int kPause = 1800;
    // Each statue has its own pause, so news of one doesn't silence another.
    std::string key = "statuegiftlevelcdtime" + ToText(track.statueId);
    // After exactly 1800 seconds it is still quiet; from 1801 on it speaks again. A bought track
    // skips the test but renews the time below.
    if (!track.isbuy && Store::Since(key) <= kPause)
        return;
    Store::SetInt(key, Clock::Now());
    PopupQueue::AskFor({kPopup, track.statueId}, track.isbuy ? PopupQueue::kDeed : PopupQueue::kStays);
}

static const bool s_popup = [] {
    StatueGifts::earned.Add(Tell);
    return PopupQueue::AddOpener(kPopup, [](const DlgInfo& info) -> Object* {
        // Asked again when the popup's turn comes, since the track may have closed while it
        // waited. If only another one is open, InitUI shows that one.
        return Gifts().StatueLevelGiftIsOpen() ? DialogManager::Call("OpenStatueGiftPanel", info.data) : nullptr;
    });
}();
