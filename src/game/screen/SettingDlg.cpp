/*
 * Lets the player change name, sound and language, and writes each choice to where it is kept. The
 * name lives in the saved profile, the volumes and the language in GameData with a copy in Store.
 * SettingDlg stays open and redraws itself after a change, whereas ChoseLangue closes and loads a
 * scene again so that its texts are made in the new language.
 */
#include "game/screen/SettingDlg.h"

#include <algorithm>
#include <array>

#include "engine/app/App.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Glyphs.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/InputField.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/NetManager.h"

COMPONENT(SettingDlg, BaseDialog, SetMusic, SetEffect, ClickLanBtn, ClickHeadBtn, CopyId);
COMPONENT(ChoseLangue, BaseDialog, ClickSetLanguage);

// The position is the language's number: it names the row in the list and is what ClickSetLanguage
// receives. The order must therefore match the layout.
static const std::array<const char*, 10> kLanguages{"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"};

void SettingDlg::AwakeUI() {
    ShowSwitches();
    Owner().Find("view/name")->Get<InputField>()->entered.Listen(this, [this](const std::string& name) { End_Value(name); });
}

void SettingDlg::InitUI() {
    auto& profile = GameData::Instance().playInfo;
    Rec<LoginInfo> user = CommondInfo::loginInfo;
    // A player without a name gets the login's nickname, or else a random name, and it is saved at
    // once so that it stays the same next time.
    if (profile->playerName.empty()) {
        profile->playerName = user && !user->nickname.empty() ? user->nickname : GetRandomName();
        profile.Save();
    }
    Owner().Find("view/name")->Get<InputField>()->SetText(profile->playerName);
    Object* id = Owner().Find("view/idBtn");
    id->SetActive(user && user->userid != 0);
    if (id->Active())
        id->Find("text")->Get<Label>()->SetText("ID: " + ToText(user->userid));
}

void SettingDlg::End_Value(const std::string& name) {
    auto& profile = GameData::Instance().playInfo;
    // Spaces at the ends are dropped. If nothing remains, the former name is kept, and the last
    // line puts it back into the field.
    if (std::string trimmed(Trim(name)); !trimmed.empty())
        profile->playerName = trimmed;
    profile.Save();
    Owner().Find("view/name")->Get<InputField>()->SetText(profile->playerName);
}

std::string SettingDlg::GetRandomName() {
    std::string letters = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ", name = "Player_";
    for (int i = 0; i < 6; ++i) {
        auto at = size_t(Random::Range(0, int(letters.size())));
        name += letters[at];
        // A used character is taken out, so the six after "Player_" all differ.
        letters.erase(at, 1);
    }
    return name;
}

void SettingDlg::ShowSwitches() {
    const GameData& game = GameData::Instance();
    Owner().Find("view/musicBtn/xian")->SetActive(game.musicVolume == 0);
    Owner().Find("view/effectBtn/xian")->SetActive(game.effectVolume == 0);
}

// Switches between silent and full and stores the result: 0 becomes 1, and any other value, such
// as 0.4, becomes 0. The reference changes the value in GameData itself, which ShowSwitches reads
// afterwards.
static float Turn(float& volume, const char* key) {
    volume = volume == 0 ? 1 : 0;
    Store::SetFloat(key, volume);
    return volume;
}

void SettingDlg::SetMusic() {
    Sounds::SetMusicVolume(Turn(GameData::Instance().musicVolume, "musicVolume"));
    ShowSwitches();
}

void SettingDlg::SetEffect() {
    Sounds::SetEffectVolume(Turn(GameData::Instance().effectVolume, "effectVolume"));
    // Played after the new volume is set, so switching effects on can be heard at once.
    Sounds::Play("button");
    ShowSwitches();
}

void SettingDlg::ClickLanBtn() { DialogManager::Open("ChoseLanguage"); }

void SettingDlg::CopyId() { App::CopyToClipboard(ToText(CommondInfo::loginInfo->userid)); }

void ChoseLangue::InitUI() {
    for (size_t i = 0; i < kLanguages.size(); ++i)
        Owner().Find("view/list/" + ToText(int(i)) + "/check")->SetActive(GameData::Instance().currentLanguage == kLanguages[i]);
}

void ChoseLangue::ClickSetLanguage(int num) {
    // Refuses numbers outside the list, and a second choice while the dialog is already closing.
    if (num < 0 || num >= int(kLanguages.size()) || Closing())
        return;
    std::string code = kLanguages[size_t(num)];
    GameData::Instance().currentLanguage = code;
    Store::SetText("language", code);
    Glyphs::SetLanguage(code);
    NetManager::UpGameDataToServer();
    // The load comes last, when the game data, the store and the glyphs already have the new
    // language for the scene to begin with.
    CloseAction([] { Scene::Load(CommondInfo::NameScene); });
}
