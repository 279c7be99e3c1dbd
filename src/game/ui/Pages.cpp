/*
 * Keeps two indices apart while the list glides: `m_next` changes as soon as a turn begins,
 * `currentPageIndex` only when the glide has ended. Arrows and swipes count from `m_next`, so a
 * second tap during a glide leads one page further. Each turn passes through SetPageIndex, which
 * ends in Arrive and then in OnPageChanged; Init and ShowOnly set the indices without that call.
 */
#include "game/ui/Pages.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/input/Fingers.h"

COMPONENT(Pages, Component, LeftBtn, RightBtn, pageTo);

int Pages::Count() const { return Owner().Find("list/content")->ChildCount(); }

void Pages::Init() {
    toatalPage = Count();
    toggleList.clear();
    for (Toggle* dot : Owner().Find("dots")->AllDown<Toggle>(true)) {
        dot->interactive = false;
        // The list's size is this dot's index so far: three pages show the first three of five
        // dots, and a single page shows none.
        dot->Owner().SetActive(toatalPage > 1 && int(toggleList.size()) < toatalPage);
        toggleList.emplace_back(dot);
    }
    rect->letGo.Forget(this);  // of pages that were there before
    rect->letGo.Listen(this, [this](const Touch& touch) { Swipe(touch); });
    Arrive(0);
}

void Pages::Arrive(int index) {
    currentPageIndex = m_next = index;
    BtnsShowOrHide();
    if (size_t(index) < toggleList.size())
        toggleList[size_t(index)]->SetOn(true);
}

void Pages::BtnsShowOrHide() {
    leftBtn->SetActive(m_next > 0);
    rigthBtn->SetActive(m_next + 1 < toatalPage);
}

void Pages::pageTo(int index) {
    if (index < 0 || index >= toatalPage)
        return LogWarn("页码不存在");
    SetPageIndex(index);
}

void Pages::SetPageIndex(int index) {
    float width = rect->Owner().Size().x;
    m_next = index;
    seen = std::max(seen, index);
    BtnsShowOrHide();
    rect->GlideTo(width * float(index), 0.5f).OnEnd([self = Ref<Pages>(this), index] {
        self->Arrive(index);
        if (self->OnPageChanged)
            self->OnPageChanged(index);
    });
}

// Of four pages, -1 leads to 3 and 4 leads to 0.
void Pages::SetIndexMove(int index) { SetPageIndex(index < 0 ? toatalPage - 1 : index >= toatalPage ? 0 : index); }

void Pages::LeftBtn() { pageTo(m_next - 1); }
void Pages::RightBtn() { pageTo(m_next + 1); }

void Pages::ShowOnly(int index) {
    rect->SetOffset(rect->Owner().Size().x * float(index));
    rect->interactive = false;
    currentPageIndex = m_next = index;
    for (const char* control : {"left", "right", "dots"})
        Owner().Find(control)->SetActive(false);
}

// A finger that only slips, or leads up, down or nowhere, lets the page slide back.
void Pages::Swipe(const Touch& touch) {
    const Vec2 way = touch.screen - touch.start;
    // Sideways has to outweigh up and down: 80 across and 30 down can turn the page, 30 across and
    // 80 down can't. Sliding back ends in OnPageChanged too, with the unchanged index.
    const bool turns = Pulls(touch) && std::abs(way.x) > std::abs(way.y);
    if (turns && way.x < 0 && m_next + 1 < toatalPage)
        RightBtn();
    else if (turns && way.x > 0 && m_next > 0)
        LeftBtn();
    else
        SetPageIndex(m_next);
}
