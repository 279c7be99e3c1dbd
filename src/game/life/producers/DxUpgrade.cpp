/*
 * Opens a dialog with an item's picture and a row of stars, the newest of which springs up from
 * nothing; a tap is ignored until a second has passed.
 */
#include "game/life/producers/DxUpgrade.h"

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/draw/Image.h"

COMPONENT(DxUpgrade, BaseDialog, ClickClose);

void DxUpgrade::Show(const std::string& itemId, int stars) {
    DialogManager::Open<DxUpgrade>("DxUpgrade")->Fill(itemId, stars);
}

void DxUpgrade::Fill(const std::string& itemId, int stars) {
    constexpr float kNewStar = 1.35f;
    m_shownAt = Clock::Time();
    At<Image>("view/house").SetPicture("producer/" + itemId);
    auto row = Owner().Find("view/stars");
    for (int i = 0; i < row->ChildCount(); ++i)
        row->ChildAt(i)->Find("full")->SetActive(i < stars);
    // Needs stars between 1 and the length of the row: with 3, children 0 to 2 are full and child
    // 2 grows.
    Object* last = row->ChildAt(stars - 1);
    last->SetLocalScale(0);
    ScaleTo(last, kNewStar, 0.5f).SetDelay(0.4f).SetEase(Ease::OutBack);
}

void DxUpgrade::ClickClose() {
    if (Clock::Time() - m_shownAt >= 1)
        CloseAction();
}
