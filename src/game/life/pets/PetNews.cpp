/*
 * Fills the dialogs that tell of a new pet, a level or a star. Each hands its pet to ShowPet,
 * which sets the name and the moving figure, and adds its own texts or pictures. They expect the
 * record to be changed already, so the state before is reckoned back by one level or star.
 */
#include "game/life/pets/PetNews.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"
#include "game/life/pets/PetConfig.h"
#include "game/life/pets/PetFair.h"
#include "game/life/pets/PetLook.h"

COMPONENT(PetNews, BaseDialog);
COMPONENT(PetGetDlg, PetNews, ShowPanelPetid);
COMPONENT(PetLevelUpDlg, PetNews, ClickCloseEvent);
COMPONENT(PetAddStarSuccess, PetNews);

void PetNews::ShowPet(int petid, int star, const std::string& clip, const std::string& place) {
    Rec<PetConfig> row = PetConfig::Of(petid);
    if (!row)
        return;
    At<Label>("view/name").SetText(row->Name());
    Figure& figure = At<Figure>(place);
    figure.SetData(row->Figure(star));
    figure.Play(0, clip, true);
}

void PetNews::Say(int text) { At<Label>("view/said/text").SetText(Texts::Of(text)); }

void PetGetDlg::ShowPanelPetid(int petid) {
    ShowPet(petid, 1, "z-kaixin");
    Say(PetLook::LineOf(petid, PetLook::Arrives));
    At<Label>("view/help").SetText(Texts::Of(PetLook::LineOf(petid, PetLook::Helps)));
    At<Label>("view/about").SetText(Texts::Of(PetLook::LineOf(petid, PetLook::About)));
}

void PetLevelUpDlg::UpdateLevel(int level, int petid) {
    Rec<PetConfig> row = PetConfig::Of(petid);
    Rec<PetData> pet = PetSystemCtl::Instance().data->GetPetDataById(petid);
    if (!row || !pet)
        return;
    ShowPet(petid, pet->star, "z-shengji");
    // The words for a level follow the arrival line: pet 3 at level 1 says 30 + 2 + 1 = 33, at
    // level 4 it says 36. A level of 5 would run into Lit at 37.
    Say(PetLook::LineOf(petid, PetLook::Arrives) + level);
    PetLook::ShowLevel(At<Object>("view/before"), *row, level - 1);
    PetLook::ShowLevel(At<Object>("view/after"), *row, level);
}

void PetAddStarSuccess::InitUI() {
    constexpr int kAgain = 8437;
    const auto& pets = PetSystemCtl::Instance().data;
    Rec<PetData> pet = pets ? pets->GetPetDataById(petId) : nullptr;
    if (!pet)
        return CloseAction();
    At<Object>("view/again").SetActive(!isAddstar);
    At<Object>("view/grown").SetActive(isAddstar);
    ShowPet(petId, isAddstar ? pet->star : 1, "z-jie");
    if (!isAddstar) {
        At<Label>("view/caitiao/title").SetText(Texts::Of(kAgain));
        At<Image>("view/again/icon").SetPicture(PetLook::TokenOf(petId));
        At<Label>("view/again/num").SetText("+" + ToText(PetFair::kTokensOfPet));
        return;
    }
    // The new star is in the record already, so the side for before takes one less: with 3 stars
    // now, 2 stand beside 3.
    ShowPet(petId, pet->star - 1, "z-jie", "view/grown/pet");
    PetLook::ShowStars(At<Object>("view/grown/stars"), pet->star - 1);
    PetLook::ShowStars(At<Object>("view/grown/stars2"), pet->star);
}
