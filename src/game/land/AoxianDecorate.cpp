/*
 * Dresses one sight of the main map in the look its player has chosen, and opens the ways to
 * change it. InitImage asks the profile for the look in use, and SetSpriteByPath puts it on: new
 * pictures for the sprites in spList, a moving figure in their place, or for the garden a whole
 * layout. A preview takes the same path without saving anything, so CloseMask only has to call
 * InitImage again. SetLayer remembers the layer, because a change of look can create parts while
 * the sight is raised above the veil.
 */
#include "game/land/AoxianDecorate.h"

#include <set>

#include "engine/anim/Figure.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/draw/Particles.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/input/Fingers.h"
#include "engine/input/SecondTap.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemPanel.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/land/DecorateDlg.h"
#include "game/land/MapVeil.h"
#include "game/ui/TestCtl.h"

COMPONENT(AoxianDecorate, Component, ClickChangeBtn);
SETTINGS(AoxianDecorate, type);

constexpr int kGarden = 104;

static Table<AoxianInfo> s_looks("aoxianDecList", "acitivtyExcel");

Rec<AoxianInfo> AoxianDecorate::GetAoxianInfoByImg(const std::string& img) {
    return s_looks.First([&](const AoxianInfo& look) { return look.img == img; });
}

void AoxianDecorate::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::UPDATEAOXIANIMG, &AoxianDecorate::SetImage},
        {EventType::MOVETOAOXIAN, &AoxianDecorate::OnMoveToEnd},
        {EventType::CLICKAOXIANBTN, &AoxianDecorate::OnClickChangeBtn},
    });
}

void AoxianDecorate::OnFirstFrame() {
    constexpr Vec2 kGardensSize{3.2f, 1.8f};
    // A sight of 4 by 3 gets a box of 1.84 by 2.1, centred sideways and standing on the owner's
    // origin. The garden has a fixed box instead.
    Vec2 size = type == kGarden ? kGardensSize : Owner().Size() * Vec2(0.46f, 0.7f);
    Owner().Add<Collider>().SetBox({-size.x / 2, 0, size.x, size.y});
    // A look can be won while the map is open, so the collider is checked again each second; the
    // direct call below spares the first wait.
    Hooks::eachSecond.Add(this, [this] { TakeTouches(); });
    TakeTouches();
    InitImage();
}

// Whoever has nothing to choose from touches what lies behind.
void AoxianDecorate::TakeTouches() {
    if (auto collider = Owner().Get<Collider>(); collider->Enabled() != HasLooks())
        collider->SetEnabled(HasLooks());
}

static PlayInfoCtl& Player() { return GameData::Instance().playInfoCtl; }

// Only the entry ending in _0 is asked for, "101_0" for type 101. Other looks of the sight don't
// count here, even owned ones.
bool AoxianDecorate::HasLooks() const {
    std::string own = ToText(type) + "_0";
    return bool(First(GameData::Instance().playInfo->aoxianList, [&](const auto& look) { return look->path == own && look->isGet == 1; }));
}

// Looks

void AoxianDecorate::Dress(const Object& sight) {
    auto sprites = sight.AllDown<Sprite>(true);
    // Replaces the former list, so after a new garden layout nothing refers to the sprites of the
    // old one.
    spList.assign(sprites.begin(), sprites.end());
}

void AoxianDecorate::InitImage() { SetSpriteByPath(Player().GetAoxianImg(ToText(type))); }

void AoxianDecorate::SetImage(const EventData& event) {
    if (event.data.To<int>() == type)
        InitImage();
}

void AoxianDecorate::SetSpriteByPath(const std::string& skin) {
    if (type == kGarden)
        return InitSesonLand(skin);
    // The number is added only where there are several sprites. They get their pictures even for a
    // look that moves; ShowAoXian then hides them.
    for (size_t i = 0; i < spList.size(); ++i)
        spList[i]->SetPicture("UIIcon/" + skin + (spList.size() > 1 ? "_" + ToText(int(i)) : ""));
    ShowAoXian(skin);
}

void AoxianDecorate::InitSesonLand(const std::string& skin) {
    static constexpr const char* kSeasons[] = {"normal", "christmas", "halloween"};
    // The value is an index, so it has to stay from 0 to 2.
    const char* season = kSeasons[GameData::Instance().isChristmas];
    // With isChristmas at 1, "104_0" gives "seasonland_christmas"; any other look of the garden
    // gives "seasonland_104", whatever the season.
    std::string name = "seasonland_" + (skin == "104_0" ? season : ToText(type));
    // The name set below is what this compares, so a call that changes nothing keeps the layout
    // that stands.
    if (seasonLand && seasonLand->Name() == name)
        return;
    if (seasonLand)
        seasonLand->Destroy();
    seasonLand = Layouts::Create(name, &Owner());
    seasonLand->SetName(name);
    Dress(*seasonLand);
    // A choice in DecorateDlg arrives while the garden is raised; without this the new layout
    // would not join the raised layer.
    SetLayer(m_layer);
}

// A look that moves is a figure in place of the sprites.
void AoxianDecorate::ShowAoXian(const std::string& skin) {
    // A look listed here needs figure data under its own name, "ani_101_2" for "101_2".
    static const std::set<std::string> kMove{"101_2", "103_1"};
    bool moves = kMove.contains(skin);
    if (m_ani)
        m_ani->Destroy();
    m_ani = nullptr;
    // The sprites are only switched off, since the next look may need them again.
    for (Sprite* sprite : spList)
        sprite->SetEnabled(!moves);
    // Comes before the return, so that looks that stand still can have something in the air too.
    ShowEffect("look_" + skin);
    if (!moves)
        return;
    // The figure takes its layer and order from the owner's own sprite, so an owner with a moving
    // look must have one.
    auto sprite = Owner().Get<Sprite>();
    m_ani = Object::Create("ani", &Owner());
    auto& figure = m_ani->Add<Figure>();
    figure.SetData("ani_" + skin);
    figure.SetHeight(Owner().Size().y / View::unit);
    figure.SetLayer(sprite->GetLayer());
    figure.SetOrder(sprite->Order());
    figure.Play(0, "stand", true);
}

// Some have a layout of what is in the air around them.
void AoxianDecorate::ShowEffect(const std::string& layout) {
    // The old layout goes first, also when the new look has none.
    if (m_effect)
        m_effect->Destroy();
    if (!Layouts::Exists(layout))
        return;
    m_effect = Layouts::Create(layout, &Owner());
    m_effect->SetLocalScale(View::unit);
    SetLayer(m_layer);
}

// Choosing

void AoxianDecorate::OnClick(const Touch&) {
    if (!CommondInfo::forbidclick && !CommondInfo::usemagent)
        OpenPanel();
}

void AoxianDecorate::OpenPanel() {
    // During a preview the look on show isn't the saved one, so no panel opens.
    if (!HasLooks() || m_previews)
        return;
    Sounds::Play("object_tap");
    Object* bar = ItemPanel::Toggle("DecorationUI", &Owner());
    if (!bar)
        return;
    bar->SetLocalPosition({0, 1.2f});
    if (Rec<AoxianInfo> look = GetAoxianInfoByImg(Player().GetAoxianImg(ToText(type))))
        bar->At<Label>("view/Text").SetText(Texts::Of(ToInt(look->name)));
}

void AoxianDecorate::ClickChangeBtn() {
    constexpr float kBesideTheList = 3;
    ItemPanel::Close(&Owner());
    auto dialog = DialogManager::Open<DecorateDlg>("DecorateDlg");
    // DecorateDlg::InitUI reads type for its rows and title, so it has to be set before that runs.
    dialog->type = type;
    // The dialog may outlast the sight, hence a Ref that is tested rather than a bare pointer.
    dialog->closed = [self = Ref<AoxianDecorate>(this)] {
        if (self)
            self->Raise(false);
    };
    // For a sight at x = 10 the camera goes to x = 7, which leaves the sight beside the list. The
    // garden stays in the middle.
    EventManager::dispatchEvent(EventType::MOVECAMERA, Owner().Position() - Vec3(type == kGarden ? 0 : kBesideTheList, 0));
    Raise(true);
}

void AoxianDecorate::OnClickChangeBtn(const EventData& event) {
    if (event.data.To<int>() == type)
        ClickChangeBtn();
}

void AoxianDecorate::OnMoveToEnd(const EventData& event) {
    if (event.data.To<int>() == type)
        MoveToEnd();
}

void AoxianDecorate::MoveToEnd() {
    constexpr float kWholeGarden = 8;
    std::string skin = islandsLook();
    // Without a look from the island there is nothing to show, and a preview that runs already
    // isn't started twice.
    if (skin.empty() || m_previews)
        return;
    m_previews = true;
    SetSpriteByPath(skin);
    EventManager::dispatchEvent(EventType::MOVECAMERA, Owner().Position());
    if (type == kGarden)
        View::Main()->Owner().Get<GameCameraCtl>()->SetCamersize(kWholeGarden);
    Raise(true);
}

void AoxianDecorate::OnUpdate() {
    const Touch* touch = NewestTouch();
    // Only a touch that begins ends the preview; a finger that rests or lifts doesn't.
    if (!m_previews || !touch || touch->phase != Phase::Began)
        return;
    SecondTap::HasClosed(*touch);
    CloseMask();
}

void AoxianDecorate::CloseMask() {
    // Tests and clears the flag in one step, so a call without a preview can't lower a sight that
    // DecorateDlg has raised.
    if (!std::exchange(m_previews, false))
        return;
    InitImage();
    Raise(false);
}

// Above the veil, alone on the screen
void AoxianDecorate::Raise(bool raised) {
    MapVeil::Show(raised);
    MapVeil::ShowDisplay(!raised);
    SetLayer(raised ? Layer::feiji : Layer::Default);
}

void AoxianDecorate::SetLayer(Layer layer) {
    m_layer = layer;
    // The test skips sprites that were destroyed after Dress had gathered them.
    for (Sprite* sprite : spList)
        if (sprite)
            sprite->SetLayer(layer);
    if (m_ani)
        m_ani->Get<Figure>()->SetLayer(layer);
    if (m_effect)
        for (Particles* specks : m_effect->AllDown<Particles>(true))
            specks->SetLayer(layer);
}

void AoxianDecorate::OnSeaboardPreViewEvent(int shown) {
    // 1 starts the preview of the coast, any other number ends it. The veil and the display stay
    // as they are, which is why this calls SetLayer and not Raise.
    bool on = shown == 1;
    if (on)
        ItemPanel::Close(&Owner());
    for (Sprite* sprite : spList)
        sprite->SetLook(on ? Look::SeeThrough : Look::Normal);
    SetLayer(on ? Layer::feiji : Layer::Default);
}

// The typed look is the tester's, for whichever sight it is.
static const bool s_row = TestCtl::Add(17, {"prop/globe", "150653", [](const std::string& typed) {
    Rec<AoxianInfo> row = AoxianDecorate::GetAoxianInfoByImg(typed);
    // A name without a row, or a look that is owned already, is refused with false and changes
    // nothing.
    if (!row || Player().GetAoxianIsGet(typed))
        return false;
    Player().AddAoxianItem(std::make_shared<AoxianDecorateInfo>(AoxianDecorateInfo{row->type, typed, 1, 0}));
    return true;
}});
