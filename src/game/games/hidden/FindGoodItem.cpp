#include "game/games/hidden/FindGoodItem.h"

#include <cmath>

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
    Tweens::Kill(area);
    if (hidden) {
        area->At<Image>("img").SetLook(Look::Normal);
        area->SetActive(true);
        area->SetLocalScale(1);
    } else {
        ScaleTo(area, 0, 0.5f).SetEase(Ease::InBack).OnEnd([=] { area->SetActive(false); });
    }
}

void FindGoodItem::AdjustZoom(const Pinched& pinch) {
    constexpr float kTrembles = 0.2f, kLarge = 1.5f, kSeconds = 0.5f;
    if (isDone || std::abs(pinch.apart) < kTrembles)
        return;
    Owner().SendUp(pinch.apart > 0 ? "PictureGrows" : "PictureShrinks");
    float scale = pinch.apart > 0 ? m_rest * kLarge : m_rest, before = Owner().LocalScale().x;
    if (scale == m_wanted || scale == before)
        return;
    m_wanted = scale;
    Vec2 middle = Owner().Parent()->ToLocal(pinch.middle);
    Vec2 place = middle + (Owner().LocalPosition().XY() - middle) * (scale / before);
    Tweens::Kill(&Owner());
    ScaleTo(&Owner(), scale, kSeconds).OnEnd([this] { m_wanted = 0; });
    MoveLocal(&Owner(), Within(place, scale), kSeconds);
}

void FindGoodItem::SeeWhole() {
    Tweens::Kill(&Owner());
    m_wanted = 0;
    ScaleTo(&Owner(), m_rest, 0.3f);
    MoveLocal(&Owner(), {}, 0.3f);
}
