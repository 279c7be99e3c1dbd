/*
 * Turns rows of land into cells of the board and draws the ground and the clouds over them. Begin
 * restores the board or opens the first area, and ShowLand paints what is open, waiting or hidden.
 * Both ways of opening, by area and by cell, meet in the private Open, which adds the cells at
 * once but keeps things under clouds unseen; ShowFreed and PartClouds then run side by side on the
 * times that Wind gives them. A cell that waits has a thing to look at, but no entry in m_openDic.
 */
#include "game/board/LandAreas.h"

#include <algorithm>
#include <iterator>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/InPlace.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/input/Collider.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemSprite.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/FlyingReward.h"

COMPONENT(LandAreas, Component);

static Rec<ItemInfo> RowOf(const std::string& itemId) { return ItemRows::GetItemInfoById(itemId); }

ItemCreateFactory& LandAreas::Board() { return *Scene::Find("itemParent")->Get<ItemCreateFactory>(); }

// The empty list is static because a reference is returned; an area that the land lacks can thus
// be looped over like the others.
const LandAreas::Cells& LandAreas::In(const Areas& land, int type) {
    static const Cells kNone;
    auto area = land.find(type);
    return area == land.end() ? kNone : area->second;
}

void LandAreas::OnShow() { Hear(true); }

void LandAreas::OnHide() { Hear(false); }

void LandAreas::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::OPENWAITTILEEVENT, &LandAreas::OnWaitOpen},
        {EventType::OPENLOCKTILE, &LandAreas::OnUnlocked},
    });
}

void LandAreas::Begin(int firstArea) {
    // A lost board comes back with all its areas, as they were when they opened.
    if (Board().Map().m_openDic.Empty() && !HasOpened(firstArea)) {
        OpenMapByType(firstArea);
    } else {
        Board().Map().initIdleLise();
        CatchUp();
    }
    Board().InitCreateItem();
}

// Open areas may have more cells than when the player was here last.
void LandAreas::CatchUp() {
    // Only the map's entries are added here, no things: Begin calls InitCreateItem right
    // afterwards.
    for (const auto& [type, cells] : Land())
        for (const auto& row : cells)
            if (!Board().Map().m_openDic.Has(row->localPos) && StateOf(*row) == OpenState())
                AddCell(row);
}

int LandAreas::StateOf(const MapTileInfo& row) const { return HasOpened(row.tileType) ? OpenState() : hidden; }

void LandAreas::ShowLand() {
    for (const auto& [type, cells] : Land()) {
        if (!IsShown(type))
            continue;
        for (const auto& row : cells) {
            Cell cell = Cell::Of(row->localPos);
            auto tile = Board().Map().GetMapTileInfoByLocal(row->localPos);
            // A cell on the board goes by its own limit, which may have changed since it opened;
            // the row is asked only for a cell that isn't there yet.
            bool locked = tile ? tile->limit : IsLocked(*row);
            m_ground->Set(cell, locked ? row->limitIcon : row->openIcon);
            // Cells of type 0 belong to no area of their own, so they don't wait here: they stay
            // under fog until the area named by their tileSubType has opened. A cell of a numbered
            // area gets fog when it is neither on the board nor waiting.
            int state = tile || type == 0 ? hidden : StateOf(*row);
            if (state != hidden)
                ShowWaiting(*row, state);
            else if (type > 0 ? !tile : row->tileSubType > 0 && !HasOpened(row->tileSubType))
                m_fog->Set(cell, "fog");
        }
    }
    // What the player had before the land changed is kept.
    for (const auto& [key, tile] : Board().Map().m_openDic)
        if (Cell cell = Cell::Of(key); !m_ground->Has(cell))
            m_ground->Set(cell, tile->openIcon);
}

// Areas

Rec<MapTileInfo> LandAreas::CellFrom(const MapTileInfo& row, int state) const {
    // Works on a copy, so that the row in Land() keeps its own item and open type.
    Rec<MapTileInfo> tile = row.Clone();
    tile->itemId = ItemOn(row);
    tile->wordpPos = Grid::Write(Grid::ToWorld(Cell::Of(tile->localPos)));
    tile->openType = state;
    return tile;
}

Rec<MapTileInfo> LandAreas::AddCell(const Rec<MapTileInfo>& row) {
    Rec<MapTileInfo> tile = CellFrom(*row, OpenState());
    tile->limit = IsLocked(*row);
    Board().Map().UpdateMapInfo(tile);
    Entered(*tile);
    return tile;
}

// What nobody sees can't be touched either.
static void SetSeen(Object& item, bool seen) {
    item.SetAlpha(seen ? 1 : 0);
    if (auto collider = item.Get<Collider>())
        collider->SetEnabled(seen);
}

// The result is null when the cell's itemId has no row, though the cell itself has joined the
// board. A clouded thing exists from now on, but can be neither seen nor touched until ShowFreed.
Object* LandAreas::Open(const Rec<MapTileInfo>& row, bool isClouded) {
    Rec<MapTileInfo> tile = AddCell(row);
    Rec<ItemInfo> info = RowOf(tile->itemId);
    Object* item = info ? Board().CreateSceneItem(info, tile, tile->Stand(), Came::Opened) : nullptr;
    if (item && isClouded)
        SetSeen(*item, false);
    Board().RemoveWaiting(tile->localPos);
    return item;
}

// Clouds close over an area for a breath, so that nobody sees how it changes. Then a wind blows them away from its middle, and
// reaches the rim of a large area as soon as that of a small one.
constexpr float kClose = 0.25f, kGo = 0.5f;

struct LandAreas::Wind {
    explicit Wind(const Cells& cells) : middle(Middle(cells)) {
        for (const auto& row : cells)
            reach = std::max(reach, (Grid::Centre(Cell::Of(row->localPos)) - middle).Length());
    }
    float ComesTo(Vec3 place) const {
        constexpr float kBreath = 0.05f;
        // The wait runs from 0.3 seconds in the middle to 0.8 at the rim, whatever the reach. With
        // kGo of 0.5 the last cloud is gone at 1.3, which is cloudsPart. A reach of at least 1
        // keeps a single cell from dividing by zero.
        return kClose + kBreath + (cloudsPart - kGo - kClose - kBreath) * std::min(1.f, (place - middle).Length() / reach);
    }
    Vec3 middle;
    float reach = 1;
};

void LandAreas::Open(const Cells& cells, const Cells& clouded) {
    constexpr float kHalfGone = kGo / 2;
    const InPlace inPlace;  // of what was seen until now
    // Measured on the cells that open, not on the sights that are clouded with them, so those
    // don't shift the middle.
    const Wind wind(cells);
    const FlyingReward::Later later(clouded.empty() ? FlyingReward::Later::Seconds() : cloudsPart);  // first one sees what lies there
    std::vector<Freed> things;
    for (const auto& row : cells) {
        // Has to be read before PartClouds clears the fog. A cell that is on the board already is
        // left as it stands.
        const bool isClouded = m_fog->Has(Cell::Of(row->localPos));
        if (Object* item = Board().Map().m_openDic.Has(row->localPos) ? nullptr : Open(row, isClouded); item && isClouded)
            things.push_back({wind.ComesTo(item->Position()) + kHalfGone, item});
    }
    if (!things.empty())
        Start(ShowFreed(std::move(things)));
    PartClouds(clouded, wind);
}

// Each hops as it comes free, with all that hangs over it.
Task LandAreas::ShowFreed(std::vector<Freed> things) {
    constexpr float kSmall = 0.6f, kLarge = 1.18f;
    std::ranges::sort(things, {}, &Freed::when);
    const double begun = Clock::Time();
    for (const auto& [when, thing] : things) {
        while (Clock::Time() < begun + when)
            co_await NextFrame();
        // The thing may have been destroyed while this task waited for its turn.
        if (!thing)
            continue;
        SetSeen(*thing, true);
        thing->SetLocalScale(kSmall);
        Sequence hop = Sequence::On(thing);
        hop.Append(ScaleTo(thing, kLarge, 0.14f)).Append(ScaleTo(thing, 1, 0.22f).SetEase(Ease::OutBack)).SetId("lift", thing);
    }
}

static std::vector<Cell> PlacesOf(const LandAreas::Cells& cells) {
    std::vector<Cell> places;
    std::ranges::transform(cells, std::back_inserter(places), [](const auto& row) { return Cell::Of(row->localPos); });
    return places;
}

void LandAreas::OpenMapByType(int type) {
    waitOpenMapTypes.erase(type);
    // The sights of type 0 lose their clouds with the area but don't become cells of the board.
    // Opened comes last, when the cells have been added and saved and the area is remembered.
    Open(CellsOf(type), UnderCloudsOf(type));
    Remember(type);
    Board().Map().SaveOpenMapDic();
    Opened(type);
}

void LandAreas::OpenCells(const Cells& cells) {
    Open(cells, cells);
    Board().Map().SaveOpenMapDic();
}

void LandAreas::Refresh(int type) {
    // Taken before a cell changes, because GrowThinFrom needs the old look to start from. Cells on
    // the board count as hidden in the loop below, which leaves them alone.
    const auto clouds = m_fog->CloudsAround(PlacesOf(CellsOf(type)));
    Cells open;
    for (const auto& row : CellsOf(type)) {
        int state = Board().Map().m_openDic.Has(row->localPos) ? hidden : StateOf(*row);
        if (state == OpenState())
            open.push_back(row);
        else if (state != hidden)
            ShowWaiting(*row, state);
    }
    m_fog->GrowThinFrom(clouds);
    OpenCells(open);
}

// An area's cells and the sights among them.
LandAreas::Cells LandAreas::UnderCloudsOf(int type) const {
    Cells cells = CellsOf(type);
    std::ranges::copy_if(CellsOf(0), std::back_inserter(cells), [=](const auto& row) { return row->tileSubType == type; });
    return cells;
}

static Ref<const LandAreas> s_opens;
static double s_since = 0;
// One pair of values serves all maps, and the latest parting counts. Opening land without clouds
// around it doesn't touch them.
bool LandAreas::ArePartingClouds() { return s_opens && Clock::Time() - s_since < cloudsPart; }

// Each begins as it was seen, and swells until nothing is seen below; the neighbours' grow thin.
void LandAreas::PartClouds(const Cells& cells, const Wind& wind) {
    constexpr int kOverThings = aboveClouds / 2;
    const auto places = PlacesOf(cells);
    const auto seen = m_fog->CloudsAround(places);
    if (!seen.empty())
        s_opens = this, s_since = Clock::Time();
    for (Cell cell : places)
        if (m_fog->Has(cell))
            m_fog->Set(cell, "fog");
    // Only cells that had a cloud were set to thick fog, so the same cells are covered as in
    // `seen`, and closed[i] is the thick form of seen[i]. Clearing the cells before this would
    // lose it.
    const auto closed = m_fog->CloudsAround(places);  // of the same cells
    for (Cell cell : places)
        m_fog->Clear(cell);
    m_fog->GrowThinFrom(seen);
    for (size_t i = 0; i < seen.size(); ++i) {
        const auto& [cell, before] = seen[i];
        // Still covered means a neighbour, which GrowThinFrom handles; only a cleared cell gets a
        // flying cloud.
        if (m_fog->Has(cell))
            continue;
        const TileMap::Cloud& thick = closed[i].second;
        const Vec3 place(thick.place.Centre());
        const float wait = wind.ComesTo(place);
        Object* cloud = Object::Create("cloud", &Owner());
        cloud->SetPosition(Vec3(before.place.Centre()));
        auto& picture = cloud->Add<Sprite>();
        picture.SetPicture(before.picture);
        cloud->SetSize({before.place.w, before.place.h});
        // Starts from 250, and a smaller x + y lies in front: cell (3, 4) gets 243.
        picture.SetOrder(kOverThings - (cell.x + cell.y));
        picture.SetTint(m_fog->Tint() * before.color);
        ::MoveTo(cloud, place, kClose);
        SizeTo(cloud, {thick.place.w, thick.place.h}, kClose);
        TintTo(&picture, m_fog->Tint() * thick.color.WithAlpha(1), kClose);
        ::MoveTo(cloud, place + (place - wind.middle) * 0.5f + Vec3(0, 0.8f), kGo).SetEase(Ease::InQuad).SetDelay(wait);
        // The wait is at least 0.3 seconds and the swelling takes 0.25, so a cloud is fully closed
        // before it starts to leave.
        FadeTo(cloud, 0, kGo).SetEase(Ease::InOutQuad).SetDelay(wait);
        ScaleTo(cloud, 0.4f, kGo).SetEase(Ease::InQuad).SetDelay(wait).OnEnd([cloud = Ref<Object>(cloud)] { cloud->Destroy(); });
    }
}

Vec3 LandAreas::Middle(const Cells& cells) {
    std::vector<Vec3> places;
    Vec3 sum;
    for (const auto& row : cells)
        sum += places.emplace_back(Grid::Centre(Cell::Of(row->localPos)));
    Vec3 middle = sum * (1 / float(std::max<size_t>(1, places.size())));
    auto away = [=](Vec3 place) { return (place - middle).Length(); };
    // The mean may fall outside a bent area, so the nearest cell stands for it: for centres at 0,
    // 1 and 5 the mean is 2 and the result 1. Without cells the untouched sum comes back.
    auto nearest = std::min_element(places.begin(), places.end(), [&](Vec3 a, Vec3 b) { return away(a) < away(b); });
    return nearest == places.end() ? middle : *nearest;
}

void LandAreas::OnWaitOpen(const EventData& event) {
    if (auto* type = event.data.If<int>())
        ShowWaitOpenMap(*type);
}

void LandAreas::ShowWaitOpenMap(int type) {
    // A second request for the same area does nothing, as the type stays in the set until
    // OpenMapByType erases it.
    if (HasOpened(type) || !waitOpenMapTypes.insert(type).second)
        return;
    const Cells cells = UnderCloudsOf(type);
    const auto clouds = m_fog->CloudsAround(PlacesOf(cells));
    for (const auto& row : cells)
        ShowWaiting(*row, WaitingState());
    m_fog->GrowThinFrom(clouds);
}

// What stands there is seen, but isn't on the board.
void LandAreas::ShowWaiting(const MapTileInfo& row, int state) {
    m_fog->Set(Cell::Of(row.localPos), CloudOf(state));
    // Takes away what an earlier call put here, so that a cell whose state changes again doesn't
    // show its thing twice.
    Board().RemoveWaiting(row.localPos);
    Rec<MapTileInfo> tile = CellFrom(row, state);
    if (Rec<ItemInfo> info = RowOf(tile->itemId))
        Board().CreateSceneItem(info, tile, tile->Stand(), Came::Opened)->Get<ItemSprite>()->SetLook(WaitingLook());
}

void LandAreas::OnUnlocked(const EventData& event) {
    if (auto* tile = event.data.If<Rec<MapTileInfo>>())
        m_ground->Set(Cell::Of((*tile)->localPos), (*tile)->openIcon);
}
