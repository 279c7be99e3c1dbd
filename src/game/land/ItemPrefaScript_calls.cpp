/*
 * Decides which waiting sites call for a worker when there are more sites than workers.
 * ShowWaiting enters a site in the shared list s_waiting; once a second CallWorkers drops those
 * that have stopped waiting and lets the ones nearest the middle of the view call. m_waits marks a
 * site as listed, m_calls as calling.
 */
#include <algorithm>

#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "game/board/ItemSceneTips.h"
#include "game/core/GameData.h"
#include "game/land/ItemPrefaScript.h"

static std::vector<Ref<ItemPrefaScript>> s_waiting;

static size_t CanCome() {
    const PlayInfoCtl& player = GameData::Instance().playInfoCtl;
    // Red workers count as one at most, and only matter when nobody else is free: none free and a
    // red one gives 1, three free and a red one gives 3.
    return size_t(std::max(player.GetFreeWorkNum(), player.GetRedWorkByTime(1) ? 1 : 0));
}

bool ItemPrefaScript::AwaitsWorker() const {
    return m_buildInfo && m_buildInfo->state == BuildInfo::Waiting && NeedsWorker() && m_itemInfo->needTime > 1;
}

// Where there are workers enough, it needn't wait for the others to be asked.
void ItemPrefaScript::ShowWaiting() {
    // m_waits keeps a site from being listed twice when its look is shown again.
    if (AwaitsWorker() && !std::exchange(m_waits, true)) {
        s_waiting.emplace_back(this);
        // The site itself is already counted: with two who can come, the first two call at once
        // and a third has to wait for CallWorkers.
        m_calls = s_waiting.size() <= CanCome();
    }
    OrdinaryItem::ShowWaiting();
    // A site that awaits no worker isn't held back by the number of workers.
    At<ItemSceneTips>("ItemSceneTips").SetCalls(m_calls || !AwaitsWorker());
}

void ItemPrefaScript::CallWorkers() {
    // The assignment is meant: m_waits is cleared as a site leaves the list, so that it can be
    // entered again later.
    std::erase_if(s_waiting, [](const auto& site) { return !site || !(site->m_waits = site->AwaitsWorker()); });
    const Vec2 middle = View::ShownNow().Centre();
    auto away = [=](const auto& site) { return (site->Owner().Position().XY() - middle).Length(); };
    const size_t calling = std::min(s_waiting.size(), CanCome());
    // Only the places of those who call need sorting; the order of the rest doesn't matter.
    std::ranges::partial_sort(s_waiting, s_waiting.begin() + std::ptrdiff_t(calling), {}, away);
    // Only sites whose turn has changed are shown anew.
    for (size_t i = 0; i < s_waiting.size(); ++i)
        if (ItemPrefaScript& site = *s_waiting[i]; std::exchange(site.m_calls, i < calling) != (i < calling))
            site.ShowWaiting();
}

static const bool s_calls = Hooks::eachSecond.Add(ItemPrefaScript::CallWorkers);
