/*
 * Runs the merging board on the blanket and the basket that takes what finds no room there. New
 * finds come in through Drop: free cells are filled first, and what is left in the list goes to
 * the model's storeHouses. A tap on the basket calls Fetch, which lays waiting finds on cells that
 * have become free since. Taking a find apart leads to Drop as well, and Arrives tells the model
 * of new items, so that tasks can count them.
 */
#include "game/maps/valley/ExplorItemCreate.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/input/Collider.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemFamily.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemSceneTips.h"
#include "game/board/ItemSprite.h"
#include "game/board/OrdinaryItem.h"
#include "game/core/BezierUtils.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/valley/ExplorModel.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/FlyingReward.h"

COMPONENT(ExplorItemCreate, ItemCreateFactory);

static ExplorModel& Model() { return ExplorModel::Instance(); }

namespace {
// A find on the blanket. The finest of a family can be taken apart again; any leads to where there is more like it.
class ExplorItem : public OrdinaryItem {
public:
    void ClickPrefaItem() override;
    void UpdateSortOrder(int index) override;
    void ClickFenjieEvent();
    void ClickSearchEvent();

private:
    std::vector<std::string> Family() const { return ExplorConfigManager::GetSameTypeItems(ToInt(m_itemInfo->itemId)); }
};

class ExplorMove : public BaseMoveCtl {};

class ItemFenjie : public BaseDialog {
public:
    void UpdatePanel(const std::string& itemId, const std::string& piece, size_t count);
    void ClickOkEvent();

    std::function<void()> sure;
};
}
COMPONENT(ItemFenjie, BaseDialog, ClickOkEvent);
COMPONENT(ExplorItem, OrdinaryItem, ClickFenjieEvent, ClickSearchEvent);
COMPONENT(ExplorMove, BaseMoveCtl);

// The board

// Its picture has a margin around the cells.
void ExplorItemCreate::LayBlanket() const {
    constexpr float kHeight = 512 / 0.93f;
    auto& cloth = Object::Create("blanket", &Owner())->Add<Sprite>();
    cloth.SetLayer(Layer::zuidiceng);
    cloth.SetOrder(5);
    cloth.SetHeight(kHeight);
    cloth.SetPicture("valley/blanket");
    // Halfway between cell (-5, -8) and cell (1, -3), which lies one column and one row past the
    // last, so the cloth stays centred if the size or the corner changes.
    cloth.Owner().SetPosition((Grid::ToWorld(corner) + Grid::ToWorld(corner + Cell{wide, high})) * 0.5f);
}

// All of it is open from the start.
void ExplorItemCreate::OnCreate() {
    GameMapInfoManager& map = Map();
    // Emptied before the cells are made and built by initIdleLise after the loop, so that it takes
    // in the new cells too.
    map.ClearIdleList();
    LayBlanket();
    bool isNew = false;
    for (int x = 0; x < wide; ++x)
        for (int y = 0; y < high; ++y) {
            Cell cell = corner + Cell{x, y};
            // A cell the map already knows keeps its entry and whatever lies on it, so a later
            // start adds and saves nothing.
            if (map.GetMapTileInfoByLocal(cell.Key()))
                continue;
            auto tile = std::make_shared<MapTileInfo>();
            tile->localPos = cell.Key();
            tile->wordpPos = Grid::Write(Grid::ToWorld(cell));
            tile->openType = 4;
            map.m_openDic[tile->localPos] = tile;
            isNew = true;
        }
    map.initIdleLise();
    if (isNew)
        map.SaveOpenMapDic();
}

GameMapInfoManager& ExplorItemCreate::Map() const { return GlobalManager::explormapctl(); }

ItemFamily ExplorItemCreate::FamilyOf(const std::string& itemId) const {
    ItemFamily family;
    family.first = ExplorConfigManager::GetSameTypeItems(ToInt(itemId));
    return family;
}

bool ExplorItemCreate::HasMet(const std::string& itemId) const {
    const auto& run = ExplorOpenCtl::Instance().openData;
    return run && Holds(run->hasGetItems, ToInt(itemId));
}

bool ExplorItemCreate::ShowWhatMakes(int itemId) const {
    constexpr size_t kForAMerge = 3;
    auto family = ExplorConfigManager::GetSameTypeItems(itemId);
    // Goes from the item towards the start of its family: for the third, it looks for three of the
    // second, then for three of the first. The first has nothing below it, so the loop doesn't
    // begin and the answer is false.
    for (auto at = std::ranges::find(family, ToText(itemId)); at != family.begin();) {
        Items items = GetItemsById(ToInt(*--at));
        if (items.size() < kForAMerge)
            continue;
        EventManager::dispatchEvent(EventType::MOVECAMERA, items.front()->Position());
        for (size_t i = 0; i < kForAMerge; ++i)
            PunchScale(items[i], 0.3f, 0.9f);
        Sounds::Play("quest_hint");
        return true;
    }
    return false;
}

void ExplorItemCreate::Drop(std::vector<std::string> items, Vec3 from, const std::function<void(Object* item)>& placed) {
    // CreateItemByList takes what it places out of the list, so what remains afterwards found no
    // room. The list is a copy, and the caller's own stays whole.
    if (!items.empty() && Map().hasIdleTile())
        CreateItemByList(items, Grid::At(from).Key(), from, placed);
    if (items.empty())
        return;
    // Stored before the basket is told, since it reads from the store what to show.
    Model().AddItemsToStore(items);
    for (const std::string& item : items)
        FlyingReward::FlySceneGoldItem(item, from, 1);
    if (auto basket = Scene::Find("storehouse"))
        basket->Send("UpdateStoreHourseEvent");
}

// It is on its cell already, as far as the map knows. A finger that catches it on the way ends the flight.
static void ThrowOut(Object& item, Vec3 from, float delay) {
    constexpr float kAside = 1.1f, kHigh = 4, kFlight = 0.5f, kSmall = 0.8f, kBounce = 0.1f;
    const Vec3 end = from + Vec3(kAside + Random::Range(0.f, 0.5f), Random::Range(0.f, 1.2f));
    const Vec3 bend{(from.x + end.x) / 2, end.y + kHigh, from.z};
    // Another movement under this id would pull at the position at the same time. The flight below
    // takes the same id, so whoever ends "board" ends it too, while the growing goes on under
    // "lift".
    Tweens::KillId("board", &item);
    item.SetPosition(from);
    item.SetLocalScale(kSmall);
    ScaleTo(&item, 1, kFlight).SetDelay(delay).SetId("lift", &item);
    Sequence flight = Sequence::On(&item);
    flight.Wait(delay)
        .Append(PathTo(&item, BezierUtils::GetBeizerPointList(from, bend, end, 12), kFlight, false))
        .Append(MoveY(&item, end.y + kBounce, 0.1f).SetEase(Ease::OutElastic))
        .Append(MoveY(&item, end.y, 0.1f).SetEase(Ease::OutElastic))
        .Call([&item] { item.Get<BaseItem>()->FlyToEndPos(item.Get<BaseMoveCtl>()->Tile()->Stand()); });
    flight.SetId("board", &item);
}

void ExplorItemCreate::Throw(const std::vector<std::string>& items, Vec3 from) {
    constexpr float kApart = 0.1f;
    // The count lives in the callback and grows with each item placed: the first starts at once,
    // the third after 0.2 seconds. What goes into the basket isn't thrown.
    Drop(items, from, [from, thrown = 0](Object* item) mutable { ThrowOut(*item, from, kApart * float(thrown++)); });
}

void ExplorItemCreate::Fetch(Vec3 from) {
    if (!Model().IsOn())
        return;
    auto& waiting = Model().explorData->storeHouses;
    // This is the record's own list, which gets shorter as items are placed, so it has to be saved
    // afterwards.
    if (!waiting.empty() && CreateItemByList(waiting, Grid::At(from).Key(), from))
        Model().explorData.Save();
}

void ExplorItemCreate::AddOrdinary(Object& item) const { item.Add<ExplorItem>(); }
BaseMoveCtl& ExplorItemCreate::AddMove(Object& item) const { return item.Add<ExplorMove>(); }

void ExplorItemCreate::Arrives(const ItemInfo& info, Object*, Came way) {
    if (way == Came::Back)
        return;
    // The id is copied, as info may be gone when the time is up.
    if (way == Came::Made)
        After(&Owner(), 0.3f, [itemId = info.itemId] { EventManager::dispatchEvent(EventType::COMPOSENEWITEM, itemId); });
    Model().Found(info.itemId);
}

// Its items

// They keep their colours in the dusk.
void ExplorItem::UpdateSortOrder(int index) {
    // From 104 in cell (0, -4) to 113 in cell (-5, -8): the lower the sum of column and row, the
    // further in front, and each cell of the blanket stays above 100.
    constexpr int kAboveTheDusk = 100;
    if (index != 0)
        return OrdinaryItem::UpdateSortOrder(index);
    Cell cell = Cell::Of(m_tileInfo->localPos);
    Owner().Get<ItemSprite>()->PlaceAt(Layer::feiji, kAboveTheDusk - (cell.x + cell.y));
}

void ExplorItem::ClickPrefaItem() {
    ClickAni();
    Object* panel = ItemPanel::Toggle("fenjieTips", &Owner());
    auto family = Family();
    if (panel)
        panel->Find("view/btns/fenjie")->SetActive(!family.empty() && family.back() == m_itemInfo->itemId);
}

// A little less comes out than went in. It leaves its cell, and what finds no room goes into the basket.
void ExplorItem::ClickFenjieEvent() {
    // The button for this is shown for the last of a family that isn't empty, so front() has
    // something to give. Three members give 5 pieces, four give 12, any other number 30.
    auto family = Family();
    size_t pieces = family.size() == 3 ? 5 : family.size() == 4 ? 12 : 30;
    DestroyPanel();
    auto dialog = DialogManager::Open<ItemFenjie>("ItemFenjie");
    dialog->UpdatePanel(m_itemInfo->itemId, family.front(), pieces);
    // The dialog can outlast the item or the run, so both are asked about again when the answer
    // comes.
    dialog->sure = [self = Ref<ExplorItem>(this), pieces, family] {
        if (!self || !Model().IsOn())
            return;
        // Place and board are read while the item is still there. It goes before the pieces come,
        // so that its cell can take one of them.
        Vec3 place = self->Owner().Position();
        auto& blanket = static_cast<ExplorItemCreate&>(self->Board());
        self->Owner().Send("DestroyItem");
        blanket.Drop(std::vector(pieces, family.front()), place);
    };
}

void ItemFenjie::UpdatePanel(const std::string& itemId, const std::string& piece, size_t count) {
    At<Image>("view/item").SetPicture(ItemRows::IconOf(itemId));
    At<Image>("view/icon").SetPicture(ItemRows::IconOf(piece));
    At<Label>("view/icon/num").SetText("×" + ToText(int(count)));
}

void ItemFenjie::ClickOkEvent() {
    // A second tap during closing would run sure again.
    if (Closing())
        return;
    if (sure)
        sure();
    CloseAction();
}

void ExplorItem::ClickSearchEvent() {
    DestroyPanel();
    EventManager::dispatchEvent(EventType::EXPLORSEARCHEVENT, m_itemInfo->itemId);
}

// The basket

namespace {
class ExplorStoreHouse : public Component, public Touchable {
public:
    void OnFirstFrame() override;
    void OnClick(const Touch& touch) override;
    void UpdateStoreHourseEvent();

private:
    Ref<ItemSceneTips> m_tips;
};
}
COMPONENT(ExplorStoreHouse, Component, UpdateStoreHourseEvent);

void ExplorStoreHouse::OnFirstFrame() {
    Vec2 size = Owner().Size();
    Owner().Add<Collider>().SetBox({-size.x / 2, 0, size.x, size.y});
    m_tips = Layouts::Create("ItemSceneTips", &Owner())->Get<ItemSceneTips>();
    UpdateStoreHourseEvent();
}

void ExplorStoreHouse::UpdateStoreHourseEvent() {
    // The event can come before the first frame has made the tips, or while there is no record.
    if (!m_tips || !Model().explorData)
        return;
    const auto& waiting = Model().explorData->storeHouses;
    m_tips->Owner().SetActive(!waiting.empty());
    if (!waiting.empty())
        m_tips->UpdateIcon(waiting.front(), ItemSceneTips::Gift);
}

void ExplorStoreHouse::OnClick(const Touch&) {
    Sounds::Play("object_tap");
    PunchScale(&Owner(), 0.15f, 0.3f);
    // Fetch comes first, for the tips show the front of what is still waiting. With an empty
    // basket the tap just sounds and hops.
    ExplorItemCreate::Blanket().Fetch(Owner().Position());
    UpdateStoreHourseEvent();
}
