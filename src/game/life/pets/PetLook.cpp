/*
 * Turns pets and prizes into the pictures, texts and lit stars that the pet dialogs share, and
 * opens those dialogs. OpenPetSystemDlg is registered while the program loads and takes its layout
 * from the value it is called with. OfferFair goes that way to the fair once its question has
 * called back.
 */
#include "game/life/pets/PetLook.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/life/pets/PetFair.h"
#include "game/ui/DescDialog.h"

// Any of their dialogs, by its layout
static const bool s_opener = DialogManager::Add("OpenPetSystemDlg", {
    .again = DialogManager::Again::Nothing, .sound = "popup_open",
    .choose = [](const Value& layout) { return layout.To<std::string>(); }});

std::string PetLook::TokenOf(int petid) { return "UIIcon/petchip_" + ToText(petid); }

std::string PetLook::PictureOf(const PetPrize& prize) {
    if (prize.what == PetPrize::Goods)
        return GameModelManager::Instance().IconOf(ToText(prize.id));
    // A prize with id 0 stands for its whole kind and borrows the picture of the first fair pet.
    const int pet = prize.id ? prize.id : PetSystemData::kFairPets[0];
    return prize.what == PetPrize::Tokens ? TokenOf(pet) : "UIIcon/" + PetConfig::Of(pet)->iconurl;
}

void PetLook::ShowStars(Object& row, int stars) {
    for (int i = 0; i < row.ChildCount(); ++i)
        row.ChildAt(i)->Get<Image>()->SetLook(i < stars ? Look::Normal : Look::Grey);
}

void PetLook::ShowLevel(Object& card, const PetConfig& pet, int level) {
    // Levels are stored from 0 and shown from 1: a stored 4 reads as 5.
    card.At<Label>("level").SetText(Texts::Of(Texts::level) + ToText(level + 1));
    card.At<Label>("gain").SetText(pet.Gain(level));
}

void PetLook::OfferFair(BaseDialog& from) {
    auto dialog = DialogManager::Open<DescDialog>("DialogDec");
    dialog->UpdateDesc("8436", false, Texts::goodToKnow);
    dialog->callBack = [asks = Ref<BaseDialog>(&from)] {
        if (asks)
            asks->CloseAction();
        DialogManager::Call("OpenPetSystemDlg", "PetGetChipPanel");
    };
}
