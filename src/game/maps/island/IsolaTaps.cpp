// What a tap does with the ordinary things of an island.

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/land/Pickups.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItem.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/net/AdManager.h"
#include "game/ui/DialogManager.h"
#include "game/ui/QuestionDlg.h"

// Ties each ordinary thing of an island to a function that runs when it is tapped, by family, kind
// or id. The functions get the tapped item, and whatever ends in stamina goes through
// IsolaDataCtl::AddTiLiNum. Some first put a question or a video before the player, so their work
// is finished in a callback that may run after the item is gone. The tables are filled while the
// file's static variables are initialised.
constexpr int kWhatBombsDo = 97000, kHelpFirst = 146003;
constexpr int kWatch = 460;
constexpr int kVideoStamina = 20;

static bool OpenChest(BaseItem& chest) {
    chest.Owner().Get<OrdinaryItem>()->ClickBoxEvent();
    return true;
}

// Stamina: 5 for the smallest, 5 more for each that follows

static int StaminaOf(const ItemInfo& info) { return (ToInt(info.itemId) - 2070) * 5; }

static void Drink(BaseItem& item) {
    // Item 2072 gives (2072 - 2070) * 5 = 10, and 2074 gives 20.
    int amount = StaminaOf(*item.Info());
    item.ShowAddNum(ItemIds::islandSpark, amount);
    // Read before the item is destroyed, because AddTiLiNum needs the place afterwards.
    Vec3 place = item.Owner().Position();
    item.Owner().Send("DestroyItem");
    IsolaDataCtl::Instance().AddTiLiNum(amount, place);
}

// With all the small ones that lie about; of the larger ones only that which was tapped.
static void DrinkAll(BaseItem& tapped) {
    // The tapped one is left out because it is drunk separately below; in the list it would give
    // its stamina twice. The search comes first, while its tile and board can still be asked for.
    auto others = tapped.Board().Where([&](const MapTileInfo& tile, const ItemInfo& info) {
        return !tile.limit && &tile != tapped.Tile().get() && (info.itemId == ItemIds::islandSpark || info.itemId == "2072");
    });
    Drink(tapped);
    for (Object* item : others)
        Drink(*item->Get<BaseItem>());
}

static void Take(BaseItem& item) { GameData::Instance().playInfo->isOpenCollectTili == 1 ? DrinkAll(item) : Drink(item); }

// The first time the player is asked whether a tap shall always take them all. The settings' switch follows the answer.
static bool TakeStamina(BaseItem& item) {
    auto& player = GameData::Instance().playInfo;
    if (player->isOverShowCollectTili) {
        Take(item);
        return true;
    }
    // Saved before the answer is known, so the question comes only once. If no answer is given,
    // the item stays and the next tap follows the setting as it stands.
    player->isOverShowCollectTili = true;
    player.Save();
    // The choice is kept even if the item has vanished meanwhile; only the taking depends on it.
    auto answer = [self = Ref<BaseItem>(&item)](bool all) {
        GameData::Instance().playInfo->isOpenCollectTili = all;
        GameData::Instance().playInfo.Save();
        if (self)
            Take(*self);
    };
    // The labels run from no to yes, but the callbacks start with yes.
    QuestionDlg::Ask(19560, Texts::WithSprites(19561, ItemIds::islandSpark), Texts::no, Texts::yes, [=] { answer(true); },
                     [=] { answer(false); });
    return true;
}

namespace {
// Its bubble says what it takes.
class VideoGift : public IsolaItem {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override {
        IsolaItem::updateItemSprite(tileInfo);
        // A gift on a limited or closed tile gets no bubble.
        if (!tileInfo->limit && tileInfo->IsOpen())
            ShowBubble("prop/video");
    }
};
}
COMPONENT(VideoGift, IsolaItem);
static const bool s_videoGift = IsolaItemCreateCtl::items.OfIds({"9199"}, Use<VideoGift>);

static bool OfferVideo(BaseItem& gift) {
    QuestionDlg::Ask(8366, Texts::Of(8367), Texts::cancel, kWatch, [self = Ref<BaseItem>(&gift)] {
        AdManager::playRewardAds([self] {
            // The gift may have gone while the video ran; then nothing is added.
            if (!self)
                return;
            Sounds::Play("gift_open");
            // The amount is fixed here, since StaminaOf only fits the ids that follow 2070.
            self->ShowAddNum(ItemIds::islandSpark, kVideoStamina);
            Vec3 place = self->Owner().Position();
            self->Owner().Send("DestroyItem");
            IsolaDataCtl::Instance().AddTiLiNum(kVideoStamina, place);
        }, {});
    });
    return true;
}

// What the people of an island ask for goes into the bag, all of it at once.
static bool PackUp(BaseItem& tapped) {
    auto island = IsolaDataCtl::Instance().Island();
    if (!island)
        return false;
    // Unlike in DrinkAll, the tapped one isn't left out of the list.
    auto others = tapped.Board().Where([](const MapTileInfo& tile, const ItemInfo& info) {
        return !tile.limit && info.itemType == "2009";
    });
    tapped.Board().CollectAll(
        &tapped.Owner(), others,
        [island](const ItemInfo& info, Vec3) {
            // One piece for each thing collected, saved at once, so the saved bag keeps up with
            // what has left the board.
            island->AddItemToBagInfo(ToInt(info.itemId), 1);
            IsolaDataCtl::Instance().SaveIsolaStateInfo();
        },
        [](const ItemInfo& info, Vec3 from) { Hooks::rewardFlies(info.itemId, from, 1); });
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    return true;
}

static bool ExplainBomb(BaseItem&) {
    DialogManager::Open("LandTypeThreeDesc");
    return false;
}

// What an islander has ready for whoever has helped
static bool Wait(BaseItem&) { return false; }

static const bool s_taps = [] {
    ItemTaps& taps = IsolaItemCreateCtl::taps;
    for (const char* family : {FamilyIds::firstWishes, FamilyIds::secondWishes})
        taps.OfFamily(family, Wait, kHelpFirst);
    // Joined with && so that one variable's initialisation makes all these entries. A call that
    // returned false would keep those after it from being made.
    return taps.OfFamily("2003", OpenChest, Texts::tapToOpen) && taps.OfKind(ItemInfo::Pickup, PickUp, Texts::tapToCollect) &&
           taps.OfIds({ItemIds::islandSpark, "2072", "2073", "2074"}, TakeStamina, Texts::tapToCollect) &&
           taps.OfIds({"9199"}, OfferVideo, Texts::tapToCollect) && taps.OfFamily("2009", PackUp, Texts::tapToCollect) &&
           taps.OfFamily("2020", ExplainBomb, kWhatBombsDo);
}();
