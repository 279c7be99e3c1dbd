/*
 * Fills the preview dialog from a fixed table, in which a row belongs to the level the player has
 * now, not to the one that opens the thing. HasFor lets others ask beforehand whether a row fits
 * and its scene or opener exists.
 */
#include "game/ui/PreviewDlg.h"

#include <algorithm>

#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"

COMPONENT(PreviewDlg, BaseDialog);
static const bool s_opener =
    DialogManager::Add("OpenPreviewDlg", {.layout = "PreviewDlg", .again = DialogManager::Again::Nothing});

constexpr int kWaitingAtLevel = 8365;

namespace {
struct Preview {
    int level;
    int title, desc;
    const char* picture;
    bool (*opens)();
    int when = 0;  // a text, where the level alone doesn't open it
};
}
static const Preview kPreviews[] = {
    {6, 8333, 8336, "view/img1", [] { return Layouts::SceneExists("LandActivityScene"); }, 151550},
    {8, 8334, 8337, "view/img2", [] { return Layouts::SceneExists("ZoomScene"); }},
    {9, 8335, 8338, "view/img3", [] { return DialogManager::HasOpener("OpenSeasonDlg"); }, 151553}};

bool PreviewDlg::HasFor(int level) {
    return std::ranges::any_of(kPreviews, [&](const Preview& preview) { return preview.level == level && preview.opens(); });
}

void PreviewDlg::InitUI() {
    int level = GameData::Instance().playInfo->playerLevel;
    // The row for level 6 speaks of level 7, hence the 1 added here.
    std::string hint = Replace(Texts::Of(kWaitingAtLevel), "|param1|", ToText(level + 1));
    for (const Preview& preview : kPreviews) {
        // Each picture is switched on or off before the row is skipped, so none of another level
        // stays in sight.
        Owner().Find(preview.picture)->SetActive(preview.level == level);
        if (preview.level != level)
            continue;
        At<Label>("view/caitiao/title").SetText(Texts::Of(preview.title));
        At<Label>("view/desc").SetText(Texts::Of(preview.desc));
        // Zero means that the level alone is enough, and the hint stays as it is.
        if (preview.when)
            hint += " " + Texts::Of(preview.when);
    }
    At<Label>("view/hint").SetText(hint);
}
