#include "game/shop/goods/DiamondShopDialog.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Arrange.h"
#include "game/core/CommonUtils.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ShopInfo.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/ShopModel.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TiLiShop.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

COMPONENT(DiamondShopDialog, BaseDialog);

constexpr const char* kGoods = "gems";

static const bool s_opener = DialogManager::Add("OpenDiamondShop", {
    .layout = "DiamondShopDialog", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object&, const Value&) { TiLiShop::AddOpenTimes(); }});

static std::string KeyOf(const ShopInfo& row) { return ToText(row.dollar); }

static std::vector<ItemReawrdInfo> GoodsOf(const ShopInfo& row) {
    std::vector<ItemReawrdInfo> goods{{ItemIds::kGems, ToInt(row.forSell.at(1))}};
    if (int coins = ToInt(row.forSell.at(2)))
        goods.push_back({ItemIds::kCoins, coins});
    return goods;
}

static const bool s_goods = Purchases::AddGoods(kGoods, [](const std::string& key) {
    constexpr int kFirstPoint = 909;
    auto rows = ShopModel::GetShowListByType(ShopInfo::Gems);
    auto row = std::ranges::find(rows, key, [](const auto& one) { return KeyOf(*one); });
    if (row == rows.end())
        return;
    Object* card = DiamondShopDialog::CardOf(**row);
    if (card)
        Sold::Give(GoodsOf(**row), card->Position());
    else
        Sold::Give(GoodsOf(**row));
    AdManager::GameBuryingPoint(ToText(kFirstPoint + int(row - rows.begin())));
    Sold::Count();
});

Object* DiamondShopDialog::CardOf(const ShopInfo& row) {
    auto shop = Scene::Find<DiamondShopDialog>();
    return shop ? shop->Owner().Find("view/row/packs/" + KeyOf(row)) : nullptr;
}

void DiamondShopDialog::InitUI() {
    ShowDayPack();
    Object* packs = Owner().Find("view/row/packs");
    Object* model = packs->ChildAt(0);
    for (const auto& row : ShopModel::GetShowListByType(ShopInfo::Gems)) {
        Object* card = model->Copy(packs);
        card->SetName(KeyOf(*row));
        UpDateDiamondItem(*card, *row);
    }
    model->Destroy();
}

void DiamondShopDialog::UpDateDiamondItem(Object& card, const ShopInfo& row) {
    constexpr float kHot = 9.99f, kBest = 99.99f;
    card.Find("icon")->Get<Image>()->SetPicture(ItemRows::IconOf(row.forSell.at(0)));
    card.Find("num")->Get<Text>()->SetText(row.forSell.at(1));
    card.Find("gold")->SetActive(ToInt(row.forSell.at(2)) > 0);
    card.Find("gold/text")->Get<Text>()->SetText("+" + row.forSell[2]);
    card.Find("hot")->SetActive(row.dollar == kHot);
    card.Find("best")->SetActive(row.dollar == kBest);
    card.Find("Button")->Get<PayButton>()->Sell(KeyOf(row), kGoods, {}, KeyOf(row));
}

// The day's ends at midnight, whoever looks at it.
void DiamondShopDialog::ShowDayPack() {
    Object* card = Owner().Find("view/row/day");
    Rec<BuyDiamondAcivityInfo> pack = DayPack::OfToday();
    card->SetActive(bool(pack));
    if (!pack)
        return;
    if (!pack->icons.empty())
        card->Find("icon")->Get<Image>()->SetPicture(pack->icons);
    auto goods = pack->Goods();
    card->Find("goods")->Get<Arrange>()->columns = goods.size() == 4 ? 2 : 3;
    Rewards::Show(card->Find("goods"), goods);
    card->Find("time")->Get<Countdown>()->Until(Clock::Now() + CommonUtils::GetDayFreshLeft(), [card] { card->SetActive(false); });
    auto bought = [this] {
        if (DialogManager::IsOpen("NewGetRewardDlg"))
            CloseAction();
        else
            Owner().Find("view/row/day")->SetActive(false);
    };
    card->Find("buyBtn")->Get<PayButton>()->Sell(pack->productsIdAn, DayPack::goods, bought, ToText(pack->id));
}
