/*
 * Offers two volume sliders and opens web pages. The sliders start from the volumes in GameData; a
 * change then goes to GameData, the store and the sound engine at once, so closing has nothing
 * left to save.
 */
#include "game/player/settings/OldSettingDlg.h"

#include "engine/app/App.h"
#include "engine/core/Object.h"
#include "engine/data/Store.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/net/Platfrom.h"

COMPONENT(OldSettingDlg, Component, ClickClose, ClickAgreeMent, ClickProfily);

void OldSettingDlg::OnCreate() {
    GameData& game = GameData::Instance();
    // Both sliders are filled before anything listens to them, so filling them can't write to the
    // store.
    musicSlider->SetValue(game.musicVolume);
    effectSlider->SetValue(game.effectVolume);
    musicSlider->changed.Listen(this, [&game](float volume) {
        Store::SetFloat("musicVolume", game.musicVolume = volume);
        Sounds::SetMusicVolume(volume);
    });
    effectSlider->changed.Listen(this, [&game](float volume) {
        Store::SetFloat("effectVolume", game.effectVolume = volume);
        Sounds::SetEffectVolume(volume);
    });
}

void OldSettingDlg::OnFirstFrame() { Sounds::Play("popup_tabs"); }

void OldSettingDlg::ClickClose() {
    Sounds::Play("button_click");
    Owner().Destroy();
}

void OldSettingDlg::OpenPage(const std::string& path) {
    App::OpenLink(Platfrom::Instance().PageAt(path));
    Owner().Destroy();
}
