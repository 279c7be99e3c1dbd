// Two workers can't build two hundred things: as many sites call for one as are free, those nearest to the middle of the view. The
// others only wear their mark.

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "game/board/ItemSceneTips.h"
#include "game/board/OrdinaryItem.h"
#include "game/core/GameData.h"

static size_t CanCome() {
    const PlayInfoCtl& player = GameData::Instance().playInfoCtl;
    return size_t(std::max(player.GetFreeWorkNum(), player.GetRedWorkByTime(1) ? 1 : 0));
}

static void CallWorkers() {
    std::vector<std::pair<float, ItemSceneTips*>> waiting;
    const Vec2 middle = View::ShownNow().Centre();
    for (ItemSceneTips* sign : Scene::FindAll<ItemSceneTips>())
        if (auto item = PartOf<OrdinaryItem>(sign->Owner().Parent()); item && item->WaitsForWorker())
            waiting.emplace_back((item->Owner().Position().XY() - middle).Length(), sign);
    std::ranges::sort(waiting);
    const size_t come = CanCome();
    for (size_t i = 0; i < waiting.size(); ++i)
        waiting[i].second->SetCalls(i < come);
}

static const bool s_calls = Hooks::eachSecond.Add(CallWorkers);
