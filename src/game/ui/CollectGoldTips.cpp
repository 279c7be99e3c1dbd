#include "game/ui/CollectGoldTips.h"

#include "game/core/CommonUtils.h"

COMPONENT(CollectGoldTips, BaseDialog);
[[maybe_unused]] static const bool s_opener =
    DialogManager::Add("OpenCollectTips", {.layout = "CollectTips", .again = DialogManager::Again::Nothing});

constexpr int kKeepOrCollect = 19550;

void CollectGoldTips::InitUI() {
    TextAt("view/tf")->SetText(CommonUtils::WithSprites(kKeepOrCollect, "1960"));
}
