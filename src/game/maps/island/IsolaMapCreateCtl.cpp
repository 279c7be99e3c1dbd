#include "game/maps/island/IsolaMapCreateCtl.h"

#include <algorithm>
#include <map>
#include <set>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Rest.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillRow.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/MapLockItem.h"
#include "game/land/Scenery.h"
#include "game/land/SeeThrough.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandPeople.h"
#include "game/maps/island/IslandPrize.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandDBaseItem.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Moment.h"

COMPONENT(IsolaMapCreateCtl, LandAreas);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

constexpr float kFeet = 0.14f;  // of a sight, above its cell's lower corner
constexpr float kTall = 135 * View::unit;

Vec3 IsolaMapCreateCtl::MiddleOf(int part) { return Middle(In(IsolaMapData::Of(Data().IslandId()), part)); }

const LandAreas::Areas& IsolaMapCreateCtl::Land() const {
    auto island = Data().Island();
    return IsolaMapData::Of(island ? island->activityId : 0);
}

// Nobody plays on the ground of part 0.
bool IsolaMapCreateCtl::HasOpened(int type) const { return type > 0 && IslandCells::MaptypeIsOpen(type); }
void IsolaMapCreateCtl::Remember(int type) { IslandCells::AddMaptypeOpen(type); }
void IsolaMapCreateCtl::Opened(int type) {
    for (const auto& row : CellsOf(type))
        if (auto veil = m_veils.extract(row->localPos)) {
            Tweens::Kill(veil.mapped());
            Scenery::FadeAway(veil.mapped());
        }
    if (auto board = Scene::Find<IsolaItemCreateCtl>()) {
        IslandPeople::UpdateWaiting(*board);
        board->UpdateMarks();  // what lies there now decides what grows back
    }
    ShowMarkers();
    SortSights();
}

void IsolaMapCreateCtl::OnShow() {
    LandAreas::OnShow();
    Hear(true);
}

void IsolaMapCreateCtl::OnHide() {
    LandAreas::OnHide();
    Hear(false);
}

void IsolaMapCreateCtl::Hear(bool on) { EventManager::Hear(on, this, {{EventType::ACTIVITYISOLAITEM, &IsolaMapCreateCtl::OnNewItem}}); }

void IsolaMapCreateCtl::OnFirstFrame() {
    Begin(firstArea);
    ShowLand();
    if (auto camera = PartOf<GameCameraCtl>(Scene::Find("MainCamera"))) {
        constexpr Vec2 kArrow{0, 2.5f};  // over a bubble: at the upper edge, too, both are seen below the counters
        constexpr float kLine = 2;       // at the foot, it speaks of what one is led to
        std::vector<Vec2> places;
        for (const auto& [part, cells] : Land())
            for (const auto& row : cells) {
                const Vec2 place = Grid::Centre(Cell::Of(row->localPos)).XY();
                places.insert(places.end(), {place, place + kArrow});
            }
        camera->shore = Shore(std::move(places), kLine);
        // Who has just come sees the beach first.
        bool isNew = Data().isolaStateInfo->openMapTypeList.size() < 2;
        camera->ShowPlace(isNew ? Middle(CellsOf(firstArea)) : camera->Owner().Position());
    }
    ShowLook();
    ShowSights();
    ShowMarkers();
}

void IsolaMapCreateCtl::OpenBeside(Cell cleared) {
    auto island = Data().Island();
    if (!island || island->typindex != LandActivityInfo::Wide)
        return;
    auto mayOpen = [this](int part) {
        auto row = IslandRows::GetUnIsolaUnLockInfo(part);
        return part > 0 && !HasOpened(part) && (!row || (HasOpened(row->needUnLockType) && IslandCells::ItemIsInOpenMap(row->needItem)));
    };
    for (Cell side : {Cell{-1, 0}, Cell{1, 0}, Cell{0, 1}, Cell{0, -1}})
        for (const auto& [part, cells] : Land())
            if (mayOpen(part)
                && First(cells, [key = (cleared + side).Key()](const auto& row) { return row->localPos == key; }))
                Reveal(part);
}

void IsolaMapCreateCtl::Reveal(int part) {
    constexpr float kFirstLook = 2;
    LookOn(cloudsPart + kFirstLook);
    Sounds::Play("fog_open");
    OpenMapByType(part);
}

// The sea around it, and what is in the air
void IsolaMapCreateCtl::ShowLook() {
    auto island = Data().Island();
    if (!island)
        return;
    const IsolaMapData::Look& look = IsolaMapData::LookOf(island->activityId);
    if (auto water = Scene::Find("Sea/water"))
        water->Get<Image>()->SetPicture(look.sea);
    m_fog->SetTint(Color::Hex(look.clouds));
    if (!look.weather.empty())
        Layouts::Create(look.weather, Scene::Find("Air"));
    ShowSea();
}

// Shallow water around the coast, and light on the waves further out
void IsolaMapCreateCtl::ShowSea() {
    constexpr int kFar = 14, kShallow = 2;
    std::set<Cell> near;
    for (const auto& [cell, ground] : m_ground->Tiles()) {
        if (!m_ground->Has(cell + Cell{-1, 0}) || !m_ground->Has(cell + Cell{0, -1}) || !m_ground->Has(cell + Cell{1, 0}) ||
            !m_ground->Has(cell + Cell{0, 1}))
            m_sea->Set(cell, "world/shallows");
        for (int x = -kShallow; x <= kShallow; ++x)
            for (int y = -kShallow; y <= kShallow; ++y)
                near.insert(cell + Cell{x, y});
    }
    for (int x = -2 * kFar; x <= 2 * kFar; ++x)
        for (int y = -2 * kFar; y <= 2 * kFar; ++y)
            if (unsigned luck = unsigned(x) * 73856093u ^ unsigned(y) * 19349663u; luck % 7 == 0 && !near.contains({x, y}))
                m_sea->Set({x, y}, luck / 7 % 2 ? "world/glint1" : "world/glint0");
}

// Around the top of a lamp, and behind it
static void AddLight(Object& lamp) {
    Object* light = Object::Create("light", &lamp);
    light->SetLocalPosition({0, lamp.Size().y * 0.78f});
    auto& picture = light->Add<Sprite>();
    picture.SetPicture("air/lamplight");
    picture.SetHeight(110);
}

namespace {
// All but the time are parts of the sight's height.
struct Turning {
    float aside, hub, size, seconds;
    bool onWall = false;
};
}

// A circle on a wall that faces the lower right is seen as an ellipse that leans.
static void LeanOnWall(Object& axle) {
    axle.SetLocalRotation(57);
    axle.SetLocalScale({1.26f, 0.73f, 1});
}

// A mill's sails, the wheel of a watermill, or that of a fair, which takes its time
static void AddTurning(Object& sight, const std::string& name) {
    static const std::map<std::string, Turning> kOthers{{"land/bigwheel", {0, 0.547f, 1, 40}},
                                                        {"land/watermill", {0.175f, 0.245f, 0.42f, 9, true}}};
    auto other = kOthers.find(name);
    const Turning way = other == kOthers.end() ? Turning{0.043f, 0.464f, 0.7f, 14} : other->second;
    Object* axle = Object::Create("axle", &sight);
    axle->SetLocalPosition(Vec2(way.aside, way.hub) * sight.Size().y);
    if (way.onWall)
        LeanOnWall(*axle);
    Object* turning = Object::Create("turning", axle);
    auto& picture = turning->Add<Sprite>();
    picture.SetPicture(name + "_turning");
    picture.SetHeight(sight.Size().y / View::unit * way.size);
    RotateTo(turning, -360, way.seconds).SetEase(Ease::Linear).SetLoops(-1);
}

// To be looked at: on land among the items, in the sea below them all
void IsolaMapCreateCtl::ShowSights() {
    auto island = Data().Island();
    if (!island)
        return;
    for (const auto& sight : IsolaMapData::SightsOf(island->activityId)) {
        Object* object = Object::Create(sight.picture, &Owner());
        object->SetPivot({0.5f, 0});
        object->SetPosition(Grid::ToWorld(sight.cell) + Vec3(0, kFeet));
        auto& picture = object->Add<Sprite>();
        picture.SetPicture("land/" + sight.picture);
        picture.SetHeight(sight.height);
        picture.SetShadow(!sight.swims);
        picture.SetLayer(sight.swims ? Layer::zuidiceng : Layer::Default);
        picture.SetOrder(2);
        if (sight.shines)
            AddLight(*object);
        if (sight.turns)
            AddTurning(*object, picture.PictureName());
        if (!sight.around.empty()) {
            Object* around = Layouts::Create(sight.around, object);
            around->SetName("around");
            around->SetLocalScale(object->Size().y / 100);
        }
        if (sight.isHarbour)
            object->Add<LandDBaseItem>();
        if (sight.swims)
            MoveLocalY(object, 0.08f, Random::Range(1.6f, 3.f)).Relative().Sway();
        else {
            m_sights[sight.cell.Key()] = object;
            object->Add<SeeThrough>().Begin(sight.cell, true);
        }
    }
    SortSights();
}

// What is tall rises out of the clouds, so that players see from afar where they may get one day.
void IsolaMapCreateCtl::SortSights() {
    for (auto& [key, sight] : m_sights) {
        Cell cell = Cell::Of(key);
        bool clouded = sight->Size().y >= kTall && (m_fog->Has({cell.x - 1, cell.y}) || m_fog->Has({cell.x, cell.y - 1}));
        int order = -(cell.x + cell.y) + (clouded ? aboveClouds : 0);
        for (Visual* part : sight->AllDown<Visual>())
            if (const std::string& name = part->Owner().Name(); name != "cloud")  // before its feet
                part->SetOrder(name == "light" ? order : order + 1);
        Scenery::WrapFeet(*sight, clouded, m_fog->Tint());
    }
}

namespace {
// Clears the clouds over which it stands, and keeps clear of the display's cards.
class CloudButton : public Component {
public:
    void OnUpdate() override {
        const Rect seen = View::ShownNow();
        if (std::exchange(m_seen, seen) != seen)
            Owner().SetPosition(MapLockItem::BesideDisplay(Owner().Parent()->Position(), seen));
    }

private:
    Rect m_seen;
};
}
COMPONENT(CloudButton, Component);

namespace {
// Tells what clouds wait for, and hides nobody's wish on the land below.
class CloudNeed : public Component {
public:
    void OnFirstFrame() override {
        Hooks::eachSecondAnywhere.Add(this, [this] { MakeRoom(); });
        MakeRoom();
    }

private:
    void MakeRoom() {
        const Vec3 home = Owner().Parent()->Position();
        const Vec2 size = Owner().Size() * Owner().WorldScale();
        Owner().SetPosition(home + Vec3(0, MapSign::RiseOver(*Owner().Parent(), {home.x - size.x / 2, home.y - size.y / 2, size.x, size.y})));
    }
};
}
COMPONENT(CloudNeed, Component);

namespace {
// The sign over clouds, which somebody may be led to.
class CloudSign : public Component {
public:
    void ShowJianTou(float seconds) {
        constexpr float kAbove = 76;
        for (Object* part : Owner().Children())
            if (part->Active())
                MapLockItem::PointAt(*part, kAbove, seconds);
    }
};
}
COMPONENT(CloudSign, Component, ShowJianTou);

// Over the clouds that come next: what they ask for, or the button that clears them. It stands where they touch the land
// that is open: players see it from there.

Vec3 IsolaMapCreateCtl::EdgeOf(const Cells& clouds, Vec3 from) {
    auto away = [from](const auto& row) { return (Grid::Centre(Cell::Of(row->localPos)) - from).Length(); };
    Cells nearest = clouds;
    std::ranges::sort(nearest, {}, away);
    nearest.resize((nearest.size() + 1) / 2);
    return Middle(nearest);
}

void IsolaMapCreateCtl::ShowMarkers() {
    auto island = Data().Island();
    for (const auto& area : IsolaExcelData::isolaMapUnlockList.Rows())
        if (island && area->activityId == island->activityId)
            ShowMarker(*area);
}

// The clouds stir, and say what it is that they wait for: all of its family, and how many of each the player has. Who has read it is
// led there.
static void TellOfNeed(Object& marker, const std::string& itemId) {
    constexpr int kLookFor = 6010;
    constexpr float kReads = 4, kMostWide = 900;
    PunchScale(&marker, 0.12f, 0.4f);
    auto canvas = Scene::Find("Canvas");
    if (auto before = canvas->Find("cloudNeed"))
        before->Destroy();
    Object* told = Layouts::Create("cloudNeed", canvas);
    told->At<Label>("text").SetText(Replace(Texts::Of(kLookFor), "|param1|", Texts::Sprite(itemId)));
    auto family = told->Find("family");
    auto things = ItemRows::GetComposeChain(itemId);
    if (things.empty())
        things = {itemId};
    FillRow(*family, things, [&](Object& cell, const std::string& thing) {
        const int had = ItemCreateFactory::Shown()->GetItemNumById(thing);
        cell.Find("light")->SetActive(thing == itemId);
        cell.At<Image>("icon").SetPicture(ItemRows::IconOf(thing));
        cell.At<Image>("icon").SetLook(had > 0 || thing == itemId ? Look::Normal : Look::SeeThrough);
        cell.At<Label>("num").SetText(had > 0 ? "x" + ToText(had) : "");
    });
    const float wide = family->ChildAt(0)->Size().x * float(things.size());
    told->SetLocalScale(std::min(1.f, kMostWide / wide));
    told->Destroy(kReads);
    After(&marker, kReads, [&marker, itemId] {
        Object* leads = IslandSources::Of(itemId);
        if (leads != &marker && FingersRestFor() > kReads - 0.1f)  // or the player is about something else
            IslandSources::Show(leads);
    });
}

// What waits there can be seen, but isn't open yet: a cloud over it comes and goes.
static Object* CreateVeil(Object& over, Vec3 place, int number, Color tint) {
    constexpr float kHeight = 32, kSeconds = 0.5f;
    constexpr int kPictures = 4, kTurns = 5;  // neighbours' clouds don't come together
    Object* cloud = Object::Create("yun", &over);
    cloud->SetPosition(place);
    auto& picture = cloud->Add<Sprite>();
    picture.SetPicture("world/fog_cloud" + ToText(number % kPictures));
    picture.SetHeight(kHeight);
    picture.SetTint(tint);
    picture.SetOrder(LandAreas::aboveClouds);
    cloud->SetAlpha(0);
    FadeTo(cloud, 1, kSeconds).SetDelay(2 * kSeconds * float(number * 2 % kTurns) / kTurns).SetLoops(-1, Loop::BackAndForth);
    return cloud;
}

void IsolaMapCreateCtl::ShowMarker(const IsolaMapUnLockInfo& area) {
    Ref<Object>& marker = m_markers[area.mapType];
    if (HasOpened(area.mapType) || !HasOpened(area.needUnLockType) || CellsOf(area.mapType).empty()) {
        if (marker)
            marker->Destroy();
        return;
    }
    if (!marker) {
        marker = Layouts::Create("islecloud", &Owner());
        marker->SetName("yun" + ToText(area.mapType));
        marker->SetPosition(EdgeOf(CellsOf(area.mapType), Middle(CellsOf(area.needUnLockType))));
        marker->At<Button>("ClearFog").clicked.Listen(this, [this, type = area.mapType] { ClickClearFogEvent(type); });
        marker->At<Button>("lockItem").clicked.Listen(this, [marker, item = ToText(area.needItem)] { TellOfNeed(*marker, item); });
    }
    bool mayOpen = IslandCells::ItemIsInOpenMap(area.needItem);
    marker->Find("lockItem")->SetActive(!mayOpen);
    marker->At<Image>("lockItem/sp").SetPicture(ItemRows::IconOf(ToText(area.needItem)));
    marker->Find("ClearFog")->SetActive(mayOpen);
    if (!mayOpen)
        return;
    EventManager::dispatchEvent(EventType::OPENWAITTILEEVENT, area.mapType);
    int number = 0;
    for (Object* item : ItemCreateFactory::Shown()->Owner().Children())
        if (item->Name().starts_with("waiting"))
            if (auto& veil = m_veils[item->Get<BaseItem>()->Tile()->localPos]; !veil)
                veil = CreateVeil(Owner(), item->Position(), number++, m_fog->Tint());
}

void IsolaMapCreateCtl::OnNewItem(const EventData& event) {
    IslandPrize::Offer();
    auto island = Data().Island();
    for (const auto& area : IsolaExcelData::isolaMapUnlockList.Rows())
        if (island && area->activityId == island->activityId && area->needItem == event.data.To<int>() && !HasOpened(area->mapType)
            && HasOpened(area->needUnLockType)) {
            EventManager::dispatchEvent(EventType::MOVECAMERA, Middle(CellsOf(area->mapType)));
            return ShowMarker(*area);
        }
}

void IsolaMapCreateCtl::ClickClearFogEvent(int type) {
    auto area = IslandRows::GetUnIsolaUnLockInfo(type);
    if (!area || HasOpened(type) || !HasOpened(area->needUnLockType) || !IslandCells::ItemIsInOpenMap(area->needItem))
        return;
    Reveal(type);
}
