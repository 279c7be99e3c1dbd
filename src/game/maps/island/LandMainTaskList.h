#pragma once

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/core/EventManager.h"
#include "game/maps/island/LandActivityInfo.h"

struct LandMainTaskInfo;

// An island's main tasks beside its map, the newest first, and how many of them all are done. One that is done gets its
// moment as soon as nothing else covers the island.
class LandMainTaskList : public Component {
public:
    void OnShow() override;
    void OnHide() override { Hear(false); }
    void UpdateView();
    void ClickCompleteItem();

private:
    void Hear(bool on);
    void OnNews(const EventData&) { UpdateView(); }
    void OnRemoveMainTaskEvent(const EventData&);
    void FitList(int tasks);
    void UpdateTaskItem(Object& row, const LandMainTaskState& task);
};
