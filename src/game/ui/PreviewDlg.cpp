#include "game/ui/PreviewDlg.h"

#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"

COMPONENT(PreviewDlg, BaseDialog);
static const bool s_opener =
    DialogManager::Add("OpenPreviewDlg", {.layout = "PreviewDlg", .again = DialogManager::Again::Nothing});

constexpr int kWaitingAtLevel = 8365;

namespace {
struct Preview {
    int level;
    int title, desc;
    const char* picture;
};
}
static const Preview kPreviews[] = {
    {6, 8333, 8336, "view/img1"}, {8, 8334, 8337, "view/img2"}, {9, 8335, 8338, "view/img3"}};

void PreviewDlg::InitUI() {
    int level = GameData::Instance().playInfo->playerLevel;
    std::string hint = CommonUtils::SetLanguageText(kWaitingAtLevel);
    for (const Preview& preview : kPreviews) {
        Owner().Find(preview.picture)->SetActive(preview.level == level);
        if (preview.level != level)
            continue;
        TextAt("view/caitiao/title")->SetText(CommonUtils::SetLanguageText(preview.title));
        TextAt("view/desc")->SetText(CommonUtils::SetLanguageText(preview.desc));
        hint = Replace(hint, "|param1|", ToText(level + 1));
    }
    TextAt("view/hint")->SetText(hint);
}
