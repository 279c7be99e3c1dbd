#pragma once

#include "engine/input/Touch.h"
#include "game/core/EventManager.h"
#include "game/land/KanFaItem.h"

// The big mine by the lake. It is worked step by step as a rock is, but it stands on no cell, and after its last step a
// new one is there. Neither pets nor events help in it, and nothing hurries it: whoever wants to know when it is done looks
// at the worker.
class MaxMineraItem : public KanFaItem, public Touchable {
public:
    // Puts it where it belongs.
    static void Create();

    void OnShow() override;
    void OnHide() override;
    void OnClick(const Touch& touch) override;
    void OnChildren() override { ShowProgress(); }  // the panel comes or goes
    void UpdateSortOrder(int index) override;

    // Seconds that the magic event still runs. A sign at the mine tells them, and as long as it does the mine also gives what
    // that event's players need.
    static inline Hook<int64_t()> magicLeft;

protected:
    bool StandsOnCell() const override { return false; }
    std::vector<std::string> MayGive(const Step& step) const override;
    void Begun(const Step& step) override;
    void Rolled(std::vector<std::string>& drops) override;
    void ShowState() override;
    void ShowTimeCount() override {}
    void ShowProgress() override;
    void YuanDifun() override;

private:
    void OnLandOpen(const EventData&) { UpdateSortOrder(0); }
    void ShowMagicTime();
    void ShowGoods(const std::vector<std::string>& itemIds);

    Ref<Object> m_time = Child("timenode");
    Ref<Object> m_progress = Child("progress");
    Ref<Object> m_crystals = Child("crystals");
    Ref<Object> m_ready = Child("ready");
};
