/*
 * Shows the picture of the item in question and passes the answer to one of two callbacks, once,
 * as clicks are ignored while it closes.
 */
#include "game/land/RemoveItemDlg.h"

#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/rows/ItemRows.h"

COMPONENT(RemoveItemDlg, BaseDialog, ClickYes, ClickNode);

void RemoveItemDlg::UpdateView(const std::string& itemId, std::function<void()> yes, std::function<void()> no) {
    // Has to run before a click: calling an empty std::function throws.
    m_yesCallBack = std::move(yes);
    m_CloseCallBack = std::move(no);
    Image& icon = At<Image>("view/icon");
    icon.SetPicture(ItemRows::IconOf(itemId));
    icon.Fit();
}

void RemoveItemDlg::ClickYes() {
    if (Closing())
        return;
    Sounds::Play("remover_use");
    CloseAction();
    m_yesCallBack();
}

void RemoveItemDlg::ClickNode() {
    if (Closing())
        return;
    CloseAction();
    m_CloseCallBack();
}
