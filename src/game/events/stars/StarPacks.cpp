// What is sold beside a star event: one pack, once a run.

#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Seasons.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/stars/StarOffers.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/DescDialog.h"
#include "game/ui/OrderText.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

constexpr int kGreat = 601, kRoyal = 604, kSunny = 606;  // what a pack's tag says
constexpr const char* kOffer = "starPack";

namespace {
struct StarPack {
    int praise;
    const char *price, *point;
    std::vector<ItemReawrdInfo> goods;
    std::string picture;
};

class StarPay : public BaseDialog {
public:
    void InitUI() override;
    void ClickDescBtn(int text);

    int event = 0;
};
}
COMPONENT(StarPay, BaseDialog, ClickDescBtn);
SETTINGS(StarPay, event);

// The events of the chests and of the orders have two packs; a run keeps to the one that it was given.
static bool HasSecond(int event, int beginners, int plain) {
    // A boxType of 0 means that nothing was chosen yet. The choice is saved at once, so panel,
    // picture and order agree for the whole run.
    auto& run = StarEvent::Of(event).run;
    if (run->boxType == 0) {
        // Below the level in beginners it is the first pack without a roll. With 10 and 30, as for
        // the chests, level 9 gets it for certain, while at level 10 a roll of 29 gives the first
        // and 30 the second.
        bool first = GameData::Instance().playInfo->playerLevel < beginners || Random::Range(0, 100) < plain;
        run->boxType = first ? 1 : 2;
        run.Save();
    }
    return run->boxType == 2;
}

// What tells the second pack from the first: its chest. 0 for the first
static int ChestOfRun(int event) {
    // For Chest and Order the first call in a run makes the choice and saves it, even if only a
    // picture is wanted.
    constexpr int kStaminaChest = 1747;
    switch (event) {
        // The run keeps only which pack it has; the chest itself is asked of Seasons anew each
        // time.
        case StarEvent::Chest: return HasSecond(event, 10, 30) ? Seasons::Chest(0) : 0;
        case StarEvent::Order: return HasSecond(event, 11, 40) ? kStaminaChest : 0;
        default: return 0;
    }
}

// The chest decides between two packs for Order and Chest and is ignored for the others. Panel and
// purchase both build the pack here, so what is shown is what is given.
static StarPack PackOf(int event, int chest) {
    constexpr const char *kGemsAndStamina = "shop/gems_stamina", *kAllThree = "stars/stamina_pack", *kChestAndCoins = "stars/order_pack",
                         *kWorkerAndCrystal = "stars/build_pack";
    switch (event) {
        case StarEvent::Build: return {kRoyal, "order_event_pack2_3.99", "20001", {{ItemIds::kRedWorker, 3}, {ItemIds::kWildcard, 2}},
                                       kWorkerAndCrystal};
        case StarEvent::Merge:
            return {kGreat, "event_surprise_pack_5.99", "20002", {{ItemIds::kStamina, 300}, {ItemIds::kGems, 420}}, kGemsAndStamina};
        case StarEvent::Stamina:
            return {kGreat, "character_completion_package_6.99", "20028",
                    {{ItemIds::kCoins, 700}, {ItemIds::kGems, 150}, {ItemIds::kStamina, 500}}, kAllThree};
        case StarEvent::Order:
            if (chest)
                return {kGreat, "order_event_pack2_3.99", "20012", {{ItemIds::kCoins, 1000}, {ItemIds::kMagicChest, 5}, {chest, 5}}, kChestAndCoins};
            return {kGreat, "4.99", "20011", {{ItemIds::kCoins, 1000}, {ItemIds::kGems, 300}, {ItemIds::kMagicChest, 5}}, kChestAndCoins};
        default:
            if (chest)
                return {kSunny, "4.99", "20004", {{ItemIds::kStamina, 300}, {chest, 3}}, ItemRows::IconOf(ToText(chest))};
            return {kGreat, "character_completion_package_6.99", "20003", {{ItemIds::kStamina, 500}, {ItemIds::kGems, 300}}, kGemsAndStamina};
    }
}

std::string StarOffers::PictureOf(const StarEvent& event) {
    int id = event.GetKind().id;
    return PackOf(id, ChestOfRun(id)).picture;
}

// Which run it was sold in, and with which chest, is settled when the player pays.
static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    // The text is the one InitUI puts together, event:end,chest, so pieces 0, 1 and 2 come in that
    // order.
    const OrderText order(data, ":,");
    const int event = ToInt(order.Piece(0));
    // The event found must bear the id asked for; otherwise this throws before anything is given.
    if (StarEvent::Of(event).GetKind().id != event)
        throw std::out_of_range("there is no such event: " + data);
    const std::string& chest = order.Piece(2);
    // A 0 stays 0 and means the first pack. Another chest is read as goods: 1747 becomes 1747,1
    // and the item id of that entry is taken.
    const StarPack pack = PackOf(event, chest == "0" ? 0 : OrderText::Goods(chest + ",1").front().itemId);
    Rewards::Give(pack.goods);
    AdManager::GameBuryingPoint(pack.point);
    // The goods are given in either case, but the offer is closed only if its end is still the one
    // written into the order. An order that comes through after the offer was shown anew leaves
    // the new one standing.
    if (StarEvent& sold = StarEvent::Of(event); StarOffers::EndOf(sold) == ToInt64(order.Piece(1)))
        StarOffers::Bought(sold);
    Sounds::Play("gift_open");
});

void StarPay::InitUI() {
    // Asked once for both the goods on show and the order text, so a change of season before the
    // payment does not change the pack.
    int chest = ChestOfRun(event);
    StarPack pack = PackOf(event, chest);
    At<Label>("view/tag/text").SetText(Texts::Of(pack.praise));
    At<Image>("view/icon").SetPicture(StarOffers::PictureOf(StarEvent::Of(event)));
    Rewards::Show(Owner().Find("view/goods"), pack.goods, 0.3f);
    int64_t end = StarOffers::EndOf(StarEvent::Of(event));
    At<Countdown>("view/time").Until(end, [this] { CloseAction(); });
    At<PayButton>("view/buyBtn").Sell(pack.price, kOffer, [this] { CloseAction(); },
                                      ToText(event) + ":" + ToText(end) + "," + ToText(chest));
}

void StarPay::ClickDescBtn(int text) {
    DialogManager::Open<DescDialog>("DialogDec")->UpdateDesc(ToText(text), false, Texts::about);
}
