/*
 * Shows the missing goods of an order and offers two ways to them: pay gems for all at once, or be
 * led to where they grow. Everything is worked out from itemDic, which has to be filled before
 * InitUI runs, since the price is fixed there.
 */
#include "game/life/people/BuyDialog.h"

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/people/OrderLesson.h"
#include "game/ui/PayButton.h"

COMPONENT(BuyDialog, BaseDialog, ClickFindBtn);

constexpr int kGemsEach = 3;

void BuyDialog::InitUI() {
    int pieces = 0;
    FillRow(At<Object>("view/items"), itemDic, [&](Object& item, const auto& wanted) {
        const auto& [itemId, missing] = wanted;
        item.At<Image>("icon").SetPicture(ItemRows::IconOf(itemId));
        item.At<Label>("Text").SetText("x" + ToText(missing));
        pieces += missing;
    });
    // While the lesson about missing goods runs, only the way to the source is offered, with the
    // arrow. If the goods have no source, the lesson doesn't count and buying stays possible.
    const bool grows = Source().Exists(), taught = grows && OrderLesson::At(OrderLesson::Missing);
    Owner().Find("view/ways/findBtn")->SetActive(grows);
    Owner().Find("view/ways/buyBtn")->SetActive(!taught);
    Owner().Find("view/jianTou")->SetActive(taught);
    // The price goes by pieces, not kinds: two of one item and one of another cost 9 gems.
    At<PayButton>("view/ways/buyBtn").SellFor({ItemIds::kGems, pieces * kGemsEach}, [this] { Bought(); });
}

Harvest BuyDialog::Source() const {
    std::vector<std::string> goods;
    for (const auto& [itemId, missing] : itemDic)
        goods.push_back(itemId);
    return Harvest(goods);
}

void BuyDialog::Bought() {
    for (const auto& [itemId, missing] : itemDic)
        GameData::Instance().AddToBagDic(itemId, missing);
    CloseAction();
}

// Both windows make room for the map, or for the shop.
void BuyDialog::ClickFindBtn() {
    if (Closing())
        return;
    Source().Lead();
    OrderLesson::Advance(OrderLesson::Missing, OrderLesson::Field);
    CloseAction();
    if (auto orders = PartOf<BaseDialog>(Scene::Find("DialogOrder")))
        orders->CloseAction();
}
