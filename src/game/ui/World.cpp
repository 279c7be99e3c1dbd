/*
 * Moves the layers of a backdrop by their depth and fits them to the screen. Opening, dragging and
 * letting go all end in LookTo(), which hands one shift to the layers. Cover() runs at opening and
 * when the size changes.
 */
#include "game/ui/World.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"

COMPONENT(WorldLayer, Component);
SETTINGS(WorldLayer, depth);
COMPONENT(World, Reduced);
SETTINGS(World, needs, below);

constexpr float kAround = 44;  // how far one can look to each side
constexpr Vec2 kBelow{0, -150};

void WorldLayer::Shift(Vec2 nearest) {
    // Only the difference to the last shift is added, which keeps the layer's own place: at depth
    // 0.5, going from 10 to 20 moves it by 5.
    Vec2 shift = nearest * depth;
    Owner().SetLocalPosition(Owner().LocalPosition() + Vec3(shift - m_shift));
    m_shift = shift;
}

void WorldLayer::Cover(float width) {
    // At depth 1 a layer needs 88 more than the screen's width, 44 for each side.
    if (m_drawnFor > Canvas::designSize.x)
        Owner().SetLocalScale(std::max(1.f, (width + 2 * kAround * depth) / m_drawnFor));
}

void World::Cover() {
    Vec2 screen = Owner().Parent()->Size();
    float scale = needs > 0 ? std::min(1.f, screen.x / needs) : 1;
    // On a screen 1500 wide, needs of 2000 gives a scale of 0.75 and a size 2000 wide. Comparing
    // with the present size ends the round through OnResize(): the second time it goes on to the
    // layers.
    if (Vec2 size = screen * (1 / scale); needs > 0 && size != Owner().Size()) {
        Owner().SetLocalScale(scale);
        shown = scale;
        for (Label* text : Owner().AllDown<Label>(true))
            text->SetFontSize(text->FontSize());
        return Owner().SetSize(size);  // which comes back here
    }
    for (auto* layer : Owner().AllDown<WorldLayer>(true))
        layer->Cover(Owner().Size().x);
}

// All that isn't held by an edge stands on the lower one, or a little above: a screen on which the world is smaller shows more of
// its sky.
static void Settle(Object& world, float below) {
    const float sky = (world.Size().y - Canvas::designSize.y) * (0.5f - below);
    // Moved parts have another anchor afterwards, so showing the world again doesn't lower them
    // twice.
    for (Object* part : world.Children())
        if (part->AnchorMin().y == 0.5f && part->AnchorMax().y == 0.5f) {
            part->SetLocalPosition(part->LocalPosition() - Vec3{0, sky});
            part->SetAnchors({part->AnchorMin().x, below}, {part->AnchorMax().x, below});
        }
}

void World::OnShow() {
    Settle(Owner(), below);
    Cover();
    LookTo(kBelow);
    GlideTo({}, 0.7f);
}

void World::LookTo(Vec2 shift) {
    m_shift = shift;
    for (auto* layer : Owner().AllDown<WorldLayer>(true))
        layer->Shift(shift);
}

void World::GlideTo(Vec2 shift, float seconds) {
    Tweens::KillId("look", &Owner());
    NumberTo(&Owner(), 0, 1, seconds, [this, from = m_shift, shift](float part) { LookTo(from + (shift - from) * part); })
        .SetEase(Ease::OutCubic)
        .SetId("look", &Owner());
}

// The further, the harder it gets.
void World::OnDrag(const Touch& touch) {
    Tweens::KillId("look", &Owner());
    float pushed = (Owner().ToLocal(View::ToWorld(touch.screen)) - Owner().ToLocal(View::ToWorld(touch.screen - touch.moved))).x;
    // In the middle a push of 10 moves the nearest layers by 3, at 22 to one side only by 1.5.
    LookTo({std::clamp(m_shift.x + pushed * 0.3f * (1 - std::abs(m_shift.x) / kAround), -kAround, kAround), m_shift.y});
}

void World::OnDragEnd(const Touch&) { GlideTo({}, 0.8f); }
