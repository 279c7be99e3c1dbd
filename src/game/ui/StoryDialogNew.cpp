/*
 * Plays a story from its first line to its end. UpdateBySotryId gathers the lines, sets up a
 * figure for each place they use and shows the first line; each tap that counts shows the next.
 * After the last one, a tap opens the task box if the story has tasks, and otherwise closes the
 * dialog. With the box open, m_taskIds is filled, and by that the next tap knows that it has to
 * create the tasks and close. OnCreate has to run first, because it gives m_slots its size.
 */
#include "game/ui/StoryDialogNew.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/SpeakerInfo.h"

COMPONENT(StoryDialogNew, Component, OnClickStep);

constexpr double kBetweenTaps = 0.5;

// Places count from 1 but m_slots from 0. Outside 1 to 4 this gives nullptr, which has to be
// tested before the place is used as an index.
Object* StoryDialogNew::Slot(int position) const {
    return position >= 1 && position <= kSlots ? Owner().Find("roles/role" + ToText(position)) : nullptr;
}

void StoryDialogNew::OnCreate() {
    for (int position = 1; position <= kSlots; ++position)
        Slot(position)->SetActive(false);
    m_slots.resize(kSlots);
    // Opening counts as a tap, so the dialog takes none in its first half second.
    m_clickTime = Clock::Time();
}

void StoryDialogNew::UpdateBySotryId(int id) {
    _storyId = id;
    // Stays stored until CloseDlog deletes it, so a story that is broken off leaves its id behind.
    Store::SetInt("storyId", id);
    for (const auto& line : GameModelManager::Instance().listStory())
        if (line->id == id)
            m_storyList.push_back(line);
    // Stable, so lines with the same sortId keep the order they have in listStory.
    std::stable_sort(m_storyList.begin(), m_storyList.end(), [](const auto& a, const auto& b) { return a->sortId < b->sortId; });
    for (const auto& line : m_storyList)
        if (Slot(line->position) && !m_slots[size_t(line->position) - 1]) {
            m_slots[size_t(line->position) - 1] = line;
            UpdateRoleSp(*line);
        }
    PlayStepByStep();
}

void StoryDialogNew::UpdateRoleSp(const StoryInfo& line) {
    Object* slot = Slot(line.position);
    Rec<SpeakerInfo> speaker = GameModelManager::Instance().GetSpeaker(line.speakId);
    slot->SetActive(true);
    // postY is added to where the slot stands now, so a second call for the same place would shift
    // it again.
    slot->SetLocalPosition(slot->LocalPosition() + Vec3(0, line.postY));
    Figure* figure = slot->Get<Figure>();
    figure->SetData(speaker ? speaker->figure : "speekid_" + ToText(line.speakId));
    figure->Play(0, "stand2", false);
    figure->OnClipEnd(this, [figure](const std::string&) { figure->Play(0, "stand2", true); });
    // They come in from their side of the screen.
    float side = line.position % 2 ? -1 : 1;
    // Read before the shift, as the slide ends here: an odd place at x = -200 starts from -620 and
    // an even one at 200 from 620.
    Vec3 place = slot->LocalPosition();
    slot->SetLocalPosition(place + Vec3(side * 420, 0));
    MoveLocal(slot, place, 0.45f).SetEase(Ease::OutCubic);
}

void StoryDialogNew::PlayStepByStep() {
    // Also holds for a story without lines: nothing is shown, and the next tap closes the dialog.
    if (m_step >= m_storyList.size())
        return;
    // From here on m_step is the number of lines shown, so "jiantou" below is active only while
    // another one follows.
    const StoryInfo& line = *m_storyList[m_step++];
    for (int position = 1; position <= kSlots; ++position) {
        const auto& first = m_slots[size_t(position) - 1];
        if (!first)
            continue;
        bool speaks = position == line.position;
        float size = speaks ? first->bigSize : first->normalSize;
        Object* slot = Slot(position);
        // Odd places look to the right.
        slot->SetLocalScale({position % 2 ? -size : size, size, 1});
        slot->Get<Figure>()->SetTint(speaks ? Color() : Color(0xB8, 0xB8, 0xC8));
        if (speaks) {
            slot->SetLast();
            // Somebody who goes on speaking isn't started anew with each line. It works because
            // lastSpeakId changes only after the loop.
            if (line.speakId != lastSpeakId)
                slot->Get<Figure>()->Play(0, "stand2", false);
            Object* name = descTran->Find("name");
            name->SetLocalPosition({slot->LocalPosition().x < 0 ? -300.f : 300.f, name->LocalPosition().y});
        }
    }
    lastSpeakId = line.speakId;
    Rec<SpeakerInfo> speaker = GameModelManager::Instance().GetSpeaker(line.speakId);
    descTran->Find("name/text")->Get<Label>()->SetText(speaker ? CommonUtils::SetLanguageText(speaker->nameId) : "");
    descTran->Find("text")->Get<Label>()->SetText(CommonUtils::SetLanguageText(ToInt(line.story)));
    descTran->Find("jiantou")->SetActive(m_step < m_storyList.size());
    descTran->SetAlpha(0.2f);
    FadeTo(descTran, 1, 0.3f);
}

// Not so fast that a double tap loses a line.
void StoryDialogNew::OnClickStep() {
    // After a tap at 10.0 one at 10.3 is dropped. It doesn't prolong the wait, so one at 10.6
    // counts.
    if (Clock::Time() - m_clickTime < kBetweenTaps)
        return;
    m_clickTime = Clock::Time();
    if (m_step < m_storyList.size())
        return PlayStepByStep();
    // The tasks come from the line with sortId 1, not from the one shown last.
    auto first = std::find_if(m_storyList.begin(), m_storyList.end(), [](const auto& line) { return line->sortId == 1; });
    if (m_taskIds.empty() && first != m_storyList.end() && !(*first)->taskIds.empty())
        return ShowTaskBox(Split((*first)->taskIds, ','));
    // Empty when the story offers no tasks: then this tap just closes.
    for (const std::string& id : m_taskIds)
        TaskModel::Instance().CreateTaskInfo(ToInt(id));
    if (!m_taskIds.empty())
        EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE, m_taskIds);
    CloseDlog();
}

void StoryDialogNew::ShowTaskBox(const std::vector<std::string>& taskIds) {
    // Marks the box as open: without it the next tap would build the box again instead of taking
    // the tasks.
    m_taskIds = taskIds;
    Sounds::Play("quest_new");
    descTran->SetActive(false);
    Owner().Find("roles")->SetActive(false);
    Object* box = Owner().Find("taskbox");
    box->SetActive(true);
    Object* list = box->Find("tasks");
    // The first child is the pattern for the rows. It is hidden only after the copying, so that
    // the copies stay visible.
    Object* model = list->ChildAt(0);
    for (const std::string& id : taskIds) {
        Rec<TaskInfo> task = TaskModel::RowOf(ToInt(id));
        // An id without a row in the table isn't listed, but it stays in m_taskIds.
        if (!task)
            continue;
        Object* row = model->Copy(list);
        row->Find("icon")->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(task->taskIcon));
        row->Find("text")->Get<Label>()->SetText(CommonUtils::WithSprites(ToInt(task->namestr)));
    }
    model->SetActive(false);
    box->SetLocalScale(0.4f);
    ScaleTo(box, 1, 0.35f).SetEase(Ease::OutBack);
}

void StoryDialogNew::CloseDlog() {
    // The callback runs while the id is still stored and the dialog still exists.
    if (closeCallBack)
        closeCallBack(_storyId);
    Store::Delete("storyId");
    Owner().Destroy();
}
