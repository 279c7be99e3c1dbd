#include "game/calendar/ChainShow.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/GameModelManager.h"
#include "game/story/Stories.h"
#include "game/ui/PopupQueue.h"

COMPONENT(ChainShow, BaseDialog, RePlayAction);
SETTINGS(ChainShow, first, last, story);

void ChainShow::Await(const std::string& layout, std::function<void()> comes) {
    PopupQueue::OpenDiaogByName(layout, 0, [layout, comes = std::move(comes)] {
        if (comes)
            comes();
        return DialogManager::Open(layout, "role_jihuo");
    });
}

void ChainShow::OnDestroy() {
    if (story)
        Stories::Play(story);
}

void ChainShow::RePlayAction() { m_playing = Start(PlayAction()); }

Task ChainShow::PlayAction() {
    auto& stage = At<Image>("view/stage");
    At<Object>("view/desc").SetActive(false);
    At<Object>("view/replayBtn").SetActive(false);
    for (int item = first; item <= last; ++item) {
        stage.SetPicture(GameModelManager::Instance().IconOf(ToText(item)));
        stage.Owner().SetLocalScale(0);
        ScaleTo(&stage.Owner(), item == last ? 1.4f : 1, 0.2f).SetEase(Ease::OutBack);
        At<Object>("view/desc").SetActive(item == last);
        co_await Seconds(1);
    }
    At<Object>("view/replayBtn").SetActive(true);
}
