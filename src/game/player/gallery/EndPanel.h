#pragma once

#include "game/player/gallery/FindFaultRows.h"
#include "game/ui/BaseDialog.h"

// Praises whoever has finished a picture, and leads to the next one, or to what still keeps it shut.
class EndPanel : public BaseDialog {
public:
    static void Open(int type, int chapter, int level, int coinNum);

    void InitUI() override;
    void ClickGo();
    void ClickWatchCd();
    void ClickHome();   // to the chapter's pictures
    void ClickClose();
    void LeaveForEvent();  // a newcomer's way out: to the land and its lesson

    int type = 0, chapter = 0, level = 0;
    int coinNum = 0;

private:
    void UpdatePanel();
    void ShowStars();
    void ToNextLevel();
    void ToShowYunJt();
    void ToHome();

    LevelState state = NoSuchLevel;  // of the next one
};
