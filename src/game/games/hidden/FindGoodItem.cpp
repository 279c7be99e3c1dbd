/*
 * Holds the hidden things of a picture and switches it between two sizes. InitHotArea puts an
 * image into each area, and SetHidden shows or removes it by the same index. AdjustZoom lets Grows
 * turn trembling fingers into one direction, reports it upwards and then glides to that size.
 */
#include "game/games/hidden/FindGoodItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/draw/Image.h"
#include "game/player/gallery/Painting.h"

COMPONENT(FindGoodItem, RootItem, AdjustZoom);

void FindGoodItem::InitHotArea(const FindGoodsLevelInfo& info, const FindFaultInfo& found) {
    SetAreas(info.postList, info.sizeList, info.polygonpoints);
    for (int i = 0; i < int(info.postList.size()); ++i) {
        Object* thing = Object::Create("img", Area(i));
        auto& image = thing->Add<Image>();
        image.touch = false;
        image.SetPicture(Painting::OfThing(HiddenThings, "sceneicon", info.chapter, info.level, i));
        image.SetNativeSize();
        Area(i)->SetActive(!found.IndexIsFind(i));
        SetFound(i, found.IndexIsFind(i));
    }
}

void FindGoodItem::SetHidden(int index, bool hidden) {
    Object* area = Area(index);
    SetFound(index, !hidden);
    // A shrink that is still running would go on pulling the scale to 0 after a restart has shown
    // the thing again.
    Tweens::Kill(area);
    if (hidden) {
        area->At<Image>("img").SetLook(Look::Normal);
        area->SetActive(true);
        area->SetLocalScale(1);
    } else {
        ScaleTo(area, 0, 0.5f).SetEase(Ease::InBack).OnEnd([=] { area->SetActive(false); });
    }
}

// Two fingers tremble. They have turned round when they have come back by some way.
bool FindGoodItem::Grows(const Pinched& pinch) {
    constexpr float kTurns = 20;
    const float back = m_grows ? -pinch.apart : pinch.apart;
    // While growing, moves of -8, -8 and -8 add up to 24 and turn the direction. Going on the old
    // way reduces the sum, but not below 0. A new pinch the other way turns it at once.
    m_back = pinch.goesOn ? std::max(0.f, m_back + back) : back > 0 ? kTurns : 0;
    if (m_back >= kTurns) {
        m_grows = !m_grows;
        m_back = 0;
    }
    return m_grows;
}

void FindGoodItem::AdjustZoom(const Pinched& pinch) {
    constexpr float kLarge = 1.5f, kSeconds = 0.5f;
    if (isDone)
        return;
    const bool grows = Grows(pinch);
    Owner().SendUp(grows ? "PictureGrows" : "PictureShrinks");
    float scale = grows ? m_rest * kLarge : m_rest, before = Owner().LocalScale().x;
    // A glide to the same size is left to run instead of being started afresh with each move.
    if (scale == m_wanted || scale == before)
        return;
    m_wanted = scale;
    Vec2 middle = Owner().Parent()->ToLocal(pinch.middle);
    Vec2 place = middle + (Owner().LocalPosition().XY() - middle) * (scale / before);
    Tweens::Kill(&Owner());
    ScaleTo(&Owner(), scale, kSeconds).OnEnd([this] { m_wanted = 0; });
    // Within gets the final scale, as the picture itself has only begun to change.
    MoveLocal(&Owner(), Within(place, scale), kSeconds);
}

void FindGoodItem::SeeWhole() {
    Tweens::Kill(&Owner());
    m_wanted = 0;
    ScaleTo(&Owner(), m_rest, 0.3f);
    MoveLocal(&Owner(), {}, 0.3f);
}
