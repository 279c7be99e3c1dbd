#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/core/Hooks.h"
#include "game/core/rows/StoryInfo.h"
#include "game/core/rows/TaskInfo.h"

// A story of the storybook: a line a tap, and at its end the tasks that it brings. One that is broken off begins again
// with the next start. How its speakers look is up to the dialogs that are built on it.
class BaseStoryDialog : public Component {
public:
    using Lines = std::vector<Rec<StoryInfo>>;

    void OnCreate() override;
    void OnDestroy() override { ShowTaskBar(true); }
    // From the main story table, or that of a map with stories of its own. The last line of the main map's asks for its tasks:
    // who has done them all isn't asked.
    void UpdateBySotryId(int id);
    void UpdateBySotryId(int id, const Lines& table);
    // Nothing of it is left to tell, so its tasks are paid without a word. False when there is.
    static bool EndUntold(int storyId);
    void OnClickStep();

    std::function<void(int storyId)> closeCallBack;
    // The player has read it to its end. Its tasks are theirs in the same frame; only the dialog still goes.
    std::function<void(int storyId)> told;

    // A task that it brings, as its box shows it
    struct Offer {
        std::string picture;
        int count;
        std::string name;
    };
    // Maps with tasks of their own give theirs here when it has come to its end, and tell what to show.
    std::function<std::vector<Offer>()> giveTasks;
    // Before its first line, for those about something that is to be seen meanwhile
    static inline Hook<void(int storyId, Object& dialog)> begins;
    // Offers that come with certain tasks, told by the first one's id.
    static inline Hook<void(const std::string& taskId)> tasksOffered;
    // What a task is about, as it is shown later on as well
    static inline Hook<std::string(const TaskInfo& task)> taskPicture;

protected:
    virtual void SetUpRoles() {}
    virtual void ShowLine(const StoryInfo&) {}
    virtual void HideStoryDlg() {}

    const Lines& AllLines() const { return m_storyList; }
    bool HasMore() const { return m_step < m_storyList.size(); }
    // The slot becomes this speaker.
    void DressRole(Object* slot, int speakId);
    static std::string NameOf(int speakId);
    static std::string TextOf(const StoryInfo& line);

private:
    Task Come();
    void PlayStepByStep();
    std::vector<Offer> TasksAtItsEnd();
    void ShowTaskBox(const std::vector<Offer>& tasks);
    void TakeTasks();
    void ShowTaskBar(bool shown) const;
    void DoMoveItem(Object* item, Vec3 end, std::function<void()> landed);
    void End();
    void CloseDlog();

    int _storyId = 0;
    Lines m_storyList;
    size_t m_step = 0;
    double clickTime = 0;
    TaskRef m_coming;
    bool m_offers = false;               // the next tap takes the tasks
    std::vector<std::string> m_taskIds;  // those of the main map,
    std::vector<Rec<TaskInfo>> m_met;    // and those that ask for what is done: they are paid at once, and a friend who is here speaks
    bool m_closing = false;
    Ref<Object> m_taskBar;  // of the map; nobody talks over it
};
