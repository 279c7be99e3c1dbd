#include "game/ui/CollectGoldTips.h"

#include "game/core/Texts.h"


COMPONENT(CollectGoldTips, BaseDialog);
static const bool s_opener =
    DialogManager::Add("OpenCollectTips", {.layout = "CollectTips", .again = DialogManager::Again::Nothing});

constexpr int kKeepOrCollect = 19550;

void CollectGoldTips::InitUI() {
    TextAt("view/tf")->SetText(Texts::WithSprites(kKeepOrCollect, "1960"));
}
