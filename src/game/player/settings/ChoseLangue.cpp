/*
 * Lets the player pick a language and changes the scene so that it takes effect. An index in
 * kLanguages is also the name of a row in the layout and the argument of its tap, so the three
 * must agree. ClickSetLanguage stores the choice first, then closes the dialog and changes the
 * scene. Testers get there through a row of their own, without the dialog.
 */
#include "game/player/settings/ChoseLangue.h"

#include <array>
#include <map>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Language.h"
#include "game/net/NetManager.h"
#include "game/ui/TestCtl.h"

COMPONENT(ChoseLangue, BaseDialog, ClickSetLanguage);

static const std::array<const char*, 10> kLanguages{"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"};

void ChoseLangue::InitUI() {
    const std::string& current = GameData::Instance().currentLanguage;
    for (size_t i = 0; i < kLanguages.size(); ++i)
        Owner().Find("view/list/" + ToText(int(i)) + "/check")->SetActive(current == kLanguages[i]);
}

void ChoseLangue::ClickSetLanguage(int num) {
    // Closing() keeps a second tap from choosing again while the dialog goes away.
    if (num < 0 || num >= int(kLanguages.size()) || Closing())
        return;
    Language::Choose(kLanguages[size_t(num)]);
    for (int other = 0; other < int(kLanguages.size()); ++other)
        if (other != num)
            FadeTo(Owner().Find("view/list/" + ToText(other)), 0, 0.1f);
    CloseAction([] { ChangToScene(CommondInfo::NameScene); });
}

// Testers go through four of them, one after another.
static const bool s_row = TestCtl::Add(14, {"prop/speaker", "61", [](const std::string&) {
    static const std::map<std::string, std::string> kNext{{"cn", "dy"}, {"dy", "ry"}, {"ry", "en"}, {"en", "cn"}};
    // A language outside the ring, such as ft, stays as it is, but the upload and the change of
    // scene still follow.
    if (auto next = kNext.find(GameData::Instance().currentLanguage); next != kNext.end())
        Language::Choose(next->second);
    NetManager::UpGameDataToServer();
    BaseDialog::ChangToScene(CommondInfo::NameScene);
    return true;
}});
