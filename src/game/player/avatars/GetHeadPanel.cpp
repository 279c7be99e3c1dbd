/*
 * Grants an avatar or a frame through HeadModel, then presents it. Both OpenPanel() forms add the
 * prize first and end in HeadDoScale(), which lets it pop up. A tap sends a copy of the picture to
 * the head button and closes the panel, handing closepanelback on to CloseAction().
 */
#include "game/player/avatars/GetHeadPanel.h"

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/GrandStage.h"
#include "game/core/CommondInfo.h"
#include "game/player/avatars/HeadModel.h"

COMPONENT(GetHeadPanel, BaseDialog, ClickPanelEvent);

void GetHeadPanel::OpenPanel(int headId) {
    HeadModel::Instance().AddHeadKuangToList(headId);
    // A frame is shown around the avatar in use.
    At<Image>("view/prize/face").SetPicture("UIIcon/" + HeadModel::Instance().GetCurrentIcon());
    At<Object>("view/prize/face").SetActive(true);
    if (Rec<HeadKuangInfo> frame = HeadModel::Instance().GetHeadKuangInfoById(headId))
        HeadDoScale(frame->pic);
}

void GetHeadPanel::OpenPanel(const std::string& headurl) {
    HeadModel::Instance().AddInfoToList(headurl);
    HeadDoScale(headurl);
}

void GetHeadPanel::HeadDoScale(const std::string& picture) {
    ShowOnGrandStage(*m_baseView, "UIIcon/" + picture);
    At<Object>("view/prize").SetLocalScale(0);
    ScaleTo(&At<Object>("view/prize"), 1, 0.3f).SetEase(Ease::OutBack);
    Sounds::Play("popup_new_recipe");
}

void GetHeadPanel::ClickPanelEvent() {
    // A second tap during closing would launch another picture and pass on a callback that has
    // already been moved away.
    if (Closing())
        return;
    GetReward();
    CloseAction(std::move(closepanelback));
}

// The picture flies on its own: the panel may be gone by then.
void GetHeadPanel::GetReward() const {
    auto target = Scene::Find(CommondInfo::NameScene == "MainScene" ? "headBox" : "headBtn");
    auto canvas = Scene::Find("Canvas");
    if (!target || !canvas)
        return;
    Object& prize = At<Object>("view/prize");
    // The copy hangs on the canvas, not on the panel, and so outlives it. Without a canvas or head
    // button the panel simply closes.
    Object* flying = prize.CopyLook(canvas);
    flying->SetPosition(prize.Position());
    prize.SetActive(false);
    flying->SetLocalScale(0.5f);
    Vec3 start = flying->LocalPosition(), end = canvas->ToLocal(target->Position());
    // The path bends 150 above the midpoint: from (0, 0) to (400, 200) it passes (200, 250).
    Vec3 middle = (start + end) * 0.5f + Vec3(0, 150);
    auto arrive = [flying = Ref<Object>(flying), target = Ref<Object>(target)] {
        flying->Destroy();
        // The button may vanish during the flight, and one that is already moving isn't given a
        // second tween.
        if (target && !Tweens::Running(target))
            PunchScale(target, 0.2f, 0.2f);
    };
    PathTo(flying, {middle, end}, 0.4f, true, true).SetEase(Ease::InQuad).OnEnd(arrive);
}
