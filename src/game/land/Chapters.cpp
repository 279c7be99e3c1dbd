#include "game/land/Chapters.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/rows/MapUnLockInfo.h"
#include "game/land/GuideDlg.h"
#include "game/land/ItemCreateManager.h"
#include "game/net/AdManager.h"
#include "game/story/BaseStoryDialog.h"
#include "game/story/Stories.h"
#include "game/ui/BoxContents.h"
#include "game/ui/PopupQueue.h"

COMPONENT(Chapters, Component);

constexpr int kLesson = 6;  // the popup
constexpr int kBeach = 2;   // the land where the first workers come
constexpr const char* kFirstWork = "2010";  // for them

// The first two chests with a story inside that open point at themselves.
static void PointAtStoryChest(const ItemInfo& info, Object* item) {
    int pointed = Store::Int("bxjt");
    if (info.itemId != "1750" || pointed >= 2 || !WhyClosed(info.itemId).empty())
        return;
    Store::SetInt("bxjt", pointed + 1);
    AdManager::GameBuryingPoint(ToText(20303 + pointed));
    After(item, 0.5f, [item] { item->Send("ShowJianTou", 8.f); });
}

static const bool s_parts = [] {
    ItemCreateManager::arrived.Add(kAnyWay, PointAtStoryChest);
    BaseStoryDialog::tasksOffered.Add([](const std::string& taskId) {
        if (taskId == kFirstWork)
            AdManager::GameBuryingPoint("20302");
    });
    return PopupQueue::AddOpener(kLesson, [](const DlgInfo& info) { return GuideDlg::OpenFor(info.data); });
}();

void Chapters::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::OPENYUNEVENT, &Chapters::LandOpened},
        {EventType::OPENFUNEVENT, &Chapters::FunctionOpened},
        {EventType::INITMAINITEMCOMPLETE, &Chapters::BoardStands},
    });
}

// The last game may have ended as they were about to go.
void Chapters::BoardStands(const EventData&) {
    if (GameData::Instance().playInfo->FunIsOpen(PlayInfo::WorkerBox))
        WorkersJoin();
}

void Chapters::FunctionOpened(const EventData& event) {
    const int* function = event.data.If<int>();
    if (function && *function == PlayInfo::WorkerBox)
        After(&Owner(), 0.3f, WorkersJoin);
}

// From the beach to the display, which counts them.
void Chapters::WorkersJoin() {
    for (const char* id : {"2120", "2121"})
        if (Object* worker = ItemCreateManager::Instance()->GetItemByItemId(id)) {
            Hooks::rewardFlies(id, worker->Position(), 1);
            worker->Send("DestroyItem");
            Hooks::newbieTask(4, 1);
        }
}

void Chapters::LandOpened(const EventData& event) {
    const auto* area = event.data.If<Rec<MapUnLockInfo>>();
    if (!area || !*area)
        return;
    if ((*area)->mapType == kBeach)
        AdManager::GameBuryingPoint("20301");
    if (GuideDlg::HasLesson((*area)->mapType))
        Start(Teach((*area)->mapType));
}

// When the clouds have gone, and right after the land's story: a new level that has come meanwhile can wait.
Task Chapters::Teach(int mapType) {
    co_await Seconds(3);
    co_await Until([mapType] { return !Stories::IsLandDue(mapType); });
    PopupQueue::AskFor({kLesson, mapType});
}
