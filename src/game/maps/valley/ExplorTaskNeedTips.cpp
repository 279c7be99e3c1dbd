/*
 * Builds a small panel as a child of the tapped task and fills it with one cell for each find of
 * the family. Toggle is the way in; it closes the open panel, builds the new one and hands it the
 * row before the cells are filled. Toggle and Close share the one static reference s_open.
 */
#include "game/maps/valley/ExplorTaskNeedTips.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/valley/ExplorItemCreate.h"
#include "game/maps/valley/ExplorSceneView.h"

COMPONENT(ExplorTaskNeedTips, Component, ClickSearchBtn);

void ExplorTaskNeedTips::Close() {
    if (s_open)
        s_open->Destroy();
}

void ExplorTaskNeedTips::Toggle(Object& task, Rec<ExplorTaskConfig> row) {
    constexpr float kStays = 3.3f;
    // Has to be asked before Close, which destroys the panel. One that is already dying does not
    // count as open, so a tap in that moment brings a new one.
    bool wasOpen = s_open && !s_open->Dying() && s_open->Parent() == &task;
    Close();
    if (wasOpen)
        return;
    s_open = Layouts::Create("ExplorTaskNeedTips", &task);
    auto panel = s_open->Get<ExplorTaskNeedTips>();
    panel->m_row = std::move(row);
    panel->ShowFamily();
    s_open->SetLocalScale(0);
    ScaleTo(s_open, 1, 0.3f).SetEase(Ease::OutBack);
    s_open->Destroy(kStays);
}

void ExplorTaskNeedTips::ShowFamily() {
    auto family = ExplorConfigManager::GetSameTypeItems(ToInt(m_row->needitem));
    FillRow(At<Object>("content"), family, [&](Object& cell, const std::string& find) {
        Image& icon = cell.At<Image>("icon");
        icon.SetPicture(ItemRows::IconOf(find));
        icon.SetLook(ItemCreateFactory::Shown()->HasMet(find) ? Look::Normal : Look::Grey);
        // `next` links a cell to the one after it, so a family of four shows three.
        cell.Find("next")->SetActive(find != family.back());
    });
}

void ExplorTaskNeedTips::ClickSearchBtn() {
    ExplorSceneView::Instance()->SearchTask(*m_row);
    Close();
}
