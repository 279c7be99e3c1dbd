#pragma once

#include <string>
#include <utility>

#include "engine/anim/Figure.h"
#include "game/board/BaseItem.h"
#include "game/core/PlayInfo.h"

// A helper with an hour of work in him, who stands on the board until somebody carries him to a job. He takes as much
// time off it as he has left; with some to spare he comes back, otherwise only his cap does.
class RedWorkerItem : public BaseItem {
public:
    static constexpr int kHour = 3600;
    static constexpr int kWhatHeDoes = 1417;
    using Job = std::pair<std::string, int>;  // its cell, and the seconds that it still takes

    void OnCreate() override;
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    // Shows how much time he has left.
    void ClickPrefaItem() override;
    int TapHint() const override { return kWhatHeDoes; }
    void ClickRedPoint();
    void DestroyPanel();

    // The job takes him; it shows him again and tells him its place when it is done with him.
    void StartWorker(Job job);
    void workComplete(Vec3 place);
    void GoBackWork();
    const Rec<RedWorkerInfo>& Record() const { return m_redWorkerInfo; }

private:
    void BindRecord();
    void LeaveCap(Vec3 from);
    void Land();

    Ref<Figure> m_worker;
    Ref<Object> m_slider;
    Rec<RedWorkerInfo> m_redWorkerInfo;
};
