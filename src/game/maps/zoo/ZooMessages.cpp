// Small panels of the zoo in which somebody explains something

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/maps/zoo/ZooMessages.h"

// Opens small dialogs by name, then fills their labels and icon through child paths, so the
// layouts have to keep those paths. ZooMysticlePanel is registered with its layout during static
// initialization.
COMPONENT(ZooInformationPanel, BasePanel);
COMPONENT(ZooLackGoodPanel, BasePanel);

void ZooInformationPanel::Open(int title, const std::string& text) {
    auto panel = DialogManager::Open<ZooInformationPanel>("ZooInformationPanel");
    panel->At<Label>("view/caitiao/title").SetText(Texts::Of(title));
    panel->At<Label>("view/text").SetText(text);
}

void ZooLackGoodPanel::Open(int itemId, int owned, int needed) {
    auto panel = DialogManager::Open<ZooLackGoodPanel>("ZooLackGoodPanel", "gold_shortage");
    panel->At<Image>("view/icon").SetPicture(GameModelManager::Instance().IconOf(ToText(itemId)));
    // What is owned comes before what is needed: 3 of 8 reads "3/8".
    panel->At<Label>("view/count").SetText(ToText(owned) + "/" + ToText(needed));
}

static const bool s_opener = DialogManager::Add("ZooMysticlePanel", {
    .layout = "ZooMysticlePanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});
