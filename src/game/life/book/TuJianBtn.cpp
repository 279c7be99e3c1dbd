/*
 * Puts a button for the picture book among the side buttons and keeps its red point up to date.
 * The point is worked out anew from TuJianDialog::AnyGiftWaits in UpdateView, which each reward
 * event leads to while the button listens.
 */
#include "game/life/book/TuJianBtn.h"

#include "game/core/GameData.h"
#include "game/life/book/TuJianDialog.h"
#include "game/ui/RedPoint.h"
#include "game/ui/SideButtons.h"

COMPONENT(TuJianBtn, Component, UpdateView, ClickTuJian);

constexpr int kPictureBook = 3;  // of the main screen's functions

static const bool s_button = SideButtons::Add({"gongnengList", 1, "tujian", [] {
    return GameData::Instance().playInfo->FunIsOpen(kPictureBook);
}});

void TuJianBtn::OnShow() {
    EventManager::addEventListener(EventType::UPDATEATLASREWARDEVENT, {this, &TuJianBtn::OnUpdateAtlasRewardEvent});
}

// Names the same object and method as OnShow, so that the listening ends with the showing.
void TuJianBtn::OnHide() {
    EventManager::removeEventListener(EventType::UPDATEATLASREWARDEVENT, {this, &TuJianBtn::OnUpdateAtlasRewardEvent});
}

void TuJianBtn::UpdateView() {
    auto dot = Owner().Find("redPoint");
    dot->Get<RedPoint>()->pressing = RedPoint::CanWait;  // its coins stay
    dot->SetActive(TuJianDialog::AnyGiftWaits());
}

void TuJianBtn::ClickTuJian() { DialogManager::Call("OpenTuJian"); }
