/*
 * Open hands over the object once the dialog exists; InitUI draws its icon if it has a BaseItem,
 * and closing passes it on to IslandSources::Show.
 */
#include "game/maps/island/IsolaTipDlg.h"

#include "engine/draw/Image.h"
#include "game/board/BaseItem.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandSources.h"

COMPONENT(IsolaTipDlg, BaseDialog, ClickCloseEvent);

void IsolaTipDlg::Open(Object& toitem) {
    DialogManager::Open<IsolaTipDlg>("IsolaTipDlg")->toitem = &toitem;
}

void IsolaTipDlg::InitUI() {
    if (auto item = PartOf<BaseItem>(toitem))
        At<Image>("view/icon").SetPicture(ItemRows::IconOf(item->Info()->itemId));
}

void IsolaTipDlg::ClickCloseEvent() {
    // The action holds its own copy, so it doesn't need the dialog.
    CloseAction([toitem = toitem] { IslandSources::Show(toitem); });
}
