/*
 * Keeps the head button in step with the player's data while it is visible. OnCreate() finds the
 * optional level parts, OnShow() subscribes and draws once, and OnHide() unsubscribes. News about
 * avatars, whether by event or by hook, ends in UpdateHeadIcon(), which redraws face, frame and
 * red point together.
 */
#include "game/player/avatars/HeadBtnUI.h"

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/rows/PlayerRows.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/RedPoint.h"

COMPONENT(HeadBtnUI, Component);

constexpr EventType kNews[] = {EventType::USEHEADIMAGEEVENT, EventType::UPDATEHEADREDPOINT};

static const bool s_redPoint = Hooks::headRedPoint.Add([] {
    for (HeadBtnUI* button : Scene::FindAll<HeadBtnUI>())
        button->UpdateHeadIcon();
});

void HeadBtnUI::OnCreate() {
    m_leveltf = PartOf<Label>(Owner().Find("star/levelTf"));
    m_exptf = PartOf<Label>(Owner().Find("progressbar/expTf"));
    m_progressbar = PartOf<Slider>(Owner().Find("progressbar"));
    for (RedPoint* dot : Owner().AllDown<RedPoint>(true))
        dot->pressing = RedPoint::CanWait;  // faces and frames stay
}

void HeadBtnUI::OnShow() {
    for (EventType type : kNews)
        EventManager::addEventListener(type, {this, &HeadBtnUI::OnSelectHeadEvent});
    UpdateHeadIcon();
    // The level label stands for all three parts: a layout that has it needs the experience label
    // and the bar as well, since UpdateLevel() uses them unchecked.
    if (m_leveltf) {
        EventManager::addEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &HeadBtnUI::OnUpdateLevel});
        UpdateLevel();
    }
}

void HeadBtnUI::OnHide() {
    // Removal names the same object and method as OnShow() did, and the two must stay matched.
    for (EventType type : kNews)
        EventManager::removeEventListener(type, {this, &HeadBtnUI::OnSelectHeadEvent});
    EventManager::removeEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &HeadBtnUI::OnUpdateLevel});
}

void HeadBtnUI::UpdateLevel() {
    const GameData& game = GameData::Instance();
    Rec<LevelInfo> level = PlayerRows::GetLevelUpInfo(game.playInfo->playerLevel);
    // Without a row for the level the need equals what the player has, so 120 reads "120/120" with
    // a full bar. With a row needing 480 the bar stands at 0.25. A need of 0 also fills it, which
    // avoids dividing by zero.
    int shown = game.UIInfo.curExp, need = level ? level->needExp : shown;
    m_leveltf->SetText(ToText(game.playInfo->playerLevel));
    m_exptf->SetText(ToText(shown) + "/" + ToText(need));
    m_progressbar->SetValue(need > 0 ? float(shown) / float(need) : 1);
}

void HeadBtnUI::UpdateHeadIcon() {
    auto& model = HeadModel::Instance();
    Rec<HeadKuangInfo> frame = model.GetHeadKuangInfoById(model.stateInfo->usedHKId);
    At<Image>("Image").SetPicture("UIIcon/" + model.GetCurrentIcon());
    // Without a frame in use the picture's name is empty.
    At<Image>("kuang1").SetPicture(frame ? "UIIcon/" + frame->pic : "");
    Owner().Find("redPoint")->SetActive(model.stateInfo->HasRedPoint());
}
