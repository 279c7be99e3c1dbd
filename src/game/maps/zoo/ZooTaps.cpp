// What a tap does with the things of the zoo that have no class of their own

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/land/ItemButton.h"
#include "game/land/Pickups.h"
#include "game/life/producers/StatueDlg.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooPrefabItem.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/ButtonFlights.h"

static RoleData& Zoo() { return RoleData::Instance(); }

static bool OpenChest(BaseItem& item) {
    // The cast isn't checked. This handler and the next one may only be registered for families
    // whose items are ZooPrefabItems.
    static_cast<ZooPrefabItem&>(item).OpenChest();
    return true;
}

static bool ChooseFromWishBox(BaseItem& item) {
    static_cast<ZooPrefabItem&>(item).ChooseAnimals();
    return true;
}

// Experienced players take up all of them at once.
static bool TakeGifts(BaseItem& item) {
    constexpr int kAllAtOnce = 7;
    constexpr float kPointed = 3;
    // Points at the button only for a first gift. This has to be asked before the gifts are
    // collected, because collecting raises _giftCount.
    if (auto button = Scene::Find("Canvas/ui/giftBtn"); button && button->Shown() && !Zoo()._isReceivedGift && Zoo()._giftCount == 0)
        PointAtButton(button, kPointed);
    ItemCreateFactory& board = item.Board();
    Sounds::Play("collect_crop");
    // Below level 7 the list stays empty and only the tapped gift is taken. From 7 on it holds
    // what the board has with the same id.
    auto others = Zoo()._level >= kAllAtOnce ? board.GetItemListById(item.Info()->itemId) : ItemCreateFactory::Items();
    board.CollectAll(&item.Owner(), others,
                     [](const ItemInfo&, Vec3) {
                         // Adds exactly one to the gift count and to both tasks, so it has to run
                         // once for each gift.
                         Zoo().SetGiftCount(Zoo()._giftCount + 1);
                         Hooks::weeklyTask(8, 1);
                         Hooks::dailyTask(18, 1);
                     },
                     [](const ItemInfo& info, Vec3 from) { ButtonFlights::FlyItemToBag(info.itemId, from); });
    return true;
}

// What is cut out of a hedge, or made of clay, isn't an animal; what it is good for needs a word.
static void ExplainWith(const std::string& family, const std::string& first) {
    ZoomItemCreateCtl::taps.OfFamily(family, [=](BaseItem& item) {
        // Both lambdas keep their own copy of the id, as the tap comes long after ExplainWith()
        // has returned. Whichever member of the family is tapped, the explanation is that of the
        // one item named here.
        ItemButton::Toggle(&item.Owner(), [=] { StatueDlg::Explain(*GameModelManager::Instance().GetItemInfoById(first)); });
        return true;
    });
}

static const bool s_explained = [] {
    ExplainWith("913", "3410");
    ExplainWith("914", "3450");
    return true;
}();

// The chain stops at the first registration that returns false, and the ones after it would then
// not be made.
static const bool s_taps = ZoomItemCreateCtl::taps.OfFamily("1000", OpenChest, Texts::tapToCollect) &&
                           ZoomItemCreateCtl::taps.OfFamily("1002", ChooseFromWishBox, Texts::tapToCollect) &&
                           ZoomItemCreateCtl::taps.OfIds({ItemIds::zooGift}, TakeGifts, Texts::tapToCollect) &&
                           ZoomItemCreateCtl::taps.OfKind(ItemInfo::Pickup, PickUp, Texts::tapToCollect);
