// What the zoo sells for money besides its islands: a pack for its first days, and more of an animal that has just grown up

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooOffers.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/LastWord.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

// Sells two packs for money, each with a handler that Purchases calls by the offer's name to give
// the goods. The starter pack lives on _noviceTime and isBuyNovice: LevelReached starts its day,
// StarterEnds turns that into an end, and the purchase closes it for good. The animal pack carries
// its animal's id as text through the payment. Closing its panel without buying notes the animal
// and calls the declined hook; buying takes the note away again.
static RoleData& Zoo() { return RoleData::Instance(); }

// For a day, every third level

constexpr int kStarterPopup = 1520;
// The dialog sells under this name and AddOffer files the handler under it, so both uses have to
// stay the same.
constexpr const char *kStarter = "zooStarter", *kStarterPrice = "4.99";

static const std::vector<ItemReawrdInfo>& StarterGoods() {
    static const std::vector<ItemReawrdInfo> goods{{ItemIds::kGems, 400}, {3210, 3}};
    return goods;
}

// Gives 0 when no offer runs, which is so before the first start and after the purchase.
static int64_t StarterEnds() {
    return Zoo()._noviceTime && !Zoo().isBuyNovice ? Clock::End(Zoo()._noviceTime, Clock::kDay) : 0;
}

void ZooOffers::LevelReached() {
    constexpr int kAfter = 5, kEach = 3;
    // Passes at levels 6, 9, 12 and so on, until the pack is bought. Each pass sets _noviceTime
    // anew, so an offer that ran out starts another day.
    if (Zoo().ShownLevel() <= kAfter || Zoo().ShownLevel() % kEach != 0 || Zoo().isBuyNovice)
        return;
    Zoo()._noviceTime = Clock::Now();
    RoleData::SaveRoleData();
    TimedOffer::Show(kStarterPopup);
}

// The flag is saved before the goods are given. From then on StarterEnds returns 0, which is what
// the update at the end has to find.
static const bool s_starter = Purchases::AddOffer(kStarter, [](const std::string&) {
    AdManager::GameBuryingPoint("83");
    Zoo().isBuyNovice = 1;
    RoleData::SaveRoleData();
    Sold::Give(StarterGoods());
    TimedOffer::Update();
});

// The offer gets StarterEnds as a function to ask again, the dialog just its value at the moment
// of opening.
static const bool s_offer = TimedOffer::Add({.button = "zooNoviceBtn", .place = 30, .popup = kStarterPopup, .until = StarterEnds, .open = [] {
    constexpr int kTitle = 1407;
    return PackDlg::Open({.name = "ZooNovicePanel", .title = kTitle, .picture = "offers/zoo", .goods = StarterGoods(), .price = kStarterPrice,
                          .offer = kStarter, .until = StarterEnds(), .scene = "scene/animals"});
}, .rows = {"btnlist"}});

// Three more of the first one that has grown up in a family: each makes their house better, as those do that grow up in the zoo. Who
// doesn't want them now finds them again in a balloon.

constexpr const char* kAnimals = "zooAnimals";
constexpr int kAnimalsInPack = 3;

namespace {
struct Trio {
    int title, gems;
    const char *price, *point;
};

class ZooSellAnimalPanel : public BasePanel {
public:
    void InitUI() override;
    void ClickClose();
    void OnDestroy() override;

    int animal = 0;
    Vec3 place;

private:
    // Set by the payment before it closes the panel, so that OnDestroy can tell a purchase from a
    // refusal.
    bool m_isSold = false;
};
}
COMPONENT(ZooSellAnimalPanel, BasePanel, ClickClose);

static const bool s_opener = DialogManager::Add("ZooSellAnimalPanel", {
    .layout = "ZooSellAnimalPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& data) {
        // The caller has to send exactly a pair of int and Vec3, the animal first.
        auto panel = dialog.Get<ZooSellAnimalPanel>();
        std::tie(panel->animal, panel->place) = data.To<std::pair<int, Vec3>>();
    }});

// Quality 1 to 3 picks the first to third row. A quality outside that range is clamped, so 5
// counts as 3, and an animal without a row gets the first.
static const Trio& TrioOf(int animal) {
    static constexpr Trio kTrios[] = {{1408, 200, "4.99", "20008"}, {1409, 300, "9.99", "20009"}, {1410, 400, "19.99", "20010"}};
    auto row = GameModelManager::Instance().ZooZooInfo().Get(animal);
    return kTrios[row ? std::clamp(row->quality, 1, 3) - 1 : 0];
}

// An animal of quality 2 comes as 300 gems and three of its kind.
static std::vector<ItemReawrdInfo> GoodsOf(int animal) { return {{ItemIds::kGems, TrioOf(animal).gems}, {animal, kAnimalsInPack}}; }

// Saves only if an entry was really removed.
static void Forget(int animal) {
    if (std::erase_if(Zoo().sellCdList, [=](const auto& info) { return info->itemId == animal; }))
        RoleData::SaveRoleData();
}

// data is the text that InitUI gave to Sell. An unknown animal throws before anything is changed
// or given.
static const bool s_animals = Purchases::AddOffer(kAnimals, [](const std::string& data) {
    const int animal = ToInt(data);
    if (!GameModelManager::Instance().ZooZooInfo().Has(animal))
        throw std::out_of_range("there is no such animal: " + data);
    AdManager::GameBuryingPoint(TrioOf(animal).point);
    Forget(animal);
    // The house is told once for each animal in the pack. Without a house the goods are given all
    // the same.
    if (auto house = GameModelManager::Instance().GetZooRoomConfig(data))
        for (int i = 0; i < kAnimalsInPack; ++i)
            Zoo().AnimalIsMade(*house);
    Sold::Give(GoodsOf(animal));
});

void ZooSellAnimalPanel::InitUI() {
    const Trio& trio = TrioOf(animal);
    At<Label>("view/caitiao/title").SetText(Texts::Of(trio.title));
    At<Image>("view/icon").SetPicture(GameModelManager::Instance().IconOf(ToText(animal)));
    Rewards::Show(Owner().Find("view/goods"), GoodsOf(animal), 0.35f);
    // The panel and its last word have a button each, and both sell the same pack.
    for (const char* button : {"view/buyBtn", "view/sure/buyBtn"})
        At<PayButton>(button).Sell(trio.price, kAnimals, [this] {
            m_isSold = true;
            CloseAction();
        }, ToText(animal));
}

// A balloon can be opened again and again.
void ZooSellAnimalPanel::ClickClose() {
    // An animal that is already noted closes at once, since refusing it again changes nothing.
    if (Zoo().GetIsInSellCd(animal))
        CloseAction();
    else
        At<LastWord>("view/sure").Leave(*this);
}

void ZooSellAnimalPanel::OnDestroy() {
    // Notes a refusal once: not after a purchase, not if no animal was passed, and not when a
    // noted animal is looked at again, or the hook would be called for it a second time.
    if (!m_isSold && animal && !Zoo().GetIsInSellCd(animal)) {
        Zoo().AddSellCdList(std::make_shared<SellAnimalCDInfo>(SellAnimalCDInfo{.itemId = animal, .time = Clock::Now()}));
        ZooOffers::declined(animal, place);
    }
    BasePanel::OnDestroy();
}
