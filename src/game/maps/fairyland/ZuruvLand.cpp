/*
 * Shows the fairyland on the map and answers taps on it. SetPartsNormal is where all shows end: it
 * reads the record and gives a part either its flat picture or the figure of the look it wears.
 * The preview and the waking of a part change the figures for a while, under a mask that keeps
 * popups waiting, and then return to it. Taps lead to ClickPart, which picks a tip or a dialog by
 * how far the fairyland has come.
 */
#include "game/maps/fairyland/ZuruvLand.h"

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "engine/world/TileMap.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/CommondInfo.h"
#include "game/core/Texts.h"
#include "game/maps/fairyland/Fairyland.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/UITipsManager.h"

COMPONENT(ZuruvLand, Component);

static FairylandInfo& Dream() { return *Fairyland::Instance().fairylandInfo; }

// As long as it shows itself, nothing else does: another part may have woken, too.
constexpr const char* kMask = "fairylandMask";
// The comma drops whatever Add returns and gives the static its value, so that the rule is
// registered at startup.
static const bool s_covers = (PopupQueue::covers.Add([](const Object& part) { return part.Name() == kMask; }), true);

namespace {
// One of the five parts: a tap on it goes to the land.
class ZuruvLandPart : public Component, public Touchable {
public:
    void OnFirstFrame() override { Owner().Add<Collider>().SetBox({-1.1f, 0, 2.2f, 2.2f}); }
    // The number follows the five letters of "parts": "parts3" gives 3. The objects must keep
    // these names, as Part() looks for them, too.
    void OnClick(const Touch&) override { Owner().GetUp<ZuruvLand>()->ClickPart(ToInt(Owner().Name().substr(5))); }
};
}
COMPONENT(ZuruvLandPart, Component);

void ZuruvLand::OnCreate() {
    constexpr int kReach = 4;
    s_shown = this;
    auto& clouds = Object::Create("dreamclouds")->Add<TileMap>();  // on the grid, not on its own place
    clouds.SetLayer(Layer::zuidiceng, 20);  // over whatever swims there
    // Distances are counted in steps along the grid. Up to 3 steps from the middle lies rainbow,
    // from 4 to 6 cloud, and the corners stay bare: cell (2, 1) is rainbow, (2, 2) cloud, and (4,
    // 3) with its 7 steps is left out.
    Cell middle = Grid::At(Owner().Position());
    for (int x = -kReach; x <= kReach; ++x)
        for (int y = -kReach; y <= kReach; ++y)
            if (std::abs(x) + std::abs(y) < 2 * kReach - 1)
                clouds.Set(middle + Cell{x, y}, std::abs(x) + std::abs(y) < kReach ? "rainbow" : "cloud");
    // A lower place gives a higher order: a part at y 1.5 gets -15, one at -2 gets 20 and covers
    // it.
    for (int part = 1; part <= FairylandInfo::kParts; ++part)
        for (Visual* look : Part(part)->AllDown<Visual>(true))
            look->SetOrder(int(-10 * Part(part)->LocalPosition().y));  // from the back to the front
    Owner().Add<Collider>().SetBox({-5, -2.6f, 10, 5.2f});
}

void ZuruvLand::OnFirstFrame() {
    EventManager::Hear(true, this, {{EventType::PREVIEWFAIRYLAND, &ZuruvLand::OnPreview}, {EventType::COMPOSEROLEISOK, &ZuruvLand::OnFriend}});
    UpdateLaqndState();
    Introduce();
}

// Takes back the same two events that OnFirstFrame began to hear; the two lists have to stay
// alike.
void ZuruvLand::OnDestroy() {
    EventManager::Hear(false, this, {{EventType::PREVIEWFAIRYLAND, &ZuruvLand::OnPreview}, {EventType::COMPOSEROLEISOK, &ZuruvLand::OnFriend}});
}

// The flag isn't set here, so the introduction is asked for again whenever this runs until
// something else sets it.
void ZuruvLand::Introduce() const {
    if (Fairyland::IsAwake() && !Dream().isfirstopen)
        PopupQueue::AskFor({Fairyland::introduction});
}

// The parts

Sought<Object> ZuruvLand::Part(int part) const { return Owner().Find("parts" + ToText(part)); }

void ZuruvLand::UpdateLaqndState() {
    for (int part = 1; part <= FairylandInfo::kParts; ++part)
        SetPartsNormal(part);
}

// A part shows its figure only when all friends are there, a level has opened it and it wears
// something. Otherwise the flat picture stands there, tinted. Calling it again does no harm, so it
// also serves to undo a preview.
void ZuruvLand::SetPartsNormal(int part) {
    int worn = Dream().decorations[size_t(part - 1)];
    bool awake = Fairyland::IsAwake() && Dream().ActivityPartIsOpen(part) && worn;
    Part(part)->Find("sp")->SetActive(!awake);
    Part(part)->Find("spine")->SetActive(awake);
    if (awake)
        ShowPartSpine(part, worn, "stand-1", true);
    else
        Part(part)->At<Sprite>("sp").SetFlat(Color::Hex("#D9D2F4"), 0.8f);
}

// Doesn't ask whether the part is open; that is up to the caller. Decoration 7 would take the
// figure "fairyland_parts_7".
void ZuruvLand::ShowPartSpine(int part, int decoration, const char* clip, bool loop) {
    Part(part)->Find("sp")->SetActive(false);
    auto spine = Part(part)->Find("spine");
    spine->SetActive(true);
    auto figure = spine->Get<Figure>();
    figure->SetData("fairyland_parts_" + ToText(decoration));
    figure->Play(0, clip, loop);
}

void ZuruvLand::Look(float size, Vec3 place) const {
    EventManager::dispatchEvent(EventType::MOVECAMERA, place);
    if (auto camera = Scene::Find<GameCameraCtl>())
        camera->SetCamersize(size);
}

// Above the panel that lies over the lower half of the screen
void ZuruvLand::LookAtPart(int part) const { Look(4.6f, Part(part)->Position() - Vec3(0, 1.6f)); }

void ZuruvLand::ShowPreviewEffect(bool shown) {
    for (const char* effect : {"effect1", "effect2", "effect3"})
        Owner().Find(effect)->SetActive(shown);
}

// Shows all the parts in their default looks, even those that still sleep. The record stays as it
// is, so ClosePreView only has to read it again.
void ZuruvLand::PreViewLand() {
    constexpr float kAll = 6;
    Look(kAll, Owner().Position());
    Sounds::Play("role_jihuo");
    ShowPreviewEffect(true);
    for (int part = 1; part <= FairylandInfo::kParts; ++part)
        PreViewPartDecoration(part, FairylandRows::DefaultDecoration(part));
    // Lies over the canvas until it is tapped, and that tap ends the preview.
    m_mask = Layouts::Create(kMask, Scene::Find("Canvas"));
    m_mask->Find("preview")->SetActive(true);
    m_mask->Get<Button>()->clicked.Listen(this, [this] { ClosePreView(); });
}

void ZuruvLand::ClosePreView() {
    if (m_mask)
        m_mask->Destroy();
    UpdateLaqndState();
    ShowPreviewEffect(false);
}

// The level must have a row and open a part: neither is checked here. Fairyland asks for the
// partWoken popup only when activePartsId isn't 0.
void ZuruvLand::ActivityPartsEvent(int level) {
    constexpr float kNear = 5, kShows = 1.8f;
    auto row = FairylandRows::RowOf(level);
    int part = row->activePartsId;
    Look(kNear, Owner().Position());
    m_mask = Layouts::Create(kMask, Scene::Find("Canvas"));
    // Goes after the same 1.8 seconds as the show below, so the mask is there just as long as the
    // part presents itself.
    m_mask->Destroy(kShows);
    Sounds::Play("role_jihuo");
    // The level has to be awake in the record already, as the look to show is taken from there.
    ShowPartSpine(part, Dream().decorations[size_t(part - 1)], "stand-2", false);
    auto spine = Part(part)->Find("spine");
    ScaleTo(spine, 0, 0.8f).From().SetEase(Ease::OutBack);
    After(&Owner(), kShows, [=, this] {
        // The clip above plays only once; this brings back the standing loop before the dialog
        // tells of the level.
        SetPartsNormal(part);
        DialogManager::Call("OpenZuruvLandDlg", level);
    });
}

// Taps

void ZuruvLand::OnClick(const Touch&) { ClickPart(0); }

// 0 stands for the land beside its parts. Until all levels are awake, each tap opens the same
// dialog, whichever part it hits. After that a part opens its looks, and a tap beside them does
// nothing.
void ZuruvLand::ClickPart(int part) {
    constexpr int kMeetFriends = 8036;
    if (CommondInfo::usemagent || CommondInfo::forbidclick)
        return;
    if (!Fairyland::IsAwake())
        return UITipsManager::ShowUiTips(Texts::Of(kMeetFriends), Tone::Locked);
    if (!Dream().IsAllLevelActivity()) {
        DialogManager::Call("OpenZuruvLandDlg", 0);
    } else if (part) {
        DialogManager::Call("OpenZuruvDecoration", part);
    }
}
