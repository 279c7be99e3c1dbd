#include "game/maps/island/LandTaskDialog.h"

#include <algorithm>
#include <ranges>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/board/FellingItem.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandNpcItem.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"

COMPONENT(LandTaskDialog, BaseDialog, ClickSearchBtn);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

void LandTaskDialog::OpenFor(int taskId) {
    DialogManager::Open<LandTaskDialog>("LandTaskDialog")->taskId = taskId;
}

void LandTaskDialog::InitUI() {
    auto row = IslandTasks::GetMainTaskInfo(taskId);
    auto island = Data().Island();
    auto task = island ? First(island->mainTaskIds, [this](const auto& state) { return state->taskId == taskId; }) : nullptr;
    if (!row || !task)
        return CloseAction();
    int done = std::min(task->curnum, task->totalNnum);
    At<Image>("view/icon").SetPicture(IslandTasks::PictureOf(*row));
    At<Label>("view/taskname").SetText(IslandTasks::NameOf(*row));
    At<Slider>("view/bar").SetValue(float(done) / float(std::max(1, task->totalNnum)));
    At<Label>("view/bar/text").SetText(ToText(done) + "/" + ToText(task->totalNnum));
    auto rewards = Rewards::Read(row->rewardnum);
    At<Object>("view/reward").SetActive(!rewards.empty());
    if (!rewards.empty())
        At<RewardCell>("view/reward").Show(rewards.front());
    InitDesc();
}

// The things that lead there, grey until they were found, or a few words
void LandTaskDialog::InitDesc() {
    constexpr int kWords = 2;
    auto row = IslandTasks::GetMainTaskInfo(taskId);
    bool words = row->desctype == kWords;
    At<Object>("view/chain").SetActive(!words);
    At<Object>("view/desc").SetActive(words);
    if (words)
        return At<Label>("view/desc").SetText(Texts::WithSprites(ToInt(row->descstr)));
    auto ids = Split(row->descstr, ',');
    FillRow(At<Object>("view/chain"), ids, [&](Object& cell, const std::string& id) {
        Image& icon = cell.At<Image>("icon");
        icon.SetPicture(ItemRows::IconOf(id));
        icon.SetLook(IslandFinds::ItemIsActivity(ToInt(id)) ? Look::Normal : Look::Grey);
        cell.Find("jt")->SetActive(id != ids.back());
    });
}

static Object* TargetOf(int taskId) {
    auto row = IslandTasks::GetMainTaskInfo(taskId);
    auto board = ItemCreateFactory::Shown();
    if (!row || !board)
        return nullptr;
    if (row->taskType == LandMainTaskState::Trade) {
        auto trader = LandNpcItem::Find(1);
        return trader ? &trader->Owner() : nullptr;
    }
    if (row->taskType >= LandMainTaskState::Place)
        return board->GetItemByItemId(ToText(row->icon));
    return IslandSources::Of(Split(row->canshu, ',').front());
}

bool LandTaskDialog::LeadOn() {
    auto board = ItemCreateFactory::Shown();
    for (const auto& task : Data().Island()->mainTaskIds | std::views::reverse)
        if (!task->Done() && IslandSources::Show(TargetOf(task->taskId)))
            return true;
    if (!board || IslandSources::Show(board->GetCanComposeItem()))
        return board;
    auto trees = board->Where([](const MapTileInfo& tile, const ItemInfo& item) { return !tile.limit && item.kindType == ItemInfo::Felling; });
    return IslandSources::Show(FellingItem::Soonest(trees));
}

// What nobody has found yet lies somewhere under the clouds.
void LandTaskDialog::ClickSearchBtn() {
    auto row = IslandTasks::GetMainTaskInfo(taskId);
    if (!IslandSources::Show(TargetOf(taskId)) && row)
        if (auto place = IslandCells::PlaceUnderClouds(ToText(row->icon)))
            EventManager::dispatchEvent(EventType::MOVECAMERA, Grid::Stand(*place));
    CloseAction();
}
