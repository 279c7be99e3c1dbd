/*
 * Shows its notice at most once per run, if the store is locked; otherwise the given action runs
 * at once.
 */
#include "game/player/start/DiskDlg.h"

#include <utility>

#include "engine/data/Store.h"

COMPONENT(DiskDlg, BaseDialog, ClickOk);

void DiskDlg::Tell(std::function<void()> then) {
    static bool s_told = false;
    if (!Store::Locked() || std::exchange(s_told, true))
        return then();
    DialogManager::Open<DiskDlg>("DiskDlg")->m_then = std::move(then);
}
