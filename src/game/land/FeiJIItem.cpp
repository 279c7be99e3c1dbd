/*
 * Planes bring deliveries from a dialog or another starting place onto the map, wait there, and
 * put their cargo on the board's cells when tapped. The record of a delivery is shared with
 * Deliveries, so changes to its items or its place are made in the record itself. Land flies a
 * plane in and ends in Stand, which makes it touchable; planes of a map that has just loaded go
 * straight to Stand. The list of planes tells which deliveries have one already, so that
 * CreateFeiJi makes no second. UpdateFeiJiInfo must have given a plane its record before it stands
 * or is clicked.
 */
#include "game/land/FeiJIItem.h"

#include <algorithm>
#include <map>
#include <set>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemSceneTips.h"
#include "game/core/Deliveries.h"
#include "game/core/GameData.h"
#include "game/core/HiddenPlane.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/PlanePlace.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/ButtonFlights.h"
#include "game/ui/Rewards.h"
#include "game/ui/World.h"

COMPONENT(FeiJIItem, Floating, Carry, UpdateFeiJiInfo, PlayFeiruEffect, Land, ShowSeaboardPreviewEvent);

constexpr float kSize = View::unit * 0.8f;  // on the map
constexpr size_t kMostTold = 10;

// The variable exists for the sake of its initialiser, which adds the hooks at program start
// without a call from elsewhere.
static const bool s_come = [] {
    Hooks::planesCome.Add([](Vec3 from) { FeiJIItem::CreateFeiJi(&from); });
    ItemSceneTips::pointedAt.Add({MapKind::Main, MapKind::Island, MapKind::Other}, FeiJIItem::Uncover);
    return true;
}();

// Those in dialogs and those that the magnet hides, too
static std::vector<Ref<FeiJIItem>> s_planes;

// It hangs in the air, a little restless, and its propeller never stops.
void FeiJIItem::OnShow() {
    // Its own earlier entry goes along with the dead ones, so a plane that is shown again is
    // listed once.
    std::erase_if(s_planes, [this](const auto& plane) { return !plane || plane == this; });
    s_planes.emplace_back(this);
    // A second showing would otherwise start the sway from wherever the last one had got to.
    Tweens::Kill(m_trans);
    m_trans->SetLocalPosition({});
    MoveLocalY(m_trans, 9, 1).Sway();
    m_trans->SetLocalRotation(-2);
    RotateTo(m_trans, 2.5f, 1.7f).Sway();
    int season = GameData::Instance().isChristmas;
    m_trans->Find("winter")->SetActive(season == 1);
    m_trans->Find("halloween")->SetActive(season == 2);
    auto propeller = m_trans->Find("propeller");
    propeller->SetLocalScale({1, 1, 1});
    ScaleTo(propeller, {1, -1, 1}, 0.09f).SetEase(Ease::Linear).SetLoops(-1, Loop::BackAndForth);
}

// The board of the map that is shown, if planes land there
static ItemCreateFactory* Airport() {
    auto board = ItemCreateFactory::Shown();
    return board && board->Parcels() ? board.Get() : nullptr;
}

// Only a reward that is neither counted nor lands here is noted, and only for display. The picture
// changes with the next UpdateFeiJiInfo.
void FeiJIItem::Carry(const ItemReawrdInfo& reward) {
    if (std::string id = ToText(reward.itemId); !Rewards::IsCounted(reward.itemId) && !Deliveries::LandsHere(id))
        m_away.Load(id, reward.itemNum);
}

// An id without a row counts as not of the zoo, so a single unknown one keeps the plane a plane.
static bool IsZoos(const std::pair<std::string, int>& kind) {
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(kind.first);
    return item && item->isZoo;
}

// What lives in the zoo comes by airship, whose pilot looks out of the basket.
void FeiJIItem::ShowHull() {
    constexpr Vec3 kInBasket{-40, 6};
    constexpr float kSmaller = 0.8f;
    const auto away = m_away.Kinds();
    // all_of is true for an empty list, so without the test of away a plane with nothing aboard
    // would become an airship.
    const bool isAirship = Deliveries::Here().IsTheZoos() ||
                           (m_feijiInfo->itemList.empty() && !away.empty() && std::ranges::all_of(away, IsZoos));
    if (!isAirship)
        return;
    m_trans->At<Image>("hull").SetPicture("plane/airship");
    m_trans->Find("propeller")->SetActive(false);
    auto pilot = m_trans->Find("pilot");
    pilot->SetLocalPosition(kInBasket);
    pilot->SetLocalScale(kSmaller);
}

// The record is set first because ShowHull reads its item list.
void FeiJIItem::UpdateFeiJiInfo(const Rec<FeiJiInfo>& info) {
    m_feijiInfo = info;
    ShowHull();
    // Without an airport the delivery's own kinds are left out and only those for other maps are
    // seen. The list is in that order: own kinds first, then the others.
    auto kinds = Airport() ? HiddenPlane::SeenIn(*info) : decltype(info->Kinds())(), away = m_away.Kinds();
    kinds.insert(kinds.end(), away.begin(), away.end());
    size_t next = 0;
    // Five places, filled from the front; a sixth kind isn't shown. With two own kinds and two for
    // elsewhere, sp1 to sp4 are filled and sp5 is hidden.
    for (const char* place : {"front/sp1", "front/sp2", "front/sp3", "back/sp4", "back/sp5"}) {
        auto slot = m_trans->Find(place);
        slot->SetActive(next < kinds.size());
        if (next < kinds.size())
            slot->Get<Image>()->SetPicture(ItemRows::IconOf(kinds[next++].first));
    }
    const size_t pieces = info->itemList.size();
    m_trans->Find("count")->SetActive(Deliveries::Here().IsTheZoos() && pieces > 1);
    // 99 pieces read "x99", 100 read "x99+".
    m_trans->At<Label>("count").SetText(pieces < 100 ? "x" + ToText(int(pieces)) : "x99+");
    m_trans->Find("lock")->SetActive(!Deliveries::Here().MayLand(*info));
    if (std::string pilot = Deliveries::Here().PilotOf(*info); !pilot.empty())
        m_trans->At<Image>("pilot").SetPicture(pilot);
}

// Switching the effect off first lets it start afresh when it is still on. The punch is left out
// during a tween of the plane, since Land scales the same object.
void FeiJIItem::PlayFeiruEffect() {
    Owner().Find("feiruEffect")->SetActive(false);
    Owner().Find("feiruEffect")->SetActive(true);
    if (!Tweens::Running(&Owner()))
        PunchScale(&Owner(), 0.15f, 0.4f);
}

// Stand gives this name. Until then a plane keeps the one from its dialog, and ComeIntoView and
// Uncover pass it by.
constexpr const char* kStanding = "sceneFeiji";

int FeiJIItem::HidesNow() const { return Airport() ? PlanePlace::Hides(*Airport(), Owner().Position()) : 0; }

// Somebody has put down something behind it, a tree has dropped its fruit there, or new land can be opened.
void FeiJIItem::MakeWay() {
    // While it is held or moves, the old count stays, so whatever has changed meanwhile is noticed
    // at a later look.
    if (!Airport() || m_held || Tweens::Running(&Owner()))
        return;
    // Only a growing number makes it fly: from 1 to 2 it leaves, from 2 to 1 it just remembers the
    // 1, and the next thing behind it counts again.
    const int before = std::exchange(m_hides, HidesNow());
    if (m_hides > before)
        FlyNear(Owner().Position());
}

void FeiJIItem::ComeIntoView() {
    if (Airport() && Owner().Name() == kStanding && !View::Shows(Owner().Position()))
        FlyNear(View::ShownNow().Centre());
}

// Needs an airport, which both callers have checked. The new place is saved before the flight, so
// a map that is left meanwhile brings the plane back there. The count is taken anew on arrival;
// what it covers there is then known and doesn't send it off again.
void FeiJIItem::FlyNear(Vec3 wanted) {
    const Vec3 place = PlanePlace::Near(*Airport(), wanted, *m_feijiInfo);
    m_feijiInfo->pos = Grid::Write(place);
    Deliveries::Here().Save();
    MoveTo(&Owner(), place, 0.8f).SetEase(Ease::InOutSine).OnEnd([this] { m_hides = HidesNow(); });
}

void FeiJIItem::Uncover(const Object& thing) {
    PlanePlace::Uncover(thing);
    // Goes through a copy, so the list may change while planes are moved.
    for (const Ref<FeiJIItem>& plane : std::vector(s_planes))
        if (plane && plane->Owner().Name() == kStanding)
            plane->MakeWay();
}

// Behind which nobody sees the map
static BaseDialog* WorldInFront() {
    for (World* world : Scene::FindAll<World>())
        if (auto dialog = world->Owner().Parent()->Get<BaseDialog>(); dialog && !dialog->Closing())
            return dialog;
    return nullptr;
}

// Where it will stand is saved before it sets out.
void FeiJIItem::Land(const Rec<FeiJiInfo>& info) {
    // There are three ways out: home to a button when nothing is to be put down here, into the
    // world that hides the map, or down to a place near the middle of the view.
    auto* board = Airport();
    if (!board || info->itemList.empty()) {
        // Away from its dialog first, so that it doesn't vanish with it in mid-flight.
        Owner().SetParent(Scene::Find("Canvas"));
        return FlyHome();
    }
    // The exchange empties m_away before the picture is renewed, so what has just flown off is
    // neither shown nor sent twice.
    for (const auto& [id, count] : std::exchange(m_away, {}).Kinds())
        ButtonFlights::FlyAway(id, Owner().Position());
    UpdateFeiJiInfo(info);
    if (BaseDialog* world = WorldInFront())
        return HandOver(*world);
    Vec3 place = PlanePlace::Near(*board, View::Main()->ViewToWorld({0.5f, 0.5f}), *info);
    info->pos = Grid::Write(place);
    Deliveries::Here().Save();

    // Has to be asked before the parent changes; the layer and the length of the flight depend on
    // it.
    const bool leavesDialog = Owner().Parent() != &board->Owner();
    Owner().SetParent(&board->Owner());
    RiseAbove();
    // The higher layer lasts for the flight; Stand puts the plane back on its own.
    if (leavesDialog)  // which is still fading
        Owner().Get<Canvas>()->SetLayer(Layer::panel);
    Sounds::Play("merge_hard_curr");
    Tweens::Kill(&Owner());
    // The path bends through the middle, moved 1.2 to the left and 0.9 up: from (4, 0) to (0, 2)
    // it passes (0.8, 1.9).
    Vec3 start = Owner().Position(), swing = (start + place) * 0.5f + Vec3(-1.2f, 0.9f);
    const float flight = leavesDialog ? 0.5f : 0.8f;
    // The name is copied now because Stand overwrites it and the listeners of landed want the old
    // one. They come last, since one of them may empty the plane and send it off, which also hides
    // the arrow.
    PathTo(&Owner(), {swing, place}, flight).SetEase(Ease::InOutSine).OnEnd([this, shipName = Owner().Name()] {
        Stand();
        ShowJianTou();
        landed(shipName, *this);
    });
    ScaleTo(&Owner(), kSize, flight);
}

// Without a button to fly to, it leaves as an emptied plane does. Otherwise it shrinks on the way
// and is destroyed when the jump ends.
void FeiJIItem::FlyHome() {
    constexpr float kFlight = 1;
    Object* travel = ButtonFlights::Travel();
    if (!travel)
        return DestroyFeiji();
    Tweens::Kill(&Owner());
    JumpTo(&Owner(), travel->Position(), 1, 1, kFlight);
    ScaleTo(&Owner(), 0.2f, kFlight).SetEase(Ease::InQuad);
    Owner().Destroy(kFlight);
}

// Above everything on the map, and below what a screen shows
void FeiJIItem::RiseAbove() {
    Owner().Get<Canvas>()->SetLayer(Layer::feiji);
    Owner().Get<Canvas>()->SetOrder(1000);
}

// Needs an airport. From here on it has a collider and looks every second whether it hides
// something new.
void FeiJIItem::Stand() {
    Owner().SetName(kStanding);
    RiseAbove();
    Owner().Find("shadow")->SetActive(true);
    Owner().Add<Collider>().SetPolygons({{{-80, 0}, {-80, 130}, {85, 130}, {85, 0}},  // the plane
                                         {{-62, -95}, {-62, 1}, {62, 1}, {62, -95}}});  // its basket
    m_hides = PlanePlace::HidesThings(*Airport(), Owner().Position());
    Hooks::eachSecondAnywhere.Add(this, [this] { MakeWay(); });
}

void FeiJIItem::ShowJianTou() {
    auto arrow = Owner().Find("jianTou");
    Tweens::Kill(arrow, true);  // back where it began
    arrow->SetActive(true);
    // An even number of loops ends the bounce at the height where it began; then the arrow hides
    // itself.
    MoveLocalY(arrow, arrow->LocalPosition().y + 14, 0.5f)
        .SetEase(Ease::InOutSine)
        .SetLoops(20, Loop::BackAndForth)
        .OnEnd([arrow] { arrow->SetActive(false); });
}

// The record's place is written before a flight, so in the air this is already the goal. In a
// dialog, with no place yet, it is where the plane is now.
Vec3 FeiJIItem::Home() const { return m_feijiInfo->pos.empty() ? Owner().Position() : Grid::Read(m_feijiInfo->pos); }

// The caller makes sure of the airport, and calls Stand or Land afterwards: the new plane has no
// collider yet from here.
FeiJIItem* FeiJIItem::CreateFeijiByInfo(const Rec<FeiJiInfo>& info, Vec3 place) {
    Object* object = Layouts::Create("prefab_feiJi", &Airport()->Owner());
    object->SetPosition(place);
    object->SetLocalScale(kSize);
    auto plane = object->Get<FeiJIItem>();
    plane->RiseAbove();
    plane->UpdateFeiJiInfo(info);
    return plane;
}

// One plane for all that is won in a world: it leaves with the player.
static void TakeAlong(BaseDialog& world, const Rec<FeiJiInfo>& cargo, Vec3 from) {
    Deliveries::Here().Remove(cargo);
    for (const auto& [id, count] : cargo->Kinds())
        world.Give({ToInt(id), count}, from);
}

// It is moved to the canvas before it flies off, so that its last flight doesn't depend on the
// dialog it came from.
void FeiJIItem::HandOver(BaseDialog& world) {
    TakeAlong(world, m_feijiInfo, Owner().Position());
    Owner().SetParent(Scene::Find("Canvas"));
    DestroyFeiji();
}

// Planes that are still in a dialog count as carrying, too, so their deliveries don't get a second
// plane on the map.
std::vector<Rec<FeiJiInfo>> FeiJIItem::Waiting() {
    std::set<Rec<FeiJiInfo>> carried;
    for (const Ref<FeiJIItem>& plane : s_planes)
        if (plane)
            carried.insert(plane->m_feijiInfo);
    std::vector<Rec<FeiJiInfo>> waiting = Deliveries::Here().List();
    std::erase_if(waiting, [&](const auto& info) { return carried.contains(info) || HiddenPlane::IsIt(*info); });
    return waiting;
}

// Where each that is to come sets out. One comes a frame, whoever has sent it: finding its place takes a while.
static std::map<Rec<FeiJiInfo>, Vec3> s_starts;
// While it runs, a next plane is due, and CreateFeiJi only adds starts instead of beginning a
// second chain.
static Tween s_bringing;

void FeiJIItem::BringNext() {
    const auto waiting = Waiting();
    const auto next = std::ranges::find_if(waiting, [](const auto& info) { return s_starts.contains(info); });
    // Starts whose delivery no longer waits are thrown away here. With three to bring, three calls
    // bring one each and a fourth clears up and ends the chain.
    if (next == waiting.end() || !Airport())
        return s_starts.clear();
    // Set before the plane lands, so that a call of CreateFeiJi on the way finds the chain
    // running.
    s_bringing = After(&Airport()->Owner(), 0.01f, BringNext);
    FeiJIItem* plane = CreateFeijiByInfo(*next, s_starts.extract(*next).mapped());
    // It grows from nothing, as Land scales it up during the flight.
    plane->Owner().SetLocalScale(0);
    plane->Land(*next);
}

void FeiJIItem::CreateFeiJi(const Vec3* from) {
    auto* board = Airport();
    if (!board || Scene::Loading())  // the next map brings what still waits
        return;
    // With a starting place the planes fly in, or their cargo goes straight into a world that
    // hides the map. A delivery that already has a start keeps it, as emplace doesn't overwrite.
    if (from) {
        BaseDialog* world = WorldInFront();
        for (const auto& info : Waiting())
            if (world)
                TakeAlong(*world, info, *from);
            else
                s_starts.emplace(info, *from);
        if (!s_bringing.Running())
            BringNext();
        return;
    }
    // Without one they just stand where they were, or near the middle of the view if they never
    // had a place. This way doesn't call landed, so nothing is unloaded by itself.
    for (const auto& info : Waiting()) {
        if (info->pos.empty())
            info->pos = Grid::Write(PlanePlace::Near(*board, View::Main()->ViewToWorld({0.5f, 0.5f}), *info));
        CreateFeijiByInfo(info, Grid::Read(info->pos))->Stand();
    }
}

// On the map

void FeiJIItem::OnPress(const Touch& touch) {
    if (!Touches::OverWidget(touch))
        Tweens::Kill(&Owner());  // it stays under the finger
    Floating::OnPress(touch);
}

// Only its alpha changes; the plane stays active.
void FeiJIItem::ShowSeaboardPreviewEvent(int shown) { Owner().SetAlpha(shown == 0 ? 1 : 0); }

// Placed and struck off in one go; the items fly afterwards.
void FeiJIItem::Clicked() {
    Vec3 place = Owner().Position();
    if (!Deliveries::Here().TakeOut(*m_feijiInfo, place))
        return;
    // If TakeOut has left nothing, no cells are needed and that counts as room. Otherwise the list
    // is handed over itself, and what is still in it afterwards stays aboard.
    const bool hadRoom = m_feijiInfo->itemList.empty() || Airport()->CreateItemByList(m_feijiInfo->itemList, Grid::At(place).Key(), place);
    UpdateFeiJiInfo(m_feijiInfo);  // some things need no room
    if (!hadRoom)
        return;
    Sounds::Play("event_chop");
    if (!m_feijiInfo->itemList.empty())
        return Deliveries::Here().Save();
    Deliveries::Here().Remove(m_feijiInfo);
    DestroyFeiji();
}

// A source joins the one that stands there already.
static bool IsAnEvents(const std::string& itemId) {
    constexpr const char* kWizardChests = "265";
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId);
    return item && (item->itemType == kWizardChests || item->IsOverLayKuang());
}

static const bool s_unload = FeiJIItem::landed.Add([](const std::string&, FeiJIItem& plane) { plane.DropItemAuto(); });

void FeiJIItem::DropItemAuto() {
    std::vector<std::string>& aboard = m_feijiInfo->itemList;
    std::vector<std::string> others;
    std::ranges::remove_copy_if(aboard, std::back_inserter(others), IsAnEvents);
    // Asked before the list is touched, so a plane that may not land, or has nothing of an event,
    // keeps its cargo in order.
    if (others.size() == aboard.size() || !Deliveries::Here().MayLand(*m_feijiInfo))
        return;
    // This is the record's own list. Say it holds a, E1, b, E2, the E being of an event, and there
    // is room for E1 only: E1 and E2 remain here, E2 is left over, and the list ends as E2, a, b.
    std::erase_if(aboard, [](const std::string& id) { return !IsAnEvents(id); });
    const Vec3 place = Owner().Position();
    Airport()->CreateItemByList(aboard, Grid::At(place).Key(), place);
    aboard.insert(aboard.end(), others.begin(), others.end());
    if (!aboard.empty()) {
        UpdateFeiJiInfo(m_feijiInfo);
        return Deliveries::Here().Save();
    }
    Deliveries::Here().Remove(m_feijiInfo);
    DestroyFeiji();
}

// Counted anew at once, so that what the player covers by this move doesn't make the plane fly
// away a second later.
void FeiJIItem::PutDown() {
    m_hides = HidesNow();
    m_feijiInfo->pos = Grid::Write(Owner().Position());
    Deliveries::Here().Save();
    pushed(*this);
}

bool FeiJIItem::Rested() {
    m_tips = Layouts::Create("FeiJiTips", &Owner());
    // In the upper part of the view the tip is mirrored to hang below the plane: a height of 120
    // becomes -120.
    if (View::Main()->WorldToView(Owner().Position()).y > 0.6f)
        m_tips->SetLocalPosition({0, -m_tips->LocalPosition().y});
    auto kinds = HiddenPlane::SeenIn(*m_feijiInfo);
    // Without the min, resize would fill up a shorter list with empty kinds.
    kinds.resize(std::min(kinds.size(), kMostTold));
    FillRow(*m_tips, kinds, [](Object& cell, const auto& kind) {
        cell.At<Image>("icon").SetPicture(ItemRows::IconOf(kind.first));
        cell.At<Label>("num").SetText("x" + ToText(kind.second));
    });
    return true;
}

// Slow fingers, too, can do what the arrow asks for. Where there is none it comes.
void FeiJIItem::Left() { Owner().Find("jianTou")->Active() ? Clicked() : ShowJianTou(); }

void FeiJIItem::LetGo() {
    if (m_tips)
        m_tips->Destroy();
}

// Up and away, out of the picture.
void FeiJIItem::DestroyFeiji() {
    Owner().Find("shadow")->SetActive(false);
    Owner().Find("jianTou")->SetActive(false);
    // A plane on its way out can't be tapped again. One that is handed over to a world has not
    // stood, so it may have no collider.
    if (auto collider = Owner().Get<Collider>())
        Owner().Remove(*collider);
    Tweens::Kill(&Owner());
    Vec3 start = Owner().Position(), gone = start + Vec3(11, 5);
    // It dips a little before it climbs. As long as this path runs, MakeWay leaves the plane
    // alone.
    PathTo(&Owner(), {start + Vec3(2.2f, -0.4f), gone}, 1.4f).SetEase(Ease::InQuad);
    RotateTo(&Owner(), 24, 1.1f).SetEase(Ease::InQuad);
    Owner().Destroy(1.4f);
}
