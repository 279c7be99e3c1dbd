/*
 * Shows the player's avatar, frame and red point, and draws all three anew from HeadModel whenever
 * one of the events in kNews or the red point hook calls.
 */
#include "game/ui/HeadBtnUI.h"

#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "game/core/HeadModel.h"
#include "game/core/Hooks.h"

COMPONENT(HeadBtnUI, Component);

constexpr EventType kNews[] = {EventType::USEHEADIMAGEEVENT, EventType::UPDATEHEADREDPOINT};

// Runs once at program start, so the hook is there before any button is; it looks the buttons up
// at each call and keeps no pointer to them.
[[maybe_unused]] static const bool s_redPoint = [] {
    Hooks::headRedPoint.Add(0, [] {
        for (HeadBtnUI* button : Scene::FindAll<HeadBtnUI>())
            button->UpdateHeadIcon();
    });
    return true;
}();

void HeadBtnUI::OnShow() {
    for (EventType type : kNews)
        EventManager::addEventListener(type, {this, &HeadBtnUI::OnSelectHeadEvent});
    UpdateHeadIcon();
}

void HeadBtnUI::OnHide() {
    for (EventType type : kNews)
        EventManager::removeEventListener(type, {this, &HeadBtnUI::OnSelectHeadEvent});
}

void HeadBtnUI::UpdateHeadIcon() {
    auto& model = HeadModel::Instance();
    Rec<HeadKuangInfo> frame = model.GetHeadKuangInfoById(model.stateInfo->usedHKId);
    Owner().Find("Image")->Get<Image>()->SetPicture("UIIcon/" + model.GetCurrentIcon());
    Owner().Find("kuang1")->Get<Image>()->SetPicture(frame ? "UIIcon/" + frame->pic : "");
    Owner().Find("redPoint")->SetActive(model.stateInfo->HasRedPoint());
}
