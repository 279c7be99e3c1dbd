// The packs of the merge and the chest event

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/PlayerView.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/stars/StarOffers.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"

constexpr int kStamina = 2078, kGems = 2075;

// The common end of both purchases. Grant gives the rewards and Fly only shows them; Bought then
// tells the offers of this event that its pack is sold.
static void Hand(StarEvent::Id event, const char* point, const std::vector<ItemReawrdInfo>& rewards) {
    Rewards::Grant(rewards);
    Rewards::Fly(rewards, View::ShownNow().Centre());
    AdManager::GameBuryingPoint(point);
    StarOffers::Bought(StarEvent::Of(event));
    Sounds::Play("gift_open");
}

namespace {
// Closes by itself when the offer ends, and after the purchase.
class MergePay : public BaseDialog {
public:
    void InitUI() override {
        At<Countdown>("view/time").Until(StarOffers::EndOf(StarEvent::Of(StarEvent::Merge)), [this] { CloseAction(); });
        At<PayButton>("view/buyBtn").Sell("event_surprise_pack_5.99", "mergeStarPack", [this] { CloseAction(); });
    }
};

// There are two of them; a run keeps to the one that it was given.
class BoxPay : public BaseDialog {
public:
    void InitUI() override;
};
}
COMPONENT(MergePay, BaseDialog);
COMPONENT(BoxPay, BaseDialog);

static const std::vector<ItemReawrdInfo> kMergePack{{kStamina, 300}, {kGems, 420}}, kChestPack{{kStamina, 500}, {kGems, 300}};

// The season's chest; none before the first season.
static int SeasonChest() {
    static constexpr int kChests[] = {2404, 2409, 2414, 2419, 2424, 2429, 2434};
    int stage = PlayerView::Now().seasonStage();
    return stage >= 1 && stage <= int(std::size(kChests)) ? kChests[stage - 1] : 0;
}

// Used by the dialog and by the purchase, so what is shown is what is given. Both packs have two
// entries, which BoxPay relies on.
static std::vector<ItemReawrdInfo> ChestPack(int chest) {
    return chest ? std::vector<ItemReawrdInfo>{{kStamina, 300}, {chest, 3}} : kChestPack;
}

static int VariantOfRun() {
    constexpr int kBeginners = 10, kPlain = 30;
    auto& run = StarEvent::Of(StarEvent::Chest).run;
    // A boxType of 0 means not chosen yet. The choice is saved with the run, so opening the dialog
    // again does not draw anew. Below level 10 it is the plain one; from there on a draw under 30
    // gives the plain one too.
    if (run->boxType == 0) {
        bool plain = GameData::Instance().playInfo->playerLevel < kBeginners || Random::Range(0, 100) < kPlain;
        run->boxType = plain ? 1 : 2;
        run.Save();
    }
    return run->boxType;
}

void BoxPay::InitUI() {
    constexpr int kSunny = 606;
    // The second variant needs a season chest. Without one, chest is 0 and the plain pack, product
    // and text are used.
    int chest = VariantOfRun() == 2 ? SeasonChest() : 0;
    auto rewards = ChestPack(chest);
    At<RewardCell>("view/row/item1").Show(rewards[0]);
    At<RewardCell>("view/row/item2").Show(rewards[1]);
    if (chest)
        TextAt("view/dzTf")->SetText(CommonUtils::SetLanguageText(kSunny));
    At<Countdown>("view/time").Until(StarOffers::EndOf(StarEvent::Of(StarEvent::Chest)), [this] { CloseAction(); });
    // The chest travels with the purchase as text, so the goods handler gives the chest that was
    // shown, even if the season changes before the payment is done. The plain pack sends "0".
    At<PayButton>("view/buyBtn").Sell(chest ? "4.99" : "character_completion_package_6.99", "chestStarPack",
                                      [this] { CloseAction(); }, ToText(chest));
}

// The second pack is registered only if the first registration succeeds, because of the &&.
static const bool s_goods = Purchases::AddGoods("mergeStarPack", [](const std::string&) {
    Hand(StarEvent::Merge, "20002", kMergePack);
}) && Purchases::AddGoods("chestStarPack", [](const std::string& chest) {
    Hand(StarEvent::Chest, ToInt(chest) ? "20004" : "20003", ChestPack(ToInt(chest)));
});
