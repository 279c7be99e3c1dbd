#include "game/ui/ScrollPage.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "game/core/GameData.h"
#include "game/core/SoundManager.h"

COMPONENT(ScrollPage, Component, LeftBtn, RightBtn, pageTo);

void ScrollPage::Init() {
    const auto& bought = GameData::Instance().playInfo->firstImPage;
    toatalPage = int(std::count(bought.begin(), bought.end(), 0));
    toggleList.clear();
    for (Toggle* dot : Owner().Find("dots")->AllDown<Toggle>(true)) {
        dot->interactive = false;
        dot->Owner().SetActive(toatalPage > 1 && int(toggleList.size()) < toatalPage);
        toggleList.emplace_back(dot);
    }
    rect->letGo.Listen(this, [this](const Touch& touch) { Swipe(touch.screen.x - touch.start.x); });
    Arrive(0);
}

void ScrollPage::Arrive(int index) {
    currentPageIndex = index;
    BtnsShowOrHide();
    if (size_t(index) < toggleList.size())
        toggleList[size_t(index)]->SetOn(true);
}

void ScrollPage::BtnsShowOrHide() {
    leftBtn->SetActive(currentPageIndex > 0);
    rigthBtn->SetActive(currentPageIndex + 1 < toatalPage);
}

void ScrollPage::pageTo(int index) {
    if (index < 0 || index >= toatalPage)
        return LogWarn("页码不存在");
    SetPageIndex(index);
}

void ScrollPage::SetPageIndex(int index) {
    float width = rect->Owner().Size().x;
    rect->GlideTo(width * float(index), 0.5f).OnEnd([self = Ref<ScrollPage>(this), index] {
        self->Arrive(index);
        if (self->OnPageChanged)
            self->OnPageChanged(index);
    });
}

void ScrollPage::SetIndexMove(int index) { SetPageIndex(index < 0 ? toatalPage - 1 : index >= toatalPage ? 0 : index); }

void ScrollPage::LeftBtn() {
    pageTo(currentPageIndex - 1);
    SoundManager::PlaySoundEffect("button");
}

void ScrollPage::RightBtn() {
    pageTo(currentPageIndex + 1);
    SoundManager::PlaySoundEffect("button");
}

// A finger that leads nowhere lets the page slide back.
void ScrollPage::Swipe(float way) {
    if (way < 0 && currentPageIndex + 1 < toatalPage)
        RightBtn();
    else if (way > 0 && currentPageIndex > 0)
        LeftBtn();
    else
        SetPageIndex(currentPageIndex);
}
