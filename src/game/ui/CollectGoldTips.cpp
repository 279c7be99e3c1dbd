#include "game/ui/CollectGoldTips.h"

#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"

COMPONENT(CollectGoldTips, BaseDialog);
[[maybe_unused]] static const bool s_opener =
    DialogManager::Add("OpenCollectTips", {.layout = "CollectTips", .again = DialogManager::Again::Nothing});

constexpr int kKeepOrCollect = 19550;

void CollectGoldTips::InitUI() {
    TextAt("view/tf")->SetText(Replace(CommonUtils::SetLanguageText(kKeepOrCollect), "|param1|", "<sprite name=\"1960\">"));
}
