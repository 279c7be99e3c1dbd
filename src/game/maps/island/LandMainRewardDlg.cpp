/*
 * Offers two rows for the island that is open: a free gift for its finished main tasks and a
 * treasure that is sold. The island's freeCompleteState and buyCompleteState decide which buttons
 * are there, so whatever changes one of them has to be followed by UpdateBtn while the dialog is
 * open. QueueWhenAllDone brings the dialog up once the gift waits, InitUI fills both rows, and
 * ClickGetBtn hands out the gift. The treasure is paid by an offer registered at start-up, which
 * works without the dialog.
 */
#include "game/maps/island/LandMainRewardDlg.h"

#include <map>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/widgets/FillRow.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/maps/island/IslandPopups.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandAllTaskComplete.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/offers/Trial.h"
#include "game/ui/BoxContents.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

COMPONENT(LandMainRewardDlg, BaseDialog, ClickGetBtn, CickGrayGetBtn, ClickBuyBtn, ClickCloseEvent);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

static const bool s_opener = DialogManager::Add("LandMainTaskReward", {.layout = "LandMainTaskReward", .again = DialogManager::Again::Nothing});

namespace {
// The payout is registered under this key and ClickBuyBtn sells under it, so both have to use the
// same one.
constexpr const char* kGoods = "islandShip";
// Before these comes 0: the gift is still locked and the treasure can still be bought.
constexpr int kWaits = 1, kTaken = 2;  // states of both rows

// The row, the purchase detail and the payout all read this one list, so what is shown is also
// what is given.
const std::vector<ItemReawrdInfo>& Treasure() {
    static const std::vector<ItemReawrdInfo> rewards{{ItemIds::kGems, 1000}, {ItemIds::kCoins, 700}, {3220, 2}, {3230, 2}, {3243, 1}};
    return rewards;
}

// The cells are filled before LockClosed goes over the row. Its texts are handed on for
// ShowTreasure; the row with the gift has no use for them.
std::vector<std::string> Fill(Object& row, const std::vector<ItemReawrdInfo>& rewards) {
    FillRow(row, rewards, [](Object& cell, const ItemReawrdInfo& reward) { cell.Get<RewardCell>()->Show(reward); });
    return LockClosed(row);
}

void ShowTreasure(Object& row, Label& words) {
    // When no text comes back the label keeps the words it has.
    if (const auto closed = Fill(row, Treasure()); !closed.empty())
        words.SetText(Join(closed, "\n"));
}
}

// One ship for each island; it is paid out also when the island has gone meanwhile.
static const bool s_ship = Purchases::AddOffer(kGoods, [](const std::string& bought) {
    // The row is marked only if the purchase belongs to the island that is open now. If 502 was
    // paid for and 503 is open by then, the treasure of 503 stays on sale.
    if (auto run = Data().Island(); run && ToText(run->activityId) == bought)
        IslandTasks::UpdateMainTaskCompleReward(false, kTaken);
    Sold::Give(Treasure());
});

// Some players are offered both at home.
static const bool s_trial = Trial::Add({.id = 88, .key = "activity_test_88", .title = 7037, .picture = "offers/ship", .cards = [] {
    // The cards are put together when they are asked for, not at start-up, so the second one has
    // the gift that TaskGift gives at that time.
    return std::vector<Trial::Card>{{{{ItemIds::kGems, 950}, {ItemIds::kCoins, 650}, {3220, 2}, {3230, 2}, {3243, 1}},
                                     "event_island_luxury_package_14.99"},
                                    {IslandTasks::TaskGift(), ""}};
}});

// Only state 1 gets past the check, so it can be called after each task: nothing is queued while
// tasks are left, nor once the gift is taken.
void LandMainRewardDlg::QueueWhenAllDone() {
    auto island = Data().Island();
    if (!island || island->freeCompleteState != kWaits)
        return;
    PopupQueue::OpenDiaogByName("LandMainTaskRewardPanel", IslandPopups::Rewards, [] { return DialogManager::Call("LandMainTaskReward"); });
    if (island->typindex != LandActivityInfo::Wide)
        PopupQueue::OpenDiaogByName("LandAllTaskComplete", IslandPopups::AllDone, LandAllTaskComplete::Open);
}

// Who is proud of the player, on islands where somebody comes along for it
static void ShowFriend(Figure& figure, int island) {
    static const std::map<int, const char*> kFriends{
        {502, "laladui1"}, {503, "503_npc1_lihui"}, {511, "skin_1301"}, {605, "speekid_6051"}, {702, "meirenyu"}};
    // Island 605 finds its figure here; one that isn't listed, such as 504, leaves the figure as
    // the layout has it.
    auto found = kFriends.find(island);
    if (found == kFriends.end())
        return;
    figure.Owner().SetActive(true);
    figure.SetData(found->second);
    figure.Play(0, "stand2", true);
}

void LandMainRewardDlg::InitUI() {
    auto island = Data().Island();
    // Without an island there is nothing to count or to sell, so the dialog closes before a row is
    // filled.
    if (!island)
        return CloseAction();
    constexpr int kTasks = 7035;
    int done = island->completetasknum, all = IslandTasks::CountAll();
    // Only the number done turns red, and only while some are left: 3 of 8 is a red 3 before /8,
    // while 8 of 8 is plain.
    std::string count = done < all ? "<color=#C20E15>" + ToText(done) + "</color>" : ToText(done);
    At<Label>("view/freeitem/taskjd").SetText(Texts::Of(kTasks) + count + "/" + ToText(all));
    Fill(At<Object>("view/freeitem/cells"), IslandTasks::TaskGift());
    ShowTreasure(At<Object>("view/buyitem/cells"), At<Label>("view/buyitem/taskjd"));
    ShowFriend(At<Figure>("view/roleani"), island->activityId);
    UpdateBtn();
}

// They come in from both sides.
void LandMainRewardDlg::PanelInit() {
    constexpr float kAside = 400, kSeconds = 0.5f;
    for (auto [row, aside] : {std::pair{"view/freeitem", -kAside}, {"view/buyitem", kAside}}) {
        Object* item = &At<Object>(row);
        item->SetActive(true);
        // From turns the move round: it starts 400 aside and ends where the layout has the row.
        // One that belongs at x = 50 comes from -350 on the left, or from 450 on the right.
        MoveLocalX(item, item->LocalPosition().x + aside, kSeconds).From().SetEase(Ease::OutCubic);
    }
}

// Each object stands for one state, so at most one of the gift's three is visible. Without an
// island all five are hidden.
void LandMainRewardDlg::UpdateBtn() {
    auto island = Data().Island();
    At<Object>("view/freeitem/graybtn").SetActive(island && !island->freeCompleteState);
    At<Object>("view/freeitem/getbtn").SetActive(island && island->freeCompleteState == kWaits);
    At<Object>("view/freeitem/hasget").SetActive(island && island->freeCompleteState == kTaken);
    At<Object>("view/buyitem/buybtn").SetActive(island && !island->buyCompleteState);
    At<Object>("view/buyitem/hasget").SetActive(island && island->buyCompleteState == kTaken);
}

void LandMainRewardDlg::ClickGetBtn() {
    auto island = Data().Island();
    if (!island || island->freeCompleteState != kWaits)
        return;
    // Marked as taken before anything is given, so a second tap finds 2 instead of 1 and stops at
    // the check above.
    IslandTasks::UpdateMainTaskCompleReward(true, kTaken);
    for (const ItemReawrdInfo& reward : IslandTasks::TaskGift())
        Give(reward, At<Object>("view/freeitem/cells").Position());
    UpdateBtn();
    // LandMainTaskList hears this and repaints, which takes the red point off its gift.
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
}

void LandMainRewardDlg::CickGrayGetBtn() {
    constexpr int kFirstTheTasks = 7030;
    UITipsManager::ShowUiTips(Texts::Of(kFirstTheTasks), Tone::No);
}

void LandMainRewardDlg::ClickBuyBtn() {
    auto island = Data().Island();
    Object* detail = DialogManager::Open("LandMainTaskBuyDetail");
    if (!island || !detail)
        return;
    ShowTreasure(detail->At<Object>("view/goods"), detail->At<Label>("view/words"));
    // The island's id goes along with the sale and is what the payout above compares with the open
    // island.
    detail->At<PayButton>("view/buyBtn").Sell(
        "event_island_luxury_package_14.99", kGoods,
        [self = Ref<LandMainRewardDlg>(this), detail = Ref<Object>(detail)] {
            // Paying can outlast both dialogs, so each is held by a Ref and asked for before it is
            // used.
            if (detail)
                detail->Send("CickBtnCloseEvent");
            if (self)
                self->UpdateBtn();
        },
        ToText(island->activityId));
}

void LandMainRewardDlg::ClickCloseEvent() {
    // ClickGetBtn looks at the state itself, so closing with a locked or taken gift gives nothing.
    ClickGetBtn();
    CloseAction();
}
