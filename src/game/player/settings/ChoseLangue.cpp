#include "game/player/settings/ChoseLangue.h"

#include <array>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Glyphs.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"

COMPONENT(ChoseLangue, BaseDialog, ClickSetLanguage);

static const std::array<const char*, 10> kLanguages{"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"};

void ChoseLangue::InitUI() {
    const std::string& current = GameData::Instance().currentLanguage;
    for (size_t i = 0; i < kLanguages.size(); ++i)
        Owner().Find("view/list/" + ToText(int(i)) + "/check")->SetActive(current == kLanguages[i]);
}

void ChoseLangue::ClickSetLanguage(int num) {
    if (num < 0 || num >= int(kLanguages.size()) || Closing())
        return;
    std::string code = kLanguages[size_t(num)];
    GameData::Instance().currentLanguage = code;
    Store::SetText("language", code);
    Glyphs::SetLanguage(code);
    for (int other = 0; other < int(kLanguages.size()); ++other)
        if (other != num)
            FadeTo(Owner().Find("view/list/" + ToText(other)), 0, 0.1f);
    CloseAction([] { ChangToScene(CommondInfo::NameScene); });
}
