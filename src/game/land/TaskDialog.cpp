/*
 * Fills the dialog from a task's table row and the player's progress: icon, text, count, rewards
 * and the chain of things the task is about. Both lists copy the first child of their container
 * for each entry and then hide it. The search button goes through the same chain and leads the
 * camera to something on the board. UpdateTaskInfo has to come first, as the other two methods
 * read the row it stores.
 */
#include "game/land/TaskDialog.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/land/ItemCreateManager.h"

COMPONENT(TaskDialog, BaseDialog, ClicklXunZhao);

constexpr int kWorkerTask = 12;

static std::string PictureOf(const std::string& id) { return GameModelManager::Instance().IconOf(id); }

void TaskDialog::UpdateTaskInfo(int taskId) {
    m_taskInfo = TaskModel::RowOf(taskId);
    Rec<TaskStateInfo> state = TaskModel::Instance().taskStateDic.Get(taskId);
    if (!m_taskInfo || !state)
        return;
    auto write = [&](const char* path, const std::string& text) { Owner().Find(path)->Get<Label>()->SetText(text); };
    Owner().Find("view/icon")->Get<Image>()->SetPicture(PictureOf(m_taskInfo->taskIcon));
    write("view/descTf", CommonUtils::WithSprites(ToInt(m_taskInfo->namestr)));
    write("view/times", "<color=#E22727>" + ToText(state->completeTime) + "</color>/" + ToText(m_taskInfo->jindu));
    Object* rewards = Owner().Find("view/rewards");
    Object* model = rewards->ChildAt(0);
    // An entry is an item and its number: "7,20;9,3" gives two cells, with 20 and 3 on them.
    for (const std::string& entry : Split(m_taskInfo->rewards, ';')) {
        auto parts = Split(entry, ',');
        Object* cell = model->Copy(rewards);
        cell->Find("icon")->Get<Image>()->SetPicture(PictureOf(parts[0]));
        cell->Find("num")->Get<Label>()->SetText(parts.back());
    }
    model->SetActive(false);
    ShowChain();
}

// What the player hasn't found yet stays grey.
void TaskDialog::ShowChain() {
    Object* row = Owner().Find("view/chain");
    Object* model = row->ChildAt(0);
    auto ids = Split(m_taskInfo->descStr, ',');
    // Up to seven things keep the full 80. Ten get 660 / 10 - 12 = 54 each, so that with gaps of
    // 12 they still fit into 660.
    float size = std::min(80.f, 660.f / float(ids.size()) - 12);
    for (const std::string& id : ids) {
        Object* cell = model->Copy(row);
        cell->SetSize({size, size});
        cell->Find("icon")->SetSize({size, size});
        cell->Find("jt")->SetLocalPosition({size / 2 + 6, 0});
        Image* icon = cell->Find("icon")->Get<Image>();
        icon->SetPicture(PictureOf(id));
        icon->SetLook(GameData::Instance().GetTuJianRewardInfo(id) ? Look::Normal : Look::Grey);
        // An arrow leads on to the next thing, so the last one has none; task types above 2 go
        // without arrows.
        cell->Find("jt")->SetActive(id != ids.back() && m_taskInfo->taskType <= 2);
    }
    model->SetActive(false);
}

// To the first thing on the board that helps.
void TaskDialog::ClicklXunZhao() {
    auto& board = *ItemCreateManager::Instance();
    Object* found = nullptr;
    // The first thing found is kept, so the order in the table decides which one is shown.
    for (const std::string& id : Split(m_taskInfo->descStr, ','))
        if (!found)
            found = board.GetItemByItemId(id);
    // For this type of task anything that can be felled will do when none of the listed things is
    // there.
    if (!found && m_taskInfo->taskType == kWorkerTask)
        found = board.GetItemByKindType(ItemInfo::Felling);
    if (found) {
        EventManager::dispatchEvent(EventType::MOVECAMERA, found->Position());
        found->Send("ShowJianTou", 5.f);
    }
    CloseAction();
}
