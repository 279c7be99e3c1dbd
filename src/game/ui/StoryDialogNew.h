#pragma once

#include <functional>
#include <vector>

#include "engine/anim/Figure.h"
#include "engine/core/Component.h"
#include "engine/draw/Label.h"
#include "game/core/rows/StoryInfo.h"

// Characters of the storybook talk, a line a tap. Whoever speaks stands in front. A story that is broken off begins again
// with the next start.
class StoryDialogNew : public Component {
public:
    void OnCreate() override;
    void UpdateBySotryId(int id);
    void OnClickStep();

    std::function<void(int id)> closeCallBack;

private:
    static constexpr int kSlots = 4;

    Object* Slot(int position) const;
    void UpdateRoleSp(const StoryInfo& line);
    void PlayStepByStep();
    void ShowTaskBox(const std::vector<std::string>& taskIds);
    void CloseDlog();

    int _storyId = 0;
    std::vector<Rec<StoryInfo>> m_storyList;
    size_t m_step = 0;
    int lastSpeakId = -1;
    double m_clickTime = 0;
    std::vector<Rec<StoryInfo>> m_slots;  // the first line of each
    std::vector<std::string> m_taskIds;   // offered; the next tap takes them
    Ref<Object> descTran = Child("desc");
};
