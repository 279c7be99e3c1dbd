#include "game/life/people/BuyDialog.h"

#include <algorithm>
#include <iterator>

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/FarmInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/people/OrderLesson.h"
#include "game/life/producers/FarmItem.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/ui/Moment.h"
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
    bool grows = Source(), taught = grows && OrderLesson::At(OrderLesson::Missing);
    Owner().Find("view/ways/findBtn")->SetActive(grows || !FieldForSale().empty());
    Owner().Find("view/ways/buyBtn")->SetActive(!taught);
    Owner().Find("view/jianTou")->SetActive(taught);
    At<PayButton>("view/ways/buyBtn").SellFor({ItemIds::kGems, pieces * kGemsEach}, [this] { Bought(); });
}

// Something that is missing and only waits to be picked up, or the field on which it grows, or the house of the animal that gives
// it, or the marker over the clouds that still hide that
Object* BuyDialog::Source() const {
    auto* board = ItemCreateManager::Instance();
    for (const auto& [itemId, missing] : itemDic)
        if (Object* ripe = board ? board->GetBuildCompleteObj(itemId) : nullptr)
            return ripe;
    ItemCreateFactory::Items places;
    Object* marker = nullptr;
    for (const auto& [fieldId, farm] : ProducerRows::farmDic()) {
        if (!board || !itemDic.contains(farm->chanChuId))
            continue;
        const std::string place = LivesFarmsModel::HomeOf(fieldId);
        std::ranges::copy(board->GetItemListByItemId(place), std::back_inserter(places));
        if (!marker)
            marker = Scene::Find("Grid/level" + ToText(LandRows::GetItemMapConfigPos(place))).Get();
    }
    if (places.empty())
        return marker;
    Object* soonest = FarmItem::Soonest(places);
    return FarmItem::IsWornOut(*soonest) && !FieldForSale().empty() ? nullptr : soonest;  // a new one gives more
}

// One of those whose last one has withered
std::string BuyDialog::FieldForSale() const {
    for (const auto& [fieldId, farm] : ProducerRows::farmDic())
        if (itemDic.contains(farm->chanChuId) && shopSells(fieldId))
            return fieldId;
    return "";
}

void BuyDialog::Bought() {
    for (const auto& [itemId, missing] : itemDic)
        GameData::Instance().AddToBagDic(itemId, missing);
    CloseAction();
}

// Both windows make room for the map, or for the shop.
void BuyDialog::ClickFindBtn() {
    constexpr float kPointed = 5;
    if (Closing())
        return;
    if (Object* source = Source()) {
        ItemPanel::CloseAny();  // it would call the map back to itself
        EventManager::dispatchEvent(EventType::MOVECAMERA, source->Position());
        source->Send("ShowJianTou", kPointed);
        LookOn(kPointed);
    } else {
        DialogManager::Call("OpenShopDialg", FieldForSale());
    }
    OrderLesson::Advance(OrderLesson::Missing, OrderLesson::Field);
    CloseAction();
    if (auto orders = PartOf<BaseDialog>(Scene::Find("DialogOrder")))
        orders->CloseAction();
}
