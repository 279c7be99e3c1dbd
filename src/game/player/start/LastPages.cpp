// Whoever closes the game while the disk refuses what was played loses it: they are asked first. Closing it once more answers that.

#include "engine/app/App.h"
#include "engine/app/Closing.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "game/core/Texts.h"
#include "game/ui/QuestionDlg.h"

static const bool s_asks = [] {
    Closing::AskFirst([] {
        constexpr int kDiskIsFull = 150350, kPagesAreLost = 160001, kStay = 160002, kQuit = 90003;
        if (Store::Flush() || !Scene::Find("Canvas") || DialogManager::IsOpen("QuestionDlg"))
            return false;
        QuestionDlg::Warn(kDiskIsFull, Texts::Of(kPagesAreLost), kStay, kQuit, App::Quit);
        return true;
    });
    return true;
}();
