/*
 * Puts items on a map's board: from its saved cells, from merges, by drops and by replacement.
 * Except for saved cells, which hold it already, the item's id is first written into the cell's
 * record and entered in the map; then CreateSceneItem builds the object from that record. On open
 * land the item joins listobj and goes through HasCome, which pays where due and tells the board
 * how it came. On closed land it waits in m_waitOpenDic until RemoveWaiting. Boards differ through
 * virtual methods, some with empty defaults here. Marks are renewed by a task of their own, spread
 * over frames.
 */
#include "game/board/ItemCreateFactory.h"

#include <algorithm>
#include <unordered_set>

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/core/InPlace.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemFamily.h"
#include "game/board/ItemSprite.h"
#include "game/board/JustCome.h"
#include "game/board/VideoPause.h"
#include "game/board/Workers.h"
#include "game/core/BoxModel.h"
#include "game/core/BuildModel.h"
#include "game/core/Deliveries.h"
#include "game/core/EventManager.h"
#include "game/core/HiddenPlane.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/PlayerView.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/Moment.h"

COMPONENT(JustCome, Component);

constexpr int kBatch = 400;  // nobody sees the board yet, and each frame has work of its own

// Empty for an id without a row; PutItem, CreateItemByItemId and initItems test for that before
// they touch a cell.
static Rec<ItemInfo> RowOf(const std::string& itemId) { return ItemRows::GetItemInfoById(itemId); }

namespace {
// Whatever is put there is gone at once, and nothing is written for it.
template <class Kept, class Record>
class None : public Kept {
public:
    // Cleared when asked for, not when written: a caller can still use what it has just added,
    // until somebody asks for the list again.
    std::vector<Rec<Record>>& List() override {
        m_none.clear();
        return m_none;
    }
    void Save() override {}

private:
    std::vector<Rec<Record>> m_none;
};
}

// One static object serves all boards that don't override this, so nothing that belongs to a
// single board can live in it.
BuildSites& ItemCreateFactory::Sites() const {
    static None<BuildSites, BuildInfo> none;
    return none;
}

OpenChests& ItemCreateFactory::Chests() const {
    static None<OpenChests, BoxStateInfo> none;
    return none;
}

Workers& ItemCreateFactory::Staff() {
    static Workers nobody;
    return nobody;
}

VideoPause& ItemCreateFactory::Videos() {
    static VideoPause none;
    return none;
}

ItemFamily ItemCreateFactory::FamilyOf(const std::string& itemId) const { return ItemFamily::Of(itemId); }

bool ItemCreateFactory::HasMet(const std::string& itemId) const { return PlayerView::Now().bookState(itemId) != 0; }

// Searched by name at each call, so the answer follows the scene that is there now.
Sought<ItemCreateFactory> ItemCreateFactory::Shown() { return PartOf<ItemCreateFactory>(Scene::Find("itemParent")); }

// Marks

void ItemCreateFactory::OnShow() {
    HearNews(true);
    App::resumed.Listen(this, [this] { Owner().SendDown("CatchUp"); });
    Deliveries::Show(Parcels());
}

// Takes back what OnShow has registered, one for one; whatever is added there needs its
// counterpart here.
void ItemCreateFactory::OnHide() {
    HearNews(false);
    App::resumed.Forget(this);
    Deliveries::Show(nullptr);
}

// Hearing and forgetting share this one table, so the two can't drift apart.
void ItemCreateFactory::HearNews(bool on) {
    EventManager::Hear(on, this, {
        {EventType::RECYCLETASKFRESH, &ItemCreateFactory::OnNews},
        {EventType::SHOWSTARTEVENT, &ItemCreateFactory::OnNews},
        {EventType::OPENLOCKTILE, &ItemCreateFactory::UpdateOpenTile},
    });
}

// The flag is set before the task is looked at: a running task finds it at the end of its pass,
// otherwise a new one starts. Ten calls in a row therefore cost one pass, not ten.
void ItemCreateFactory::UpdateMarks() {
    m_marksAreOld = true;
    if (!m_asking.Running())
        m_asking = Start(AskForMarks());
}

void ItemCreateFactory::UpdateOpenTile(const EventData& event) {
    auto* tile = event.data.If<Rec<MapTileInfo>>();
    // News without a tile, or about a cell where no item is found, changes nothing. The item gets
    // its new tile before HasCome reads it.
    if (Object* item = tile ? GetItemByLocal((*tile)->localPos) : nullptr) {
        item->Get<BaseMoveCtl>()->SetItem(*tile);
        HasCome(item, Came::Freed);
    }
}

// What is news meanwhile makes it begin again.
Task ItemCreateFactory::AskForMarks() {
    constexpr size_t kAtOnce = 20;
    // The flag is cleared before the pass, not after it, so that news during the pass survives and
    // brings another full one. The current pass still runs to its end.
    while (std::exchange(m_marksAreOld, false))
        for (size_t i = 0; i < listobj.size(); ++i) {
            // Also true for 0, so even the first items wait a frame. With 45 items it pauses
            // before 0, 20 and 40.
            if (i % kAtOnce == 0)
                co_await NextFrame();
            // Items may have gone during the pause: the list can be shorter now, and a reference
            // in it can be empty.
            if (i < listobj.size() && listobj[i])
                listobj[i]->Owner().Get<BaseItem>()->ShowMarks();
        }
}

// Making

Object* ItemCreateFactory::CreateSceneItem(const Rec<ItemInfo>& info, const Rec<MapTileInfo>& tileInfo, Vec3 place, Came way) {
    // There are three outcomes. What doesn't answer a finger becomes a bare picture; what answers
    // on closed land gets its full behaviour but still waits; what stands on open land is listed
    // and announced. The first two are not in listobj, so they aren't counted and HasCome isn't
    // called for them.
    bool answers = TakesTouch(*tileInfo);
    Object* item = Object::Create((answers ? "item" : "waiting") + info->itemId, &Owner());
    item->SetPosition(place);
    item->Add<ItemSprite>();
    if (!answers) {
        auto& look = item->Add<BaseItem>();
        Guard(item->Name(), [&] { look.updateItemSprite(tileInfo); });
        look.UpdateSortOrder(0);
        m_waitOpenDic[tileInfo->localPos] = item;
        return item;
    }
    // The finger finds the cell's diamond and what stands above it.
    item->Add<Collider>().SetPolygons({{{-0.6f, -0.2f}, {-0.45f, 0.5f}, {0.45f, 0.5f}, {0.6f, -0.2f}, {0, -0.5f}}});
    bool special = Classes().Ask(*info, [&](const ItemClass& known) {
        known.addTo(*item);
        return true;
    });
    // The board's ordinary class is only for items that no special class has claimed.
    if (!special)
        AddOrdinary(*item);
    BaseMoveCtl& move = AddMove(*item);
    move.SetItem(tileInfo);
    if (!tileInfo->IsOpen()) {
        m_waitOpenDic[tileInfo->localPos] = item;
        return item;
    }
    // Listed before it is announced, so that a board's Arrives already finds it among the others.
    listobj.emplace_back(&move);
    HasCome(item, way);
    return item;
}

// The item must have its tile by now, since its row and cell are read from it.
void ItemCreateFactory::HasCome(Object* item, Came way) {
    constexpr Some<Came> kByItself{Came::Opened, Came::Freed, Came::Dropped};
    auto& look = *item->Get<BaseItem>();
    const Rec<ItemInfo> info = look.Info();
    if (kByItself.Has(way))
        item->Add<JustCome>().cell = look.Tile()->localPos;
    // A merge result that must be built first comes as Begun and brings nothing here; it pays on
    // the later call with Built.
    if (way == Came::Made || way == Came::Built) {
        look.PlayAddItem();
        Pay(*info, item->Position());
    }
    Arrives(*info, item, way);
}

// What looks different from now on goes over softly: its picture may have to be read first. So does what isn't seen for a while.
static void GoOver(const Object& waiting, const Object& item) {
    constexpr float kSeconds = 0.3f;
    const ItemSprite *before = waiting.Get<ItemSprite>(), *now = item.Get<ItemSprite>();
    if (!before || !now || (item.Alpha() > 0 && before->GetLook() == now->GetLook() && before->PictureName() == now->PictureName()))
        return;
    // The copy hangs under the parent, not under the waiting object, which RemoveWaiting destroys
    // right afterwards.
    Object* ghost = waiting.CopyLook(waiting.Parent());
    ghost->SetName("former");
    FadeTo(ghost, 0, kSeconds).SetEase(Ease::InQuad).OnEnd([ghost = Ref<Object>(ghost)] { ghost->Destroy(); });
}

// The new item has to be made before this is called: without one on the cell, the waiting picture
// vanishes with no fade.
void ItemCreateFactory::RemoveWaiting(const std::string& localPos) {
    auto waiting = m_waitOpenDic.find(localPos);
    if (waiting == m_waitOpenDic.end())
        return;
    if (waiting->second) {
        if (const Object* item = GetItemByLocal(localPos))
            GoOver(*waiting->second, *item);
        waiting->second->Destroy();
    }
    m_waitOpenDic.erase(waiting);
}

Task ItemCreateFactory::initItems() {
    const Drawing::Filling filling;
    std::vector<Rec<MapTileInfo>> cells;
    // Copied, because the map's own table may change while the task waits between frames.
    for (const auto& [key, tile] : Map().m_openDic)
        cells.push_back(tile);
    // The first area's things have come with it, and something may be dropped meanwhile.
    std::unordered_set<const MapTileInfo*> taken;
    auto lookAround = [&] {
        for (const auto& item : listobj)
            taken.insert(item->Tile().get());
    };
    lookAround();
    for (size_t i = 0; i < cells.size(); ++i) {
        const auto& tile = cells[i];
        Rec<ItemInfo> info = RowOf(tile->itemId);
        // Cells are told apart by their record, not by item id, so equal items on different cells
        // are each made. Came::Back keeps a saved item from being paid for again.
        if (info && !taken.contains(tile.get()))
            CreateSceneItem(info, tile, tile->Stand(), Came::Back);
        // Cells are counted, also skipped ones: of 1000, it pauses after the 400th and the 800th.
        // Then it looks around again, since a drop may have filled a cell that is still to come.
        if (i % kBatch == kBatch - 1) {
            co_await NextFrame();
            lookAround();
        }
    }
    IsComplete();
    EventManager::dispatchEvent(EventType::INITMAINITEMCOMPLETE);
}

// With an unknown id or no tile it returns null and leaves the cell as it was.
Object* ItemCreateFactory::PutItem(const std::string& itemId, const Rec<MapTileInfo>& tile) {
    Rec<ItemInfo> info = RowOf(itemId);
    if (!info || !tile)
        return nullptr;
    tile->itemId = itemId;
    Map().UpdateOpenMapDic(tile);
    return CreateSceneItem(info, tile, tile->Stand(), IsSite(*tile) ? Came::Back : Came::Put);
}

Object* ItemCreateFactory::CreateItemByIdLocal(const std::string& itemId, const std::string& localPos) {
    Object* item = PutItem(itemId, Map().GetMapTileInfoByLocal(localPos));
    if (item)
        item->Get<BaseItem>()->PlayComoseEffect();
    return item;
}

// What isn't finished yet begins anew.
Object* ItemCreateFactory::ChangeItem(Object* item, const std::string& newId) {
    // Tile and building state are read while the item is still whole, before the message that
    // destroys it.
    Rec<MapTileInfo> tile = item->Get<BaseMoveCtl>()->Tile();
    const bool wasSite = IsSite(*tile);
    item->Send("DestroyItem");
    // Only a site passes its unfinished state on: a finished item that turns into something with a
    // building time gets no record here. The record is made before PutItem asks whether the cell
    // is a site.
    if (Rec<ItemInfo> info = RowOf(newId); wasSite && info && info->needTime > 0)
        Sites().CreateBuildInfo(*info, tile->localPos);
    return PutItem(newId, tile);
}

// Merges

void ItemCreateFactory::CreateComposeEvent(const Rec<ItemInfo>& oldInfo, const Rec<ItemInfo>& newInfo,
                                           const std::vector<std::string>& positions, int composeNum, int leftNum) {
    const InPlace inPlace;  // of what has flown together
    Vec3 centre = Grid::Stand(Cell::Of(positions.front()));
    // Results take the front cells, leftovers the next ones. With composeNum 2 and leftNum 1,
    // cells 0 and 1 get the new kind and cell 2 the old one. Cells beyond the sum are left alone,
    // and a list that is too short cuts the outcome off.
    for (int i = 0; i < std::min(composeNum + leftNum, int(positions.size())); ++i) {
        bool isResult = i < composeNum;
        Object* item = CreateItemFun(isResult ? newInfo : oldInfo, positions[size_t(i)], isResult);
        item->Get<BaseMoveCtl>()->ComeOutOf(centre, isResult);
        if (i == 0 && newInfo->needTime > 0)
            item->Send("DelayShowCdUI");
    }
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}

// The cell must exist, for its tile is used unchecked. A result with a building time gets its
// record before IsSite is asked, and so comes as Begun; one without comes as Made and pays, a
// leftover as Left and doesn't.
Object* ItemCreateFactory::CreateItemFun(const Rec<ItemInfo>& info, const std::string& localPos, bool isResult) {
    Rec<MapTileInfo> tile = Map().GetMapTileInfoByLocal(localPos);
    tile->itemId = info->itemId;
    Map().UpdateOpenMapDic(tile);
    if (isResult && info->needTime > 0)
        Sites().CreateBuildInfo(*info, localPos);
    return CreateSceneItem(info, tile, tile->Stand(), IsSite(*tile) ? Came::Begun : isResult ? Came::Made : Came::Left);
}

std::pair<std::string, int> ItemCreateFactory::Earned(const ItemInfo& info) const {
    return {ItemIds::experience, BaseItem::ExpOf(info)};
}

namespace {
// It stands over the rewards that fly, but behind a page that comes meanwhile.
class FiveToTwo : public Component {
public:
    void OnUpdate() override {
        constexpr int kAboveSigns = 1200;
        // Until it is out of sight it keeps the order that ShowFiveToTwo gave it. Once moved to
        // the other layer it stays there.
        if (!IsOutOfSight(Owner()))
            return;
        Canvas& canvas = *Owner().Get<Canvas>();
        canvas.SetLayer(Layer::feiji);
        canvas.SetOrder(kAboveSigns);
    }
};
}
COMPONENT(FiveToTwo, Component);

void ItemCreateFactory::ShowFiveToTwo(Vec3 place) {
    constexpr float kAboveRewards = 3, kBelow = 1.8f, kRises = 0.6f, kCounters = 75;
    constexpr Vec2 kSize{220, 60};
    const Rect shown = View::ShownNow();
    const Vec2 half = kSize * (View::unit / 2);
    // The highest centre at which the badge still leaves a strip of 75 design units free at the
    // top.
    const float highest = shown.y + shown.h * (1 - kCounters / Canvas::designSize.y) - half.y;
    place.x = std::clamp(place.x, shown.x + half.x, shown.x + shown.w - half.x);
    // The end of the rise must fit too. If highest is 10, a place at 6 gives 9 and rises to 9.6; a
    // place at 7 would reach 10.6, so it starts below at 5.2 and ends at 5.8.
    place.y += place.y + kAboveRewards + kRises <= highest ? kAboveRewards : -kBelow;
    Object* badge = Object::Create("FiveToTwo", &Owner());
    badge->SetPosition({place.x, place.y, -5});
    badge->SetSize(kSize);
    Canvas& canvas = badge->Add<Canvas>();
    canvas.onScreen = false;
    canvas.SetOrder(1);
    badge->Add<FiveToTwo>();
    Label& text = badge->Add<Label>();
    text.SetText("5 → 2!");
    text.SetFontSize(44);
    text.SetColor(Color::Hex("#FFE36E"));
    text.SetOutline(Color::Hex("#6B3F1D"), 4);
    badge->SetLocalScale(0);
    Sequence rise = Sequence::On(badge);
    // Rising and growing share the first 0.5 s, then it rests for 0.5 s and shrinks for 0.2 s:
    // gone after 1.2 s.
    rise.Append(MoveY(badge, place.y + kRises, 0.5f).SetEase(Ease::OutSine)).Join(ScaleTo(badge, View::unit, 0.5f).SetEase(Ease::OutBack));
    rise.Wait(0.5f).Append(ScaleTo(badge, View::unit * 0.2f, 0.2f).SetEase(Ease::OutSine));
    rise.OnEnd([badge = Ref<Object>(badge)] { badge->Destroy(); });
}

// Drops

Cell ItemCreateFactory::BesideTwin(const std::string& itemId, Cell from, const std::function<bool(const MapTileInfo&)>& counts) const {
    // Takes the first twin found, not the nearest one to `from`. Without `counts`, each twin on a
    // cell without a limit will do.
    const Items twins = Where([&](const MapTileInfo& tile, const ItemInfo&) {
        return tile.itemId == itemId && !tile.limit && (!counts || counts(tile));
    });
    return twins.empty() ? from : Cell::Of(twins.front()->Get<BaseMoveCtl>()->Tile()->localPos);
}

Rec<MapTileInfo> ItemCreateFactory::DropTile(const std::string& itemId, Cell from) const {
    return Map().GetDropTitle(BesideTwin(itemId, from));
}

Object* ItemCreateFactory::CreateItemByItemId(const std::string& itemId, const std::string& localPost, Vec3 from,
                                              bool moveCamera) {
    Rec<ItemInfo> info = RowOf(itemId);
    Rec<MapTileInfo> tile = info ? DropTile(itemId, Cell::Of(localPost)) : nullptr;
    if (!tile)
        return nullptr;
    // The cell was sought for the id asked for; only now may the board swap the item. DropsAs must
    // name an id that has a row, as the result isn't tested.
    info = RowOf(DropsAs(*info));
    tile->itemId = info->itemId;
    Map().UpdateOpenMapDic(tile);
    // It is made at its source, but its cell is already entered in the map, so a second drop
    // during the flight finds that cell occupied.
    Object* item = CreateSceneItem(info, tile, from, Came::Dropped);
    Vec3 place = tile->Stand();
    item->Get<BaseItem>()->FlyToEndPos(place);
    if (moveCamera)
        EventManager::dispatchEvent(EventType::MOVECAMERA, place);
    return item;
}

Object* ItemCreateFactory::CreateItemByPosition(const std::string& itemId, Vec3 from) {
    return CreateItemByItemId(itemId, Grid::At(from).Key(), from);
}

// What this version doesn't know. All of it leaves the list first, which may be that of a plane.
template <class IsKnown>
static void PutUnknownAside(std::vector<std::string>& itemList, IsKnown isKnown) {
    // Stable, so the known items keep their order: from a, x, b with x unknown, the list becomes
    // a, b and x goes to the plane.
    const auto unknown = std::stable_partition(itemList.begin(), itemList.end(), isKnown);
    const std::vector<std::string> aside(unknown, itemList.end());
    itemList.erase(unknown, itemList.end());
    std::ranges::for_each(aside, HiddenPlane::Load);
}

// The caller's list is changed in place and keeps what found no room. Five items and two free
// cells leave three in it and answer true.
bool ItemCreateFactory::CreateItemByList(std::vector<std::string>& itemList, const std::string& localPos, Vec3 from,
                                         const std::function<void(Object* item)>& placed) {
    // Measured before unknown items leave, so that setting those aside counts as progress too.
    size_t before = itemList.size();
    PutUnknownAside(itemList, [](const std::string& itemId) { return bool(RowOf(itemId)); });
    while (!itemList.empty()) {
        std::string itemId = itemList.front();
        Rec<ItemInfo> info = RowOf(itemId);
        bool taken = IsTaken(*info, from);
        // A full board stops only what needs a cell; items that somebody takes at once go on
        // leaving the list until one needs room.
        if (!taken && !Map().hasIdleTile())
            break;
        itemList.erase(itemList.begin());
        Found(itemId);
        if (taken)
            continue;
        if (Object* item = CreateItemByItemId(itemId, localPos, from); item && placed)
            placed(item);
    }
    if (itemList.size() == before && !Map().hasIdleTile()) {
        Hooks::showTip(Texts::boardIsFull);
        return false;
    }
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    return true;
}

// Collecting

void ItemCreateFactory::CollectAll(Object* tapped, const Items& others, const Taken& pay, const Taken& fly) {
    constexpr float kApart = 0.08f;
    // The tapped one leads and so flies first; it is filtered out of the others in case they
    // contain it, or it would be paid for twice.
    Items all{tapped};
    std::copy_if(others.begin(), others.end(), std::back_inserter(all), [=](Object* item) { return item != tapped; });
    for (size_t i = 0; i < all.size(); ++i) {
        // Row, place and look are taken before the item is destroyed, because paying and the later
        // flight still need them.
        Rec<ItemInfo> info = all[i]->Get<BaseItem>()->Info();
        Vec3 place = all[i]->Position();
        Object* ghost = all[i]->CopyLook(&Owner());
        all[i]->Send("DestroyItem");
        pay(*info, place);
        // The delay hangs on the copy, since the item itself is gone. The first flies after 0 s,
        // the second after 0.08 s, the third after 0.16 s.
        After(ghost, kApart * float(i), [=] {
            fly(*info, place);
            ghost->Destroy();
        });
    }
}
