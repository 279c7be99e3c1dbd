/*
 * Fills the panel that shows how far a crop or animal has grown and keeps its time up to date.
 * Toggle opens it and starts Watch, which runs until the job has no time left and then destroys
 * the panel. ClickCompletNow closes it sooner and calls the function that Toggle was given.
 */
#include "game/life/producers/GrowthPanel.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/ProgressBar.h"
#include "game/board/ItemPanel.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/life/producers/FarmModel.h"

COMPONENT(GrowthPanel, Component, ClickCompletNow);

void GrowthPanel::Toggle(Object* item, const FarmInfo& row, int taken, const Job& growing, std::function<void()> finish) {
    Object* panel = ItemPanel::Toggle("ChengZhangUI", item);
    if (!panel)
        return;
    auto& tables = GameModelManager::Instance();
    if (Rec<ItemInfo> crop = tables.GetItemInfoById(row.chanChuId))
        panel->At<Label>("view/nameTf").SetText(Texts::Of(ToInt(crop->itemName)));
    panel->At<Image>("view/icon").SetPicture(tables.IconOf(row.chanChuId));
    panel->At<ProgressBar>("view/parts").updatePressBar(ToText(row.num) + "," + ToText(taken));
    auto growth = panel->Get<GrowthPanel>();
    growth->m_finish = std::move(finish);
    // The full time goes along only when growing is quicker than the table says: for 600 seconds
    // shortened to 480 it is 600, otherwise 0.
    bool quicker = FarmModel::GrowingTime(row.needTime1) < row.needTime1;
    growth->Start(growth->Watch(growing, quicker ? row.needTime1 : 0));
}

Task GrowthPanel::Watch(Job growing, int fullTime) {
    // The time is asked for anew each round instead of being counted down, so a job hurried
    // elsewhere shows here within half a second.
    for (int left = growing.Left(); left > 0; left = growing.Left()) {
        ItemPanel::ShowTime(Owner(), left, fullTime);
        co_await Seconds(0.5f);
    }
    Owner().Destroy();
}

void GrowthPanel::ClickCompletNow() {
    Owner().Destroy();
    m_finish();
}
