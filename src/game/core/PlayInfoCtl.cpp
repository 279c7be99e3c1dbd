/*
 * Applies gains and spendings to the player's profile and tells the rest of the game: tasks
 * through Hooks, the screen through events. The counter methods AddExp, AddCoin, AddDiamond,
 * AddTiLiNum and AddMagic change the shown copy, while AddPlayInfoDiamond, SumMagic and CostTiLi
 * change the saved amount. Workers, statues, functions, land and skins are lists in the saved
 * profile, searched from the front. Not every method saves, so a caller of one that doesn't has to
 * see to it.
 */
#include "game/core/PlayInfoCtl.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/rows/LandRows.h"

constexpr int kLowTiLi = 20;       // shown stamina at which its shop opens up
constexpr int kOfferBelow = 100;   // saved stamina below which a stamina pack may be offered
constexpr const char* kExtraWorkerItem = "2122";

static void Save() { GameData::Instance().playInfo.Save(); }
static PlayInfo& Shown() { return GameData::Instance().UIInfo; }
static void ShowCounters() { EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP); }

// Statues

void PlayInfoCtl::JihuoDiaoXiang(const std::string& itemId) {
    if (!StatuesIsActive(itemId))
        m_playInfo->diaoXiangList.push_back(itemId);
    Save();
    // Told each time, also when the statue was active already.
    Hooks::mainTask(3, itemId);
}

bool PlayInfoCtl::StatuesIsActive(const std::string& itemId) const { return Holds(m_playInfo->diaoXiangList, itemId); }

std::string PlayInfoCtl::GetCurrentJiHuoStatueId() const {
    // Each unlocked character stands for one statue, in the order of statueIds. The smaller number
    // keeps the index inside the table when roleLevel goes beyond it. With all of them active the
    // answer is empty.
    int roles = std::min(m_playInfo->roleLevel, int(GameData::statueIds.size()));
    for (int i = 0; i < roles; ++i)
        if (!StatuesIsActive(GameData::statueIds[size_t(i)]))
            return GameData::statueIds[size_t(i)];
    return "";
}

// Workers. The third is an extra one for a time.

void PlayInfoCtl::AddExtraWorker(int time) {
    auto& workers = m_playInfo->workers;
    if (workers.empty())  // a new progress gets what its player has bought before they see the map
        m_playInfo->initWorker();
    if (workers.size() == 3 && Clock::Since(m_playInfo->extraWorkerStartTime) < m_playInfo->extraWorkerTime) {
        // The start stays, so the new time is added to what is left.
        m_playInfo->extraWorkerTime += time;
    } else if (workers.size() >= 2) {  // a week that was paid for begins now, also when the last one is over and he hasn't left yet
        // A third worker whose time is over stays in the list with his work, and only his time
        // starts afresh.
        if (workers.size() == 2)
            workers.push_back(std::make_shared<WorkerInfo>(WorkerInfo{2, kExtraWorkerItem}));
        m_playInfo->extraWorkerStartTime = Clock::Now();
        m_playInfo->extraWorkerTime = time;
    }
    Save();
    ShowCounters();
}

void PlayInfoCtl::RemoveExtraWorker() {
    if (m_playInfo->workers.size() != 3)
        return;
    // The extra worker is the last entry, because AddExtraWorker puts him at the end. Whoever
    // reorders this list would send the wrong one away.
    m_playInfo->workers.pop_back();
    m_playInfo->extraWorkerTime = 0;
    Save();
    ShowCounters();
}

int PlayInfoCtl::GetFreeWorkNum() const {
    const auto& workers = m_playInfo->workers;
    return int(std::count_if(workers.begin(), workers.end(), [](const auto& worker) { return worker->state == 0; }));
}

Rec<WorkerInfo> PlayInfoCtl::GetFreeTimeWorker() {
    auto worker = First(m_playInfo->workers, [](const auto& worker) { return worker->state == 0; });
    // Asking already counts for the tasks, though the worker isn't marked as busy here. Call it
    // only when he is really given work; GetFreeWorkNum looks without counting.
    if (worker) {
        Hooks::dailyTask(8, 1);
        Hooks::weeklyTask(15, 1);
        Hooks::mainTask(12, "");
    }
    return worker;
}

Rec<WorkerInfo> PlayInfoCtl::GetWorkWorkerById(int workerId) const {
    // An idle worker isn't returned even if the id fits.
    return First(m_playInfo->workers,
                 [&](const auto& worker) { return worker->workerId == workerId && worker->state; });
}

Rec<WorkerInfo> PlayInfoCtl::GetWorkerInfoByLocal(const std::string& local) const {
    // ResetState empties the position, so an empty `local` finds a free worker.
    return First(m_playInfo->workers, [&](const auto& worker) { return worker->position == local; });
}

void PlayInfoCtl::ResetWorkerState(int workerId) {
    for (const auto& worker : m_playInfo->workers)
        if (worker->workerId == workerId)
            worker->ResetState();
    Save();
    EventManager::dispatchEvent(EventType::WORKERSTATECAHNGE);
}

void PlayInfoCtl::MoveWorker(const Rec<WorkerInfo>& worker, const std::string& local) {
    if (!worker)
        return;
    worker->position = local;
    Save();
}

void PlayInfoCtl::ResetWorkByLeftTime() {
    for (const auto& worker : m_playInfo->workers)
        if (worker->leftTime == 0)
            worker->ResetState();
}

std::string PlayInfoCtl::GetWorkPostByLeftTime() const {
    const auto& workers = m_playInfo->workers;
    auto soonest = std::min_element(workers.begin(), workers.end(),
                                    [](const auto& a, const auto& b) { return a->leftTime < b->leftTime; });
    return soonest == workers.end() ? "" : (*soonest)->position;
}

// Red workers

static bool IsReady(const RedWorkerInfo& worker) { return worker.isCanUse == 0 && !worker.inworking; }

Rec<RedWorkerInfo> PlayInfoCtl::GetRedWorkerByLocals(const std::string& localPos) const {
    return First(m_playInfo->redWorkList, [&](const auto& worker) { return worker->localPos == localPos; });
}

void PlayInfoCtl::AddRedWorkerId(const Rec<RedWorkerInfo>& info) {
    m_playInfo->redWorkList.push_back(info);
    Save();
}

void PlayInfoCtl::RemoveRedWork(const Rec<RedWorkerInfo>& info) {
    std::erase(m_playInfo->redWorkList, info);
    Save();
    ShowCounters();
}

Rec<RedWorkerInfo> PlayInfoCtl::GetRedWorkByTime(int leftTime) const {
    // Takes the first in the list that has enough time, not the one that fits best. The order may
    // have been changed by GetRedWorkLongTime.
    return First(m_playInfo->redWorkList,
                 [&](const auto& worker) { return worker->leftTime >= leftTime && IsReady(*worker); });
}

Rec<RedWorkerInfo> PlayInfoCtl::GetRedWorkLongTime() {
    auto& workers = m_playInfo->redWorkList;
    // Sorts the profile's own list, longest time first, so the first ready one has the most time
    // left. Equal ones keep their order.
    std::stable_sort(workers.begin(), workers.end(),
                     [](const auto& a, const auto& b) { return a->leftTime > b->leftTime; });
    return First(workers, [](const auto& worker) { return IsReady(*worker); });
}

// Counters

void PlayInfoCtl::AddExp(int expNum) {
    Shown().curExp += expNum;
    // The shown experience isn't part of this save; it writes what the profile holds by now.
    Save();
    ShowCounters();
}

void PlayInfoCtl::AddCoin(int money) {
    // A negative amount is a spending, and tasks count it as a positive number.
    if (money < 0) {
        Hooks::dailyTask(10, -money);
        Hooks::weeklyTask(7, -money);
        Hooks::monthlyPassTask(2, -money);
    }
    Shown().gold += money;
    ShowCounters();
}

void PlayInfoCtl::AddDiamond(int diamond) {
    if (diamond < 0) {
        Hooks::dailyTask(11, -diamond);
        Hooks::weeklyTask(12, -diamond);
    }
    Shown().zuanShi += diamond;
    ShowCounters();
}

void PlayInfoCtl::AddTiLiNum(int value) {
    Shown().tiLi += value;
    // Goes by the shown stamina, while the offer below goes by the saved one. CostTiLi lowers the
    // saved one first, so the offer sees what is left after the spending.
    if (Shown().tiLi <= kLowTiLi && !m_playInfo->FunIsOpen(PlayInfo::TiLiShop))
        AddOpenFun(PlayInfo::TiLiShop);
    bool luck = Random::Range(0, 100) < 50;
    if (value < 0 && luck && m_playInfo->tiLi < kOfferBelow)
        Hooks::offerTiLiBag();
    ShowCounters();
}

void PlayInfoCtl::AddMagic(int value) {
    Shown().nengLiang += value;
    ShowCounters();
    EventManager::dispatchEvent(EventType::UPDATENENGLIANG);
}

void PlayInfoCtl::AddPlayInfoDiamond(int diamond) {
    m_playInfo->zuanShi += diamond;
    if (diamond < 0) {
        // Subtracting a negative number raises the total: -30 adds 30 to the gems ever spent. The
        // shown gems stay as they are until AddDiamond.
        m_playInfo->useZuanshi -= diamond;
        Hooks::monthlyPassTask(1, -diamond);
    }
    Save();
    EventManager::dispatchEvent(EventType::USEZUANSHI, LandRows::GetCurOpenZsDikuai());
}

void PlayInfoCtl::SumMagic(int value) {
    m_playInfo->nengLiang -= value;
    // Copied rather than reduced, so energy that was granted but not yet shown appears now too. It
    // neither saves nor raises an event.
    Shown().nengLiang = m_playInfo->nengLiang;
}

void PlayInfoCtl::CostTiLi(int value) {
    // The clock isn't asked: a period counts as running until infiniteTiliTime is set back to 0.
    // Stamina is then not taken, but the tasks below still count the spending.
    if (m_playInfo->infiniteTiliTime == 0) {
        m_playInfo->tiLi -= value;
        // Only when no point is under way, as after a full bar. Restarting a running step would
        // push the next point back with each spending.
        if (m_playInfo->leftTime < 1)
            AwaitTiLi();
        Save();
        AddTiLiNum(-value);
    }
    int spent = std::abs(value);
    Hooks::weeklyTask(19, spent);
    Hooks::dailyTask(14, spent);
    Hooks::monthlyPassTask(3, spent);
    Hooks::tiLiSpent(MapKind::Main, value);
}

void PlayInfoCtl::AwaitTiLi() {
    // Start and length of the step belong together and are set together. Saving is left to the
    // caller.
    m_playInfo->curTime = Clock::Now();
    m_playInfo->leftTime = GameData::Instance().GetTiliLeftTime();
}

bool PlayInfoCtl::GetTiLiIsEnough(int tiLi) {
    if (m_playInfo->infiniteTiliTime > 0 || m_playInfo->tiLi >= tiLi)
        return true;
    // The shop must be among the open functions before it is asked to open, also for a player who
    // hasn't run low before.
    if (!m_playInfo->FunIsOpen(PlayInfo::TiLiShop))
        AddOpenFun(PlayInfo::TiLiShop);
    EventManager::dispatchEvent(EventType::OPENTILISHOP);
    return false;
}

// Functions, stories, land

void PlayInfoCtl::AddOpenFun(int funId) {
    bool isNew = !m_playInfo->FunIsOpen(funId);
    if (isNew)
        m_playInfo->openFunList.push_back(funId);
    Save();
    // Raised after the save, and only for a function that is new, so listeners hear of it once.
    if (isNew)
        EventManager::dispatchEvent(EventType::OPENFUNEVENT, funId);
}

void PlayInfoCtl::AddStoryId(int storyId) {
    // Unlike AddBuyLandType this doesn't save.
    if (!Holds(m_playInfo->storyList, storyId))
        m_playInfo->storyList.push_back(storyId);
}

void PlayInfoCtl::AddBuyLandType(int mapType) {
    if (!LandIsOpen(mapType))
        m_playInfo->buyLandType.push_back(mapType);
    Save();
}

bool PlayInfoCtl::LandIsOpen(int mapType) const { return Holds(m_playInfo->buyLandType, mapType); }

// Skins

static std::string DefaultPath(const std::string& type) { return type + "_0"; }

static Rec<AoxianDecorateInfo> DefaultSkin(const std::string& type) {
    return std::make_shared<AoxianDecorateInfo>(AoxianDecorateInfo{type, DefaultPath(type), 1, 1});
}

int PlayInfoCtl::GetAoxianIsGet(const std::string& path) {
    if (m_playInfo->aoxianList.empty())
        return 0;
    // Types are put right before the search, so this lookup may change the list, and it saves each
    // time unless the list is empty.
    UpdateAoxianInfo();
    auto skin = First(m_playInfo->aoxianList, [&](const auto& skin) { return skin->path == path; });
    return skin ? skin->isGet : 0;
}

// A save may hold skins under a wrong type.
void PlayInfoCtl::UpdateAoxianInfo() {
    auto& skins = m_playInfo->aoxianList;
    // Goes by index, because push_back in the loop may move the entries. Defaults added at the end
    // are visited too, and their type already fits.
    for (size_t i = 0; i < skins.size(); ++i) {
        std::string type = Split(skins[i]->path, '_')[0];
        if (skins[i]->type == type)
            continue;
        skins[i]->type = type;
        // A skin "12_3" gets the type "12", which then needs an owned "12_0" to fall back on.
        if (!First(skins, [&](const auto& skin) { return skin->path == DefaultPath(type) && skin->isGet == 1; }))
            skins.push_back(DefaultSkin(type));
    }
    Save();
}

void PlayInfoCtl::AddAoxianItem(const Rec<AoxianDecorateInfo>& info) {
    if (GetAoxianIsGet(info->path) == 1)
        return;
    // The first skin of a type brings the default along, owned and in use. The new one is put on
    // by SaveAoxianUse.
    if (!GetAoxianIsGet(DefaultPath(info->type)))
        m_playInfo->aoxianList.push_back(DefaultSkin(info->type));
    m_playInfo->aoxianList.push_back(info);
    Save();
}

std::string PlayInfoCtl::GetAoxianImg(const std::string& type) const {
    auto used = First(m_playInfo->aoxianList,
                      [&](const auto& skin) { return skin->type == type && skin->isUsing == 1; });
    // Also for a type of which the list holds nothing, so there is a path in any case.
    return used ? used->path : DefaultPath(type);
}

void PlayInfoCtl::SaveAoxianUse(const std::string& path, int type) {
    // Puts one skin on and takes the others of its type off; other types keep theirs. If the list
    // doesn't hold the path, none of the type stays in use, and GetAoxianImg answers with the
    // default.
    for (const auto& skin : m_playInfo->aoxianList)
        if (skin->path == path)
            skin->isUsing = 1;
        else if (skin->type == ToText(type))
            skin->isUsing = 0;
    Save();
}
