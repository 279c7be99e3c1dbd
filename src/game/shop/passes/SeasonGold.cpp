// Season gold: sparks that the season's things and chests leave on the map. A tap sends them to the next cloud.

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/world/Grid.h"
#include "game/board/CollectUI.h"
#include "game/board/ItemPanel.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/FloatingPoints.h"
#include "game/core/Demand.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/PlayerView.h"
#include "game/core/Texts.h"
#include "game/core/rows/SeasonUnLockInfo.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/shop/passes/Season.h"
#include "game/ui/OpenBoxDlgNew.h"
#include "game/core/rows/SeasonRows.h"
#include "game/ui/Rewards.h"

// Gives the holder itself, not a copy, so that Save writes the same profile that was changed.
static Saved<Rec<PlayInfo>>& Profile() { return GameData::Instance().playInfo; }
static Rec<SeasonUnLockInfo> NextCloud() { return SeasonRows::GetCurOpenSeason(); }

// It looks like the season. When all clouds are gone it is worth experience.
static std::string Spark() {
    return NextCloud() ? "season_gold" + ToText(std::max(1, PlayerView::Now().seasonStage())) : ItemIds::experience;
}

namespace {
// One spark on the map, backed by a record in the profile's seasonMagicList. Drop adds a record
// and shows it; ShowAll shows the saved ones again when the board is ready. Moved, Remove and
// Count are the hooks of FloatingPoints: they keep the place, take the record away and credit the
// gold.
class SeasonMagicItem : public FloatingPoints {
public:
    static void Drop(int gold, Vec3 place);
    static void ShowAll();

protected:
    bool Remove() override;
    void Count() override;
    void Moved(const std::string& place) override;

private:
    static void Create(const Rec<SeasonMagicInfo>& info);
    void FlyTo(const Rec<SeasonUnLockInfo>& cloud) const;

    Rec<SeasonMagicInfo> m_magicInfo;
};
}
COMPONENT(SeasonMagicItem, FloatingPoints);

void SeasonMagicItem::Drop(int gold, Vec3 place) {
    auto info = std::make_shared<SeasonMagicInfo>();
    info->addSeasonGold = gold;
    info->position = Written(place);
    info->infoIndex = Profile()->seasonItemIndex;
    // The index is read before the record joins the list, so the very first spark carries 0, and
    // Create shows "jianTou" on that one alone.
    Profile()->AddSeasonMagic(info);
    Create(info);
}

void SeasonMagicItem::Create(const Rec<SeasonMagicInfo>& info) {
    Object* spark = Float("seasonMagicItem", "seasonmagic", info->position, info);
    // Without an object on the map the record still stays in the profile, and ShowAll tries again
    // with the next board.
    if (!spark)
        return;
    spark->Get<SeasonMagicItem>()->m_magicInfo = info;
    spark->At<Image>("spark/icon").SetPicture("itemIcon/" + Spark());
    spark->Find("jianTou")->SetActive(info->infoIndex == 0);
}

void SeasonMagicItem::ShowAll() {
    for (const auto& info : Profile()->seasonMagicList)
        Create(info);
}

void SeasonMagicItem::Moved(const std::string& place) {
    m_magicInfo->position = place;
    Profile().Save();
}

// Compares the length of the list before and after, so it says true only if this call took the
// record out. A record that is already gone gives false and must not be counted again.
bool SeasonMagicItem::Remove() {
    size_t before = Profile()->seasonMagicList.size();
    Profile()->RemoveSeasonMagic(m_magicInfo);
    return Profile()->seasonMagicList.size() < before;
}

// The gold is the player's before it flies.
void SeasonMagicItem::Count() {
    const int gold = m_magicInfo->addSeasonGold;
    Rec<SeasonUnLockInfo> cloud = NextCloud();
    BaseItem::ShowNumber(Owner(), Spark(), gold);
    // With no cloud left to pay for, the same amount is given as experience and seasonGold stays
    // untouched.
    if (!cloud)
        return Rewards::Earn(ItemIds::kExperience, gold, Owner().Position());
    // Added and saved before the flight, so nothing is lost if the game ends while the spark is in
    // the air. The flight only brings the news to the cloud.
    Profile()->seasonGold += gold;
    Profile().Save();
    FlyTo(cloud);
}

void SeasonMagicItem::FlyTo(const Rec<SeasonUnLockInfo>& cloud) const {
    constexpr float kFlight = 1.2f;
    Vec3 place = Grid::Centre(Cell::Of(cloud->positionStr));
    // The camera goes along only when this spark completes the price. With 50 needed, 45 and a
    // spark of 6 move it, 40 and 6 do not.
    if (Profile()->seasonGold >= cloud->needPoint)
        EventManager::dispatchEvent(EventType::MOVECAMERA, place);
    // A copy of the look flies, so the flight does not depend on the item that was tapped. Its
    // arrival sends COLLECTSEASONGOLD, at which the cloud checks the gold and may lift.
    Object* spark = Owner().CopyLook(Owner().Parent());
    MoveTo(spark, place, kFlight).SetEase(Ease::InOutSine).OnEnd([spark = Ref<Object>(spark), cloud] {
        spark->Destroy();
        EventManager::dispatchEvent(EventType::COLLECTSEASONGOLD, cloud);
    });
}

// Where it comes from

static EventItems::Items Chests() {
    EventItems::Items chests;
    for (int chest = Season::kFirstChest; chest <= Season::kLastChest; ++chest)
        chests.push_back(ToText(chest));
    return chests;
}

// One of another season can be opened, or traded for gold.
static bool OfferToTrade(BaseItem& item) {
    static constexpr int kGold[Season::kChests] = {5, 6, 10, 15, 30};
    const int id = ToInt(item.Info()->itemId), season = PlayerView::Now().seasonStage();
    // The chests of each season follow one another in the same order, so the remainder is the
    // grade: the third chest of any season is worth 10.
    const int gold = kGold[(id - Season::kFirstChest) % Season::kChests];
    auto chest = item.Owner().Get<ItemPrefaScript>();
    // False leaves the tap to the chest's usual handling: outside a season, for a chest of the
    // running season, and for one that is already open.
    if (season == 0 || Season::StageOfChest(id) == season || chest->IsOpenChest())
        return false;
    if (OpenBoxDlgNew* dialog = chest->AskToOpen())
        dialog->OfferTrade(Spark(), gold, [chest = Ref(chest), gold] {
            if (!chest || chest->IsOpenChest())  // another finger was quicker
                return;
            // The place of the chest is read for the spark before DestroyItem takes the chest
            // away.
            SeasonMagicItem::Drop(gold, chest->Owner().Position());
            chest->PlayEffect("ItemBursts");
            ItemPrefaScript::emptied(*chest);
            chest->Owner().Send("DestroyItem");
        });
    return true;
}

// The type of a treasure is kFamilies plus its season. In stage 3 a type of kFamilies + 2 belongs
// to another season; in stage 0 those of every numbered season do.
static bool IsOfAnotherSeason(const ItemInfo& item) {
    return ToInt(item.itemType) != Season::kFamilies + PlayerView::Now().seasonStage();
}

// Treasures of other seasons count as met, so a demand does not wait for something that the
// running season no longer gives.
static const bool s_past =
    Demand::isMet.Add([](const ItemInfo& item) { return item.kindType == ItemInfo::Seasonal && IsOfAnotherSeason(item); });

// The treasures of other seasons can be handed in for some gold.
static bool OfferToSell(BaseItem& item) {
    constexpr int kPart = 3, kSeasonGold = 936, kExperience = 1053;
    if (!IsOfAnotherSeason(*item.Info()))
        return false;
    Object* panel = ItemPanel::Toggle("SeasonSellUI", &item.Owner());
    // No panel came up, but the tap has been dealt with.
    if (!panel)
        return true;
    // A third of eatExp, rounded down, plus 1: 12 gives 5, and 0 still gives 1.
    int gold = item.Info()->eatExp / kPart + 1;
    panel->At<Label>("view/title").SetText(Texts::Of(NextCloud() ? kSeasonGold : kExperience));
    panel->Get<CollectUI>()->UpdateCost(Spark(), ToText(gold));
    panel->Get<CollectUI>()->collectCallBack = [&item, gold] {
        SeasonMagicItem::Drop(gold, item.Owner().Position());
        item.PlayEffect("ItemBursts");
        item.Owner().Send("DestroyItem");
    };
    return true;
}

namespace {
// Those of the running season are kept: a tap does nothing to them.
class SeasonTreasure : public ItemPrefaScript {
public:
    int TapHint() const override {
        const int hint = ItemPrefaScript::TapHint();
        // The hint to collect is registered for the whole kind, so it has to be taken back here
        // for the treasures that OfferToSell refuses.
        return hint == Texts::tapToCollect && !IsOfAnotherSeason(*Info()) ? 0 : hint;
    }
};
}
COMPONENT(SeasonTreasure, ItemPrefaScript);
static const bool s_class = ItemCreateManager::items.OfKind(ItemInfo::Seasonal, Use<SeasonTreasure>);

static const bool s_sources = [] {
    // A treasure that is made or built drops its full eatExp, unlike the part paid when it is
    // handed in: 12 here against 5 there. Those without eatExp drop nothing.
    ItemCreateManager::arrived.Add(Season::kId + 1, {Came::Made, Came::Built}, [](const ItemInfo& info, Object* item) {
        if (item && info.kindType == ItemInfo::Seasonal && info.eatExp > 0)
            SeasonMagicItem::Drop(info.eatExp, item->Position());
    });
    ItemCreateManager::taps.OfIds(Chests(), OfferToTrade);
    // Static, because the event manager keeps calling it long after this function has returned.
    static struct Listener : Living {
        void OnBoard(const EventData&) {
            if (ItemCreateManager::Instance())
                SeasonMagicItem::ShowAll();
        }
    } listener;
    EventManager::addEventListener(EventType::INITMAINITEMCOMPLETE, {&listener, &Listener::OnBoard});
    return ItemCreateManager::taps.OfKind(ItemInfo::Seasonal, OfferToSell, Texts::tapToCollect);
}();
