/*
 * Offers the preview button at levels that PreviewDlg::HasFor accepts; a click opens the preview
 * and then puts out the red point.
 */
#include "game/ui/PreviewBtn.h"

#include "engine/core/Object.h"
#include "game/core/GameData.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PreviewDlg.h"
#include "game/ui/SideButtons.h"

COMPONENT(PreviewBtn, Component, UpdateView, ClickPreviewBtn);

static const bool s_button = SideButtons::Add({"btns", 4, "previewBtn", [] {
    return PreviewDlg::HasFor(GameData::Instance().playInfo->playerLevel);
}});

// An odd number is a preview that hasn't been looked at.
void PreviewBtn::UpdateView() {
    Owner().Find("redPoint")->SetActive(GameData::Instance().playInfo->previewNum % 2 == 1);
}

void PreviewBtn::ClickPreviewBtn() {
    DialogManager::Call("OpenPreviewDlg");
    auto& player = GameData::Instance().playInfo;
    // Rounds an odd number up to an even one: 3 becomes 4, and 4 stays 4 at later clicks.
    player->previewNum += player->previewNum % 2;
    player.Save();
    UpdateView();
}
