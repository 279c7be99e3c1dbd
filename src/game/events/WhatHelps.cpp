/*
 * Works out what could help the player get the items still needed, and leads there. All gathers
 * the ways in a fixed order: things at hand, finished work, sites, merges, further sources, and
 * last the place where work is needed. Each way pairs a test with an action, and Find decides
 * whether to lead at all.
 */
#include "game/events/WhatHelps.h"

#include <algorithm>
#include <iterator>
#include <ranges>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/Workers.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Trade.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaModel.h"

static std::vector<std::string> Lacking(const std::vector<ItemReawrdInfo>& asked) {
    std::vector<std::string> items;
    for (const auto& [item, count] : asked)
        if (Trade::Held(item) < count)
            items.push_back(ToText(item));
    return items;
}

// So many can be merged without taking any that an errand asks for.
static int Spare(const std::string& itemId, const std::vector<ItemReawrdInfo>& asked) {
    int spare = Trade::Held(ToInt(itemId));
    for (const auto& [item, count] : asked)
        spare -= ToText(item) == itemId ? count : 0;
    return spare;
}

// What is merged on the way to an item, and last the item itself
static std::vector<std::string> StepsTo(const std::string& item) {
    std::vector<std::string> steps = ItemRows::GetComposeChain(item);
    // The chain may go on past the item, so it is cut there: a, b, c, d for c becomes a, b, c. If
    // the item isn't in it, nothing is cut and the item is added at the end.
    steps.erase(std::ranges::find(steps, item), steps.end());
    steps.push_back(item);
    return steps;
}

// Where somebody has worked, and such things wait
static Way Harvested(const std::vector<std::string>& things) {
    // Copies the things, since the way outlives this call. The search runs anew for the test and
    // for the lead; the lead counts on a find, so the test has to come first.
    const auto find = [=]() -> Object* {
        const auto full = First(KanFaModel::Instance().kanFaList, [&](const auto& work) {
            return work->state == KanFaStateInfo::Done && std::ranges::any_of(work->dropList, [&](const auto& id) { return Holds(things, id); });
        });
        return full ? ItemCreateManager::Instance()->PlaceOfWork(full->localplace) : nullptr;
    };
    return {[=] { return find() != nullptr; }, [=] { EventItems::LeadTo(find()); }};
}

// Somebody has to work there. While nobody can, it helps more to see who is done first.
static Way ToSource(const std::function<void()>& source) {
    return {[] { return true; }, [=] {
                ItemCreateManager::Instance()->Staff().AnyFree() ? source() : Hooks::showTip(Texts::workersAreBusy);
            }};
}

std::vector<Way> WhatHelps::All() const {
    std::vector<Way> ways;
    if (!ItemCreateManager::Instance())
        return ways;
    auto items = taken;
    // A list given as missing goes before the one worked out from what is asked.
    std::ranges::copy(missing.empty() ? Lacking(asked) : missing, std::back_inserter(items));
    std::vector<std::string> steps;  // the last ones first
    // For an item c made from a and b this adds c, b, a; steps shared with an earlier item aren't
    // added twice.
    for (const std::string& item : items)
        for (const std::string& step : StepsTo(item) | std::views::reverse)
            AddOnce(steps, step);
    std::ranges::transform(taken, std::back_inserter(ways), Way::Item);
    // Opening and harvesting are offered only while the main map has an idle tile.
    if (GlobalManager::mainMapCtl().hasIdleTile()) {
        std::ranges::transform(opened, std::back_inserter(ways), Way::Item);
        ways.push_back(Harvested(steps));
    }
    ways.push_back(Way::SiteOf(steps));
    for (const std::string& step : steps)
        if (Spare(step, asked) >= 3)
            ways.push_back(Way::Three(step));
    for (const std::string& item : items)
        if (!EventItems::IsOfEvents(item))
            std::ranges::copy(Way::ToMore(StepsTo(item)), std::back_inserter(ways));
    // Unasked, the player isn't sent to a source that nobody can work at; when asked, the way
    // stays and shows the tip.
    if (!isAsked && !ItemCreateManager::Instance()->Staff().AnyFree())
        return ways;
    if (source)
        ways.push_back(ToSource(source));
    else if (!stand.empty())
        ways.push_back(ToSource([*this] { isAsked ? EventItems::Place(stand) : EventItems::LeadBackTo(stand); }));
    return ways;
}

void WhatHelps::Find() const {
    // A player who asked is always answered; otherwise it leads only if some way exists.
    if (const Ways ways = All(); isAsked || ways.Exist())
        ways.Lead();
}
