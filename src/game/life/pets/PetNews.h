#pragma once

#include "game/ui/BaseDialog.h"

// Something has happened to a pet: it stands in a light and says a word about it.
class PetNews : public BaseDialog {
protected:
    void ShowPet(int petid, int star, const std::string& clip, const std::string& place = "view/pet");
    void Say(int text);
};

// It has moved in.
class PetGetDlg : public PetNews {
public:
    void ShowPanelPetid(int petid);
};

// It has eaten enough for the next level.
class PetLevelUpDlg : public PetNews {
public:
    void UpdateLevel(int level, int petid);
    void ClickCloseEvent() { CloseAction(); }
};

// It has one more star; or it was won once more, and brought tokens.
class PetAddStarSuccess : public PetNews {
public:
    void InitUI() override;
    int petId = 0;
    bool isAddstar = true;
};
