/*
 * Shows the bubble over a board item and works out its picture, tint, layer and order. UpdateIcon,
 * SetCalls and OnShow go through SetType, which calls Sort and UpdateTileState, so these two see
 * the new state. Bubbles now shown are kept in a list they share, by which a new one takes over
 * the alpha of another on the same parent. OnShow and OnHide have to come in pairs, as they enter
 * and leave both that list and the event. UncoverFor shrinks a bubble to nothing, and
 * ComeBackAfter waits to restore it.
 */
#include "game/board/ItemSceneTips.h"

#include <algorithm>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/MapSigns.h"

COMPONENT(ItemSceneTips, Component);

// Its tail and its rim take no touch from what lies there, unless it is so small that a finger could miss it.
void ItemSceneTips::OnCreate() {
    m_board = ItemCreateFactory::Shown();
    m_order = Owner().Get<Canvas>()->Order();
    // Kept before the first Fit. UpdateIcon goes back to it each time, or a picture would be
    // fitted into what the one before had left.
    m_iconSize = iconSp->Owner().Size();
    constexpr float kLeast = 44;
    const Rect box = m_bubble->Owner().Box();
    const Vec2 size{std::max(0.8f * box.w, kLeast), std::max(0.7f * box.h, kLeast)};
    // Moved up by 0.09 of the height: in a bubble of 100 by 100 the area is 80 by 70 and reaches
    // from 24 to 94.
    const Vec2 middle = box.Centre() + Vec2(0, 0.09f * box.h);
    Owner().Add<Collider>().SetBox({middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y});
}

static std::vector<ItemSceneTips*> s_shown;

// One that has just ended is there until the frame does; it may not have been seen yet.
float ItemSceneTips::SeenThere() const {
    const auto other = std::ranges::find(s_shown, Owner().Parent(), [](const auto* shown) { return shown->Owner().Parent(); });
    const ItemSceneTips* former = other != s_shown.end() ? *other : m_hiddenAt == Clock::Time() ? this : nullptr;
    return former ? former->m_bubble->Owner().Alpha() : 0;
}

void ItemSceneTips::OnShow() {
    constexpr float kComes = 0.2f;
    Object* bubble = &m_bubble->Owner();
    // Has to come before the push, or it could find itself in the list.
    const float seen = SeenThere();
    s_shown.push_back(this);
    Tweens::KillId("comes", bubble);
    bubble->SetAlpha(seen);  // or its words would be there before a picture that has to be read
    // One that takes over at 0.25 has only 0.15 seconds left to fade.
    if (seen < 1)
        FadeTo(bubble, 1, kComes * (1 - seen)).SetId("comes", bubble);
    EventManager::addEventListener(EventType::UPDATEEMPTYTILE, {this, &ItemSceneTips::OnFreeCells});
    // Cells may have been filled or freed while it was hidden and not listening, so the tint is
    // worked out anew.
    SetType(m_type);
}

void ItemSceneTips::OnHide() {
    std::erase(s_shown, this);
    m_hiddenAt = Clock::Time();
    EventManager::removeEventListener(EventType::UPDATEEMPTYTILE, {this, &ItemSceneTips::OnFreeCells});
}

void ItemSceneTips::UpdateIcon(const std::string& itemId, Type type) {
    constexpr const char* kPresent = "UIIcon/fairy_gift1";  // where only another version knows what it is
    const std::string icon = ItemRows::IconOf(itemId);
    iconSp->SetPicture(Pictures::Find(icon) ? icon : kPresent);
    iconSp->Owner().SetSize(m_iconSize);
    iconSp->Fit();
    SetType(type);
}

static bool GivesAnything(ItemSceneTips::Type type) { return type == ItemSceneTips::Gift || type == ItemSceneTips::Change; }

void ItemSceneTips::SetType(Type type) {
    m_type = type;
    m_bubble->SetPicture(!m_calls ? "" : GivesAnything(type) ? "skin/tip_green" : "skin/tip");
    iconSp->Owner().SetActive(type != Busy);
    shalou->SetActive(type == Busy);
    Sort();
    UpdateTileState();
}

void ItemSceneTips::SetCalls(bool calls) {
    constexpr float kMark = 0.8f;
    if (std::exchange(m_calls, calls) == calls)
        return Sort();  // its thing may have been carried away
    m_bubble->Owner().SetLocalScale(calls ? 1 : kMark);
    Owner().Get<Collider>()->SetEnabled(calls);
    Owner().Get<MapSign>()->isMark = !calls;
    SetType(m_type);
}

// What stands before a thing hides its mark, too.
void ItemSceneTips::Sort() {
    constexpr int kAboveAllSigns = 50;
    const bool isReady = GivesAnything(m_type) || m_hasSign;
    auto canvas = Owner().Get<Canvas>();
    canvas->SetLayer(m_calls ? Layer::feiji : Layer::Default);
    if (m_calls)
        return canvas->SetOrder(m_order + (isReady ? kAboveAllSigns : 0));
    // A mark is sorted by its cell: (3, 4) gives -7 and lies over (5, 5), which gives -10.
    const Cell cell = Cell::Of(Owner().GetUp<BaseItem>()->Tile()->localPos);
    canvas->SetOrder(-(cell.x + cell.y));
}

void ItemSceneTips::SetFestive(bool festive) {
    if (std::exchange(m_festive, festive) != festive)
        UpdateTileState();
}

void ItemSceneTips::UncoverFor(const Object& thing, Object& arrow) {
    Vec3 mine[4], other[4];
    m_bubble->Owner().Corners(mine);
    thing.Corners(other);
    // Corners 0 and 2 lie opposite each other. Boxes that just touch count as overlapping.
    if (mine[0].x > other[2].x || mine[2].x < other[0].x || mine[0].y > other[2].y || mine[2].y < other[0].y)
        return;
    Tweens::KillId("aside", &Owner());
    // Called again while it is away, it would otherwise remember a scale of 0 and never be seen
    // again.
    if (Owner().LocalScale().x != 0)
        m_scale = Owner().LocalScale();
    Owner().SetLocalScale(0);
    ComeBackAfter(&arrow, arrow.Parent());
}

// The arrow may go before its time, with a tap or with what it points at.
void ItemSceneTips::ComeBackAfter(const Ref<Object>& arrow, const Ref<const Object>& thing) {
    constexpr float kLooks = 0.1f;
    // Asks again every 0.1 seconds. All these waits have the same id, so a new UncoverFor ends the
    // old one.
    After(&Owner(), kLooks, [this, arrow, thing] {
        const bool isSought = arrow || (thing && isSpokenOf(*thing));
        isSought ? ComeBackAfter(arrow, thing) : Owner().SetLocalScale(m_scale);
    }).SetId("aside", &Owner());
}

void ItemSceneTips::UpdateTileState() {
    static const Color kNoRoom = Color::Hex("#FF6A5C"), kFestive = Color::Hex("#FFB3D9");
    // Without a board there counts as being room. Where both hold, the tint for no room wins over
    // the festive one.
    bool noRoom = m_type == Gift && m_board && !m_board->Map().hasIdleTile();
    m_bubble->SetTint(noRoom ? kNoRoom : m_festive ? kFestive : Color());
}

void ItemSceneTips::ShowSign(const std::string& name) {
    m_hasSign = !name.empty();
    // One sign at most is on; the name that HideAll passes matches none, so all go off.
    for (const char* sign : {"check", "greenpoint", "redPoint"})
        Owner().Find(std::string("bubble/") + sign)->SetActive(sign == name);
    Sort();
}
