/*
 * Shows one stretch of the shore on the map, its ground and the coast on it, and takes the taps
 * there. The event says how many parts stand and whether the coast is being built; the tiles are
 * set here, and SeaboardView shows the parts. When a piece has reached the airship, ShowNew looks
 * for the shore under construction and lowers the part there. Either way it ends in TellBuilt, so
 * that the event can go on.
 */
#include "game/events/coast/SeaboardItem.h"

#include <algorithm>

#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemPanel.h"
#include "game/calendar/EventItems.h"
#include "game/core/CommondInfo.h"
#include "game/core/Texts.h"
#include "game/core/GameData.h"
#include "game/events/coast/SeaboardEvent.h"
#include "game/events/coast/SerboardDecorationDlg.h"
#include "game/ui/Moment.h"
#include "game/ui/UITipsManager.h"

COMPONENT(SeaboardItem, Component, ShowDecorations, ShowAllDecoration, SetToTop, ClickChangeUIBtn);
SETTINGS(SeaboardItem, boardid, seaboardtype);

static SeaboardEvent& Coast() { return SeaboardEvent::Instance(); }

static Rect Around(const Rect& a, Vec2 point) {
    // Right and top edges come from the old rectangle, so it only ever grows: {0, 0, 4, 2} with
    // the point (6, -1) becomes {0, -1, 6, 3}.
    const float left = std::min(a.x, point.x), low = std::min(a.y, point.y);
    return {left, low, std::max(a.x + a.w, point.x) - left, std::max(a.y + a.h, point.y) - low};
}

// The open sea can be tapped too, by those who could see something else there.
void SeaboardItem::OnFirstFrame() {
    InitSeaboardTile(Coast().Built(boardid), Coast().IsBuilding(boardid));
    // Sea without a coast to choose gets no collider and doesn't widen the camera's bounds.
    if (boardid == 0 && Coast().state->GetAcquireSeaboards(seaboardtype).empty())
        return;
    auto camera = PartOf<GameCameraCtl>(Scene::Find("MainCamera"));
    std::vector<std::vector<Vec2>> ground;
    for (const auto& row : SeaboardEvent::GetSeaboardTileInfos(seaboardtype)) {
        const Vec2 low = Grid::ToWorld(Cell::Of(row->localpos)).XY(), high = low + Vec2(0, Grid::height);
        const Vec2 side{Grid::width / 2, Grid::height / 2};
        // The corners of the cell's diamond in order: bottom, right, top, left.
        ground.push_back({low, low + side, high, high - side});
        if (camera)
            camera->bounds = Around(camera->bounds, low);
    }
    Owner().Add<Collider>().SetPolygons(std::move(ground));
}

// Bare ground lies about ruins.
void SeaboardItem::InitSeaboardTile(int built, bool building) {
    auto view = View();
    for (const auto& row : SeaboardEvent::GetSeaboardTileInfos(seaboardtype)) {
        const Cell cell = Cell::Of(row->localpos);
        // With 2 parts built, the third is being worked on and keeps its proper ground; from the
        // fourth on there is stone. A row without a tile for this coast leaves its cell alone. The
        // view is needed only while building, as the open sea has none.
        if (const std::string& tile = row->Of(boardid); !tile.empty())
            m_ground->Set(cell, building && view->PartAt(Grid::Centre(cell)) > built + 1 ? "stone" : tile);
    }
}

void SeaboardItem::Show(int built, bool building) {
    InitSeaboardTile(built, building);
    if (auto view = View())
        view->Show(built, building);
}

void SeaboardItem::ShowDecorations() { Show(Coast().Built(boardid), Coast().IsBuilding(boardid)); }

void SeaboardItem::ShowAllDecoration(int decorations) {
    auto parts = SeaboardEvent::GetSeaboardActivityParts(boardid);
    auto basis = std::ranges::count(parts, SeaboardRewardInfo::Basis, [](const auto& part) { return part->type; });
    // Sights count on from the basis: 4 basis parts and 2 sights show 6 parts. Without `building`
    // the rest stays hidden instead of lying in ruins.
    Show(int(basis) + decorations, false);
}

void SeaboardItem::SetToTop(const std::string& layer) {
    constexpr int kGround = -400;
    const bool raised = layer == "feiji";
    // Raised, ground and things share a layer, so the ground goes down to -400 in it. Any name but
    // "feiji" puts both back.
    m_ground->SetLayer(raised ? Layer::feiji : Layer::zuidiceng, raised ? kGround : 0);
    if (auto things = PartOf<Canvas>(Owner().Find("things")))
        things->SetLayer(raised ? Layer::feiji : Layer::Default);
}

// Building

void SeaboardItem::ShowNew() {
    for (SeaboardItem* shore : Scene::FindAll<SeaboardItem>())
        if (Coast().IsBuilding(shore->boardid))
            return void(shore->Start(shore->LowerPart()));
    // No shore on the map shows this coast, so there is nothing to wait for.
    Coast().TellBuilt();
}

Task SeaboardItem::LowerPart() {
    constexpr float kCameraComes = 0.6f, kLands = 1, kLooks = 1.2f;
    LookOn(kCameraComes + kLands + kLooks);
    // This has to come before LowerLast, which takes the part to lower from the number that the
    // view was last shown with.
    ShowDecorations();
    if (auto part = View()->LowerLast()) {
        EventItems::ShowPlace(part->Position());
        Sounds::Play("gnome_build");
        co_await Seconds(kCameraComes + kLands);
        EventItems::ShowEffect("ItemBursts", part->Position() + Vec3(0, 0.6f));
        Sounds::Play("quest_completed");
    }
    // Without a part to lower only this pause is left, and the event is told all the same.
    co_await Seconds(kLooks);
    Coast().TellBuilt();
}

// Choosing

void SeaboardItem::OnClick(const Touch& touch) {
    constexpr int kFromLevel = 8, kIsBeingBuilt = 8116;
    if (CommondInfo::forbidclick || CommondInfo::usemagent || GameData::Instance().playInfo->playerLevel < kFromLevel)
        return;
    // As long as its sights are still to come, all look at the new one. Ruins can be hidden.
    const bool others = !Coast().state->GetAcquireSeaboards(seaboardtype).empty();
    // While the shore is being rebuilt, another coast owned here opens the way to the panel; with
    // none, or once only the sights are missing, the tap gets just this tip.
    if (Coast().BuildingOn(seaboardtype) && (Coast().state->isInDecorationing || !others))
        return UITipsManager::ShowUiTips(Texts::Of(kIsBeingBuilt), Tone::No);
    if (!others)
        return;
    Sounds::Play("object_tap");
    // One spot is kept and moved to each tap, so that taps don't pile up children here.
    Object* known = Owner().Find("spot").Get();
    Object* spot = known ? known : Object::Create("spot", &Owner());
    spot->SetPosition(touch.world);
    if (Object* panel = ItemPanel::Toggle("seaboarditemui", spot))
        panel->At<Label>("view/Text").SetText(Texts::Of(SerboardDecorationDlg::NameOf(seaboardtype, boardid)));
}

void SeaboardItem::ClickChangeUIBtn() {
    ItemPanel::CloseAny();
    SerboardDecorationDlg::Open(seaboardtype);
}
