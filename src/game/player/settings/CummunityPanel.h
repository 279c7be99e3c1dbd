#pragma once

#include <vector>

#include "engine/draw/Image.h"
#include "game/core/ServerRecords.h"
#include "game/ui/BaseDialog.h"

// The community's news, a page each, in the player's language.
class CummunityPanel : public BaseDialog {
public:
    // None when there are no news: a tip says so.
    static Object* Open();

    void InitUI() override;
    void ClickLeftOrRight(int way);
    void ClickDiscord();
    void ClickIg();

private:
    void ShowPage(int page);

    std::vector<Rec<CummunityInfo>> cummunityInfos;
    int currentpage = 0;
    Ref<Image> webimg = Child("view/frame/webimg");
};
