/*
 * Draws an item's picture or figure, with its look, its effects and a motion from a clip. Show
 * looks up the item's row of looks and hands it on to ShowFigure, SetLook and SetMotion. While a
 * clip runs, the task Move advances m_part and asks for a repaint, and Paint turns that part into
 * a pose, to which it adds what Hang has set. Figure and effects are objects of their own, so
 * look, layer and order have to be passed on to them.
 */
#include "game/board/ItemSprite.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Painter.h"
#include "engine/draw/View.h"

COMPONENT(ItemSprite, Sprite);

// Of a picture's own size, in which a chain's things grow from step to step
constexpr float kPart = 60 / 128.f, kLargePart = 87 / 128.f;
constexpr int kOnGround = -500;                    // before all items

void ItemSprite::OnShow() {
    Sprite::OnShow();
    // SetMotion starts a clip only when the sprite is running; one that was set earlier gets its
    // start here.
    if (m_clip)
        m_moving = Start(Move());
}

void ItemSprite::Show(const ItemInfo& item, bool rests) {
    SetPicture("itemIcon/" + item.pic);
    // A picture 128 high becomes 60 high, or 87 if itemSize is above 1.
    if (const Picture* picture = Pictures::Find(PictureName()))
        SetHeight(picture->size.y * (item.itemSize > 1 ? kLargePart : kPart));
    Rec<ItemLookInfo> info = ItemLookInfo::Of(item.itemId);
    ShowFigure(info ? info->figure : "");
    // Dropped only after the figure has its name: what rests keeps its figure, but has no clip,
    // shine or effects.
    if (rests)
        info = nullptr;
    m_ownLook = rests ? Look::Grey : info && info->shine ? Look::Sheen : Look::Normal;
    SetLook(Look::Normal);
    SetMotion(info);
}

void ItemSprite::SetMotion(const Rec<ItemLookInfo>& info) {
    // The same row again lets a running clip go on instead of starting it over.
    if (info == m_info)
        return;
    m_info = info;
    m_clip = info && !info->clip.empty() ? Clips::Find({}, info->clip) : nullptr;
    m_part = 0;
    m_moving.Stop();
    if (m_clip && Running())
        m_moving = Start(Move());
    ShowEffects(info ? info->effects : "");
    Repaint();
}

void ItemSprite::SetLook(Look look) {
    // Has to be read before look is replaced: the item's own grey is plastered, while grey that a
    // caller asks for stays plain.
    const bool rests = look == Look::Normal && m_ownLook == Look::Grey;
    if (look == Look::Normal)
        look = m_ownLook;
    Sprite::SetLook(look);
    Plaster(*this, rests);
    if (m_figure) {
        m_figure->SetLook(look);
        Plaster(*m_figure, rests);
    }
}

void ItemSprite::Plaster(Visual& picture, bool rests) { picture.SetFlat({255, 248, 234}, rests ? 0.5f : 0); }

void ItemSprite::ShowFigure(const std::string& name) {
    constexpr float kFigureHeight = 68, kFeet = -0.24f;
    // Done even if the figure stays the same, as Show has just set a picture again.
    if (!name.empty())
        SetPicture("");
    if (name == (m_figure ? m_figure->DataName() : ""))
        return;
    if (m_figure)
        m_figure->Owner().Destroy();
    if (name.empty())
        return;
    Object* place = Object::Create("figure", &Owner());
    place->SetLocalPosition({0, kFeet});
    m_figure = &place->Add<Figure>();
    m_figure->SetData(name);
    m_figure->SetHeight(kFigureHeight);
    m_figure->Play(0, "stand", true);
}

void ItemSprite::PlaceAt(Layer layer, int order) {
    SetLayer(layer);
    SetOrder(order);
    if (m_figure) {
        m_figure->SetLayer(layer);
        m_figure->SetOrder(order);
    }
    if (!m_effects)
        return;
    for (SortingGroup* group : m_effects->AllDown<SortingGroup>(true)) {
        // What lies behind lights up the ground, not the neighbours.
        bool onGround = group->Owner().LocalPosition().z > 0 && layer == Layer::Default;
        group->SetLayer(layer);
        group->SetOrder(onGround ? kOnGround : order);
    }
}

void ItemSprite::Hang(float height, float lean) {
    // x holds the lean and y the height, the other way round than the parameters.
    if (std::exchange(m_hanging, {lean, height}) != m_hanging)
        Repaint();
}

// Glows lie behind the picture, all others before it, as their own depth tells.
void ItemSprite::ShowEffects(const std::string& effects) {
    if (m_effects)
        m_effects->Destroy();
    if (effects.empty())
        return;
    m_effects = Object::Create("effect", &Owner());
    for (const std::string& entry : Split(effects, ';')) {
        auto words = Split(entry, ',');
        Object* effect = Layouts::Create(words[0], m_effects);
        effect->SetLocalScale(View::unit);
        // "ItemStars,0.05,0.3" is moved to that place but keeps the depth of its layout, by which
        // PlaceAt tells what lies behind.
        if (words.size() == 3)
            effect->SetLocalPosition({float(ToDouble(words[1])), float(ToDouble(words[2])), effect->LocalPosition().z});
    }
    PlaceAt(GetLayer(), Order());
}

Task ItemSprite::Move() {
    // Neighbours don't move in step.
    float part = m_info->rest > 0 ? 1 : Random::Range(0.f, 1.f);
    for (;;) {
        for (; part < 1; part += Clock::Delta() / m_clip->seconds) {
            m_part = part;
            Repaint();
            co_await NextFrame();
        }
        part = m_part = 0;
        if (m_info->rest > 0) {
            // Shows the clip's beginning during the pause, or its last step would stay. A rest of
            // 3 waits 3 to 7 seconds.
            Repaint();
            co_await Seconds(Random::Range(float(m_info->rest), float(m_info->rest) + 4));
        }
    }
}

// The shadow stays on the ground and shrinks while the item is in the air.
void ItemSprite::Paint(Painter& painter) {
    if (PictureName().empty())
        return;
    Rect box = Owner().Box();
    Vec2 feet{box.Centre().x, box.y};
    Pose pose = m_clip ? m_clip->whole.At(m_part) : Pose();
    pose.lean += m_hanging.x;
    pose.shift.y += m_hanging.y;
    // Lifted by 0.25 of its height, the item has a shadow 0.675 of its box wide; from 0.6 upwards
    // it stays at 0.36.
    if (!flat)
        painter.DrawShadow(feet, box.w * 0.9f * std::max(0.4f, 1 - pose.shift.y));
    if (!m_clip && m_hanging == Vec2())
        return Sprite::Paint(painter);
    std::vector<PaintedQuad> quads;
    Painter own(quads, painter.pixels);
    own.shade = painter.shade;
    Sprite::Paint(own);
    // Applied from the right: the feet go to the origin, the pose bends, and the feet go back. So
    // the picture leans about its feet and not about a corner.
    Affine bend = Affine{1, 0, 0, 1, feet.x, feet.y} * pose.Bend(box.h) * Affine{1, 0, 0, 1, -feet.x, -feet.y};
    for (PaintedQuad& quad : quads) {
        for (Vec2& place : quad.places)
            place = bend * place;
        painter.Put(quad);
    }
}
