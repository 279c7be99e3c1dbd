#include "game/player/avatars/GetHeadPanel.h"

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommondInfo.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/PopupQueue.h"

COMPONENT(GetHeadPanel, Component, ClickPanelEvent);

static const bool s_covers = (PopupQueue::covers.Add([](const Object& part) { return part.Get<GetHeadPanel>() != nullptr; }), true);

void GetHeadPanel::OpenPanel(int headId) {
    HeadModel::Instance().AddHeadKuangToList(headId);
    headicon->Find("face")->Get<Image>()->SetPicture("UIIcon/" + HeadModel::Instance().GetCurrentIcon());
    if (Rec<HeadKuangInfo> frame = HeadModel::Instance().GetHeadKuangInfoById(headId))
        HeadDoScale(frame->pic);
}

void GetHeadPanel::OpenPanel(const std::string& headurl) {
    HeadModel::Instance().AddInfoToList(headurl);
    HeadDoScale(headurl);
}

void GetHeadPanel::HeadDoScale(const std::string& picture) {
    headicon->Get<Image>()->SetPicture("UIIcon/" + picture);
    headicon->SetLocalScale(0);
    ScaleTo(headicon, 1, 0.3f).SetEase(Ease::OutBack);
    Spin(Owner().Find("rays"), 24);
    Sounds::Play("popup_new_recipe");
}

void GetHeadPanel::ClickPanelEvent() {
    GetReward();
    Owner().Destroy();
    if (auto callBack = std::exchange(closepanelback, {}))
        callBack();
}

// The picture flies on its own: the panel is gone by then.
void GetHeadPanel::GetReward() const {
    Object* target = Scene::Find(CommondInfo::NameScene == "MainScene" ? "headBox" : "headBtn");
    Object* canvas = Scene::Find("Canvas");
    if (!target || !canvas)
        return;
    Object* flying = headicon->CopyLook(canvas);
    flying->SetPosition(headicon->Position());
    flying->SetLocalScale(0.5f);
    Vec3 start = flying->LocalPosition(), end = canvas->ToLocal(target->Position());
    Vec3 middle = (start + end) * 0.5f + Vec3(0, 150);
    auto arrive = [flying = Ref<Object>(flying), target = Ref<Object>(target)] {
        flying->Destroy();
        if (target && !Tweens::Running(target))
            PunchScale(target, 0.2f, 0.2f);
    };
    PathTo(flying, {middle, end}, 0.4f, true, true).SetEase(Ease::InQuad).OnEnd(arrive);
}
